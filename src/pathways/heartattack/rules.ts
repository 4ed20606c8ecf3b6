/** What the answers of a heart-attack event say, and the outcomes that follow from them. */
import {renderAnswerScore} from '@/questiontypes/operations';
import {endOfFibrinolysis, isFibrinolysisGiven} from '@/scenariomodel/fibrinolysis';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import type {
  OutcomeChange,
  OutcomeKey,
  QuestionDefinition,
  Scenario,
  ScenarioAnswers,
} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

const {
  HEART_ATTACK_STEMI_OUTCOME_ID: STEMI,
  HEART_ATTACK_NON_STEMI_OUTCOME_ID: NON_STEMI,
  HEART_ATTACK_PCI_ONLY_ID: PCI_ONLY,
} = Outcomes;

/** Yes, no, or null while unanswered. */
const yesNoOf =
  (question: number) =>
  (answers: ScenarioAnswers): boolean | null =>
    answerOf(answers, question)?.answer ?? null;

/** ST elevation, or a new left bundle branch block. */
export const getECGAnswer = yesNoOf(Questions.ST_ELEVATION);
export const getSTDepressionAnswer = yesNoOf(Questions.ST_DEPRESSION);
export const getTroponinElevatedAnswer = yesNoOf(Questions.TROPONIN_ELEVATED);
export const getPCIFac120MinAnswer = yesNoOf(Questions.PCI_WITHIN_REACH);

/** The chosen signs of instability, by their place in the list. */
export const getStep3ChecklistAnswer = (answers: ScenarioAnswers): number[] | null =>
  answerOf(answers, Questions.INSTABILITY)?.selectedIndexes ?? null;

/** Null asks whether there is no outcome yet. */
export function checkForOutcome(
  key: OutcomeKey,
  outcomeId: number | null,
  answers: ScenarioAnswers,
): boolean {
  const stored = answerOf(answers, key);
  return outcomeId === null ? !stored : stored?.id === outcomeId;
}

/**
 * Whether the onset lies 12 hours back. An estimate of less than that is true when it is entered, and "unknown" counts as
 * more. Null while nobody knows the onset, not even as an estimate.
 */
export function isOnsetOver12Hours({answers}: Pick<Scenario, 'answers'>, now = new Date()): boolean | null {
  const end = endOfFibrinolysis(answers);
  if (end) return end <= now;
  const chosen = answerOf(answers, Questions.HEART_ATTACK_ONSET)?.selectedIndex ?? -1;
  return chosen < 0 ? null : chosen > 0;
}

/** Every finding of the third step was answered with no: the HEART score decides. */
export const isWorkUpNegative = (answers: ScenarioAnswers): boolean =>
  [getECGAnswer, getSTDepressionAnswer, getTroponinElevatedAnswer].every((get) => get(answers) === false);

const CRITERIA = [Questions.FIBRINOLYSIS_INCLUSION, Questions.FIBRINOLYSIS_EXCLUSION] as const;

export const areCriteriaComplete = (answers: ScenarioAnswers): boolean =>
  [...CRITERIA, Questions.FIBRINOLYSIS_RELATIVE].every((id) => answerOf(answers, id) !== undefined);

/** Relative contraindications warn, and decide nothing. */
export const areCriteriaMet = (answers: ScenarioAnswers): boolean =>
  CRITERIA.every((id) => answerOf(answers, id)?.answer === true);

/** After 12 hours, where a catheter is in reach, and where the criteria speak against the clot-dissolving drug. */
const isForCatheter = (answers: ScenarioAnswers, isOver12Hours: boolean | null): boolean =>
  !isFibrinolysisGiven({answers}) &&
  (isOver12Hours === true ||
    getPCIFac120MinAnswer(answers) === true ||
    (areCriteriaComplete(answers) && !areCriteriaMet(answers)));

/** What the findings of the third step come to. All of them no leaves the decision to the HEART score. */
export function findingsOutcomes(answers: ScenarioAnswers, isOver12Hours: boolean | null): OutcomeChange[] {
  const isStemi = getECGAnswer(answers) === true;
  const isNonStemi =
    getECGAnswer(answers) === false &&
    (getSTDepressionAnswer(answers) === true ||
      (getSTDepressionAnswer(answers) === false && getTroponinElevatedAnswer(answers) === true));
  return [
    [ScenarioKeys.STEP_THREE_OUTCOME, isStemi ? STEMI : isNonStemi ? NON_STEMI : null],
    [
      ScenarioKeys.STEP_THREE_SECONDARY_OUTCOME,
      isStemi && isForCatheter(answers, isOver12Hours) ? PCI_ONLY : null,
    ],
  ];
}

/** Whether a STEMI is left to the catheter, if that has changed. Other outcomes may have been decided since. */
export function catheterOutcome(answers: ScenarioAnswers, isOver12Hours: boolean | null): OutcomeChange[] {
  if (isFibrinolysisGiven({answers}) || !checkForOutcome(ScenarioKeys.STEP_THREE_OUTCOME, STEMI, answers))
    return [];
  const secondary = ScenarioKeys.STEP_THREE_SECONDARY_OUTCOME;
  const isNeeded = isForCatheter(answers, isOver12Hours);
  return isNeeded === checkForOutcome(secondary, PCI_ONLY, answers)
    ? []
    : [[secondary, isNeeded ? PCI_ONLY : null]];
}

export const SCORE = 4; // the place of the fifth step

/** The sum over the questions of the HEART score. Each risk factor counts. */
export function heartScore(questions: readonly QuestionDefinition[], answers: ScenarioAnswers): number {
  const scores = questions.map((question): number => {
    const record = answerOf(answers, question.id);
    if (question.type === 'dropDownCounter') return question.options?.[record?.selectedIndex]?.score ?? 0;
    return question.type === 'MultiSelectDropDownModal' ? (renderAnswerScore(question, record) ?? 0) : 0;
  });
  return scores.reduce((sum, score) => sum + score, 0);
}

/** A list after a press on it, with one entry that excludes the others. The newest entry stands last. */
export function withExclusive(exclusive: number, positions: readonly number[]): readonly number[] {
  if (positions.length > 1 && positions[0] === exclusive) return positions.slice(1);
  return positions.includes(exclusive) ? [exclusive] : positions;
}

/** A score that is corrected to low takes back the NON-STEMI that it had made of a patient without findings. */
export const isClearedByScore = (risk: number, answers: ScenarioAnswers): boolean =>
  risk === Outcomes.HEART_ATTACK_LOW_RISK_HEART_SCORE_ID &&
  isWorkUpNegative(answers) &&
  checkForOutcome(ScenarioKeys.STEP_THREE_OUTCOME, NON_STEMI, answers);

export function riskOf(score: number): number {
  if (score <= 3) return Outcomes.HEART_ATTACK_LOW_RISK_HEART_SCORE_ID;
  return score <= 6
    ? Outcomes.HEART_ATTACK_INTERMEDIATE_RISK_HEART_SCORE_ID
    : Outcomes.HEART_ATTACK_HIGH_RISK_HEART_SCORE_ID;
}
