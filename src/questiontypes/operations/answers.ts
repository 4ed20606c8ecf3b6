/** Turns inputs into stored records. Undefined or null means that the question isn't answered, or not any more. */
import {utcText} from '@/core/time';
import type {HistoryEntry, InputOf, QuestionTypeKey, RecordOf} from '@/scenariomodel/answerForms';
import type {
  AnswerRecord,
  AnswerUser,
  QuestionDefinition,
  QuestionTypeOperations,
} from '@/scenariomodel/types';

import {withUser} from './history';
import {isCleared} from './options';

/** What a question type does with answers, by the name of the type. */
export type OperationsOf<Type extends QuestionTypeKey> = QuestionTypeOperations<
  InputOf<Type>,
  RecordOf<Type>
>;

export type Answer<Type extends QuestionTypeKey> = NonNullable<OperationsOf<Type>['answer']>;

type Given<Value> = Value | null | undefined;

export const recordOf = <Fields extends object>(
  question: QuestionDefinition,
  fields: Fields,
): AnswerRecord & Fields => ({id: question.id, type: question.type, ...fields});

/** For yes/no questions. False is an answer, and an answer can't be cleared. */
export const anyValue = <Value>(question: QuestionDefinition, value: Given<Value>) =>
  recordOf(question, {answer: value as Value});

export const unlessNull = <Value>(question: QuestionDefinition, value: Given<Value>) =>
  value == null ? null : recordOf(question, {answer: value as Value});

export const unlessCleared = <Value>(question: QuestionDefinition, value: Given<Value>) =>
  isCleared(value) ? null : recordOf(question, {answer: value});

/** For lists that grow. Each entry keeps the user who made it. */
export const entryList = <Value>(question: QuestionDefinition, value: Given<Value>, user?: AnswerUser) =>
  isCleared(value) ? null : recordOf(question, {answer: withUsers(value, user)});

/** The list is the answer itself, or the history or the marks of an answer. */
function withUsers<Value>(value: Value, user?: AnswerUser): Value {
  if (Array.isArray(value)) return withUser(value, user) as Value;
  const {history, subAnswers} = Object(value);
  if (Array.isArray(history)) return {...value, history: withUser(history, user)};
  if (Array.isArray(subAnswers)) return {...value, subAnswers: withUser(subAnswers, user)};
  return value;
}

/** The positions of the chosen options, in the order of choosing. */
export const positions = (question: QuestionDefinition, value: Given<number[]>) =>
  isCleared(value) ? null : recordOf(question, {selectedIndexes: value});

/** For values that have their own time. The document shows them without a history. */
export const stampedValue = <Value>(question: QuestionDefinition, value: Given<Value>, user?: AnswerUser) =>
  isCleared(value) ? null : recordOf(question, {answer: withUsers(value, user), time: utcText(), user});

/** The input is the whole new history. Its newest value is the answer. */
export const newHistory = <Entry extends HistoryEntry>(
  question: QuestionDefinition,
  value: Given<Entry[]>,
  user?: AnswerUser,
) => {
  if (isCleared(value)) return null;
  const history = withUser(value, user);
  const answer: Entry['value'] = history.at(-1)?.value;
  return recordOf(question, {answer, history});
};

/** The input already has the fields of the record, maybe with a history. Each entry of it names its user. */
export const givenHistory = <Fields extends {history?: {user?: AnswerUser}[]}>(
  question: QuestionDefinition,
  value: Given<Fields>,
  user?: AnswerUser,
) => {
  if (value == null) return null;
  const history = Array.isArray(value.history) ? {history: withUser(value.history, user)} : {};
  return recordOf(question, {...value, ...history});
};
