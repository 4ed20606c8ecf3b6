/**
 * Records as rows for the server. Most types send one of four shapes: yes or no, a text, a leading code with
 * option ids, or one row for each entry of a history. Nothing and an empty list both mean: no rows.
 */
import type {
  AnswerUser,
  BackendRecord,
  QuestionDefinition,
  QuestionTypeOperations,
  Scenario,
} from '@/scenariomodel/types';

import {entriesOf, type HistoryEntry} from './history';
import {optionIds} from './options';

export type Transform = NonNullable<QuestionTypeOperations['backendTransform']>;

type Fields = Partial<BackendRecord>;

export function rowOf(
  question: QuestionDefinition,
  {user, time}: {user?: AnswerUser; time?: string},
  fields: Fields,
): BackendRecord {
  return {user_id: user?.id, question_id: question.id, time, ...fields};
}

/** One row for the record, with the fields that the type adds; none where the type gives nothing. */
export const oneRow =
  (fieldsOf: (question: QuestionDefinition, record: any, scenario?: Scenario) => Fields | null): Transform =>
  (question, record, scenario) => {
    const fields = record ? fieldsOf(question, record, scenario) : null;
    return fields && rowOf(question, record, fields);
  };

/** One row for each entry, with the entry's own time and user. An entry without fields is left out. */
export const entryRows =
  (fieldsOf: (question: QuestionDefinition, entry: HistoryEntry, record: any) => Fields | null): Transform =>
  (question, record) =>
    record &&
    entriesOf(record).flatMap((entry) => {
      const fields = fieldsOf(question, entry, record);
      return fields ? rowOf(question, {user: entry.user ?? record.user, time: entry.time}, fields) : [];
    });

export const yesNo = (yes: unknown): 1 | 2 => (yes ? 1 : 2);

export const yesNoRow = oneRow((question, record) => ({answer_id: [yesNo(record.answer)]}));

export const textRow = oneRow((question, record) => ({
  answer_id: [yesNo(record.answer)],
  userdata: record.answer || undefined,
}));

/** The row of a pathway's note: its answer code is a bare number. */
export const noteRow = oneRow((question, record) => ({
  answer_id: yesNo(record.answer),
  userdata: record.answer || undefined,
}));

export const choicesRow = (code: (record: any) => number): Transform =>
  oneRow((question, record) => ({
    answer_id: [code(record), ...optionIds(question.options, record.selectedIndexes)],
  }));
