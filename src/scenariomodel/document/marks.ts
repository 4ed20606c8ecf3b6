import {ScenarioKeys} from '../keys';
import type {ScenarioAnswers} from '../types';
import {answerOf, getCommentsWithTimeZones} from '../utils';
import type {DocumentEntry, EntryComment} from './types';

const commentsOf = (answers: ScenarioAnswers, id: unknown): EntryComment[] | null => {
  const comments = answerOf(answers[ScenarioKeys.EVENT_DOC_COMMENTS], String(id));
  return (Array.isArray(comments) && getCommentsWithTimeZones(comments as EntryComment[])) || null;
};

const deletionOf = (answers: ScenarioAnswers, id: unknown) =>
  answerOf(answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES], String(id)) ?? null;

type Marks = Pick<DocumentEntry, 'deleted' | 'comments' | 'topDeleted'>;

/** The comments and the deletion mark of the row itself. */
export const ownMarks = (answers: ScenarioAnswers, id: unknown): Marks => ({
  deleted: deletionOf(answers, id),
  comments: commentsOf(answers, id),
});

/** The same, where striking out the whole question strikes out its rows too. */
export const questionMarks = (answers: ScenarioAnswers, id: unknown, questionId: number): Marks => ({
  deleted: deletionOf(answers, id) ?? deletionOf(answers, questionId),
  comments: commentsOf(answers, id),
});

export const topMarks = (answers: ScenarioAnswers, id: unknown, questionId: number): Marks => ({
  ...questionMarks(answers, id, questionId),
  ...(deletionOf(answers, questionId) && {topDeleted: true}),
});
