/**
 * What a press changes in an answer. All rules have the same form, also those in other files (`shocks`, `criteria`,
 * `earlier`). So a view only draws, and calls them.
 */
import {longDateText, utcMillisText, utcText, wholeMinute} from '@/core/time';
import type {
  ChosenValue,
  InputOf,
  QuestionTypeKey,
  Stored,
  TeamArrivalMark,
} from '@/scenariomodel/answerForms';
import {Questions} from '@/scenariomodel/keys';
import type {QuestionDefinition, Scenario} from '@/scenariomodel/types';

import {entriesOf} from './history';
import {listOf, optionAt, toggled} from './options';
import {typedNumber, valueFault} from './typedNumbers';

/** Gives the new input after a press, or null if nothing changes. The rules get the time, and never read the clock. */
export type PressRule<Type extends QuestionTypeKey, Press, Result = InputOf<Type>> = (
  question: QuestionDefinition,
  record: Stored<Type>,
  press: Press,
  now: Date,
) => Result | null;

/** For a press in a list where several options can be chosen. */
export const toggledOption: PressRule<'modalCheckBoxList', number> = (_question, record, position) =>
  toggled(record?.selectedIndexes, position);

/** Gives a picked time in its stored form, to the minute. The clocks of sepsis also store the time zone. */
export const pickedTime: PressRule<
  'boolTimer' | 'boolSelectTime' | 'boolSelectTimeWithOption',
  Date,
  string
> = ({id, type}, _record, time) =>
  longDateText(
    wholeMinute(id === Questions.STROKE_LAST_NORMAL ? firstOfTwo(time) : time),
    type === 'boolTimer',
  );

/**
 * When the clocks go back, one hour comes twice. This gives the earlier one, so a stroke may seem older than it is, but
 * never newer.
 */
function firstOfTwo(time: Date): Date {
  const before = new Date(time.getTime() - 3_600_000);
  return before.getHours() === time.getHours() ? before : time;
}

/** For a press on one of several values where only one can be chosen. */
export const chosenValue: PressRule<'cbDropdown' | 'cbBool', number, ChosenValue> = (
  {options},
  _record,
  position,
  now,
) => {
  const {id, text: value} = optionAt(options, position) ?? {};
  return {id, value, time: utcText(now)};
};

/** For a press in `multiChoiceMultiCB`. All entries get the time and the user of this press. */
export const toggledChoice: PressRule<'multiChoiceMultiCB', number> = (_question, record, position, now) => {
  const time = utcMillisText(now);
  const before = entriesOf(record);
  const kept = before.filter((entry) => entry.value !== position).map(({value}) => ({value, time}));
  return kept.length < before.length ? kept : [...kept, {value: position, time}];
};

/** Counts one up or down. The count never goes below 0. */
export const counterStep: PressRule<'interCounter', 1 | -1> = (_question, record, step, now) => {
  const count = record?.value ?? 0;
  if (count + step < 0) return null;
  return {value: count + step, history: [...entriesOf(record), {value: step, time: utcMillisText(now)}]};
};

/** Makes an entry from the typed texts. A blood pressure has two, and is stored only if both are there. */
export const valueTyped: PressRule<'cbFreeText', readonly string[]> = (question, record, texts, now) => {
  const numbers = texts.map(typedNumber);
  if (!texts.every(Boolean) || !numbers.some(Boolean)) return null;
  if (texts.some((text) => valueFault(question, text))) return null;
  const value = numbers.map((number) => number || '-').join('/');
  return {answer: value, history: [...entriesOf(record), {value, time: utcMillisText(now)}]};
};

/** Adds a rhythm, with the number of the compression cycle. */
export const rhythmChosen: PressRule<'heartRhythm', {position: number; cycle: number}> = (
  _question,
  record,
  {position, cycle},
  now,
) => ({history: [...entriesOf(record), {value: position, time: utcMillisText(now), cycle}]});

/** The number of the current compression cycle. It is 0 before the first. */
export function compressionCycle({steps, answers}: Pick<Scenario, 'steps' | 'answers'>): number {
  const timer = steps[1]?.questions[0];
  return (timer && answers[timer.id]?.dosageCount) ?? 0;
}

export const isButtonActive = (
  record: Stored<'teamArrivals'>,
  optionText: string,
): TeamArrivalMark | undefined => listOf(record?.answer?.subAnswers).find((mark) => mark.text === optionText);

/** Handles "Paged" and "Arrived". A press sets the mark, and another one removes it. */
export const onTeamArrivalButtonPress: PressRule<'teamArrivals', string> = (
  {id, text, name},
  record,
  optionText,
  now,
) => {
  const time = utcText(now);
  const stored = record?.answer ?? {id, text, name, time, subAnswers: []};
  const marks = listOf(stored.subAnswers);
  const subAnswers = isButtonActive(record, optionText)
    ? marks.filter((mark) => mark.text !== optionText)
    : [...marks, {text: optionText, time}];
  return {...stored, subAnswers};
};

/** Makes one entry from several fields, once all of them have a text. The texts come by the id of their field. */
export const submitMultiFreeTextAnswers: PressRule<'multiFreeText', Record<string, string>> = (
  {items, text},
  record,
  typed,
  now,
) => {
  const fields = listOf<{id: string; unit?: string}>(items);
  const selectedValues = Object.fromEntries(fields.map(({id}) => [id, typedNumber(typed[id] ?? '')]));
  if (!fields.length || !Object.values(selectedValues).every(Boolean)) return null;
  if (fields.some((field) => valueFault(field, typed[field.id]!))) return null;
  const value = fields.map(({id, unit}) => ` ${selectedValues[id]} ${unit ?? ''}`).join('');
  return [...entriesOf(record), {selectedValues, value, time: utcText(now), text}];
};
