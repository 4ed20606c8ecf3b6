/** The two clocks of a sepsis event, and when the bundles turn them red or green. */
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import type {OutcomeKey, Scenario} from '@/scenariomodel/types';
import {answerOf, NO_TIME} from '@/scenariomodel/utils';

import type {Tick} from '../clocks';
import {isSepsisRuledOut} from './screening';
import type {SepsisTexts, SepsisTimerState} from './state';

const HOUR = 3600;
const THREE_HOURS = 3 * HOUR;
const SIX_HOURS = 6 * HOUR;
const HALF_AN_HOUR = HOUR / 2;

/** "1m : 05s", "2h : 5m", "1d : 0h". Hours and days begin one second early. A time in five seconds reads "-5s". */
export function elapsedText(seconds: number): string {
  if (Number.isNaN(seconds)) return NO_TIME;
  const [days, hours, minutes] = [86400, HOUR, 60].map((unit) => Math.floor(seconds / unit));
  if (seconds < 60) return `${seconds}s`;
  if (seconds >= 86399) return `${days}d : ${hours! % 24}h`;
  if (seconds >= 3599) return `${hours}h : ${minutes! % 60}m`;
  return `${minutes}m : ${String(seconds % 60).padStart(2, '0')}s`;
}

type Bundles = Pick<Scenario, 'answers' | 'custom'>;

/** Both can hold at once: the warning goes first. Nothing is due for a patient without sepsis. */
export function bundleState(
  seconds: number,
  {answers, custom}: Bundles,
): Pick<SepsisTexts, 'TimerWarning' | 'TimerComplete'> {
  if (isSepsisRuledOut({answers})) return {TimerWarning: false, TimerComplete: false};
  const isNearlyDue = (due: number) => seconds > due - HALF_AN_HOUR;
  const isEarly = seconds < THREE_HOURS;
  const severity = answerOf(answers, ScenarioKeys.STEP_THREE_OUTCOME)?.id;
  if (severity === Outcomes.PATIENT_HAS_NON_SEVERE_SEPSIS_ID) {
    const isDone = Boolean(custom[ScenarioKeys.NONSEVERE_SEPSIS_COMPLETED]);
    return {TimerWarning: isNearlyDue(THREE_HOURS) && !isDone, TimerComplete: isEarly && isDone};
  }
  const isDone = (key: OutcomeKey) => answerOf(answers, key) !== undefined;
  const three = isDone(ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME);
  const six = isDone(ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME);
  return {
    TimerWarning: (isNearlyDue(THREE_HOURS) && !three) || (isNearlyDue(SIX_HOURS) && !six),
    TimerComplete: (isEarly && three) || (seconds > THREE_HOURS && seconds <= SIX_HOURS && six),
  };
}

/** A clock of sepsis decides nothing by itself. */
export function tickSepsis(clocks: SepsisTimerState, event: Bundles, now: Date): Tick<SepsisTexts> {
  const since = (isRunning: boolean, start: number) =>
    isRunning ? Math.round((now.getTime() - start) / 1000) : NaN;
  const sinceZero = since(clocks.TimerIsRunning, clocks.TimeZero);
  return {
    shown: {
      TimeSinceArrivalDisplay: elapsedText(since(clocks.ArrivalIsRunning, clocks.TimeArrival)),
      TimeSinceSeptic: elapsedText(sinceZero),
      ...bundleState(sinceZero, event),
    },
    outcomes: [],
  };
}
