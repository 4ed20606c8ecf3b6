/** The clocks of a running code: from a stored start and the present time, in whole seconds. */
import {readTime, wholeSeconds} from '@/core/time';

import type {Stored} from '../answerForms';
import {sumText, timerPeriods} from '../document/pulseless';
import type {QuestionDefinition} from '../types';
import {durationText, isTotalTimeEnded} from '../utils';

export {timeToDisplayString as elapsedTimeText} from '../utils';

/** On display while no clock runs. */
export const NO_TIME = '--:--';

/** 0 or less once the time is over, and where no start can be read. */
export function secondsLeft(start: unknown, seconds: number, now: Date): number {
  const from = readTime(start);
  return from ? wholeSeconds(from) + seconds - wholeSeconds(now) : 0;
}

export const remainingTimeText = (start: unknown, seconds: number, now: Date): string =>
  durationText(secondsLeft(start, seconds, now));

type Timer = Stored<'compressionTimer' | 'medTimer'>;

/** Of the running cycle or dose; -1 while none runs. */
export const timerSecondsLeft = (
  {interval}: Partial<QuestionDefinition>,
  record: Timer,
  now: Date,
): number => (record?.running ? Math.max(0, secondsLeft(record.startTime, interval, now)) : -1);

/** When the patient's present time without a pulse began; nothing while there is a pulse. */
export function pulselessSince(record: Stored<'multiTotalTimer' | 'totalTimer'>): string | undefined {
  if (!record || isTotalTimeEnded(record)) return undefined;
  return record.history ? record.history.at(-1)?.time : (record as Stored<'totalTimer'>)?.startTime;
}

/** As the running timer's own text says it, so that all that follows from it changes with it; -1 while none runs. */
export function secondsShown(record: Timer): number {
  if (!record?.running || !record.display) return -1;
  const [minutes = 0, seconds = 0] = record.display.split(':').map((part) => parseInt(part, 10));
  return minutes * 60 + seconds;
}

/** All times without a pulse together, as the document says it. One that nobody has ended lasts until now. */
export const totalPulselessText = (record: Stored<'multiTotalTimer'>, now: Date): string =>
  record?.history ? sumText(timerPeriods(record.history), now) : '0s';
