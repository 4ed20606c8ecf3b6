/** Who may get the clot-dissolving drug, and what the screens of a stroke ask on the way to that. */
import {getQuestionComponentAnswer} from '@/questiontypes/operations';
import {answerCriteria} from '@/questiontypes/operations/criteria';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {outcomeIdToString, Outcomes} from '@/scenariomodel/outcomes';
import {
  againstOrder,
  againstTpa,
  criteriaAgainst,
  isFollowedUp,
  isFollowUp,
  isThirdHourOver,
  isTooLate,
  isTpaOrdered,
  lastNormalTime,
  resultsAgainst,
} from '@/scenariomodel/strokeDrug';
import {PRE_TREATMENT, strokeScale} from '@/scenariomodel/strokeScale';
import type {QuestionDefinition, Scenario, ScenarioCustom} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

export type StrokeEvent = Pick<Scenario, 'answers' | 'custom' | 'steps'>;

const {
  PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID: NO_CANDIDATE,
  PATIENT_IS_AN_IV_TPA_CANDIDATE_ID: CANDIDATE,
  CONSIDER_IV_TPA_ID: CONSIDER,
} = Outcomes;

export const [SYMPTOMS, ORDERS, TREATMENT, POST_TREATMENT] = [0, 2, 3, 4] as const;
/** The pages of the treatment step. Questions of the first two have a number, those of results a list of pages. */
export const Pages = {OPTIONS: 0, ELIGIBILITY: 1, CONSIDER: 2, CANDIDATE: 3, NO_CANDIDATE: 4} as const;

const treatmentQuestions = ({steps}: StrokeEvent) => steps[TREATMENT]?.questions ?? [];

export const isOnPage = (page: number, {PageIndex}: QuestionDefinition): boolean =>
  Array.isArray(PageIndex) ? PageIndex.includes(page) : PageIndex === page;

/** Yes, no, or nothing while unanswered; criteria are met or not. */
const verdictOn = ({answers}: StrokeEvent, question: QuestionDefinition | undefined): unknown =>
  question && answerOf(answers, question.id)?.answer;

// The first step

/** Three symptoms are asked of everybody; others only where none of them is there. */
export function asksOtherSymptoms(event: StrokeEvent): boolean {
  const symptoms = event.steps[SYMPTOMS]?.questions.slice(0, 3) ?? [];
  return symptoms.length === 3 && symptoms.every((symptom) => verdictOn(event, symptom) === false);
}

/** They go with the question for them. */
export const outdatedSymptoms = (event: StrokeEvent): QuestionDefinition[] =>
  asksOtherSymptoms(event)
    ? []
    : (event.steps[SYMPTOMS]?.questions ?? []).filter(
        ({id, name}) => name === 'OtherSymptoms' && answerOf(event.answers, id),
      );

export const asksInFirstStep = (question: QuestionDefinition, event: StrokeEvent): boolean =>
  question.name === 'OtherSymptoms'
    ? asksOtherSymptoms(event)
    : ['boolean', 'boolSelectTime', 'boolSelectTimeWithOption'].includes(question.type);

// The treatment step

export const IN_PROGRESS = 'Treatment in progress';
export const WAITS_FOR_LAST_NORMAL = 'Waiting on Last Known Normal';

/** What the list of steps says of the treatment. What speaks against a drug that was ordered stands below. */
export function treatmentNote(event: StrokeEvent): {text: string; isWarning: boolean} {
  const {answers, custom} = event;
  const first = isTpaOrdered(event) ? undefined : answerOf(answers, ScenarioKeys.STEP_ONE_OUTCOME);
  if (first) {
    const text = first.id === NO_CANDIDATE ? 'Not an IV TPA Candidate' : outcomeIdToString(first.id);
    return {text: text.toUpperCase(), isWarning: true};
  }
  const decision = answerOf(answers, ScenarioKeys.STEP_FOUR_OUTCOME);
  if (decision) {
    const text = [outcomeIdToString(decision.id), againstOrder(event)].filter(Boolean).join('\n');
    return {text, isWarning: true};
  }
  const stored = String(custom[ScenarioKeys.TREATMENT_MESSAGE] ?? '');
  const message = stored === WAITS_FOR_LAST_NORMAL && lastNormalTime(answers) ? IN_PROGRESS : stored;
  return {text: message.toUpperCase(), isWarning: message === WAITS_FOR_LAST_NORMAL};
}

const decisionOf = ({answers}: StrokeEvent): number | undefined =>
  answerOf(answers, ScenarioKeys.STEP_FOUR_OUTCOME)?.id;

/** Nobody knows when the stroke began, or it began too long ago. Who got the drug isn't warned any more. */
export const isRuledOut = (event: StrokeEvent): boolean => !isTpaOrdered(event) && isTooLate(event);

/** The page for who may get the drug is open, and says so no longer. */
export const isNoCandidate = (event: StrokeEvent): boolean =>
  !isTpaOrdered(event) &&
  (isTooLate(event) || decisionOf(event) === NO_CANDIDATE || againstTpa(event) !== '');

export const asksAsOption = (question: QuestionDefinition): boolean =>
  question.PageIndex === Pages.OPTIONS && question.type !== 'FreeText';

const questionBefore = (event: StrokeEvent, question: QuestionDefinition) => {
  const questions = treatmentQuestions(event);
  return questions[questions.indexOf(question) - 1];
};

/** Notes have a screen of their own. */
export function asksForEligibility(question: QuestionDefinition, event: StrokeEvent): boolean {
  if (question.PageIndex !== Pages.ELIGIBILITY || question.type === 'FreeText') return false;
  if (question.name === 'AlternateDiagnosis') return Boolean(event.custom[ScenarioKeys.ISCHEMIC_FREE_TEXT]);
  return isFollowedUp(question, event.steps[TREATMENT]!, event.answers);
}

type Asks = (question: QuestionDefinition, event: StrokeEvent) => boolean;

const isComplete = (event: StrokeEvent, awaits: Asks): boolean =>
  treatmentQuestions(event).every(
    (question) => !awaits(question, event) || answerOf(event.answers, question.id) !== undefined,
  );

export const areOptionsComplete = (event: StrokeEvent): boolean => isComplete(event, asksAsOption);

export const awaitsForEligibility: Asks = (question, event) =>
  asksForEligibility(question, event) &&
  !['NeurologistConsult', 'AlternateDiagnosis'].includes(question.name);

export const isEligibilityComplete = (event: StrokeEvent): boolean => isComplete(event, awaitsForEligibility);

const RELATIVE_CRITERIA = 'RealtiveExclusionCriteria';

/** What the decision rests on. A hospital may ask more on the same page. */
const DECIDING = [
  'StrokeLastedLessThan',
  'StrokeLastedBetween',
  'InclusionCriteria',
  'ExclusionCriteria',
  RELATIVE_CRITERIA,
];
const decidesEligibility: Asks = (question, event) =>
  DECIDING.includes(question.name) && asksForEligibility(question, event);

/** Whether an input leaves the decision on the treatment open, or opens it again. An order stays. */
export function reopensDecision(question: QuestionDefinition, value: unknown, event: StrokeEvent): boolean {
  const decides = asksAsOption(question) ? asksAsOption : decidesEligibility;
  if (isTpaOrdered(event) || !decides(question, event)) return false;
  return !getQuestionComponentAnswer(question, value) || !isComplete(event, decides);
}

/** The time window that was answered isn't the one of the first step, which may have been corrected since. */
const contradictsTime = (question: QuestionDefinition, event: StrokeEvent): boolean =>
  verdictOn(event, question) === isTooLate(event);

/** What the times contradict of an answer on eligibility. */
export function timeWarning(question: QuestionDefinition, event: StrokeEvent, now: Date): string | undefined {
  if (!asksForEligibility(question, event)) return undefined;
  if (question.name === 'StrokeLastedLessThan' && contradictsTime(question, event))
    return question.warningText;
  return isFollowUp(question) && !isTpaOrdered(event) && isThirdHourOver(event, now)
    ? questionBefore(event, question)?.warningText
    : undefined;
}

/** The same for the pages of those who may get the drug, where the question isn't in sight. */
export function thirdHourNote(event: StrokeEvent, now: Date): string {
  const question = treatmentQuestions(event).find(isFollowUp);
  const warning = question && timeWarning(question, event, now);
  return warning ? `${question.text} No.\n${warning}` : '';
}

/** From this place on, the options of a laboratory value say that it isn't known yet. */
const FIRST_PENDING = 2;

/** The flags that an answer of the treatment step sets. */
export function flagsOfAnswer(
  question: QuestionDefinition,
  value: unknown,
  event: StrokeEvent,
): ScenarioCustom {
  switch (question.name) {
    case 'StrokeLastedLessThan': {
      const questions = treatmentQuestions(event);
      const isLate = verdictOn(event, questions[questions.indexOf(question) + 1]) === true;
      return {
        showTimeContradictWarning: value === isTooLate(event),
        // a yes that was given earlier counts again
        showAdditionalRelativeOptions: value === true && isLate,
      };
    }
    case 'StrokeLastedBetween':
      return {showAdditionalRelativeOptions: value === true};
    case 'InclusionCriteria':
      return {ischemicFreeText: !(Array.isArray(value) && value.includes(0))};
    case 'PlateletCount':
      return {plateletWarning: Number(value) >= FIRST_PENDING};
    case 'INR':
      return {inrWarning: Number(value) >= FIRST_PENDING};
    case RELATIVE_CRITERIA:
      return {relativeWarning: answerCriteria(question, value as number[])?.answer === false};
    default:
      return {};
  }
}

/**
 * From the third hour on, further criteria speak against the drug. "None of the above" that was said before they stood
 * in the list doesn't count for them.
 */
export const criteriaToAskAgain = (
  answered: QuestionDefinition,
  value: unknown,
  event: StrokeEvent,
): QuestionDefinition | undefined =>
  isFollowUp(answered) &&
  value === true &&
  !event.custom[ScenarioKeys.SHOW_ADDITIONAL_RELATIVE_OPTIONS] &&
  !isTpaOrdered(event)
    ? treatmentQuestions(event).find(
        (question) => question.name === RELATIVE_CRITERIA && verdictOn(event, question) === true,
      )
    : undefined;

/** Where "Continue" leads, and what is recorded on the way. */
export interface Decision {
  opens: 'StrokeSteps' | 'IVTPA' | 'NonIVTPA' | 'IVTPAconsider' | 'IVTPAcandidate';
  /** The outcome of the treatment step; without one it stays as it is. */
  outcome?: number;
  /** A patient who may get the drug was found just now. */
  tellsTeam?: boolean;
  /** The decision waits for the time at which the patient was last well. */
  waits?: boolean;
}

/** A laboratory value or a criterion that was corrected later speaks against the drug, which nobody ordered yet. */
export const isOverruled = (event: StrokeEvent): boolean => isCandidate(event) && isExcluded(event);

export const isCandidate = (event: StrokeEvent) =>
  decisionOf(event) === CANDIDATE || decisionOf(event) === CONSIDER;

const isExcluded = (event: StrokeEvent): boolean =>
  !isTpaOrdered(event) && [...resultsAgainst(event), ...criteriaAgainst(event)].length > 0;

/** What was corrected later speaks against a decision on the drug, which nobody ordered yet: for it, or not for it. */
export const isOutdated = (event: StrokeEvent): boolean =>
  isOverruled(event) || (decisionOf(event) === NO_CANDIDATE && !isTpaOrdered(event) && !isExcluded(event));

export function afterOptions(event: StrokeEvent): Decision {
  if (isRuledOut(event)) return {opens: 'NonIVTPA'};
  if (resultsAgainst(event).length && !isTpaOrdered(event)) return {opens: 'NonIVTPA', outcome: NO_CANDIDATE};
  return {opens: 'IVTPA'};
}

/** From this many points on, the drug is given; below, it is considered. */
const SEVERE = 5;
export const byScale = (event: StrokeEvent) =>
  strokeScale(event, PRE_TREATMENT) < SEVERE ? CONSIDER : CANDIDATE;

export function afterEligibility(event: StrokeEvent): Decision {
  if (isRuledOut(event)) return {opens: 'NonIVTPA'};
  if (isExcluded(event)) return {opens: 'NonIVTPA', outcome: NO_CANDIDATE};

  // a yes without its time is no answer: the limits of the drug count from that time
  const lastNormal = answerOf(event.answers, Questions.STROKE_LAST_NORMAL);
  if (!lastNormal || (lastNormal.answer && !lastNormal.SelectionText))
    return {opens: 'StrokeSteps', waits: true};

  const outcome = byScale(event);
  const opens = outcome === CONSIDER ? 'IVTPAconsider' : 'IVTPAcandidate';
  return {opens, outcome, tellsTeam: !isCandidate(event)};
}

/** The new outcome, if any, once the drug was ordered or the order taken back: what speaks against it counts again. */
export function afterOrder(event: StrokeEvent): number | undefined {
  if (!isTpaOrdered(event)) return isOverruled(event) ? NO_CANDIDATE : undefined;
  return isCandidate(event) ? undefined : byScale(event);
}
