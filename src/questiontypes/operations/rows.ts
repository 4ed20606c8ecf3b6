/**
 * Turns records into rows for the server. Most types use one of four forms: yes or no, a text, a code followed by
 * option ids, or one row for each entry of a history. Undefined and an empty list both mean that there are no rows.
 */
import type {HistoryEntry, QuestionTypeKey, RecordOf} from '@/scenariomodel/answerForms';
import type {
  AnswerRecord,
  AnswerUser,
  BackendRecord,
  QuestionDefinition,
  QuestionTypeOperations,
  Scenario,
} from '@/scenariomodel/types';

import {entriesOf, type EntryOf} from './history';
import {optionIds} from './options';

type RecordTransform<Stored> = NonNullable<QuestionTypeOperations<never, Stored>['backendTransform']>;

export type Transform<Type extends QuestionTypeKey> = RecordTransform<RecordOf<Type>>;

type Fields = Partial<BackendRecord>;

export function rowOf(
  question: QuestionDefinition,
  {user, time}: {user?: AnswerUser; time?: string},
  fields: Fields,
): BackendRecord {
  return {user_id: user?.id, question_id: question.id, time, ...fields};
}

/** Makes one row for a record, with the fields of its type. If the type gives no fields, there is no row. */
export const oneRow =
  <Stored extends AnswerRecord>(
    fieldsOf: (question: QuestionDefinition, record: Stored, scenario?: Scenario) => Fields | null,
  ): RecordTransform<Stored> =>
  (question, record, scenario) => {
    if (!record) return null;
    const fields = fieldsOf(question, record, scenario);
    return fields && rowOf(question, record, fields);
  };

/** Makes one row for each entry, with the entry's own time and user. Entries without fields are left out. */
export const entryRows =
  <Stored extends AnswerRecord>(
    fieldsOf: (question: QuestionDefinition, entry: EntryOf<Stored>, record: Stored) => Fields | null,
  ): RecordTransform<Stored> =>
  (question, record) =>
    record &&
    entriesOf(record).flatMap<BackendRecord>((entry) => {
      const fields = fieldsOf(question, entry, record);
      const {user, time} = entry as HistoryEntry;
      return fields ? rowOf(question, {user: user ?? record.user, time}, fields) : [];
    });

export const yesNo = (yes: unknown): 1 | 2 => (yes ? 1 : 2);

type Answered = AnswerRecord & {answer?: unknown};

export const yesNoRow = oneRow((question, record: Answered) => ({answer_id: [yesNo(record.answer)]}));

type Typed = AnswerRecord & {answer: string};

export const textRow = oneRow((question, record: Typed) => ({
  answer_id: [yesNo(record.answer)],
  userdata: record.answer || undefined,
}));

/** The row for a pathway's note. Its answer code is a single number. */
export const noteRow = oneRow((question, record: Typed) => ({
  answer_id: yesNo(record.answer),
  userdata: record.answer || undefined,
}));

export const choicesRow = <Stored extends AnswerRecord & {selectedIndexes: number[]}>(
  code: (record: Stored) => number,
) =>
  oneRow((question, record: Stored) => ({
    answer_id: [code(record), ...optionIds(question.options, record.selectedIndexes)],
  }));
