/** One option out of a list, and contacts that can be called. */
import {utcLongText} from '@/core/time';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {entriesOf} from './history';
import {chosenOptions, isCleared, listOf, optionAt} from './options';
import {entryRows, oneRow, yesNo} from './rows';

export const answerScored: Answer = (question, value) =>
  isCleared(value) ? null : recordOf(question, {selectedIndex: value});

export const scoredRow = oneRow((question, record) => {
  if (record.selectedIndex == null) return {answer_id: [1], userdata: '0'};
  const option = optionAt(question.options, record.selectedIndex);
  return option ? {answer_id: [option.id], userdata: String(option.score ?? 0)} : null;
});

/** A position below 0 takes the choice back. */
export const answerSingleWithWarning: Answer = (question, value) => {
  if (isCleared(value) || value < 0) return null;
  const warning = optionAt(question.options, value)?.showWarning;
  return recordOf(question, {answerTime: utcLongText(), selectedIndex: value, warning});
};

export const singleWithWarningRow = oneRow((question, record) => {
  if (record.selectedIndex == null) return {answer_id: [1]};
  const option = optionAt(question.options, record.selectedIndex);
  return option ? {answer_id: [option.id]} : null;
});

export const optionRow = oneRow((question, record) => {
  const option = optionAt(question.options, record.answer);
  return option ? {answer_id: [option.id]} : null;
});

export const optionEntryRows = entryRows((question, entry) => {
  const option = optionAt(question.options, entry.value);
  return option ? {answer_id: [option.id]} : null;
});

/**
 * Pre-documented choices go out as positions, not as option ids. Question 901 may hold yes and no from the
 * other side of the protocol.
 */
export const positionEntryRows = entryRows((question, entry) =>
  entry.value == null
    ? null
    : {question_id: questionIdFor(question, entry.text), answer_id: [Number(entry.value)]},
);

/** A pulse as documented on either side: true or 1 is a pulse, 2 is a pulse too slow to count. */
export const pulseRow = oneRow((question, record) => ({answer_id: [yesNo(Number(record.answer) === 1)]}));

/** Some options have question ids of their own, found by the text that an entry keeps. */
export function questionIdFor(question: QuestionDefinition, text: unknown): number {
  const options = text ? listOf(question.options).filter((option) => option?.text === text) : [];
  return options[options.length - 1]?.id ?? question.id;
}

/** A rhythm seen in the first cycle may be corrected: only its newest entry is sent, behind the others. */
export const rhythmRows: typeof optionEntryRows = (question, record) => {
  if (!record) return null;
  const entries = entriesOf(record);
  const firstCycle = entries.filter((entry) => entry.cycle === 1);
  const history = [...entries.filter((entry) => entry.cycle !== 1), ...firstCycle.slice(-1)];
  return optionEntryRows(question, {...record, history});
};

export const namesRow = oneRow((question, record) => {
  const texts = chosenOptions(question.options, record.selectedIndexes).map((option) => option.text ?? '');
  return texts.some(Boolean) ? {answer_id: [1], userdata: texts.join(',')} : null;
});

/** The number to offer a call to after a press: that of a contact that the press chose. */
export function contactToCall(question: QuestionDefinition, record: any, position: number): string | null {
  const option = optionAt(question.options, position);
  const wasChosen = listOf(record?.selectedIndexes).includes(position);
  return option?.callable && !wasChosen ? (option.description ?? null) : null;
}

const FILLING = '[\\s().\\-\\u2010-\\u2015]*';
const PHONE_NUMBER = new RegExp(`^${FILLING}(\\+?)((?:${FILLING}\\d)*)`);

/**
 * The number as a telephone link, or nothing when it holds none. Numbers come from the server: only digits go
 * into the link, and reading stops at anything that could make it a device code.
 */
export function telephoneUri(number: string): string | null {
  const [, plus = '', digits = ''] = PHONE_NUMBER.exec(number) ?? [];
  return digits ? `tel:${plus}${digits.replace(/\D/g, '')}` : null;
}
