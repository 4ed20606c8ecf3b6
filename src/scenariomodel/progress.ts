/** How far the steps of a pathway are: counted anew after every answer and every outcome. */
import {listOf} from '@/questiontypes/operations/options';

import {CareScenarioIds} from './constants';
import {orderOf} from './heartAttackOrders';
import {ScenarioKeys, StepButtonState} from './keys';
import {Outcomes} from './outcomes';
import {entryByHand} from './sepsisOrders';
import {isTpaOrdered} from './strokeDrug';
import type {OutcomeKey, QuestionDefinition, Scenario, ScenarioCustom} from './types';
import {answerOf, checkAnswers, type AnswerPattern} from './utils';

/**
 * The code for stroke tests a state for being falsy, so LOCKED has to remain 0.
 */
const {LOCKED, OPEN, IN_PROGRESS, COMPLETE} = StepButtonState;
const [FIRST, SECOND, THIRD, FOURTH, FIFTH] = [0, 1, 2, 3, 4];

/** Counts nowhere: it is asked on several pages. */
const NEVER_COUNTED = 5106;

/**
 * `counts` and `states` go by the position of the step. The functions for sepsis and stroke write
 * into this object instead of returning one, and `flags` holds just what is to be laid over the
 * flags of the event.
 */
interface StepProgress {
  counts: number[];
  states: number[];
  /** Flags of the event that follow from the answers. */
  flags: ScenarioCustom;
  /** Outcomes that no longer hold. */
  outcomesToClear: OutcomeKey[];
}

/** Null for a code, which has no steps to complete. */
export function stepProgress(event: Scenario): StepProgress | null {
  if (event.typeId === CareScenarioIds.CODEBLUEID) return null;

  // Both lists are copied, because they are written to below and the event must stay as it was.
  // They start from the stored values, since a step without answers keeps its state in the loop.
  const progress: StepProgress = {
    counts: [...listOf<number>(event.custom[ScenarioKeys.COMPLETION_COUNT])],
    states: [...listOf<number>(event.custom[ScenarioKeys.BUTTON_STATE])],
    flags: {},
    outcomesToClear: [],
  };

  // Where the record system has vitals, the clock starts by itself.
  const clockRunsAlone = Object.values(event.custom.vitals ?? {}).some((reading) => reading?.vitals_type_id);

  event.steps.forEach((step, index) => {
    // With vitals from a record system, an answer to 'TimeZeroTimer' as the sole one of its step
    // gives a count of 0.
    const count = step.questions.filter(
      (question) =>
        question.id !== NEVER_COUNTED &&
        !(clockRunsAlone && question.name === 'TimeZeroTimer') &&
        isAnswered(event, question),
    ).length;
    progress.counts[index] = count;
    // This is provisional. A step without a maximum can't become complete here, and the functions
    // below may overrule the result: eight of eight answers for a NON-STEMI give COMPLETE here and
    // IN_PROGRESS in the end.
    if (step.maxCompletionCount && count >= step.maxCompletionCount) progress.states[index] = COMPLETE;
    else if (count > 0) progress.states[index] = IN_PROGRESS;
  });

  // Runs after the loop because the rules of each pathway read the finished counts.
  switch (event.typeId) {
    case CareScenarioIds.SEPSISID:
    case CareScenarioIds.SEPSISEMRID:
      sepsis(event, progress);
      break;
    case CareScenarioIds.STROKEID:
      stroke(event, progress);
      break;
    case CareScenarioIds.HEARTATTACKID:
      progress.states[FOURTH] = heartAttackTreatment(
        event,
        // the number of answers alone doesn't complete it
        progress.counts[FOURTH] ? IN_PROGRESS : progress.states[FOURTH],
      );
      break;
  }
  return progress;
}

/** The event with its steps counted anew, and without outcomes that no longer hold. */
export function withProgress(event: Scenario): Scenario {
  // An event without steps, or a code, comes back as the same object.
  const found = event.steps.length ? stepProgress(event) : null;
  if (!found) return event;
  const {counts, states, flags, outcomesToClear} = found;
  // Outcomes to clear are set to null, which reads as unanswered, and their keys stay. Counts and
  // states come after the flags and replace the stored lists. The given event isn't changed.
  return {
    ...event,
    answers: {...event.answers, ...Object.fromEntries(outcomesToClear.map((key) => [key, null]))},
    custom: {
      ...event.custom,
      ...flags,
      [ScenarioKeys.COMPLETION_COUNT]: counts,
      [ScenarioKeys.BUTTON_STATE]: states,
    },
  };
}

const isAnswered = (event: Scenario, question: QuestionDefinition) =>
  answerOf(event.answers, question.id) !== undefined;

/**
 * A missing outcome becomes the pending id, so callers can compare ids without handling undefined.
 */
const outcomeId = (event: Scenario, key: OutcomeKey): number =>
  answerOf(event.answers, key)?.id ?? Outcomes.OUTCOME_PENDING_ID;

function sepsis(event: Scenario, {counts, states, flags, outcomesToClear}: StepProgress): void {
  if (!event.steps.length) return;
  const facts = sepsisFacts(event);
  // Set just when it differs from the stored flag, in both directions: it goes back to false once
  // an answer is taken away.
  if (facts.nonSevereDone !== event.custom[ScenarioKeys.NONSEVERE_SEPSIS_COMPLETED])
    flags.nonSevereSepsisCompleted = facts.nonSevereDone;

  // the number of answers alone completes no step of a sepsis
  states.forEach((_, step) => {
    // Also takes back a COMPLETE from earlier, so a step with answers has to earn it anew from the
    // rules below.
    if (counts[step]! > 0) states[step] = IN_PROGRESS;
  });
  // If the timer alone was answered, the count can be 0 although time zero is known. The stored
  // state then stays; without time zero the step goes back to OPEN.
  if (event.typeId === CareScenarioIds.SEPSISEMRID && !counts[SECOND] && !facts.timeZero)
    states[SECOND] = OPEN;

  const maxCounts = event.custom[ScenarioKeys.MAX_COMPLETION_COUNT] ?? [];
  // The functions stand in the order of the steps. Each sees the shared facts and the state of its
  // own step, not what the others decided. Without a maximum a step is never full.
  [sirsStep, infectionStep, severityStep, treatmentStep].forEach((stateOf, step) => {
    const isFull = counts[step]! >= (maxCounts[step] ?? Infinity);
    const state = stateOf(facts, states[step], isFull);
    if (state !== undefined) states[step] = state;
  });

  const has = (key: OutcomeKey) => answerOf(event.answers, key) !== undefined;
  const later = [ScenarioKeys.STEP_THREE_OUTCOME, ScenarioKeys.STEP_FOUR_OUTCOME];
  // Without SIRS the outcomes of steps two to four fall, without an infection those of three and
  // four. Keys that have no outcome are left out of the list.
  if (facts.noSirs) outcomesToClear.push(...[ScenarioKeys.STEP_TWO_OUTCOME, ...later].filter(has));
  else if (facts.noInfection) outcomesToClear.push(...later.filter(has));
}

/** What the steps of a sepsis depend on. */
function sepsisFacts(event: Scenario) {
  const {custom, answers} = event;
  const [sirs, infection, severity] = [
    outcomeId(event, ScenarioKeys.STEP_ONE_OUTCOME),
    outcomeId(event, ScenarioKeys.STEP_TWO_OUTCOME),
    outcomeId(event, ScenarioKeys.STEP_THREE_OUTCOME),
  ];
  // Looks on page 1 of the second step only, and the page must be a plain number. If the step is
  // missing, the answer is false.
  const isInfectionAnswered = (name: string) =>
    event.steps[SECOND]?.questions.some(
      (question) => question.pageIndex === 1 && question.name === name && isAnswered(event, question),
    ) ?? false;
  // Works in two directions: it keeps the SIRS step from completing, and it lets the lactate count
  // as dealt with.
  const labsUnavailable = Boolean(custom[ScenarioKeys.LABS_UNAVAILABLE]);
  const lactateUnavailable = Boolean(custom[ScenarioKeys.LAC_LEVEL_UNAVAILABLE]);
  const [signs, treatment] = severityPages(event);
  const has = (key: OutcomeKey) => answerOf(answers, key) !== undefined;
  return {
    isSirsDecided: sirs !== Outcomes.OUTCOME_PENDING_ID,
    noSirs: sirs === Outcomes.PATIENT_DOES_NOT_HAVE_SIRS_ID,
    isInfectionDecided: infection !== Outcomes.OUTCOME_PENDING_ID,
    hasSepsis: infection === Outcomes.PATIENT_HAS_SEPSIS_ID,
    noInfection: infection === Outcomes.PATIENT_HAS_NON_INFECTIOUS_SIRS_ID,
    isSevere:
      severity === Outcomes.PATIENT_HAS_SEPTIC_SHOCK_ID || severity === Outcomes.PATIENT_HAS_SEVERE_SEPSIS_ID,
    isNonSevere: severity === Outcomes.PATIENT_HAS_NON_SEVERE_SEPSIS_ID,
    labsAwaited: Boolean(custom[ScenarioKeys.WBC_RESULTS_PENDING]) || labsUnavailable,
    lactateKnown:
      Boolean(custom[ScenarioKeys.LACTATE_ORDERED]) ||
      isInfectionAnswered('DrawSTATLactate') ||
      labsUnavailable,
    lactateUnavailable,
    timeZero: isInfectionAnswered('TimeZeroTimer'),
    signsDone: signs === 2 && !lactateUnavailable,
    nonSevereDone: signs === 2 && treatment === 2 && !lactateUnavailable,
    bundlesDone:
      has(ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME) &&
      has(ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME),
  };
}

/** The state of a step after an answer. `isFull`: as many answers as the step can have. */
type SepsisStep = (
  facts: ReturnType<typeof sepsisFacts>,
  before: number | undefined,
  isFull: boolean,
) => number | undefined;

/**
 * No SIRS completes the step even after one answer. Otherwise it takes an outcome, the full number
 * of answers and no laboratory values still awaited: four of four answers with white cells pending
 * stay in progress.
 */
const sirsStep: SepsisStep = ({noSirs, isSirsDecided, labsAwaited}, before, isFull) =>
  noSirs || (isSirsDecided && isFull && !labsAwaited) ? COMPLETE : before;

const infectionStep: SepsisStep = (facts, before) => {
  const {noSirs, noInfection, hasSepsis, isInfectionDecided, lactateKnown, lactateUnavailable, timeZero} =
    facts;
  // The order matters: a sepsis is settled in the next line, so the last one is reached by the
  // other outcomes and by none. When there is no SIRS, a finding of no infection doesn't complete
  // the step.
  if (noInfection && !noSirs) return COMPLETE;
  if (hasSepsis) return lactateKnown && timeZero && !lactateUnavailable ? COMPLETE : IN_PROGRESS;
  return isInfectionDecided && !lactateKnown ? IN_PROGRESS : before;
};

const severityStep: SepsisStep = (facts, before, isFull) => {
  const {noInfection, isSevere, signsDone, isNonSevere, nonSevereDone} = facts;
  if (noInfection) return LOCKED;
  // Being full isn't enough: a non-severe sepsis also needs both treatments. With 21, 22 and 23
  // answered the maximum of 2 is passed, but one treatment is open and the step stays in progress.
  if (isFull && ((isSevere && signsDone) || (isNonSevere && nonSevereDone))) return COMPLETE;
  return before === LOCKED ? OPEN : before;
};

/** The bundles are for severe sepsis and shock, and count from time zero. */
const treatmentStep: SepsisStep = (facts, before) => {
  const {noInfection, isNonSevere, bundlesDone, isSevere, timeZero, lactateKnown, lactateUnavailable} = facts;
  // Stands before the bundles, so a non-severe sepsis stays locked even when both bundle outcomes
  // are there.
  if (noInfection || isNonSevere) return LOCKED;
  if (bundlesDone) return COMPLETE;
  // An unavailable lactate is enough to begin treatment, although it keeps the infection step from
  // completing.
  const mayBegin = isSevere && timeZero && (lactateKnown || lactateUnavailable);
  return before === LOCKED && mayBegin ? OPEN : before;
};

/** How much of the severity step's two pages is done: the signs of severity, and the first treatment. */
function severityPages(event: Scenario): [signs: number, treatment: number] {
  const questions = event.steps[THIRD]?.questions ?? [];
  const onPage = (page: number) => questions.filter((question) => question.pageIndex === page);
  const answered = (question: QuestionDefinition) => isAnswered(event, question);

  if (event.typeId === CareScenarioIds.SEPSISID)
    return [
      onPage(0)
        .filter(({type}) => type === 'boolean' || type === 'triQuestion')
        .filter(answered).length,
      onPage(1).filter((question) => entryByHand(event, question)).length,
    ];

  // With a record system at hand the treatment is what that system knows of its orders.
  const order = (question: QuestionDefinition) => answerOf(event.custom.vitals, question.id);
  // Cultures count as soon as there is an entry for the order, the antibiotic only once it is
  // marked as administered. A question that was also entered by hand still counts once.
  return [
    onPage(0)
      .filter(({type}) => type === 'booleanEMRCalc' || type === 'triQuestionLac')
      .filter(answered).length,
    onPage(1).filter(
      (question) =>
        entryByHand(event, question) ||
        (question.name === 'ObtainCultures' && order(question)) ||
        (question.name === 'AntobioticTherapy' && order(question)?.administered),
    ).length,
  ];
}

function stroke(event: Scenario, {counts, states, flags}: StepProgress): void {
  // One answer in each of the first three steps is enough. Only a locked step is opened, so
  // treatment already in progress keeps its state.
  if ([FIRST, SECOND, THIRD].every((index) => counts[index]! >= 1)) {
    if (states[FOURTH] === LOCKED) states[FOURTH] = OPEN;
    if (states[FIFTH] === LOCKED) states[FIFTH] = OPEN;
  }
  if (!states[FOURTH]) return;

  const page = strokeTreatmentPage(event);
  if (page) {
    // Only questions whose `PageIndex` is a list are looked at. If none of them is unanswered, the
    // page counts as done, also when it has no such questions.
    const open = event.steps[FOURTH]?.questions.some(
      (question) =>
        Array.isArray(question.PageIndex) &&
        question.PageIndex.includes(page) &&
        question.name !== 'TertiaryCareModal' &&
        !isAnswered(event, question),
    );
    if (!open) states[FOURTH] = COMPLETE;
    return;
  }

  // Without a decision there is no page to finish, so a COMPLETE from the count or from earlier is
  // taken back. The message is set just once, while the flag is still empty.
  if (states[FOURTH] === COMPLETE) states[FOURTH] = IN_PROGRESS;
  if (states[FOURTH] === IN_PROGRESS && !event.custom[ScenarioKeys.TREATMENT_MESSAGE])
    flags.treatmentMessage = 'Treatment in progress';
}

/**
 * The first match wins: an outcome of step one leads to page 4 whatever step four says, unless the
 * drug is ordered. Undefined means that nothing is decided yet.
 */
function strokeTreatmentPage(event: Scenario): number | undefined {
  const decision = outcomeId(event, ScenarioKeys.STEP_FOUR_OUTCOME);
  // once the drug is ordered, the time that passes changes nothing
  if (answerOf(event.answers, ScenarioKeys.STEP_ONE_OUTCOME) && !isTpaOrdered(event)) return 4;
  if (decision === Outcomes.PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID) return 4;
  if (decision === Outcomes.CONSIDER_IV_TPA_ID) return 2;
  if (decision === Outcomes.PATIENT_IS_AN_IV_TPA_CANDIDATE_ID) return 3;
  return undefined;
}

/**
 * The star asks for an answer without saying which; in the tests a plain true meets it.
 */
const all = (...questions: number[]): AnswerPattern =>
  Object.fromEntries(questions.map((question) => [question, '*']));
const STEMI_ORDERS = all(54110, 54011, 54012, 54013, 54014, 54015);
/**
 * This list and the next are alternatives. Either completes the treatment when all of its orders
 * are answered, but half of one and half of the other don't.
 */
const NON_STEMI_ORDERS = all(54510, 54515, 54520, 54525, 54527);
const NON_STEMI_SECOND_ORDERS = all(54530, 54531, 54532, 54533, 54534, 54535);

const highRisk = {
  [ScenarioKeys.STEP_THREE_OUTCOME]: Outcomes.HEART_ATTACK_NON_STEMI_OUTCOME_ID,
  [ScenarioKeys.STEP_FIVE_OUTCOME]: Outcomes.HEART_ATTACK_HIGH_RISK_HEART_SCORE_ID,
};
/**
 * The score stands after the spread so that it replaces the one for high risk, while the NON-STEMI
 * outcome is kept.
 */
const intermediateRisk = {
  ...highRisk,
  [ScenarioKeys.STEP_FIVE_OUTCOME]: Outcomes.HEART_ATTACK_INTERMEDIATE_RISK_HEART_SCORE_ID,
};
const stemi = {[ScenarioKeys.STEP_THREE_OUTCOME]: Outcomes.HEART_ATTACK_STEMI_OUTCOME_ID};

/** The ways in which the treatment of a heart attack is complete. */
const HEART_ATTACK_TREATED: readonly AnswerPattern[] = [
  {[ScenarioKeys.STEP_THREE_SECONDARY_OUTCOME]: Outcomes.HEART_ATTACK_PCI_ONLY_ID, ...STEMI_ORDERS},
  {...highRisk, ...NON_STEMI_ORDERS},
  {...intermediateRisk, ...NON_STEMI_ORDERS},
  {...highRisk, ...NON_STEMI_SECOND_ORDERS},
  {...intermediateRisk, ...NON_STEMI_SECOND_ORDERS},
  {...stemi, ...STEMI_ORDERS},
];

/**
 * 54013 and 54014 are missing here because one of them is enough, which a pattern of required
 * answers can't express. 54015 isn't needed on this way.
 */
const FIBRINOLYSIS: AnswerPattern = {
  ...stemi,
  [ScenarioKeys.STEP_FOUR_OUTCOME]: Outcomes.HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID,
  ...all(54110, 54011, 54012, 54020),
};

/** With heparin or with Lovenox, given in its place. On the way to a catheter that number stands for a statin. */
const isFibrinolysisDone = ({answers}: Scenario): boolean =>
  checkAnswers(FIBRINOLYSIS, answers) &&
  Boolean(answerOf(answers, 54013) ?? orderOf({id: 54014, name: 'Lovenox'}, answers));

/**
 * Completion is tested before the lock, because PCI only can be complete without an outcome of
 * step three. A former COMPLETE isn't trusted: if no pattern fits any longer and the step has no
 * answers, it falls back to OPEN.
 */
function heartAttackTreatment(event: Scenario, before: number | undefined): number {
  const isTreated = HEART_ATTACK_TREATED.some((pattern) => checkAnswers(pattern, event.answers));
  if (isTreated || isFibrinolysisDone(event)) return COMPLETE;
  if (!answerOf(event.answers, ScenarioKeys.STEP_THREE_OUTCOME)) return LOCKED;
  return before === IN_PROGRESS ? IN_PROGRESS : OPEN;
}
