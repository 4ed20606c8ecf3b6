/** Inputs as records. Nothing in place of a record means: not answered, or no longer. */
import {utcText} from '@/core/time';
import type {
  AnswerRecord,
  AnswerUser,
  QuestionDefinition,
  QuestionTypeOperations,
} from '@/scenariomodel/types';

import {latestOf, withUser} from './history';
import {isCleared} from './options';

export type Answer = NonNullable<QuestionTypeOperations['answer']>;

export const recordOf = (question: QuestionDefinition, fields: object): AnswerRecord => ({
  id: question.id,
  type: question.type,
  ...fields,
});

/** For yes/no questions: false is an answer, and they are never taken back. */
export const anyValue: Answer = (question, value) => recordOf(question, {answer: value});

export const unlessNull: Answer = (question, value) =>
  value == null ? null : recordOf(question, {answer: value});

export const unlessCleared: Answer = (question, value) =>
  isCleared(value) ? null : recordOf(question, {answer: value});

/** A list that grows: each entry names whoever made it, not whoever made the last one. */
export const entryList: Answer = (question, value, user) =>
  isCleared(value) ? null : recordOf(question, {answer: withUsers(value, user)});

/** Lists stand alone, or as the history or the marks of a value. */
function withUsers(value: any, user?: AnswerUser): unknown {
  if (Array.isArray(value)) return withUser(value, user);
  if (Array.isArray(value?.history)) return {...value, history: withUser(value.history, user)};
  if (Array.isArray(value?.subAnswers)) return {...value, subAnswers: withUser(value.subAnswers, user)};
  return value;
}

/** The positions of the chosen options, in the order of choosing. */
export const positions: Answer = (question, value) =>
  isCleared(value) ? null : recordOf(question, {selectedIndexes: value});

/** Values that bring their own time and stand in the document without a history. */
export const stampedValue: Answer = (question, value, user) =>
  isCleared(value) ? null : recordOf(question, {answer: withUsers(value, user), time: utcText(), user});

/** The input is the whole new history; the newest value is the answer. */
export const newHistory: Answer = (question, value, user) => {
  const fields = latestOf(isCleared(value) ? value : withUser(value, user));
  return fields && recordOf(question, fields);
};

/** The input brings the record's fields itself, maybe with a history in which each entry names whoever made it. */
export const givenHistory: Answer = (question, value, user) => {
  if (value == null) return null;
  const history = Array.isArray(value.history) ? {history: withUser(value.history, user)} : {};
  return recordOf(question, {...value, ...history});
};
