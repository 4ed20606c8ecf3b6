/** The clocks of a running code: from a stored start and the present time, in whole seconds. */
import {readTime, wholeSeconds} from '@/core/time';

import type {RecordOf, Stored} from '../answerForms';
import {CareScenarioIds} from '../constants';
import {periodsThatCount} from '../document/phases';
import {periodSeconds, sumText, timerPeriods} from '../document/pulseless';
import {CODE_TIMERS, CodeBlueModes, DRUGS, Questions, ScenarioKeys, type Drug} from '../keys';
import type {QuestionDefinition, Scenario, ScenarioAnswers} from '../types';
import {
  answerOf,
  durationText,
  timeToDisplayString as elapsedTimeText,
  isTotalTimeEnded,
  questionOf,
} from '../utils';
import {drugGiven} from './doses';

export {elapsedTimeText};

/** On display while no clock runs. */
export const NO_TIME = '--:--';

type Timer = Pick<RecordOf<'compressionTimer'>, 'running' | 'startTime'>;
type Span = Stored<'multiTotalTimer' | 'totalTimer'>;

/** 0 or less once the time is over, and where no start can be read. */
export function secondsLeft(start: unknown, seconds = 0, now: Date): number {
  const from = readTime(start);
  return from ? seconds - Math.max(0, wholeSeconds(now) - wholeSeconds(from)) : 0;
}

export const remainingTimeText = (start: unknown, seconds: number | undefined, now: Date): string =>
  durationText(secondsLeft(start, seconds, now));

/** Of the running cycle, or until the next dose; -1 while none runs. */
export const timerSecondsLeft = (
  {interval}: Partial<QuestionDefinition>,
  record: Partial<Timer> | null | undefined,
  now: Date,
): number => (record?.running ? Math.max(0, secondsLeft(record.startTime, interval, now)) : -1);

/** The same as a share of the whole time. */
export const timerShareLeft = (
  question: QuestionDefinition,
  record: Partial<Timer> | null | undefined,
  now: Date,
): number => timerSecondsLeft(question, record, now) / (question.interval || 1);

/** Until the patient may have the next dose of a drug. */
export const drugSecondsLeft = (code: Pick<Scenario, 'steps' | 'answers'>, drug: Drug, now: Date): number =>
  timerSecondsLeft(questionOf(code, drug) ?? {}, drugGiven(code, drug), now);

/** When the patient's present time without a pulse began; nothing while there is a pulse. */
export function pulselessSince(record: Span): string | undefined {
  if (!record || isTotalTimeEnded(record)) return undefined;
  return record.history ? record.history.at(-1)?.time : (record as Stored<'totalTimer'>)?.startTime;
}

/** The present time without a pulse, or the last one. Events of older phones have a single start. */
export function pulselessText({answers}: Pick<Scenario, 'answers'>, now: Date): string {
  const record = answerOf(answers, Questions.TIME_PULSELESS);
  const last = timerPeriods(record?.history).at(-1);
  if (last) return durationText(periodSeconds(last, now));
  const since = pulselessSince(record);
  return since ? elapsedTimeText(since, now) : NO_TIME;
}

export function unstableText({answers}: Pick<Scenario, 'answers'>, now: Date): string | undefined {
  const record = answerOf(answers, Questions.UNSTABLE_TIME);
  return record?.running ? elapsedTimeText(record.startTime, now) : record?.display;
}

/** When the latest of an event's clocks has begun, whether it still runs or not. */
export function lastStart({answers}: Pick<Scenario, 'answers'>): Date {
  const marks = [Questions.TIME_PULSELESS, Questions.CARE_TIME].map(
    (id) => answerOf(answers, id)?.history?.at(-1)?.time,
  );
  const starts = [...CODE_TIMERS, Questions.UNSTABLE_TIME].map((id) => answerOf(answers, id)?.startTime);
  return new Date(Math.max(0, ...[...marks, ...starts].map((time) => readTime(time)?.getTime() ?? 0)));
}

/** Of the countdown beside a patient whose pulse is back. */
export function careSecondsLeft(event: Scenario, now: Date): number {
  const since = answerOf(event.answers, Questions.CARE_TIME)?.history?.at(-1)?.time;
  return secondsLeft(since, questionOf(event, Questions.CARE_COUNTDOWN)?.countdown ?? 0, now);
}

export function careCountdownText(event: Scenario, now: Date): string {
  const left = careSecondsLeft(event, now);
  const isCare = event.custom[ScenarioKeys.CB_MODE] === CodeBlueModes.MODE_ROSC;
  return isCare && left > 0 ? durationText(left) : NO_TIME;
}

/**
 * The phone draws its clocks from their starts, and stores no texts of them. Older phones and the hospital's portal
 * read such texts. So an event gets them when it leaves the phone.
 */
export function withClockTexts<Event extends Scenario>(event: Event, now: Date): Event {
  if (event.typeId !== CareScenarioIds.CODEBLUEID) return event;
  const answers = {...event.answers};
  const cycle = answerOf(answers, Questions.COMPRESSIONS);
  const {interval} = questionOf(event, Questions.COMPRESSIONS) ?? {};
  if (cycle?.running)
    answers[Questions.COMPRESSIONS] = {...cycle, display: remainingTimeText(cycle.startTime, interval, now)};
  for (const drug of DRUGS) {
    const {display: _display, ...record} = answerOf(answers, drug) ?? {};
    const left = drugSecondsLeft(event, drug, now);
    if (answers[drug])
      answers[drug] = {...record, running: left > 0, ...(left > 0 && {display: durationText(left)})};
  }
  const unstable = answerOf(answers, Questions.UNSTABLE_TIME);
  if (unstable?.running) answers[Questions.UNSTABLE_TIME] = {...unstable, display: unstableText(event, now)!};
  const custom = {
    ...event.custom,
    [ScenarioKeys.TOTAL_TIME_DISPLAY]: pulselessText(event, now),
    [ScenarioKeys.ROSC_COUNTDOWN_DISPLAY]: careCountdownText(event, now),
  };
  return {...event, answers, custom};
}

/** The sum of all times without a pulse that count. One that nobody has ended lasts until now. */
export function totalPulselessText(answers: ScenarioAnswers, now: Date): string {
  const history = answerOf(answers, Questions.TIME_PULSELESS)?.history;
  return history ? sumText(periodsThatCount({steps: NO_STEPS, answers}, timerPeriods(history)), now) : '0s';
}

/** When each time began and ended is the same in all protocols. */
const NO_STEPS: Scenario['steps'] = [];
