/**
 * The timing of a code, sent with every upload: when the arrest began, how long until compressions, shock and
 * drugs, how long the patient was compressed and without a pulse. The server files them under ids of their own.
 */
import {readTime, utcText} from '@/core/time';
import {listOf} from '@/questiontypes/operations/options';

import type {HistoryEntry} from '../answerForms';
import {dosesGiven, shocksGiven} from '../code/doses';
import {CareScenarioIds, DocumentTexts} from '../constants';
import {periodsThatCount} from '../document/phases';
import {timerPeriods} from '../document/pulseless';
import {answersThatStand} from '../document/standing';
import {Questions} from '../keys';
import type {AnswerUser, ProtocolStep, ScenarioAnswers} from '../types';
import {answerOf} from '../utils';

export interface CodeBlueMetrics {
  user_id?: number;
  question_id: number;
  userdata: string;
  time: string;
}

/** An action with its time in milliseconds and whoever is credited with it. */
interface Mark {
  stored: string;
  time: number;
  user?: AnswerUser;
  text?: string;
}

const ARREST_START = 804;
const TO_COMPRESSIONS = 800;
const TO_SHOCK = 801;
const COMPRESSED = 802;
const PULSELESS = 803;
const TO_EPINEPHRINE = 805;
const TO_AMIODARONE = 806;

const BACK_TO_COMPRESSIONS = 'Return to Compressions';

/** To the nearest second: a start and an end of the same press must not differ by a fraction. */
const rounded = (time: number): number => Math.round(time / 1000) * 1000;

const seconds = (from: number, to: number): number => (to - from) / 1000;

type Credited = {user?: AnswerUser} | null;

interface Timed extends HistoryEntry {
  startTime?: string;
  analyze?: string;
}

/** The marks of a list; entries take the user of the record that holds them when they have none. */
function marksOf(
  entries: unknown,
  record?: Credited,
  field: 'time' | 'startTime' | 'analyze' = 'time',
): Mark[] {
  return listOf<Timed>(entries).flatMap((entry) => {
    const stored = entry?.[field] ?? entry?.time ?? entry?.startTime;
    const time = readTime(stored)?.getTime();
    return !stored || time === undefined
      ? []
      : {stored, time, user: entry.user ?? record?.user, text: entry.text};
  });
}

const byTime = (marks: Mark[]): Mark[] => [...marks].sort((one, other) => one.time - other.time);

const metric = (question_id: number, user: AnswerUser | undefined, value: number, time: string) => ({
  user_id: user?.id,
  question_id,
  userdata: String(value),
  time,
});

/** What may have begun the arrest, in the order in which equal times count. */
const ARREST_QUESTIONS = [
  Questions.COMPRESSIONS,
  Questions.EARLIER_CPR_START,
  Questions.PULSE,
  Questions.LOST_PULSE,
  Questions.EARLIER_PULSE,
] as const;

interface FirstAnswer {
  answer?: unknown;
  value?: unknown;
  history?: FirstAnswer[];
  user?: AnswerUser;
}

const hadPulse = (questionId: number, answer: unknown): boolean =>
  (questionId === Questions.PULSE || questionId === Questions.EARLIER_PULSE) &&
  (answer === true || answer === 1);

function arrestStart(answers: ScenarioAnswers): Mark | undefined {
  const candidates = ARREST_QUESTIONS.flatMap((id) => {
    const record: FirstAnswer | undefined = answerOf(answers, id);
    if (!record || hadPulse(id, record.answer)) return [];
    const entries = Array.isArray(record.history) ? record.history : [record];
    return marksOf(
      entries.filter((entry) => !hadPulse(id, entry?.value)),
      record,
    );
  });
  return byTime(candidates)[0];
}

/** The start of the arrest, to the second, or nothing. Its record is appended to the given list. */
export function getStartingTimestamp(
  answers: ScenarioAnswers,
  records: CodeBlueMetrics[],
): number | undefined {
  const first = arrestStart(answers);
  if (!first) return undefined;
  if (first.user) {
    const time = utcText(new Date(first.time));
    records.push({user_id: first.user.id, question_id: ARREST_START, userdata: time, time});
  }
  return rounded(first.time);
}

/** Compressions that were documented after the fact: the first start counts until the next stop. */
function compressionsBefore(starts: Mark[], stops: Mark[]): CodeBlueMetrics[] {
  const records: CodeBlueMetrics[] = [];
  let open: Mark | undefined;
  const marks = byTime([...starts, ...stops]);
  for (const mark of marks) {
    if (starts.includes(mark)) open ??= mark;
    else if (open) {
      records.push(metric(COMPRESSED, mark.user, seconds(open.time, rounded(mark.time)), open.stored));
      open = undefined;
    }
  }
  return records;
}

interface Cycle extends Mark {
  inProgress: boolean;
  /** When the next cycle or the code's end closed it; nothing while it runs. */
  end?: number;
}

function cyclesOf(answers: ScenarioAnswers): Cycle[] {
  const record = answerOf(answers, Questions.COMPRESSIONS);
  const ends = marksOf(
    listOf(answerOf(answers, Questions.TIME_PULSELESS)?.history).filter((mark) => mark?.answer === 'end'),
    undefined,
  );
  const history = listOf(record?.history).filter((cycle) => readTime(cycle?.startTime));
  const starts = marksOf(history, record, 'startTime');
  return starts.map((start, place) => {
    const next = starts[place + 1] ?? ends.find((end) => end.time >= start.time);
    return {...start, inProgress: !!history[place]?.cprInProgress, end: next && rounded(next.time)};
  });
}

/** Seconds from the arrest to the first compressions. */
function toCompressions(
  answers: ScenarioAnswers,
  start: number,
  cycle: Cycle,
  before?: Mark,
): CodeBlueMetrics {
  const timerUser = answerOf(answers, Questions.COMPRESSIONS)?.user;
  const cycleStart = rounded(cycle.time);
  const withValue = (value: number, user = timerUser) => metric(TO_COMPRESSIONS, user, value, cycle.stored);

  if (before && before.time < cycleStart) return withValue(seconds(start, rounded(before.time)), before.user);
  const pulse = answerOf(answers, Questions.EARLIER_PULSE);
  const pulseTime = readTime(pulse?.time)?.getTime();
  if (pulse && !pulse.answer && cycle.inProgress && pulseTime !== undefined && pulseTime < cycle.time) {
    return withValue(seconds(pulseTime, cycleStart));
  }
  return withValue(cycle.inProgress ? 0 : seconds(start, cycleStart));
}

/** What interrupts compressions, read once for all cycles. */
interface Interruptions {
  aed: Mark[];
  defibrillator: Mark[];
  /** When the first defibrillator was analysing; nothing while it wasn't. */
  firstDefibrillator?: number;
  stops: Mark[];
  back: Mark[];
  shocks: Mark[];
}

function interruptionsOf(answers: ScenarioAnswers): Interruptions {
  const devices = listOf(answerOf(answers, Questions.DEVICE)?.history);
  const analysing = (device: number) =>
    marksOf(
      devices.filter((entry) => entry?.answer === device && entry.analyze),
      undefined,
      'analyze',
    );
  const [stopRecord, shockRecord] = [
    answerOf(answers, Questions.COMPRESSIONS_STOPPED),
    answerOf(answers, Questions.SHOCKS),
  ];
  const shocks = marksOf(shockRecord?.history, shockRecord);
  return {
    aed: analysing(0),
    defibrillator: analysing(1),
    firstDefibrillator: readTime(devices.find((entry) => entry?.answer === 1)?.analyze)?.getTime(),
    stops: marksOf(stopRecord?.answer, stopRecord),
    back: shocks.filter(({text}) => text === BACK_TO_COMPRESSIONS),
    shocks: shocks.filter(({text}) => text === DocumentTexts.SHOCK_TEXT),
  };
}

const between = (from: number, to: number) => (mark: Mark) => from < mark.time && mark.time <= to;

/** How long the change from one device to another took within a cycle, and from when on shocks are looked for. */
function deviceChange({aed, defibrillator, firstDefibrillator}: Interruptions, {time}: Cycle, end: number) {
  const [one, other] = [aed, defibrillator].map((marks) => marks.findLast(between(time, end)));
  const taken = one && other ? seconds(rounded(one.time), rounded(other.time)) : 0;
  return {taken, from: taken > 0 ? firstDefibrillator : time};
}

/** The pause between going back to compressions and the shock that followed. */
function untilShock({back, shocks}: Interruptions, from: number | undefined, end: number): number {
  if (from === undefined) return 0;
  const [start, shock] = [back, shocks].map((marks) => marks.find(between(from, end)));
  return start && shock ? seconds(rounded(start.time), rounded(shock.time)) : 0;
}

function compressedInCycle(interruptions: Interruptions, cycle: Cycle, end: number): number {
  const {taken, from} = deviceChange(interruptions, cycle, end);
  const stop = interruptions.stops.find(between(cycle.time, end));
  return taken + (stop ? seconds(cycle.time, rounded(stop.time)) : 0) + untilShock(interruptions, from, end);
}

/** The first of the live marks and those documented afterwards, in seconds from the arrest. */
function firstOf(question_id: number, start: number, candidates: Mark[]): CodeBlueMetrics[] {
  const first = byTime(candidates)[0];
  return first ? [metric(question_id, first.user, seconds(start, rounded(first.time)), first.stored)] : [];
}

/** Periods without a pulse. The first is measured from the arrest, if that was before the first press on the timer. */
function pulselessMetrics(answers: ScenarioAnswers, arrest: number | undefined): CodeBlueMetrics[] {
  const record = answerOf(answers, Questions.TIME_PULSELESS);
  return timerPeriods(record?.history).flatMap((period, place) => {
    const start = readTime(period.start)?.getTime();
    const from = place === 0 ? arrest && Math.min(arrest, start ?? arrest) : start;
    const to = readTime(period.end)?.getTime();
    if (from === undefined || to === undefined) return [];
    return metric(PULSELESS, record?.user, seconds(rounded(from), rounded(to)), period.end!);
  });
}

/** Of each cycle how long the patient was compressed; of the first one also how long that took to begin. */
function cycleMetrics(answers: ScenarioAnswers, arrest: number | undefined, starts: Mark[], stops: Mark[]) {
  const user = answerOf(answers, Questions.COMPRESSIONS)?.user;
  const interruptions = interruptionsOf(answers);
  const [firstStart, lastStart] = [byTime(starts)[0], byTime(starts).at(-1)];

  return cyclesOf(answers).flatMap((cycle, place) => {
    const records: CodeBlueMetrics[] = [];
    if (place === 0 && arrest !== undefined) {
      const delay = toCompressions(answers, arrest, cycle, firstStart);
      if (Number(delay.userdata) >= 0) records.push(delay);
    }
    if (cycle.end === undefined) return records;
    // Compressions from before the code that nobody has stopped went on into its first cycle.
    const wentOn = place === 0 && starts.length > stops.length && lastStart!.time < cycle.time;
    const before = wentOn ? seconds(rounded(lastStart!.time), cycle.time) : 0;
    const value = before + compressedInCycle(interruptions, cycle, cycle.end);
    return [...records, metric(COMPRESSED, user, value, cycle.stored)];
  });
}

/** What is struck out counts in none of them. */
export function codeBlueMetrics(
  typeId: number,
  steps: readonly ProtocolStep[],
  stored: ScenarioAnswers,
): CodeBlueMetrics[] {
  if (typeId !== CareScenarioIds.CODEBLUEID) return [];
  const code = {steps, answers: stored};
  const answers = answersThatStand(code);
  const records: CodeBlueMetrics[] = [];
  const arrest = getStartingTimestamp(answers, records);
  const documented = (id: typeof Questions.EARLIER_CPR_START | typeof Questions.EARLIER_CPR_STOP) =>
    marksOf(answerOf(answers, id)?.answer, answerOf(answers, id));
  const [starts, stops] = [documented(Questions.EARLIER_CPR_START), documented(Questions.EARLIER_CPR_STOP)];

  records.push(...compressionsBefore(starts, stops), ...cycleMetrics(answers, arrest, starts, stops));
  if (arrest !== undefined) {
    if (!answerOf(answers, Questions.COMPRESSIONS)) records.push(...firstOf(TO_COMPRESSIONS, arrest, starts));
    records.push(
      ...firstOf(TO_SHOCK, arrest, marksOf(shocksGiven(code))),
      ...firstOf(TO_EPINEPHRINE, arrest, marksOf(dosesGiven(code, Questions.EPINEPHRINE))),
      ...firstOf(TO_AMIODARONE, arrest, marksOf(dosesGiven(code, Questions.AMIODARONE))),
    );
  }
  const periodEnds = periodsThatCount(code).map(({end}) => end);
  return [...records, ...pulselessMetrics(answers, arrest).filter(({time}) => periodEnds.includes(time))];
}
