/** Lists of criteria that are met or not, and lists in which one option excludes the others. */
import type {RecordOf, Stored} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {chosenOptions, isCleared, listOf, optionAt, toggled} from './options';
import type {PressRule} from './presses';
import {choicesRow, yesNo, type Transform} from './rows';

interface Criterion {
  id?: number;
  text?: string;
  RequiredAnswer?: boolean;
}

/** The main criteria, followed by the additional ones of `criteriaAdditionalModal`. */
export const criteriaOf = (question: QuestionDefinition): Criterion[] => [
  ...listOf<Criterion>(question.options),
  ...listOf<Criterion>(question.type === 'criteriaAdditionalModal' && question.AdditionalOptions),
];

/** The criteria are met if exactly the required ones are chosen, even if some of them aren't shown. */
const isMet = (question: QuestionDefinition, chosen: readonly number[]) =>
  criteriaOf(question).every(
    (criterion, position) => chosen.includes(position) === !!criterion.RequiredAnswer,
  );

/** "None of the above" excludes all others: the last main criterion, or the marked option of any other list. */
export const isNone = ({type, options}: QuestionDefinition, choice: unknown): boolean =>
  type.startsWith('criteria')
    ? choice === listOf(options).length - 1
    : Boolean(optionAt(options, choice)?.RequiredAnswer);

/** Handles a press on a criterion. */
export const criteriaAfterPress: PressRule<'criteriaModal', number> = (question, record, position) => {
  const chosen = toggled(record?.selectedIndexes, position);
  return chosen.filter((each) => isNone(question, each) === isNone(question, position));
};

export const answerCriteria: Answer<'criteriaModal'> = (question, value) =>
  isCleared(value) ? null : recordOf(question, {answer: isMet(question, value), selectedIndexes: value});

const verdictRow = choicesRow((record: RecordOf<'criteriaModal'>) => yesNo(record.answer));

export const criteriaRow: Transform<'criteriaModal'> = (question, record) =>
  verdictRow({...question, options: criteriaOf(question)}, record);

/** For a list with scores. The exclusive option and the others replace each other. */
export const answerScoredChoices: Answer<'MultiSelectDropDownModal'> = (question, value) => {
  if (isCleared(value)) return null;
  const newest = value.at(-1)!;
  const dropsOthers = isNone(question, newest) || (value.length === 2 && isNone(question, value[0]!));
  return recordOf(question, {answer: true, selectedIndexes: dropsOthers ? [newest] : value});
};

/** The sum of the chosen options' scores, which may be 0. Gives nothing if there is no answer. */
export function renderAnswerScore(
  question: QuestionDefinition,
  record: Stored<'MultiSelectDropDownModal'>,
): number | null {
  if (!record?.selectedIndexes) return null;
  const chosen = chosenOptions(question.options, record.selectedIndexes);
  return chosen.reduce((sum, option) => sum + (option.score ?? 0), 0);
}
