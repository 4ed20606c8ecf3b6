import {deviceZone, formatTime, readTime} from '@/core/time';

const HALF_A_DAY_MS = 12 * 60 * 60_000;

/**
 * A date of birth is stored as midnight in the time zone where it was entered. Half a day later it is the same date in
 * UTC, so every phone reads the day that was meant. Only New Zealand's summer time is further ahead: there, midnight of
 * the phone's own zone is read as that day.
 */
export function birthDateText(stored: unknown, pattern = 'MM/DD/YYYY', here = deviceZone()): string {
  const midnight = readTime(stored);
  if (!midnight) return '';
  if (formatTime(midnight, 'HH:mm', here) === '00:00') return formatTime(midnight, pattern, here);
  return formatTime(midnight.getTime() + HALF_A_DAY_MS, pattern, 'UTC');
}
