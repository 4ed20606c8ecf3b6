/** Criteria lists with a verdict, and lists with one option that excludes the others. */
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

/** The main criteria and, behind them, the additional ones of `criteriaAdditionalModal`. */
export const criteriaOf = (question: QuestionDefinition): Criterion[] => [
  ...listOf<Criterion>(question.options),
  ...listOf<Criterion>(question.type === 'criteriaAdditionalModal' && question.AdditionalOptions),
];

/** Met exactly when the required criteria are chosen and no others, whether or not they are all shown. */
const isMet = (question: QuestionDefinition, chosen: readonly number[]) =>
  criteriaOf(question).every(
    (criterion, position) => chosen.includes(position) === !!criterion.RequiredAnswer,
  );

/** A press on a criterion. The last of the main criteria stands alone. */
export const criteriaAfterPress: PressRule<'criteriaModal', number> = (question, record, position) => {
  const exclusive = listOf(question.options).length - 1;
  const chosen = toggled(record?.selectedIndexes, position);
  if (position === exclusive) return chosen.includes(exclusive) ? [exclusive] : [];
  return chosen.filter((each) => each !== exclusive);
};

export const answerCriteria: Answer<'criteriaModal'> = (question, value) =>
  isCleared(value) ? null : recordOf(question, {answer: isMet(question, value), selectedIndexes: value});

const verdictRow = choicesRow((record: RecordOf<'criteriaModal'>) => yesNo(record.answer));

export const criteriaRow: Transform<'criteriaModal'> = (question, record) =>
  verdictRow({...question, options: criteriaOf(question)}, record);

/** Of a scored list: choosing the exclusive option drops the others, choosing another one drops it. */
export const answerScoredChoices: Answer<'MultiSelectDropDownModal'> = (question, value) => {
  if (isCleared(value)) return null;
  const isExclusive = (position: number) => !!optionAt(question.options, position)?.RequiredAnswer;
  const newest = value.at(-1)!;
  const dropsOthers = isExclusive(newest) || (value.length === 2 && isExclusive(value[0]!));
  return recordOf(question, {answer: true, selectedIndexes: dropsOthers ? [newest] : value});
};

/** The sum of the chosen options' scores, 0 included; nothing while unanswered. */
export function renderAnswerScore(
  question: QuestionDefinition,
  record: Stored<'MultiSelectDropDownModal'>,
): number | null {
  if (!record?.selectedIndexes) return null;
  const chosen = chosenOptions(question.options, record.selectedIndexes);
  return chosen.reduce((sum, option) => sum + (option.score ?? 0), 0);
}
