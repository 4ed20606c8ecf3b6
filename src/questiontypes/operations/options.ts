/** What questions with choices share. A choice is kept as its position in the question's options. */

/**
 * The option at a stored position, or nothing: a protocol may have changed since the answer was given, and
 * that must never stop an upload.
 */
export function optionAt<Option = any>(options: unknown, position: unknown): Option | undefined {
  return Array.isArray(options) && Number.isInteger(position) ? options[position as number] : undefined;
}

/** An entry of a group names its option by number; where none has that number, by place. */
export const numberedOption = (options: unknown, index: unknown): any =>
  listOf(options).find((option) => option.optionIndex === index) ?? optionAt(options, index);

/** The server's ids of the options at these positions, in this order. Options that are gone are left out. */
export function optionIds(options: unknown, positions: unknown): number[] {
  return chosenOptions(options, positions).map((option) => option.id ?? null);
}

export function chosenOptions<Option = any>(options: unknown, positions: unknown): Option[] {
  return listOf<number>(positions).flatMap((position) => optionAt<Option>(options, position) ?? []);
}

export const listOf = <Item = any>(value: unknown): Item[] => (Array.isArray(value) ? value : []);

export const isRecord = (value: unknown): value is Record<string, any> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The inputs that take an answer back. Position 0 and the number 0 are answers. */
export const isCleared = (value: unknown): boolean =>
  value == null || value === false || value === '' || (Array.isArray(value) && value.length === 0);

/** The positions after a press on one of them: taken back when it was chosen, else added at the end. */
export function toggled(positions: unknown, position: number): number[] {
  const chosen = listOf<number>(positions);
  return chosen.includes(position) ? chosen.filter((each) => each !== position) : [...chosen, position];
}
