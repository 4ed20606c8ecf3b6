/** Who was consulted or called. The hospital's list of contacts may change: whom somebody ticked is kept by name. */
import type {RecordOf, Stored} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {chosenOptions, isCleared, listOf, optionAt, toggled} from './options';
import type {PressRule} from './presses';
import {oneRow} from './rows';

/** A place in the list, or the name of somebody who is no longer in it. */
export const answerContacts: Answer<'dropDownMultiSelect'> = (question, value) =>
  isCleared(value)
    ? null
    : recordOf(question, {
        selectedIndexes: value.map((each) => (typeof each === 'number' ? each : -1)),
        names: value.map((each) =>
          typeof each === 'number' ? (optionAt(question.options, each)?.text ?? '') : each,
        ),
      });

/** Records of before have no names. */
export const contactNames = (
  {options}: QuestionDefinition,
  record: Stored<'dropDownMultiSelect'>,
): string[] =>
  record?.names
    ? listOf<string>(record.names)
    : chosenOptions(options, record?.selectedIndexes).map(({text}) => text ?? '');

/** The places in the present list of those who were ticked. */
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

export const toggledContact: PressRule<'dropDownMultiSelect', number> = (question, record, position) => {
  const places = contactPlaces(question, record);
  const listed = chosenOptions(question.options, places).map(({text}) => text ?? '');
  const gone = contactNames(question, record).filter((name) => name && !listed.includes(name));
  return [...gone, ...toggled(places, position)];
};

export const namesRow = oneRow((question, record: RecordOf<'dropDownMultiSelect'>) => {
  const names = contactNames(question, record);
  return names.some(Boolean) ? {answer_id: [1], userdata: names.join(',')} : null;
});

/** The number to offer a call to after a press: that of a contact that the press chose. */
export function contactToCall(
  question: QuestionDefinition,
  record: Stored<'dropDownMultiSelect'>,
  position: number,
): string | null {
  const option = optionAt(question.options, position);
  const wasChosen = contactPlaces(question, record).includes(position);
  return option?.callable && !wasChosen ? (option.description ?? null) : null;
}
