import {ScenarioKeys} from '../keys';
import type {ScenarioAnswers} from '../types';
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
