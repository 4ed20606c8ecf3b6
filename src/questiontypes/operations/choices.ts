/** Questions with one choice from a list. */
import {utcLongText} from '@/core/time';
import type {HistoryEntry, RecordOf} from '@/scenariomodel/answerForms';
import {answersThatStand} from '@/scenariomodel/document/standing';
import type {QuestionDefinition, Scenario} from '@/scenariomodel/types';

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

/** The entries that nobody has struck out. */
const standingEntries = <Type extends 'radioBoolean' | 'heartRhythm'>(
  {id}: QuestionDefinition,
  record: RecordOf<Type>,
  scenario?: Scenario,
) => entriesOf<RecordOf<Type>>(scenario ? answersThatStand(scenario)[id] : record);

/** From an adult's or a child's code: true or 1 is a pulse, and 2 is a pulse that is too slow. */
const yesNoOfPulse = oneRow((_, record: RecordOf<'radioBoolean'>) => ({
  answer_id: [yesNo(Number(record.answer) === 1)],
}));

/** There may be several entries on the pulse before the code. The row says the newest that stands. */
export const pulseRow: Transform<'radioBoolean'> = (question, record, scenario) => {
  const newest = record && standingEntries<'radioBoolean'>(question, record, scenario).at(-1);
  return yesNoOfPulse(
    question,
    newest ? {...record, ...newest, answer: newest.value ?? record.answer} : record,
  );
};

/** Finds the question id of an option that has its own. The entry stores the option's text. */
export function questionIdFor(question: QuestionDefinition, text: unknown): number {
  const options = text ? listOf(question.options).filter((option) => option?.text === text) : [];
  return options[options.length - 1]?.id ?? question.id;
}

const rhythmEntryRows = entryRows<RecordOf<'heartRhythm'>>(entryOption);

/** The rhythm of the first cycle may have been corrected. Only its newest entry that stands is sent, after the others. */
export const rhythmRows: Transform<'heartRhythm'> = (question, record, scenario) => {
  if (!record) return null;
  const entries = entriesOf(record);
  const firstCycle = entries.filter((entry) => entry.cycle === 1);
  const standing = standingEntries<'heartRhythm'>(question, record, scenario);
  const newest = firstCycle.findLast((entry) => standing.includes(entry)) ?? firstCycle.at(-1);
  const history = [...entries.filter((entry) => entry.cycle !== 1), ...(newest ? [newest] : [])];
  return rhythmEntryRows(question, {...record, history});
};
