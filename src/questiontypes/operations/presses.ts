/**
 * What a press makes of an answer. All rules have one form, here and beside the types that need more (`shocks`,
 * `criteria`, `earlier`), so a view only draws and calls them.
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

/** The new input after a press, or null where the press changes nothing. No rule reads the clock. */
export type PressRule<Type extends QuestionTypeKey, Press, Result = InputOf<Type>> = (
  question: QuestionDefinition,
  record: Stored<Type>,
  press: Press,
  now: Date,
) => Result | null;

/** The press on a position of a list of which several apply. */
export const toggledOption: PressRule<'modalCheckBoxList', number> = (_question, record, position) =>
  toggled(record?.selectedIndexes, position);

/** A picked time as it is stored: to the minute. The clocks of sepsis keep the name of the zone with it. */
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
 * When clocks are set back, one hour comes twice. The earlier one is taken: a stroke may seem older than it is, but
 * never fresher.
 */
function firstOfTwo(time: Date): Date {
  const before = new Date(time.getTime() - 3_600_000);
  return before.getHours() === time.getHours() ? before : time;
}

/** The press on one of the values that exclude each other. */
export const chosenValue: PressRule<'cbDropdown' | 'cbBool', number, ChosenValue> = (
  {options},
  _record,
  position,
  now,
) => {
  const {id, text: value} = optionAt(options, position) ?? {};
  return {id, value, time: utcText(now)};
};

/** The press on a position of `multiChoiceMultiCB`. All entries take the time and the user of this press. */
export const toggledChoice: PressRule<'multiChoiceMultiCB', number> = (_question, record, position, now) => {
  const time = utcMillisText(now);
  const before = entriesOf(record);
  const kept = before.filter((entry) => entry.value !== position).map(({value}) => ({value, time}));
  return kept.length < before.length ? kept : [...kept, {value: position, time}];
};

/** One step of a counter, up or down. The count never goes below 0. */
export const counterStep: PressRule<'interCounter', 1 | -1> = (_question, record, step, now) => {
  const count = record?.value ?? 0;
  if (count + step < 0) return null;
  return {value: count + step, history: [...entriesOf(record), {value: step, time: utcMillisText(now)}]};
};

/** A number as it was typed, with its leading zero: nobody may read ".5" as 5, nor ",5" of phones that have no point. */
export const typedNumber = (text: string): string => text.trim().replace(/^[.,]/, '0.');

/** The texts typed for one value: one, or the two of a blood pressure, which is nothing by half. */
export const valueTyped: PressRule<'cbFreeText', readonly string[]> = (_question, record, texts, now) => {
  const numbers = texts.map(typedNumber);
  if (!texts.every(Boolean) || !numbers.some(Boolean)) return null;
  const value = numbers.map((number) => number || '-').join('/');
  return {answer: value, history: [...entriesOf(record), {value, time: utcMillisText(now)}]};
};

/** A rhythm that was seen in a running code, with the number of the compression cycle. */
export const rhythmChosen: PressRule<'heartRhythm', {position: number; cycle: number}> = (
  _question,
  record,
  {position, cycle},
  now,
) => ({history: [...entriesOf(record), {value: position, time: utcMillisText(now), cycle}]});

/** The number of the running compression cycle, 0 before the first. */
export function compressionCycle({steps, answers}: Pick<Scenario, 'steps' | 'answers'>): number {
  const timer = steps[1]?.questions[0];
  return (timer && answers[timer.id]?.dosageCount) ?? 0;
}

export const isButtonActive = (
  record: Stored<'teamArrivals'>,
  optionText: string,
): TeamArrivalMark | undefined => listOf(record?.answer?.subAnswers).find((mark) => mark.text === optionText);

/** "Paged" or "Arrived": sets the mark, or takes it back. */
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

/** The texts typed into the fields of one entry, by the id of the field. They make an entry once all are there. */
export const submitMultiFreeTextAnswers: PressRule<'multiFreeText', Record<string, string>> = (
  {items, text},
  record,
  typed,
  now,
) => {
  const fields = listOf<{id: string; unit?: string}>(items);
  const selectedValues = Object.fromEntries(fields.map(({id}) => [id, typedNumber(typed[id] ?? '')]));
  if (!fields.length || !Object.values(selectedValues).every(Boolean)) return null;
  const value = fields.map(({id, unit}) => ` ${selectedValues[id]} ${unit ?? ''}`).join('');
  return [...entriesOf(record), {selectedValues, value, time: utcText(now), text}];
};
