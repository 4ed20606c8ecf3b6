/** Which questions of a heart attack are asked, when one may go on, and where that leads. */
import type {StoreState} from '@/core/store';
import {
  againstFibrinolysis,
  findingsAgainstFibrinolysis,
  isFibrinolysisGiven,
} from '@/scenariomodel/fibrinolysis';
import {orderedElsewhere} from '@/scenariomodel/heartAttackOrders';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {outcomeIdToString, Outcomes} from '@/scenariomodel/outcomes';
import type {QuestionDefinition, Scenario, ScenarioAnswers} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {
  areCriteriaMet,
  checkForOutcome,
  getECGAnswer,
  getPCIFac120MinAnswer,
  getSTDepressionAnswer,
  getStep3ChecklistAnswer,
  getTroponinElevatedAnswer,
  isOnsetOver12Hours,
  isWorkUpNegative,
} from './rules';

type Asks = (question: QuestionDefinition, event: Pick<Scenario, 'answers'>) => boolean;

/** The pages of the orders and of the treatment. */
export const Pages = {
  ORDERS: 1,
  LABS: 2,
  PCI_IN_REACH: 0,
  PCI_ORDERS: 1,
  FIBRINOLYSIS_CRITERIA: 2,
  PCI: 3,
  FIBRINOLYSIS: 4,
  NON_STEMI: 6,
  UNSTABLE_NON_STEMI: 7,
} as const;

export const asksOnPage =
  (page: number): Asks =>
  ({pageIndex, type}) =>
    pageIndex === page && type !== 'FreeText';

/** Orders with a condition, by their names: oxygen and morphine, say, help only some patients. */
const CONDITIONAL = ['Oxygen', 'Morphine', 'Lovenox', 'GPINonStemi2'];

/** What may stand out as the next order. Nobody gets a drug twice, or heparin after the one given in its place. */
export const isForEverybody: Asks = (question, {answers}) =>
  !CONDITIONAL.includes(question.name) && !orderedElsewhere(question, answers);

const {
  STEP_ONE_OUTCOME,
  STEP_THREE_OUTCOME,
  STEP_THREE_SECONDARY_OUTCOME,
  STEP_FOUR_OUTCOME,
  STEP_FOUR_SECONDARY_OUTCOME,
  STEP_FIVE_OUTCOME,
} = ScenarioKeys;

// The list of steps

export const labsNote = ({scenario}: StoreState): string =>
  answerOf(scenario.answers, Questions.LABS_AVAILABLE)?.answer === false ? 'Labs Unavailable' : '';

export function treatmentNote(state: StoreState): string {
  const {answers} = state.scenario;
  const first = answerOf(answers, STEP_ONE_OUTCOME);
  if (first) return outcomeIdToString(first.id);
  const decision = answerOf(answers, STEP_FOUR_SECONDARY_OUTCOME) ?? answerOf(answers, STEP_FOUR_OUTCOME);
  if (!decision) return '';
  return [lateNote(state) || outcomeIdToString(decision.id), againstFibrinolysis(state.scenario)]
    .filter(Boolean)
    .join('\n');
}

/** Where the fourth step begins. Nothing for a risk that the app doesn't know. */
export function treatmentRoute(answers: ScenarioAnswers) {
  if (checkForOutcome(STEP_THREE_OUTCOME, Outcomes.HEART_ATTACK_NON_STEMI_OUTCOME_ID, answers))
    return 'HeartAttackNonStemi';
  if (checkForOutcome(STEP_THREE_SECONDARY_OUTCOME, Outcomes.HEART_ATTACK_PCI_ONLY_ID, answers))
    return 'HeartAttackStepFour';
  if (!isWorkUpNegative(answers)) return 'HeartAttackStepFour';
  switch (answerOf(answers, STEP_FIVE_OUTCOME)?.id) {
    case undefined:
      return 'HeartAttackRunScore';
    case Outcomes.HEART_ATTACK_LOW_RISK_HEART_SCORE_ID:
      // the first answers alone are always low
      return isScoreComplete(answers) ? 'HeartAttackLowProb' : 'HeartAttackRunScore';
    case Outcomes.HEART_ATTACK_INTERMEDIATE_RISK_HEART_SCORE_ID:
    case Outcomes.HEART_ATTACK_HIGH_RISK_HEART_SCORE_ID:
      return 'HeartAttackNonStemi';
    default:
      return undefined;
  }
}

// Symptoms

/** "None of the above" in the list of other symptoms. */
export const NO_SYMPTOM = 7;

export const asksForSymptom: Asks = ({id, type}, {answers}) => {
  const isCardiac = answerOf(answers, Questions.CARDIAC_CHEST_PAIN)?.answer;
  if (id === Questions.TYPICAL_SYMPTOMS) return isCardiac === true;
  if (id === Questions.OTHER_SYMPTOMS) return isCardiac === false;
  return type !== 'FreeText';
};

const countOf = ({scenario}: StoreState, step: number): number =>
  scenario.custom[ScenarioKeys.COMPLETION_COUNT]?.[step] ?? 0;

/** The pain, one list of symptoms, onset and arrival; and the onset is known at least as an estimate. */
export const areSymptomsComplete = (state: StoreState): boolean =>
  countOf(state, 0) === 4 && isOnsetOver12Hours(state.scenario) !== null;

export const afterOrders = ({scenario}: StoreState) =>
  answerOf(scenario.answers, Questions.LABS_AVAILABLE)?.answer === true
    ? 'HeartAttackStepTwoLabs'
    : 'HeartAttackSteps';

// STEMI or not

/** One finding after another, until one of them decides. What is answered stays in sight. */
export const asksForFinding: Asks = ({id, type}, {answers}) => {
  const [ecg, depression, troponin] = [
    getECGAnswer(answers),
    getSTDepressionAnswer(answers),
    getTroponinElevatedAnswer(answers),
  ];
  switch (id) {
    case Questions.ST_DEPRESSION:
      return ecg === false || depression !== null;
    case Questions.TROPONIN_ELEVATED:
      return depression === false || troponin !== null;
    case Questions.INSTABILITY:
      return depression === true || troponin === true || getStep3ChecklistAnswer(answers) !== null;
    default:
      return type !== 'FreeText';
  }
};

export function areFindingsComplete({scenario: {answers}}: StoreState): boolean {
  if (getECGAnswer(answers) !== false) return getECGAnswer(answers) === true;
  const isChecked = getStep3ChecklistAnswer(answers) !== null;
  if (getSTDepressionAnswer(answers) !== false) return getSTDepressionAnswer(answers) === true && isChecked;
  const troponin = getTroponinElevatedAnswer(answers);
  return troponin === false || (troponin === true && isChecked);
}

export const afterFindings = ({scenario}: StoreState) =>
  isWorkUpNegative(scenario.answers) ? 'HeartAttackStepFive' : 'HeartAttackSteps';

/** Said as soon as a finding is there: the onset decides on the treatment. */
export function onsetNote(state: StoreState): string {
  if (countOf(state, 2) < 1) return '';
  return lateText(state) || 'Chest pain has lasted less than 12 hours.';
}

function lateText({scenario}: StoreState): string {
  const isOver = isOnsetOver12Hours(scenario);
  if (isOver === null) return 'Onset timer not running! Assuming greater than 12 hours for onset.';
  return isOver ? 'Chest pain has lasted more than 12 hours.' : '';
}

// The treatment

/** The clot-dissolving drug comes into question only within 12 hours, and where no catheter is in reach. */
export const afterReach = ({scenario}: StoreState) =>
  getPCIFac120MinAnswer(scenario.answers) === false &&
  (isOnsetOver12Hours(scenario) === false || isFibrinolysisGiven(scenario))
    ? 'HeartAttackFibrCriteria'
    : 'HeartAttackPCIOnly';

/** The 12 hours may have passed since the page was opened, or the onset be in doubt. */
export const isForFibrinolysis = ({scenario}: StoreState): boolean =>
  isOnsetOver12Hours(scenario) === false && areCriteriaMet(scenario.answers);

/** What was corrected later speaks against the drug, or for the catheter, and nobody gave the drug yet. */
export const isOverruled = ({answers}: Pick<Scenario, 'answers'>): boolean =>
  checkForOutcome(STEP_FOUR_OUTCOME, Outcomes.HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID, answers) &&
  !isFibrinolysisGiven({answers}) &&
  !(
    checkForOutcome(STEP_THREE_OUTCOME, Outcomes.HEART_ATTACK_STEMI_OUTCOME_ID, answers) &&
    checkForOutcome(STEP_THREE_SECONDARY_OUTCOME, null, answers) &&
    areCriteriaMet(answers)
  );

export const NO_RELATIVE_EXCLUSION = 14;

export function relativeNote({scenario: {answers}}: StoreState): string {
  const first = answerOf(answers, Questions.FIBRINOLYSIS_RELATIVE)?.selectedIndexes?.[0];
  return first === undefined || first === NO_RELATIVE_EXCLUSION ? '' : 'Relative Exclusions Present';
}

/** For the pages that lead to the drug, until it is given. */
export const lateNote = (state: StoreState): string =>
  isFibrinolysisGiven(state.scenario) ? '' : lateText(state);

/** The same with the findings. Another device may record them while the page of the drug is open. */
export const againstGiving = (state: StoreState): string =>
  isFibrinolysisGiven(state.scenario)
    ? ''
    : [lateText(state), findingsAgainstFibrinolysis(state.scenario)].filter(Boolean).join('\n');

/** "None are present" in the list of signs of instability. */
export const STABLE = 5;

export function isUnstable({answers}: Pick<Scenario, 'answers'>): boolean {
  const first = getStep3ChecklistAnswer(answers)?.[0];
  return first !== undefined && first !== STABLE;
}

// The HEART score

/** The troponin level may follow. */
const SCORED = [55110, 55120, 55130, 55141];
export const isNeededForScore: Asks = ({id}) => SCORED.includes(id);
export const isScoreComplete = (answers: ScenarioAnswers): boolean =>
  SCORED.every((id) => answerOf(answers, id) !== undefined);

export function riskNote({scenario}: StoreState): string {
  const risk = answerOf(scenario.answers, STEP_FIVE_OUTCOME);
  return risk ? outcomeIdToString(risk.id) : 'Not computed.  Complete Heart Score.';
}

/** Nothing was found, but the risk is high enough to treat the patient like one with a NON-STEMI. */
export const isRiskWithoutFindings = ({answers}: Pick<Scenario, 'answers'>): boolean =>
  isWorkUpNegative(answers) &&
  [
    Outcomes.HEART_ATTACK_HIGH_RISK_HEART_SCORE_ID,
    Outcomes.HEART_ATTACK_INTERMEDIATE_RISK_HEART_SCORE_ID,
  ].some((risk) => checkForOutcome(STEP_FIVE_OUTCOME, risk, answers));
