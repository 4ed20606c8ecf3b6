/** One option out of a list. */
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

/** A position below 0 takes the choice back. */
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
 * Pre-documented choices go out as positions, not as option ids. Question 901 may hold yes and no from the
 * other side of the protocol.
 */
export const positionEntryRows = entryRows<RecordOf<'radioMultiChoice'>>((question, entry) =>
  entry.value == null
    ? null
    : {question_id: questionIdFor(question, entry.text), answer_id: [Number(entry.value)]},
);

/** A pulse as documented on either side: true or 1 is a pulse, 2 is a pulse too slow to count. */
export const pulseRow = oneRow((question, record: RecordOf<'radioBoolean'>) => ({
  answer_id: [yesNo(Number(record.answer) === 1)],
}));

/** Some options have question ids of their own, found by the text that an entry keeps. */
export function questionIdFor(question: QuestionDefinition, text: unknown): number {
  const options = text ? listOf(question.options).filter((option) => option?.text === text) : [];
  return options[options.length - 1]?.id ?? question.id;
}

const rhythmEntryRows = entryRows<RecordOf<'heartRhythm'>>(entryOption);

/** A rhythm seen in the first cycle may be corrected: only its newest entry is sent, behind the others. */
export const rhythmRows: Transform<'heartRhythm'> = (question, record) => {
  if (!record) return null;
  const entries = entriesOf(record);
  const firstCycle = entries.filter((entry) => entry.cycle === 1);
  const history = [...entries.filter((entry) => entry.cycle !== 1), ...firstCycle.slice(-1)];
  return rhythmEntryRows(question, {...record, history});
};
