/** Intervention entries of a code: ticks, counters and typed values. */
import type {BackendRecord} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {entriesOf, withUser} from './history';
import {listOf, numberedOption} from './options';
import {entryRows, oneRow, rowOf, type Transform} from './rows';

const UP = 26;
const DOWN = 103;

const stepRows = entryRows((question, {value, total}) => ({
  answer_id: [value > 0 ? UP : DOWN],
  userdata: total,
}));

/** Each step of a counter with the total that it led to. */
export const counterRows: Transform = (question, record) => {
  if (!record) return null;
  let total = 0;
  const history = entriesOf(record).map((entry) => ({...entry, total: String((total += entry.value))}));
  return stepRows(question, {...record, history});
};

/** Typed values name whoever stored the answer last. */
export const typedValueRows = entryRows((question, {value}, record) => ({
  user_id: record.user?.id,
  userdata: value,
}));

/** The heart rhythm ticks have no code of their own. */
export const tickRow = oneRow((question) => ({answer_id: [question.answerId ?? null]}));

export const answerCheckAndCount: Answer = (question, value, user) => {
  if (value == null) return null;
  const subAnswers = listOf(value.subAnswers).map((item) => ({
    ...item,
    user,
    ...(item.history && {history: withUser(item.history, user)}),
  }));
  return recordOf(question, value.subAnswers ? {...value, subAnswers} : value);
};

export const checkAndCountRows: Transform = (question, record) => {
  if (!record?.answer) return null;
  const items = listOf(record.subAnswers).flatMap<BackendRecord>((item) => {
    const option = numberedOption(question.options, item?.index);
    if (!option) return [];
    const isTyped = option.type === 'cbFreeText';
    if (!isTyped && option.type !== 'interCounter') {
      return rowOf(question, {user: item.user ?? record.user, time: item.time}, {answer_id: [option.id]});
    }
    return entriesOf(item).map(({value, time, user}) =>
      rowOf(
        question,
        {user: user ?? record.user, time},
        isTyped ? {user_data: value} : {answer_id: [option.id]},
      ),
    );
  });
  if (question.buttonType !== 'details') return items;
  return [rowOf(question, {user: record.user, time: record.topTime}, {answer_id: [1]}), ...items];
};
