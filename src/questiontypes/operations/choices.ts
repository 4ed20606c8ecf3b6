/** Questions with one choice from a list. */
import {utcLongText} from '@/core/time';
import type {HistoryEntry, RecordOf} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {entriesOf} from './history';
import {codeOf, isCleared, listOf, optionAt} from './options';
import {entryRows, oneRow, yesNo, type Transform} from './rows';

export const answerScored: Answer<'dropDownCounter'> = (question, value) =>
  isCleared(value) ? null : recordOf(question, {selectedIndex: value});

export const scoredRow = oneRow((question, record: RecordOf<'dropDownCounter'>) => {
  if (record.selectedIndex == null) return {answer_id: [1], userdata: '0'};
  const option = optionAt(question.options, record.selectedIndex);
  return option ? {answer_id: [codeOf(option)], userdata: String(option.score ?? 0)} : null;
});

/** A position below 0 clears the choice. */
export const answerSingleWithWarning: Answer<'dropdownSingleSelectWithWarn'> = (question, value) => {
  if (isCleared(value) || value < 0) return null;
  const warning = optionAt(question.options, value)?.showWarning;
  return recordOf(question, {answerTime: utcLongText(), selectedIndex: value, warning});
};

export const singleWithWarningRow = oneRow((question, record: RecordOf<'dropdownSingleSelectWithWarn'>) => {
  if (record.selectedIndex == null) return {answer_id: [1]};
  return optionCode(question, record.selectedIndex);
});

function optionCode(question: QuestionDefinition, position: unknown) {
  const option = optionAt(question.options, position);
  return option ? {answer_id: [codeOf(option)]} : null;
}

export const optionRow = oneRow((question, record: RecordOf<'multiChoiceSingleCB'>) =>
  optionCode(question, record.answer),
);

const entryOption = (question: QuestionDefinition, entry: HistoryEntry<number>) =>
  optionCode(question, entry.value);

export const optionEntryRows = entryRows<RecordOf<'multiChoiceMultiCB'>>(entryOption);

/**
 * Choices from before the code are sent as positions, not as option ids. Question 901 may contain yes and no if the
 * code was changed from adult to pediatric, or back.
 */
export const positionEntryRows = entryRows<RecordOf<'radioMultiChoice'>>((question, entry) =>
  entry.value == null
    ? null
    : {question_id: questionIdFor(question, entry.text), answer_id: [Number(entry.value)]},
);

/** The row for a pulse, from an adult's or a child's code: true or 1 is a pulse, and 2 is a pulse that is too slow. */
export const pulseRow = oneRow((question, record: RecordOf<'radioBoolean'>) => ({
  answer_id: [yesNo(Number(record.answer) === 1)],
}));

/** Finds the question id of an option that has its own. The entry stores the option's text. */
export function questionIdFor(question: QuestionDefinition, text: unknown): number {
  const options = text ? listOf(question.options).filter((option) => option?.text === text) : [];
  return options[options.length - 1]?.id ?? question.id;
}

const rhythmEntryRows = entryRows<RecordOf<'heartRhythm'>>(entryOption);

/** The rhythm of the first cycle may have been corrected. Only its newest entry is sent, after the others. */
export const rhythmRows: Transform<'heartRhythm'> = (question, record) => {
  if (!record) return null;
  const entries = entriesOf(record);
  const firstCycle = entries.filter((entry) => entry.cycle === 1);
  const history = [...entries.filter((entry) => entry.cycle !== 1), ...firstCycle.slice(-1)];
  return rhythmEntryRows(question, {...record, history});
};
