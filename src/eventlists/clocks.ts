/** How long an event runs, as its card says it. */
import {readTime, wholeSeconds} from '@/core/time';
import type {Stored} from '@/scenariomodel/answerForms';
import {totalPulselessText} from '@/scenariomodel/code/clocks';
import {Questions} from '@/scenariomodel/keys';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {answerOf, timeToDisplayString} from '@/scenariomodel/utils';

/** Nothing while it isn't set. */
export type Clock = (answers: ScenarioAnswers, now: Date) => string | undefined;

/**
 * The reader's result may be anything: it is parsed anew at each call, so one clock serves every
 * event of its kind.
 */
export const since =
  (read: (answers: ScenarioAnswers) => unknown): Clock =>
  (answers, now) => {
    // An empty answer counts as unset: '' becomes null before it is read as a time.
    const start = readTime(read(answers) || null);
    return start ? timeToDisplayString(start, now) : undefined;
  };

export function timeWithoutPulse(answers: ScenarioAnswers, now: Date): string | undefined {
  const record = answerOf(answers, Questions.TIME_PULSELESS);
  const {startTime, end, display} = (record ?? {}) as NonNullable<Stored<'totalTimer'>>;
  // A single start goes before the history. Once there is an end, the stored text stands as it is
  // and no longer depends on now.
  if (startTime) return end ? display || undefined : runningText(startTime, now);
  return record?.history && totalPulselessText(answers, now);
}

/** Codes of older phones have a single start. Their two largest parts, without leading zeros: "1h:2m", "45s". */
function runningText(startTime: unknown, now: Date): string | undefined {
  const start = readTime(startTime);
  if (!start) return undefined;
  // A start later than now counts as 0 seconds, not as a negative time.
  const seconds = Math.max(0, wholeSeconds(now) - wholeSeconds(start));
  const parts = [
    [Math.floor(seconds / 86400), 'd'],
    [Math.floor(seconds / 3600) % 24, 'h'],
    [Math.floor(seconds / 60) % 60, 'm'],
    [seconds % 60, 's'],
  ] as const;
  // 3725 seconds are 0d, 1h, 2m and 5s: the first part above 0 is at 1, which leaves "1h:2m". With
  // nothing but zeros the index is -1, and the last part alone gives "0s".
  const first = parts.findIndex(([value]) => value > 0);
  return parts
    .slice(first < 0 ? -1 : first)
    .slice(0, 2)
    .map(([value, unit]) => `${value}${unit}`)
    .join(':');
}
