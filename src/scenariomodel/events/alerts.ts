/** Which events need attention because a deadline is near. */
import {readTime} from '@/core/time';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {Questions, ScenarioKeys, StepButtonState} from '@/scenariomodel/keys';
import {eventAt, Outcomes} from '@/scenariomodel/outcomes';
import type {OutcomeKey, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {getScenarioOutcome} from './outcome';
import type {EventListEntry} from './state';

const MINUTE = 60_000;
/**
 * Half an hour before the deadline: 180 - 30 = 150 minutes, and 360 - 30 = 330 for the six hours.
 */
const THREE_HOURS_NEAR = 150 * MINUTE;
const SIX_HOURS_NEAR = 330 * MINUTE;

/**
 * The time that the event's clock counts from: time zero of a sepsis, last known normal of a stroke, arrival of a heart
 * attack.
 */
function clockOf({answers}: Scenario): Date | null {
  // The first text that isn't empty wins, so the order matters if an event has several. Each
  // question keeps its text under a differently spelled property.
  const texts = [
    answerOf(answers, Questions.SEPSIS_TIME_ZERO)?.answer,
    answerOf(answers, Questions.STROKE_LAST_NORMAL)?.SelectionText,
    answerOf(answers, Questions.HEART_ATTACK_ARRIVAL)?.selectionText,
  ];
  return readTime(texts.find(Boolean));
}

export function needsAttention(listed: Scenario, now: Date): boolean {
  const event = eventAt(listed, now);
  // Without a clock this is -Infinity, so the next line returns false, as it does for a time in
  // the future.
  const elapsed = now.getTime() - (clockOf(event)?.getTime() ?? Infinity);
  if (elapsed <= 0) return false;
  const outcome = getScenarioOutcome(event)?.id;
  switch (event.typeId) {
    case CareScenarioIds.SEPSISID:
    case CareScenarioIds.SEPSISEMRID:
      return sepsisBundleIsDue(event, elapsed, outcome);
    case CareScenarioIds.STROKEID:
      return elapsed >= THREE_HOURS_NEAR && tpaIsOpen(event, outcome);
    case CareScenarioIds.HEARTATTACKID:
      // With an arrival at 10:00 the alert shows from 10:30 until just before 11:30, whatever has
      // been answered.
      return elapsed >= 30 * MINUTE && elapsed < 90 * MINUTE;
    default:
      return false;
  }
}

const NO_SEPSIS: readonly number[] = [
  Outcomes.PATIENT_HAS_SIRS_ID,
  Outcomes.PATIENT_DOES_NOT_HAVE_SIRS_ID,
  Outcomes.PATIENT_HAS_NON_INFECTIOUS_SIRS_ID,
];
const MILD_SEPSIS: readonly number[] = [
  Outcomes.PATIENT_HAS_SEPSIS_ID,
  Outcomes.PATIENT_HAS_NON_SEVERE_SEPSIS_ID,
];

function sepsisBundleIsDue({answers, custom}: Scenario, elapsed: number, outcome?: number): boolean {
  // No outcome yet means no alert here, whereas tpaIsOpen takes a missing outcome as still open.
  if (outcome === undefined || NO_SEPSIS.includes(outcome)) return false;
  const severityStep = custom?.[ScenarioKeys.BUTTON_STATE]?.[2];
  // A mild outcome ends the alert only once the severity step is complete; until then it may still
  // change.
  if (severityStep === StepButtonState.COMPLETE && MILD_SEPSIS.includes(outcome)) return false;
  // Any stored answer closes a bundle, whatever it says.
  const isOpen = (bundle: OutcomeKey) => answerOf(answers, bundle) === undefined;
  // With time zero at 08:00 the first alert comes at 10:30. Once the three-hour bundle is answered
  // it stops, and returns at 13:30 if the six-hour one is still open.
  return (
    (elapsed >= THREE_HOURS_NEAR && isOpen(ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME)) ||
    (elapsed >= SIX_HOURS_NEAR && isOpen(ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME))
  );
}

function tpaIsOpen({answers, custom}: Scenario, outcome?: number): boolean {
  // by now it is too late, whatever was decided
  if (answerOf(answers, ScenarioKeys.STEP_ONE_OUTCOME)) return false;
  if (outcome === undefined) return true;
  const isCandidate =
    outcome === Outcomes.PATIENT_IS_AN_IV_TPA_CANDIDATE_ID || outcome === Outcomes.CONSIDER_IV_TPA_ID;
  // An order for the drug ends the alert even for a candidate.
  return isCandidate && !custom?.[ScenarioKeys.TPA_ORDERED];
}

/** Gives copies of the entries, with their alert flags. */
export const getScenarioWithNotices = (
  entries: readonly EventListEntry[],
  now: Date = new Date(),
): EventListEntry[] =>
  entries.map((entry) => ({...entry, displayAlert: needsAttention(entry.scenario, now)}));
