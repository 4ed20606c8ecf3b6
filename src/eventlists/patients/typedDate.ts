/** A date of birth while it is typed: "12/31/1990". */
import {birthDateText} from '@/scenariomodel/birthDate';

/** "2/3/1950" has the digits of "02/03/1950". */
const digitsOf = (text: string) =>
  text
    .replace(/\b\d(?=[/.-])/g, '0$&')
    .replace(/\D/g, '')
    .slice(0, 8);
const isBetween = (text: string, highest: number) => Number(text) >= 1 && Number(text) <= highest;

/**
 * What the field shows after a change. It adds the slashes itself, also to a whole date that is pasted. Deleting a
 * slash also deletes the digit before it. An impossible month or day is refused, and the field stays as it was.
 */
export function maskedDate(typed: string, shown: string): string {
  const isDeleting = typed.length < shown.length;
  let digits = digitsOf(typed);
  if (isDeleting && digits === digitsOf(shown)) digits = digits.slice(0, -1);
  const [month, day, year] = [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4)];
  const isRefused =
    (month.length === 2 && !isBetween(month, 12)) || (day.length === 2 && !isBetween(day, 31));
  if (isRefused && !isDeleting) return shown;
  return `${month}${month.length === 2 ? '/' : ''}${day}${day.length === 2 ? '/' : ''}${year}`;
}

const WHOLE = /^(\d\d)\/(\d\d)\/(\d{4})$/;

/** Midnight of that day where the phone is, or null for a day that the calendar lacks. */
export function readTypedDate(text: string): Date | null {
  const [month, day, year] = (WHOLE.exec(text) ?? []).slice(1).map(Number);
  if (!year) return null;
  const date = new Date(year, month! - 1, day);
  return date.getMonth() === month! - 1 && date.getDate() === day ? date : null;
}

/** A stored date as the field shows it; one that is being typed stays as it is. */
export const shownDate = (dob: string | null | undefined): string =>
  !dob || WHOLE.test(dob) || dob.length < 10 ? (dob ?? '') : birthDateText(dob);

const FIRST_YEAR = 1875;

/** What is wrong with a date of birth; empty when nothing is. */
export function dateError(shown: string, now: Date): string {
  if (shown === '') return '';
  if (!WHOLE.test(shown)) return 'Invalid date. Date format must be mm/dd/yyyy.';
  const date = readTypedDate(shown);
  const isPossible = date && date <= now && date.getFullYear() >= FIRST_YEAR;
  return isPossible ? '' : 'Invalid date. Please Try Again.';
}
