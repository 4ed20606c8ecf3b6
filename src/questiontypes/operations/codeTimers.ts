/** The timers and times of a running code. */
import {utcMillisText, utcText} from '@/core/time';
import type {HistoryEntry, RecordOf, TimerMark} from '@/scenariomodel/answerForms';
import {adultDose, answerPALSMedTimer, getDosingWeight, isPALSCB, wholeDose} from '@/protocols';
import {drugGiven} from '@/scenariomodel/code/doses';
import type {Drug} from '@/scenariomodel/keys';
import type {AnswerUser, BackendRecord, QuestionDefinition} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {withUser} from './history';
import {isCleared, listOf} from './options';
import {entryRows, rowOf, type Transform} from './rows';

/** The input is the list of earlier cycles, or [true] if compressions were running before the code. */
export const answerCompressionTimer: Answer<'compressionTimer'> = (question, value, user) => {
  if (!Array.isArray(value)) return null;
  const cprInProgress = value[0] === true;
  const earlier = value.filter((cycle) => cycle !== true);
  return startedTimer(question, '2m:00s', earlier, {}, {cprInProgress, user});
};

/**
 * The input is the list of earlier doses. If the weight is known, it gives the dose. What a child got before that isn't
 * known, and must never be recorded as an adult's dose.
 */
export const answerMedTimer: Answer<'medTimer'> = (question, value, user, scenario) => {
  if (!Array.isArray(value)) return null;
  if (scenario && getDosingWeight(scenario.answers) > 0) {
    return answerPALSMedTimer(question, value, user, scenario);
  }
  const answers = {...scenario?.answers, [question.id]: {history: value}};
  const {next = 1} = drugGiven({steps: scenario?.steps ?? [], answers}, question.id as Drug);
  const dosage = isPALSCB(answers) ? '' : adultDose(question, next);
  return startedTimer(question, '3m:00s', value, {dosage}, {dosage, user});
};

function startedTimer<Entry, Fields extends object, EntryFields extends {user?: AnswerUser}>(
  question: QuestionDefinition,
  display: string,
  earlier: readonly Entry[],
  fields: Fields,
  entryFields: EntryFields,
) {
  const startTime = utcText();
  const dosageCount = earlier.length + 1;
  const history = [...earlier, {value: dosageCount, startTime, ...entryFields}];
  return recordOf(question, {running: true, ...fields, dosageCount, startTime, display, history});
}

export const compressionTimerRows = entryRows<RecordOf<'compressionTimer'>>((question, {startTime}) => ({
  answer_id: [1],
  userdata: startTime,
  time: startTime,
}));

export const medTimerRows = entryRows<RecordOf<'medTimer'>>((question, {startTime, dosage}) => ({
  userdata: dosage && wholeDose(dosage),
  time: startTime,
}));

/** The timer of an unstable patient. True starts it, and a record continues it. */
export const answerTotalTimer: Answer<'totalTimer'> = (question, value) => {
  if (isCleared(value)) return null;
  return recordOf(
    question,
    value === true ? {running: true, startTime: utcText(), display: '0m:00s'} : value,
  );
};

const START = 1;
const END = 2;

export const spanRows = entryRows<RecordOf<'multiTotalTimer'>>((question, {answer, time}) => ({
  answer_id: [answer === 'start' ? START : END],
  userdata: time,
}));

export const totalTimerRows: Transform<'totalTimer'> = (question, record) => {
  if (!record) return null;
  const {startTime, end} = record;
  const span: TimerMark[] = [{answer: 'start', time: startTime}];
  if (end) span.push({answer: 'end', time: end});
  return spanRows(question, {...record, history: record.history ?? span});
};

export const answerEvents: Answer<'multiHiddenTime'> = (question, value, user) =>
  isCleared(value) ? null : recordOf(question, {history: withUser(listOf(value), user)});

export const eventRows = entryRows<RecordOf<'multiHiddenTime'>>((question, {time}) => ({
  answer_id: [1],
  userdata: time,
}));

/** The last mark is the new one, and gets the current user. */
export const answerSpans: Answer<'multiTotalTimer'> = (question, value, user) =>
  isCleared(value)
    ? null
    : recordOf(question, {history: [...value.slice(0, -1), ...withUser(value.slice(-1), user)]});

/** The input is one time, or a list. In a list, each new time gets the current user. */
export const answerHiddenTime: Answer<'hiddenTime'> = (question, value, user) => {
  if (isCleared(value)) return null;
  if (!Array.isArray(value)) return recordOf(question, {answer: timeText(value)});
  const entries = value.map((entry): HistoryEntry => (isTime(entry) ? {time: timeText(entry)} : entry));
  return recordOf(question, {answer: withUser(entries, user)});
};

export const hiddenTimeRows: Transform<'hiddenTime'> = (question, record) => {
  if (!record) return null;
  const times = Array.isArray(record.answer) ? record.answer : [record.answer];
  return times.flatMap<BackendRecord>((entry: HistoryEntry | string) => {
    if (!entry) return [];
    const {time, user}: HistoryEntry = isTime(entry) ? {time: entry} : entry;
    return rowOf(question, {user: user ?? record.user, time}, {answer_id: [1]});
  });
};

/** Makes a text of a time at once. After a restart of the app, a date object would be a text anyway. */
const timeText = (time: Date | string) => (time instanceof Date ? utcMillisText(time) : time);

const isTime = (entry: unknown): entry is string | Date => typeof entry === 'string' || entry instanceof Date;
