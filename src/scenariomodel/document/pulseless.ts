import {readTime, wholeSeconds} from '@/core/time';

import {Questions, Rhythms} from '../keys';
import type {AnswerUser, ScenarioAnswers} from '../types';
import {answerOf, durationText} from '../utils';
import {isStruckOut} from './marks';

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

const {COMPRESSIONS, EARLIER_CPR_START, PULSE, LOST_PULSE, EARLIER_PULSE, EARLIER_RHYTHM} = Questions;

/** What was found, and when. */
interface Finding {
  time: string;
  user?: AnswerUser;
  value: unknown;
}

/** The entries of a question, without those that were struck out. */
function findings(answers: ScenarioAnswers, id: number): Finding[] {
  const record = answerOf(answers, id);
  const list = [record?.history, record?.answer].find(Array.isArray);
  return (list ?? [record]).flatMap((entry, place) => {
    const time = entry?.time ?? entry?.startTime ?? entry;
    const value = entry?.value ?? record?.answer;
    const name = id === COMPRESSIONS ? value : id === EARLIER_RHYTHM ? `${value}-${place}` : place;
    const row = {id: list ? `${id}-${name}` : id, time};
    const counts = readTime(time) && !isStruckOut(answers, {id, type: record.type}, row);
    return counts ? {time, user: entry.user ?? record.user, value} : [];
  });
}

const isPulse = ({value}: Finding): boolean => value === true || value === 1;
const isMissing = (check: Finding): boolean => !isPulse(check);

/** When the arrest began: with the earliest compressions or missing pulse that are documented. */
export function arrestStart(answers: ScenarioAnswers): Finding | undefined {
  const checks = findings(answers, EARLIER_PULSE);
  const signs = [
    ...findings(answers, COMPRESSIONS),
    ...findings(answers, EARLIER_CPR_START),
    ...findings(answers, PULSE).filter(isMissing),
    ...findings(answers, LOST_PULSE),
    ...(checks.slice(-1).some(isPulse) ? [] : checks.filter(isMissing)),
  ];
  return signs.reduce<Finding | undefined>(
    (first, sign) => (first && !isEarlier(sign.time, first.time) ? first : sign),
    undefined,
  );
}

/** The start of the first pulseless period, moved back to the start of the arrest. */
export function calcStartTime(start: string, answers: ScenarioAnswers): string {
  const arrest = arrestStart(answers)?.time;
  if (!isEarlier(arrest, start)) return start;
  const checks = findings(answers, EARLIER_PULSE);
  const pulses = [
    ...[...findings(answers, PULSE), ...checks].filter(isPulse),
    ...findings(answers, EARLIER_RHYTHM).filter(({value}) => value === Rhythms.HAS_PULSE),
  ];
  if (!pulses.some(({time}) => !isEarlier(time, arrest) && !isEarlier(start, time))) return arrest;
  // the pulse was back meanwhile, and was lost again
  const latest = checks.at(-1);
  const lost = latest?.value === false || latest?.value === 0 ? latest : findings(answers, LOST_PULSE)[0];
  return isEarlier(lost?.time, start) ? lost.time : start;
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
