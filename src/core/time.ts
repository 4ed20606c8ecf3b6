/**
 * The one place that reads and writes times. Stored times are UTC texts to the second; a few question types
 * keep the long form of the platform's date texts ("Tue Mar 05 2024 10:00:00 GMT-0600"), always in English.
 */
import {present} from './present';
import {DAY_NAMES, MONTH_NAMES, timeInZone, two} from './timePattern';

const FALLBACK_ZONE = 'America/Chicago';

const MONTHS = MONTH_NAMES.map((name) => name.slice(0, 3));

/** "2024-03-05T16:00:00Z": how times are stored and sent. A fraction of a second is cut off. */
export function utcText(time: Date = present()): string {
  return `${time.toISOString().slice(0, 19)}Z`;
}

/** "2024-03-05T16:00:00.250Z": for the few entries that tell apart two presses within a second. */
export const utcMillisText = (time: Date = present()): string => time.toISOString();

/** "Tue, 05 Mar 2024 16:00:00 GMT": the form of `answerTime`, which two question types keep. */
export function utcLongText(time: Date = new Date()): string {
  const day = `${DAY_NAMES[time.getUTCDay()]}, ${two(time.getUTCDate())} ${MONTHS[time.getUTCMonth()]}`;
  return `${day} ${time.getUTCFullYear()} ${time.toISOString().slice(11, 19)} GMT`;
}

/** "-0600", or "-06:00" with the colon. */
const offsetText = (time: Date, colon = '') => {
  const minutes = -time.getTimezoneOffset();
  const size = Math.abs(minutes);
  return `${minutes < 0 ? '-' : '+'}${two(Math.floor(size / 60))}${colon}${two(size % 60)}`;
};

const clockText = (time: Date) => [time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':');

/** "2024-03-05T10:00:00-06:00": local time with its offset, as the log writes it. */
export function localIsoText(time: Date = new Date()): string {
  const day = `${time.getFullYear()}-${two(time.getMonth() + 1)}-${two(time.getDate())}`;
  return `${day}T${clockText(time)}${offsetText(time, ':')}`;
}

/** "Tue Mar 05 2024 10:00:00 GMT-0600", with the zone's name in brackets behind it when asked for. */
export function longDateText(time: Date, withZoneName = false): string {
  const day = `${DAY_NAMES[time.getDay()]} ${MONTHS[time.getMonth()]} ${two(time.getDate())} ${time.getFullYear()}`;
  const text = `${day} ${clockText(time)} GMT${offsetText(time)}`;
  return withZoneName ? `${text} (${zoneName(time)})` : text;
}

function zoneName(time: Date): string {
  const parts = new Intl.DateTimeFormat('en-US', {timeZoneName: 'long'}).formatToParts(time);
  return parts.find((part) => part.type === 'timeZoneName')?.value ?? 'UTC';
}

/** A month that nobody knows makes the whole time one that can't be read. */
const monthOf = (name: string): number => {
  const month = MONTHS.indexOf(name);
  return month < 0 ? NaN : month;
};

const ISO_FORM = /^\d{4}-\d\d-\d\dT\d\d:\d\d/;

type ReadParts = (parts: readonly string[]) => Date;

/** The other forms in which the app has ever stored a time, and how their parts are read. */
const OLD_FORMS: readonly (readonly [RegExp, ReadParts])[] = [
  // "2024-03-05": a birthday stays the same day in every zone
  [
    /^(\d{4})-(\d\d)-(\d\d)$/,
    (parts) => {
      const [year, month, date] = parts.map(Number);
      return new Date(year!, month! - 1, date);
    },
  ],
  // "Tue Mar 05 2024 10:00:00 GMT-0600 (Central Standard Time)"
  [
    /^\w{3} (\w{3}) (\d{1,2}) (\d{4}) (\d\d):(\d\d):(\d\d) GMT([+-]\d\d)(\d\d)(?: \(.*\))?$/,
    ([month, ...parts]) => {
      const [date, year, hour, minute, second, zoneHours, zoneMinutes] = parts.map(Number);
      const offset = zoneHours! * 60 + (parts[5]!.startsWith('-') ? -zoneMinutes! : zoneMinutes!);
      return new Date(Date.UTC(year!, monthOf(month!), date, hour, minute! - offset, second));
    },
  ],
  // "Tue, 05 Mar 2024 16:00:00 GMT"
  [
    /^\w{3}, (\d\d) (\w{3}) (\d{4}) (\d\d):(\d\d):(\d\d) GMT$/,
    (parts) => {
      const [date, , year, hour, minute, second] = parts.map(Number);
      return new Date(Date.UTC(year!, monthOf(parts[1]!), date, hour, minute, second));
    },
  ],
  // "06/01/2020 14:05", local time: what the date picker of the disposition gives. Some versions added the zone.
  [
    /^(\d\d)\/(\d\d)\/(\d{4}) (\d\d:\d\d)(?: ([+-]\d\d:\d\d))?$/,
    ([month, date, year, clock, zone = '']) => new Date(`${year}-${month}-${date}T${clock}${zone}`),
  ],
];

const known = (time: Date): Date | null => (Number.isNaN(time.getTime()) ? null : time);

/** Reads every form in which the app has ever stored a time, or gives null. */
export function readTime(value: unknown): Date | null {
  if (value instanceof Date) return known(value);
  if (typeof value === 'number') return known(new Date(value));
  if (typeof value !== 'string') return null;
  const text = value.trim();
  if (ISO_FORM.test(text)) return known(new Date(text));
  for (const [form, read] of OLD_FORMS) {
    const found = form.exec(text);
    if (found) return known(read(found.slice(1)));
  }
  return null;
}

export function isLater(time: unknown, before: unknown): boolean {
  const [one, other] = [readTime(time), readTime(before)];
  return Boolean(one && other && one > other);
}

/** The device's zone, asked anew each time: a phone travels. */
export function deviceZone(): string {
  try {
    return Intl.DateTimeFormat().resolvedOptions().timeZone || FALLBACK_ZONE;
  } catch {
    return FALLBACK_ZONE;
  }
}

/** A stored time in a zone, by a pattern such as "M/D/Y HH:mm z". Gives empty text for no time. */
export function formatTime(value: unknown, pattern: string, zone: string = deviceZone()): string {
  const time = readTime(value);
  return time ? timeInZone(time, pattern, zone) : '';
}

/** The minute that a time lies in. Local setters would go an hour back where clocks are being set back. */
export const wholeMinute = (time: Date): Date => new Date(new Date(time).setUTCSeconds(0, 0));

/** Whole seconds since 1970: durations are differences of these, never of milliseconds. */
export const wholeSeconds = (time: Date): number => Math.floor(time.getTime() / 1000);
