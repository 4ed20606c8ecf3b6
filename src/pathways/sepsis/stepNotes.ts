/** What the steps home says of each step. */
import {ScenarioKeys} from '@/scenariomodel/keys';
import {getOutcome, Outcomes} from '@/scenariomodel/outcomes';

import {outcomeOf, Steps, type SepsisEvent} from './event';

interface Note {
  text: string;
  isWarning: boolean;
}

const outcomeKeys = [
  ScenarioKeys.STEP_ONE_OUTCOME,
  ScenarioKeys.STEP_TWO_OUTCOME,
  ScenarioKeys.STEP_THREE_OUTCOME,
  ScenarioKeys.STEP_FOUR_OUTCOME,
];

/** A shock that treatment has shown. One that was known before it stands with the step on severity. */
const isKnownBefore = (event: SepsisEvent): boolean => {
  const severity = outcomeOf(event, ScenarioKeys.STEP_THREE_OUTCOME);
  return severity === undefined || severity === outcomeOf(event, ScenarioKeys.STEP_FOUR_OUTCOME);
};

const shortTexts = new Map([
  ['PATIENT MAY HAVE SIRS. WBC RESULTS PENDING.', '1/3 SIRS - WBC PENDING'],
  ['PATIENT HAS SIRS. WBC RESULTS PENDING.', 'SIRS - WBC PENDING'],
  ['THREE AND SIX HOUR BUNDLES COMPLETE', 'BUNDLES COMPLETE'],
]);
const shortText = (text: string) => shortTexts.get(text.toUpperCase()) ?? text.toUpperCase();

/** The message of a step. Where that is empty, its outcome stands in for it. */
export function stepNotes(event: SepsisEvent, step: number): Note[] {
  const {custom} = event;
  const message: string | undefined = custom[ScenarioKeys.STEP_MESSAGES]?.[step];
  const key = outcomeKeys[step];
  const isTreatment = step === Steps.TREATMENT;
  const outcomeId = !key || (isTreatment && isKnownBefore(event)) ? undefined : outcomeOf(event, key);
  const outcome = outcomeId === undefined ? undefined : {text: getOutcome(outcomeId).text, isWarning: true};
  if (message === undefined) return [];
  if (!message) return outcome ? [{...outcome, text: shortText(outcome.text)}] : [];
  const isPending = step === Steps.SIRS && Boolean(custom[ScenarioKeys.WBC_RESULTS_PENDING]);
  return [...(isTreatment && outcome ? [outcome] : []), {text: shortText(message), isWarning: isPending}];
}

/** A patient without SIRS is done after the first step. */
export const isLocked = (event: SepsisEvent, step: number): boolean =>
  step !== Steps.SIRS &&
  outcomeOf(event, ScenarioKeys.STEP_ONE_OUTCOME) === Outcomes.PATIENT_DOES_NOT_HAVE_SIRS_ID;
