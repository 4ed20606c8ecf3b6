/**
 * The people who were consulted or called. They are stored by name, because the hospital's list of contacts may change.
 */
import type {RecordOf, Stored} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {chosenOptions, isCleared, listOf, optionAt, toggled} from './options';
import type {PressRule} from './presses';
import {oneRow} from './rows';

/** Each value is a position in the list, or the name of somebody who is no longer in it. */
export const answerContacts: Answer<'dropDownMultiSelect'> = (question, value) =>
  isCleared(value)
    ? null
    : recordOf(question, {
        selectedIndexes: value.map((each) => (typeof each === 'number' ? each : -1)),
        names: value.map((each) =>
          typeof each === 'number' ? (optionAt(question.options, each)?.text ?? '') : each,
        ),
      });

/** Old records have no names. */
export const contactNames = (
  {options}: QuestionDefinition,
  record: Stored<'dropDownMultiSelect'>,
): string[] =>
  record?.names
    ? listOf<string>(record.names)
    : chosenOptions(options, record?.selectedIndexes).map(({text}) => text ?? '');

/** The positions of the ticked people in the current list. */
export function contactPlaces(question: QuestionDefinition, record: Stored<'dropDownMultiSelect'>): number[] {
  const places = listOf<number>(record?.selectedIndexes);
  if (!record?.names) return places;
  const options = listOf(question.options);
  return contactNames(question, record)
    .map((name, index) =>
      optionAt(options, places[index])?.text === name
        ? places[index]!
        : options.findIndex(({text}) => text === name),
    )
    .filter((place) => place >= 0);
}

/** The names of those who are no longer in the current list. */
function contactsGone(question: QuestionDefinition, record: Stored<'dropDownMultiSelect'>): string[] {
  const listed = chosenOptions(question.options, contactPlaces(question, record)).map(({text}) => text ?? '');
  return contactNames(question, record).filter((name) => name && !listed.includes(name));
}

/** All who were chosen, as they are entered. */
export const contactsIn = (question: QuestionDefinition, record: Stored<'dropDownMultiSelect'>) => [
  ...contactsGone(question, record),
  ...contactPlaces(question, record),
];

export const toggledContact: PressRule<'dropDownMultiSelect', number> = (question, record, position) => [
  ...contactsGone(question, record),
  ...toggled(contactPlaces(question, record), position),
];

export const namesRow = oneRow((question, record: RecordOf<'dropDownMultiSelect'>) => {
  const names = contactNames(question, record);
  return names.some(Boolean) ? {answer_id: [1], userdata: names.join(',')} : null;
});

/** The phone number to offer after a press, if the press has chosen a contact. */
export function contactToCall(
  question: QuestionDefinition,
  record: Stored<'dropDownMultiSelect'>,
  position: number,
): string | null {
  const option = optionAt(question.options, position);
  const wasChosen = contactPlaces(question, record).includes(position);
  return option?.callable && !wasChosen ? (option.description ?? null) : null;
}
