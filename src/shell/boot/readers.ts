import {isRecord} from '@/core/fromOutside';

/** Makes a value from its stored text. Undefined means that the text is broken or holds something else. */
export type Reader<T> = (stored: string) => T | undefined;

type Fields = Record<string, any>;

function json<T>(check: (value: unknown) => value is T): Reader<T> {
  return (stored) => {
    try {
      const value: unknown = JSON.parse(stored);
      return check(value) ? value : undefined;
    } catch {
      return undefined;
    }
  };
}

export const text: Reader<string> = (stored) => stored;
export const flag = json((value): value is boolean => typeof value === 'boolean');
/** A value of the same kind as another. */
export const like = <T>(other: T) => json((value): value is T => typeof value === typeof other);
export const number = json((value): value is number => typeof value === 'number');
export const record = json((value): value is Fields => isRecord(value));
export const list = json((value): value is any[] => Array.isArray(value));
/** Reads a list, and leaves out everything that isn't a record. */
export const records = <R extends Fields = Fields>(stored: string): R[] | undefined =>
  list(stored)?.filter(isRecord) as R[] | undefined;
