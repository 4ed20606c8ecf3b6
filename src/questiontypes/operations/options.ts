/** Functions for questions with options. A choice is stored as its position in the question's options. */
import type {QuestionOption} from '@/scenariomodel/types';

/**
 * The option at a stored position. It may be missing, because the protocol may have changed since the answer. That must
 * never stop an upload.
 */
export function optionAt<Option = QuestionOption>(
  options: readonly Option[] | null | undefined,
  position: unknown,
): Option | undefined {
  return Array.isArray(options) && Number.isInteger(position) ? options[position as number] : undefined;
}

/** Finds the option of an entry by its number, or by its position if no option has that number. */
export const numberedOption = (
  options: readonly QuestionOption[] | undefined,
  index: unknown,
): QuestionOption | undefined =>
  listOf(options).find((option) => option.optionIndex === index) ?? optionAt(options, index);

/** The server's id of an option, or null if the protocol has none. */
export const codeOf = ({id}: QuestionOption): number | null => id ?? null;

/** The server's ids of the options at these positions, in the same order. Missing options are left out. */
export function optionIds(
  options: readonly QuestionOption[] | undefined,
  positions: unknown,
): (number | null)[] {
  return chosenOptions(options, positions).map(codeOf);
}

export function chosenOptions<Option = QuestionOption>(
  options: readonly Option[] | undefined,
  positions: unknown,
): Option[] {
  return listOf(positions).flatMap((position) => optionAt(options, position) ?? []);
}

/**
 * Gives the value if it is a list, otherwise an empty list. Records also come from servers and other phones, so
 * anything may be there.
 */
export function listOf<Item>(value: readonly Item[] | null | undefined): Item[];
export function listOf<Item = unknown>(value: unknown): Item[];
export function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

export {isRecord} from '@/core/fromOutside';

/** Whether an input clears the answer. Position 0 and the number 0 are answers. */
export const isCleared = <Value>(value: Value | null | undefined): value is null | undefined =>
  value == null || value === false || value === '' || (Array.isArray(value) && value.length === 0);

/** The positions after a press on one of them. It is removed if it was chosen, otherwise added at the end. */
export function toggled(positions: unknown, position: number): number[] {
  const chosen = listOf<number>(positions);
  return chosen.includes(position) ? chosen.filter((each) => each !== position) : [...chosen, position];
}
