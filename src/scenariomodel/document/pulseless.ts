import {readTime, wholeSeconds} from '@/core/time';

import {Questions} from '../keys';
import type {ScenarioAnswers} from '../types';
import {durationText} from '../utils';
import {getEntryDeleted, isStruckOut} from './marks';

interface TimerMark {
  answer?: unknown;
  time?: string;
  [field: string]: unknown;
}

export interface Period {
  start: string;
  /** None while it runs. */
  end?: string;
}

/**
 * The periods of a timer that is started and ended again and again. An end without a start is skipped: a code may end
 * with one end too many, which must not be paired with the next start.
 */
export function timerPeriods(history: unknown): Period[] {
  const periods: Period[] = [];
  let start: string | undefined;
  for (const mark of Array.isArray(history) ? (history as TimerMark[]) : []) {
    if (mark?.answer === 'start') start = mark.time;
    if (mark?.answer === 'end' && start && mark.time) {
      periods.push({start, end: mark.time});
      start = undefined;
    }
  }
  return start ? [...periods, {start}] : periods;
}

const isEarlier = (time: unknown, than: string): time is string => {
  const [one, other] = [readTime(time), readTime(than)];
  return !!one && !!other && one < other;
};

/**
 * The start of the first pulseless period, moved back to what was documented of the time before the code: a
 * missing pulse on arrival, else a pulse that was lost again.
 */
export function calcStartTime(start: string, answers: ScenarioAnswers): string {
  const pulse = earlierPulse(answers);
  if (pulse && (pulse.answer === false || pulse.answer === 0) && isEarlier(pulse.time, start))
    return pulse.time;

  const {id, type} = {id: Questions.LOST_PULSE, type: 'multiHiddenTime'};
  const lost = answers[id]?.history?.find(
    ({time}, place) => !isStruckOut(answers, {id, type}, {id: `${id}-${place}`, time}),
  );
  return lost?.answer && isEarlier(lost.time, start) ? lost.time : start;
}

/** The latest entry on the pulse before the code that nobody has struck out. */
function earlierPulse(answers: ScenarioAnswers): {answer?: unknown; time?: string} | undefined {
  const id = Questions.EARLIER_PULSE;
  const pulse = answers[id];
  if (!pulse?.history?.length) return getEntryDeleted(answers, id) ? undefined : (pulse ?? undefined);
  const latest = pulse.history.findLast((_, place) => !getEntryDeleted(answers, `${id}-${place}`));
  return latest && {answer: latest.value ?? pulse.answer, time: latest.time};
}

/** The pulseless periods of a code, the first one with its corrected start. */
export function pulselessPeriods(answers: ScenarioAnswers): Period[] {
  return timerPeriods(answers[Questions.TIME_PULSELESS]?.history).map((period, position) =>
    position ? period : {...period, start: calcStartTime(period.start, answers)},
  );
}

/** Whole seconds of a period; one that runs still counts up to now. */
export function periodSeconds({start, end}: Period, now: Date): number {
  const [from, to] = [readTime(start), end ? readTime(end) : now];
  return from && to ? Math.max(0, wholeSeconds(to) - wholeSeconds(from)) : 0;
}

/** All periods together: "12m:05s". */
export const sumText = (periods: readonly Period[], now: Date): string =>
  durationText(periods.reduce((sum, period) => sum + periodSeconds(period, now), 0));
