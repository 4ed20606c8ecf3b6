import {weakMapMemoize} from 'reselect';

import {ScenarioKeys} from '../keys';
import type {QuestionDefinition, ScenarioAnswers, StrikeOuts} from '../types';
import {answerOf, getCommentsWithTimeZones} from '../utils';
import type {DeletedEntryMark, DocumentEntry, EntryComment} from './types';

/** The comments on a row, as they are stored. */
export function getEntryComments(answers: ScenarioAnswers, id: unknown): EntryComment[] | null {
  const comments = answerOf(answers[ScenarioKeys.EVENT_DOC_COMMENTS], String(id));
  return Array.isArray(comments) ? comments : null;
}

/** Who struck a row out; null when nobody did. */
export const getEntryDeleted = (answers: ScenarioAnswers, id: unknown): DeletedEntryMark | null =>
  answerOf(answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES], String(id)) ?? null;

/** Rows of a question begin with its number. */
export const questionIdOf = (rowId: string | number): number => Number(String(rowId).split('-')[0]);

/** These are stored anew as a whole: all their entries may bear the time of the last change. */
const SHARED_TIME: readonly string[] = ['cbStaff', 'multiChoiceMultiCB'];
/** Several choices make one row of these, which has the time of the first. */
export const SEVERAL_CHOICES: readonly string[] = ['ivaccess', 'airwayAccess'];

/** What was done before the code was documented: 900 to 909. Its entries are edited, time and all. */
export const isEarlier = (questionId: number): boolean => questionId >= 900 && questionId < 910;

/**
 * Tells an entry from any other that ever stands under the same id. Marks of older phones lack it: they count for
 * whatever has the id. So do marks on entries that can be edited.
 */
export function entryName(
  {id, type}: Pick<QuestionDefinition, 'id' | 'type'>,
  {time, answer}: Pick<DocumentEntry, 'time' | 'answer'>,
): string | undefined {
  if (isEarlier(id)) return undefined;
  if (SHARED_TIME.includes(type)) return answer;
  return SEVERAL_CHOICES.includes(type) ? `${time} ${answer}` : time;
}

/** A mark may have been set on what stood under the same id before. */
export const isMarkOf = (
  {entry}: DeletedEntryMark,
  question: Pick<QuestionDefinition, 'id' | 'type'>,
  row: Pick<DocumentEntry, 'time' | 'answer'>,
): boolean => entry === undefined || entry === entryName(question, row);

/** Whether the entry that has its row under this id is struck out, by itself or with its whole question. */
export function isStruckOut(
  answers: ScenarioAnswers,
  question: Pick<QuestionDefinition, 'id' | 'type'>,
  row: Pick<DocumentEntry, 'id' | 'time' | 'answer'>,
): boolean {
  const mark = getEntryDeleted(answers, row.id) ?? getEntryDeleted(answers, question.id);
  return !!mark && isMarkOf(mark, question, row);
}

/** Whether the entry of a site or airway with this line is struck out. Each phase has its own entry of them. */
export const isLineStruckOut = (answers: ScenarioAnswers, place: string, line: string): boolean =>
  Object.entries(answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES] ?? {}).some(
    ([id, {entry, row}]) => id.startsWith(`${place}-`) && !row && entry?.includes(line),
  );

const commentsOf = (answers: ScenarioAnswers, id: unknown): EntryComment[] | null =>
  getCommentsWithTimeZones(getEntryComments(answers, id)) ?? null;

type Marks = Pick<DocumentEntry, 'deleted' | 'comments' | 'topDeleted'>;

/** The comments and the deletion mark of the row itself. */
export const ownMarks = (answers: ScenarioAnswers, id: unknown): Marks => ({
  deleted: getEntryDeleted(answers, id),
  comments: commentsOf(answers, id),
});

/** The same, where striking out the whole question strikes out its rows too. */
export const questionMarks = (answers: ScenarioAnswers, id: unknown, questionId: number): Marks => ({
  deleted: getEntryDeleted(answers, id) ?? getEntryDeleted(answers, questionId),
  comments: commentsOf(answers, id),
});

export const topMarks = (answers: ScenarioAnswers, id: unknown, questionId: number): Marks => ({
  ...questionMarks(answers, id, questionId),
  ...(getEntryDeleted(answers, questionId) && {topDeleted: true}),
});

const NO_MARKS: StrikeOuts = {};
const replaced = weakMapMemoize((marks: StrikeOuts): DocumentEntry[] =>
  Object.entries(marks).flatMap(([id, {row, ...deleted}]) =>
    row ? {id, ...row, deleted, replaced: true} : [],
  ),
);

/** Entries of a question that others have replaced. */
export const replacedRows = (answers: ScenarioAnswers, questionId: number): DocumentEntry[] =>
  replaced(answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES] ?? NO_MARKS)
    .filter(({id}) => questionIdOf(id!) === questionId)
    .map((row) => ({...row, comments: commentsOf(answers, row.id)}));
