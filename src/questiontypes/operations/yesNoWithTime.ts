/** Yes/no questions with an optional time, and the plain time picker. */
import {readTime, utcLongText, utcText} from '@/core/time';

import type {RecordOf} from '@/scenariomodel/answerForms';
import type {AnswerRecord} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {optionAt} from './options';
import {oneRow, yesNo} from './rows';

interface TimeFields {
  answer?: unknown;
  selectionText?: string;
  SelectionText?: string;
}

/**
 * The stored time of a record, or an empty text. Three types store it under three names, and the server's protocol
 * decides which type the arrival question has.
 */
export function pickedTimeText(record: TimeFields | null | undefined): string {
  const text = record?.selectionText || record?.SelectionText || record?.answer;
  return typeof text === 'string' ? text : '';
}

/** The picked time in the server's form, or undefined. */
function pickedTime(record: TimeFields): string | undefined {
  const time = readTime(pickedTimeText(record));
  return time ? utcText(time) : undefined;
}

export const answerWithWarning: Answer<'booleanWithWarn'> = (question, value) =>
  recordOf(question, {answer: value, answerTime: utcLongText(), warning: value});

export const answerWithTime: Answer<'boolSelectTime'> = (question, value) =>
  typeof value === 'boolean'
    ? recordOf(question, {answer: value, answerTime: utcLongText(), selectionText: ''})
    : recordOf(question, {answer: true, selectionText: value});

export const timeRow = oneRow((question, record: AnswerRecord & TimeFields) => ({
  answer_id: [yesNo(record.answer)],
  userdata: record.answer ? pickedTime(record) : undefined,
}));

/** The value is yes or no (a boolean), the time for a yes (a text), or the reason for a no (a position). */
export const answerWithTimeOrOption: Answer<'boolSelectTimeWithOption'> = (question, value) => {
  const fields = {SelectionText: '', TimerAnswered: false, selectedIndex: -1};
  if (typeof value === 'boolean') return recordOf(question, {answer: value, ...fields});
  if (typeof value === 'string') {
    return recordOf(question, {...fields, answer: true, SelectionText: value, TimerAnswered: true});
  }
  return recordOf(question, {...fields, answer: false, selectedIndex: value});
};

export const timeOrOptionRow = oneRow((question, record: RecordOf<'boolSelectTimeWithOption'>) => {
  const reason = optionAt(question.options, record.selectedIndex);
  return {
    answer_id: [yesNo(record.answer)],
    userdata: record.answer ? pickedTime(record) : reason?.id?.toString(),
  };
});
