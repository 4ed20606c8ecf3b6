/** Small functions that the open event, its document and many screens share. */
import {present} from '@/core/present';
import {formatTime, readTime, wholeSeconds} from '@/core/time';

import type {Stored} from './answerForms';
import {CareScenarioIds, DATETIME_FORMATS} from './constants';
import {CodeBlueModes} from './keys';
import type {AnswerUser, QuestionDefinition, Scenario, ScenarioAnswers} from './types';

const CARE_NAMES = new Map<number, string>([
  [CareScenarioIds.SEPSISID, 'Sepsis'],
  [CareScenarioIds.STROKEID, 'Stroke'],
  [CareScenarioIds.CODEBLUEID, 'Resuscitation'],
  [CareScenarioIds.HEARTATTACKID, 'Heart Attack'],
  [CareScenarioIds.SEPSISEMRID, 'Sepsis'],
]);

export const careIdToString = (typeId: number): string => CARE_NAMES.get(typeId) ?? 'Unknown Scenario';

/**
 * A stored time as documents show it. The format is a pattern or a kind of care: seconds matter in a code.
 * Whoever shows many times asks for the phone's zone once, and hands it over.
 */
export function getDateWithTimeZone(time: unknown, format?: string | number, zone?: string): string {
  const {MDY_HHMMSS_Z, MDY_HHMM_Z} = DATETIME_FORMATS;
  const pattern =
    typeof format === 'string' ? format : format === CareScenarioIds.CODEBLUEID ? MDY_HHMMSS_Z : MDY_HHMM_Z;
  return formatTime(time, pattern, zone);
}

/** " by A LEE RN" for Ann Lee, RN. Nobody, or nobody with a name, gives no text. */
export function getInitials(user: Partial<AnswerUser> | null | undefined): string {
  if (!user?.name?.trim()) return '';
  const [first = '', ...others] = user.name.split(' ');
  const name = [first.slice(0, 1), ...others].filter(Boolean).join(' ').toUpperCase();
  return ` by ${name}${user.title ? ` ${user.title}` : ''}`;
}

/** The time of day alone. */
export const getTimeWithTimeZone = (time: unknown, typeId?: number): string =>
  formatTime(time, typeId === CareScenarioIds.CODEBLUEID ? 'HH:mm:ss z' : 'HH:mm z');

/** Copies of comments, their times as documents show them. */
export const getCommentsWithTimeZones = <C extends {time?: unknown}>(
  comments: readonly C[] | null | undefined,
  format: string | number = CareScenarioIds.CODEBLUEID,
): (Omit<C, 'time'> & {time: string})[] | undefined =>
  comments?.map((comment) => ({...comment, time: getDateWithTimeZone(comment.time, format)}));

/** What a clock that stands shows. */
export const NO_TIME = '-- : --';

/** "1m:15s", from an hour on "1h:02m", from a day on "1d:01h". Time never runs backwards. */
export function durationText(seconds: number): string {
  const left = Math.max(0, Math.floor(seconds) || 0);
  const [days, hours, minutes] = [Math.floor(left / 86400), Math.floor(left / 3600), Math.floor(left / 60)];
  const two = (value: number) => String(value).padStart(2, '0');
  if (days > 0) return `${days}d:${two(hours % 24)}h`;
  if (hours > 0) return `${hours}h:${two(minutes % 60)}m`;
  return `${minutes}m:${two(left % 60)}s`;
}

/** How long ago a time was. */
export function timeToDisplayString(start: unknown, now: Date = present()): string {
  const from = readTime(start);
  return durationText(from ? wholeSeconds(now) - wholeSeconds(from) : 0);
}

/** What answers must hold: '*' for any answer, else the answer itself or the id of an outcome. */
export type AnswerPattern = Readonly<Record<string, unknown>>;

export function checkAnswers(pattern: AnswerPattern | undefined, answers: ScenarioAnswers): boolean {
  return Object.entries(pattern ?? {}).every(([key, expected]) => {
    const record = answerOf<Record<string, any>, string>(answers, key);
    return record != null && (expected === '*' || expected === record.answer || expected === record.id);
  });
}

/**
 * The record under a key; a cleared one counts as missing. Keys may come from a server's protocol, so only the
 * answers' own are looked at.
 */
export function answerOf<Answers extends object, Key extends keyof Answers>(
  answers: Answers | null | undefined,
  key: Key,
): NonNullable<Answers[Key]> | undefined {
  return answers && Object.hasOwn(answers, key) ? (answers[key] ?? undefined) : undefined;
}

/** By its id, in the protocol of an event. */
export function questionOf({steps}: Pick<Scenario, 'steps'>, id: number): QuestionDefinition | undefined {
  for (const {questions} of steps) {
    const found = questions.find((question) => question.id === id);
    if (found) return found;
  }
  return undefined;
}

/** What happens in a code, one of `CodeBlueModes`. A code that doesn't say so has only begun. */
export const modeOf = ({custom}: Pick<Scenario, 'custom'>): number =>
  custom.CB_MODE ?? CodeBlueModes.MODE_START;

/** Whether the record of a code's total time says that the code is over. Older records hold an `end`. */
export const isTotalTimeEnded = (record: Stored<'totalTimer'>): boolean =>
  Boolean(record?.end) || record?.history?.at(-1)?.answer === 'end';

/** Wraps something that can't be stopped, so that its result can be refused. */
export function makeCancelable<T>(operation: Promise<T>): {promise: Promise<T>; cancel(): void} {
  let cancelled = false;
  const refuse = () => Promise.reject({isCanceled: true});
  return {
    promise: operation.then(
      (value) => (cancelled ? refuse() : value),
      (reason) => (cancelled ? refuse() : Promise.reject(reason)),
    ),
    cancel() {
      cancelled = true;
    },
  };
}

/** The record without blanks around its texts. */
export const trimFormFields = <R extends object>(record: R): R =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [name, typeof value === 'string' ? value.trim() : value]),
  ) as R;
