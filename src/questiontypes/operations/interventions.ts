/** Entries in the interventions of a code: ticks, counters and typed values. */
import type {PALSDoseResult} from '@/protocols';
import type {RecordOf, Stored} from '@/scenariomodel/answerForms';
import {runningTotals} from '@/scenariomodel/document/interventionRows';
import {Questions} from '@/scenariomodel/keys';
import type {BackendRecord, QuestionDefinition} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {entriesOf, withUser} from './history';
import {codeOf, isRecord, listOf, numberedOption} from './options';
import {entryRows, oneRow, rowOf, type Transform} from './rows';

const UP = 26;
const DOWN = 103;

const NO_ANSWERS = {};

/** One row for each step of a counter, with the new total. */
export const counterRows: Transform<'interCounter'> = (question, record, scenario) => {
  // The total of a step is found by the place of the same object in this list. `totals` must
  // therefore be made from this very list, and the steps must not be copied in between.
  const history = listOf(record?.history);
  const totals = runningTotals(history, String(question.id), scenario?.answers ?? NO_ANSWERS);
  const stepRows = entryRows<RecordOf<'interCounter'>>((_, step) => ({
    answer_id: [Number(step.value) > 0 ? UP : DOWN],
    userdata: String(totals[history.indexOf(step)]),
  }));
  return stepRows(question, record);
};

export const typedValueRows = entryRows<RecordOf<'cbFreeText'>>((question, {value}) => ({userdata: value}));

/** Additional advice for a dose. */
export const doseAdvice = ({id}: QuestionDefinition, {moreInfo}: PALSDoseResult): string =>
  id === Questions.VASOPRESSIN ? moreInfo.replace(/\s*,\s*/g, ',\n') : moreInfo;

/** The note on a pupil. The screen stores it with the pupil, in the form of a chosen value. */
export function pupilNote(record: Stored<'cbFreeText'>): string {
  // Read as unknown because `valueTyped` stores a plain text in the same field. Such a text, like
  // "3/4", is not a note and gives an empty one.
  const kept: unknown = record?.answer;
  return isRecord(kept) && typeof kept.value === 'string' ? kept.value : '';
}

/** The ticks for heart rhythms have no code. */
export const tickRow = oneRow((question) => ({answer_id: [question.answerId ?? null]}));

export const answerCheckAndCount: Answer<'interCheckAndCount'> = (question, value, user) => {
  if (value == null) return null;
  // Each sub-answer gets the current user, but the entries in its history keep the user they
  // already have.
  const subAnswers = listOf(value.subAnswers).map((item) => ({
    ...item,
    user,
    ...(item.history && {history: withUser(item.history, user)}),
  }));
  // A value without `subAnswers` is stored as it came, so that no empty list is added to it.
  return recordOf(question, value.subAnswers ? {...value, subAnswers} : value);
};

export const checkAndCountRows: Transform<'interCheckAndCount'> = (question, record) => {
  if (!record?.answer) return null;
  const items = listOf(record.subAnswers).flatMap<BackendRecord>((item) => {
    // An item whose option is no longer in the protocol gives no row, and the others are still
    // sent.
    const option = numberedOption(question.options, item?.index);
    if (!option) return [];
    const isTyped = option.type === 'cbFreeText';
    if (!isTyped && option.type !== 'interCounter') {
      return rowOf(
        question,
        {user: item.user ?? record.user, time: item.time},
        {answer_id: [codeOf(option)]},
      );
    }
    // Typed values and counters give one row for each entry. Entries without a user fall back to
    // the record's.
    return entriesOf(item).map(({value, time, user}) =>
      rowOf(
        question,
        {user: user ?? record.user, time},
        isTyped ? {user_data: value} : {answer_id: [codeOf(option)]},
      ),
    );
  });
  // Only this button type has a time of its own, `topTime`. Its row comes first, and is sent even
  // if there are no items.
  if (question.buttonType !== 'details') return items;
  return [rowOf(question, {user: record.user, time: record.topTime}, {answer_id: [1]}), ...items];
};
