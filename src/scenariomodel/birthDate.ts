import {formatTime, readTime} from '@/core/time';

const HALF_A_DAY_MS = 12 * 60 * 60_000;

/**
 * A date of birth is stored as the midnight at which somebody entered it, wherever that was. Half a day later it is
 * the same date in UTC, so every phone reads the day that was meant.
 */
export function birthDateText(stored: unknown, pattern = 'MM/DD/YYYY'): string {
  const midnight = readTime(stored);
  return midnight ? formatTime(midnight.getTime() + HALF_A_DAY_MS, pattern, 'UTC') : '';
}
