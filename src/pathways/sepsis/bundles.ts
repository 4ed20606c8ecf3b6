/** Whether the treatment that is due within three and six hours of time zero is complete. */
import {readTime, wholeSeconds} from '@/core/time';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes, SIX_HOUR_BUNDLE_COMPLETE, THREE_HOUR_BUNDLE_COMPLETE} from '@/scenariomodel/outcomes';
import {entryByHand, isBolusGiven} from '@/scenariomodel/sepsisOrders';
import type {OutcomeKey, QuestionDefinition, ScenarioCustom} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import type {Decision} from '../decision';
import {changedOutcome, isAnswered, outcomeOf, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {VERY_HIGH} from './severity';

const {
  STEP_THREE_OUTCOME,
  STEP_FOUR_OUTCOME,
  THREE_HOUR_BUNDLE_COMPLETE_OUTCOME: THREE_HOURS,
  SIX_HOUR_BUNDLE_COMPLETE_OUTCOME: SIX_HOURS,
} = ScenarioKeys;
const SHOCK = Outcomes.PATIENT_HAS_SEPTIC_SHOCK_ID;

/** At the evaluation of severity. */
export const wasShock = ({custom}: SepsisEvent): boolean =>
  Boolean(custom[ScenarioKeys.VERY_HIGH_LACTATE] || custom[ScenarioKeys.HYPOTENSION]);

/** A patient in shock gets a bolus by weight, any other one fluids. Whoever got the bolus needs no others. */
export const getsBolus = (event: SepsisEvent): boolean => wasShock(event) || isBolusGiven(event);

/** In spite of the first treatment. */
export const remainsShock = ({custom}: SepsisEvent): boolean =>
  Boolean(custom[ScenarioKeys.PERSISTENT_HYPOTENSTION]) ||
  custom[ScenarioKeys.REMEASURE_LACTATE] === VERY_HIGH;

/** Only treatment has shown it: weight and bolus are asked for then. */
export const isLateShock = (event: SepsisEvent): boolean => !wasShock(event) && remainsShock(event);

/** Volume and perfusion have to be assessed anew. */
export const needsReassessment = (event: SepsisEvent): boolean =>
  Boolean(event.custom[ScenarioKeys.VERY_HIGH_LACTATE]) || remainsShock(event);

const isNonSevere = (event: SepsisEvent) =>
  outcomeOf(event, STEP_THREE_OUTCOME) === Outcomes.PATIENT_HAS_NON_SEVERE_SEPSIS_ID;

const NOT_MEASURED = -1;

/** The flag that keeps an answer of the treatment step, if there is one. */
export function treatmentFlag({name, type}: QuestionDefinition, answer: unknown): ScenarioCustom {
  if (name === 'BloodCulturesTreatment') return {bloodCulturesObtained: Boolean(answer)};
  if (type === 'freeTextNumber') return {patientWeight: String(answer || '')};
  if (type === 'boolean') return {persistentHypotension: Boolean(answer)};
  if (type === 'triQuestion' || type === 'triQuestionLac')
    return {remeasureLactate: typeof answer === 'number' ? answer : NOT_MEASURED};
  return {};
}

const LIMIT_SECONDS = 3 * 3600;

/** By the order that the medical record has. What was given long before time zero counts. */
function isOrderInTime(event: SepsisEvent, {id, med}: QuestionDefinition): boolean {
  const order = answerOf(event.custom.vitals, id);
  const time = readTime(order?.LabDate || order?.administered_on);
  if (!time || (med && !order?.administered)) return false;
  const zero = readTime(timeZeroOf(event));
  return !zero || wholeSeconds(time) - wholeSeconds(zero) <= LIMIT_SECONDS;
}

function isThreeHourBundleComplete(event: SepsisEvent): boolean {
  const hasShock = wasShock(event);
  return pageOf(event, Steps.TREATMENT, 0).every((question) => {
    const {name, type} = question;
    if (entryByHand(event, question)) return true;
    if (name === 'IVFluidsInitiated' && getsBolus(event)) return true;
    if ((name === 'FluidInitiated' || type === 'freeTextNumber') && !hasShock) return true;
    if (type === 'emrLab') return isOrderInTime(event, question);
    return (type !== 'checkBox' && type !== 'freeTextNumber') || isAnswered(event, question);
  });
}

/** Whether the six-hour bundle waits for the answer. */
export function isNeededInSixHours({name, type}: QuestionDefinition, event: SepsisEvent): boolean {
  const {custom} = event;
  if (type === 'boolean') return true;
  if (type === 'triQuestion' || type === 'triQuestionLac')
    return Boolean(custom[ScenarioKeys.HIGH_LACTATE] || custom[ScenarioKeys.VERY_HIGH_LACTATE]);
  if (type === 'booleanWithModal') return wasShock(event);
  return (name === 'FluidInitiated' || type === 'freeTextNumber') && isLateShock(event);
}

function isSixHourBundleComplete(event: SepsisEvent): boolean {
  const isTreated = pageOf(event, Steps.TREATMENT, 1).every(
    (question) => isAnswered(event, question) || !isNeededInSixHours(question, event),
  );
  return isTreated && (!needsReassessment(event) || isReassessed(event));
}

/** By an examination, or by two of the measurements. */
export function isReassessed(event: SepsisEvent): boolean {
  const done = pageOf(event, Steps.TREATMENT, 2).filter((question) => isAnswered(event, question));
  return done.length >= 2 || done.some(({name}) => name === 'RepeatExamTreatment');
}

export const isTreatmentBegun = (event: SepsisEvent): boolean =>
  Boolean(event.steps[Steps.TREATMENT]?.questions.some((question) => isAnswered(event, question)));

/** The step's line says which bundles are complete. A sepsis that isn't severe has no line, and no bundles. */
function decideBundle(event: SepsisEvent, key: OutcomeKey, outcomeId: number, isComplete: boolean): Decision {
  const isDone = (bundle: OutcomeKey) =>
    bundle === key ? isComplete : outcomeOf(event, bundle) !== undefined;
  const messages: [boolean, string][] = [
    [isNonSevere(event), ''],
    [isDone(THREE_HOURS) && isDone(SIX_HOURS), 'THREE AND SIX HOUR BUNDLES COMPLETE'],
    [isDone(THREE_HOURS), THREE_HOUR_BUNDLE_COMPLETE],
    [isDone(SIX_HOURS), SIX_HOUR_BUNDLE_COMPLETE],
    [isTreatmentBegun(event), 'BUNDLE IN PROGRESS'],
  ];
  const message = messages.find(([holds]) => holds)?.[1];
  return {
    outcomes: changedOutcome(event, key, isComplete ? outcomeId : null),
    message: message === undefined ? undefined : [Steps.TREATMENT, message],
  };
}

export function decideThreeHourBundle(event: SepsisEvent): Decision {
  const isShortBundleDone =
    isNonSevere(event) && Boolean(event.custom[ScenarioKeys.NONSEVERE_SEPSIS_COMPLETED]);
  const isComplete = isShortBundleDone || isThreeHourBundleComplete(event);
  return decideBundle(event, THREE_HOURS, Outcomes.THREE_HOUR_BUNDLE_COMPLETE_ID, isComplete);
}

export function decideSixHourBundle(event: SepsisEvent): Decision {
  const isComplete = isSixHourBundleComplete(event);
  const decision = decideBundle(event, SIX_HOURS, Outcomes.SIX_HOUR_BUNDLE_COMPLETE_ID, isComplete);
  if (!isNonSevere(event)) return decision;
  return {...decision, outcomes: [...decision.outcomes!, ...changedOutcome(event, STEP_FOUR_OUTCOME, null)]};
}

/** Whether treatment has shown a septic shock. */
export const decideShock = (event: SepsisEvent): Decision => ({
  outcomes: changedOutcome(event, STEP_FOUR_OUTCOME, needsReassessment(event) ? SHOCK : null),
});
