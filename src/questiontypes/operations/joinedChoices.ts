/** Joins lists in which two phones have ticked options at the same time. */
import type {AnswerRecord, QuestionDefinition} from '@/scenariomodel/types';

import {contactsIn} from './contacts';
import {isNone} from './criteria';
import {getQuestionComponentAnswer} from './index';
import {listOf} from './options';

type Choice = number | string;
type Copy = (AnswerRecord & {answer?: unknown; selectedIndexes?: number[]}) | null | undefined;

/** Not a list, but a yes beside reasons for a no. */
const isYes = (copy: Copy): boolean => copy?.answer === true && !listOf(copy.selectedIndexes).length;

/**
 * What either phone has ticked or unticked since `before` holds. "None of the above" gives way to whatever was named.
 * Other answers stay as the `later` one says.
 */
export function joinedChoices(
  question: QuestionDefinition,
  before: Copy,
  copies: readonly Copy[],
  later: Copy,
): Copy {
  if (!copies.some((copy) => Array.isArray(copy?.selectedIndexes)) || copies.some(isYes)) return later;
  const chosenIn = (copy: Copy): Choice[] =>
    question.type === 'dropDownMultiSelect' ? contactsIn(question, copy) : listOf(copy?.selectedIndexes);
  const [then, now] = [chosenIn(before), copies.map(chosenIn)];
  const kept = then.filter((choice) => now.every((list) => list.includes(choice)));
  const added = now.flat().filter((choice) => !then.includes(choice));
  const all = [...new Set([...kept, ...added])];
  const named = all.filter((choice) => !isNone(question, choice));
  const chosen = named.length ? named : all;

  const inOrder = (choices: readonly Choice[]) => [...choices].sort().join();
  const isWhole = (copy: Copy) => copy && inOrder(chosenIn(copy)) === inOrder(chosen);
  const joined = getQuestionComponentAnswer(question, chosen);
  return copies.find(isWhole) ?? (joined && {...later, ...joined});
}
