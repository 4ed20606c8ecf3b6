/*
 * Checks how times are written as text, read back from stored forms and shown in a zone. Many
 * cases share one moment, 16:00 UTC on 5 March 2024, so different spellings must meet in the same
 * value.
 */
import {formatTime, localIsoText, longDateText, readTime, utcLongText, utcText} from './time';

const instant = new Date('2024-03-05T16:00:00Z');

// The offset's minutes take the sign of its hours: 12:30 at -0330 counts as -210 minutes, so
// minute 30 becomes 240, which is 16:00 UTC.
test.each([
  ['2024-03-05T16:00:00Z'],
  ['2024-03-05T16:00:00.000Z'],
  ['2024-03-05T10:00:00-06:00'],
  ['Tue Mar 05 2024 10:00:00 GMT-0600'],
  ['Tue Mar 05 2024 21:30:00 GMT+0530 (India Standard Time)'],
  ['Tue Mar 05 2024 12:30:00 GMT-0330 (Newfoundland Standard Time)'],
  ['Tue, 05 Mar 2024 16:00:00 GMT'],
])('reads the stored form %s', (text) => {
  expect(readTime(text)).toEqual(instant);
});

test.each([
  [''],
  ['December 17th 2024, 3:35 pm'],
  ['10:00'],
  [null],
  [undefined],
  [{}],
  ['2024-13-45T99:00:00Z'],
])('gives no time for %p', (value) => {
  expect(readTime(value)).toBeNull();
});

test('what the long form writes reads back, with and without the zone name', () => {
  expect(readTime(longDateText(instant))).toEqual(instant);
  expect(readTime(longDateText(instant, true))).toEqual(instant);
});

// Only the offset is replaced: the hours still come from the real zone, so 10:00:00 needs a run
// six hours behind UTC.
test.each([
  [210, '-03:30'],
  [-330, '+05:30'],
  [0, '+00:00'],
])('a phone %i minutes behind Greenwich writes %s', (minutes, offset) => {
  jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(minutes);
  const texts = [localIsoText(instant), longDateText(instant)];
  jest.restoreAllMocks();
  // The backslash keeps a leading plus from being read as a repeat sign.
  expect(texts).toEqual([
    expect.stringMatching(new RegExp(`\\${offset}$`)),
    `Tue Mar 05 2024 10:00:00 GMT${offset.replace(':', '')}`,
  ]);
});

test('the long UTC form is written in English and to the second', () => {
  expect(utcLongText(new Date('2024-03-05T16:00:00.999Z'))).toBe('Tue, 05 Mar 2024 16:00:00 GMT');
});

test('a picked date and time is local time, unless its zone was stored with it', () => {
  expect(readTime('06/01/2020 14:05 -07:00')).toEqual(new Date('2020-06-01T21:05:00Z'));
  expect(readTime('06/01/2020 14:05')).toEqual(new Date(2020, 5, 1, 14, 5));
});

// Read as UTC midnight, it would be 31 January west of Greenwich.
test('a birthday stays the same day in every zone', () => {
  expect(readTime('1950-02-01')?.getDate()).toBe(1);
});

test('stored times are cut to the second', () => {
  expect(utcText(new Date('2024-03-05T16:00:00.999Z'))).toBe('2024-03-05T16:00:00Z');
});

// The first two lie one second apart across the spring change, in different quarter hours, so they
// don't share a kept offset.
test.each([
  ['2021-03-14T07:59:59Z', 'America/Chicago', '3/14/2021 01:59 CST'],
  ['2021-03-14T08:00:00Z', 'America/Chicago', '3/14/2021 03:00 CDT'],
  ['2021-12-31T18:45:00Z', 'Asia/Kathmandu', '1/1/2022 00:30 GMT+5:45'],
])('%s in %s is %s', (time, zone, text) => {
  expect(formatTime(time, 'M/D/Y HH:mm z', zone)).toBe(text);
});

test.each([
  ['M/D/Y HH:mm:ss z', '7/4/2021 14:05:09 CDT'],
  ['MMMM Do YYYY, h:mm:ss A z', 'July 4th 2021, 2:05:09 PM CDT'],
  ['ddd, MMM D, YYYY', 'Sun, Jul 4, 2021'],
  ['MMM D, YYYY H:mm', 'Jul 4, 2021 14:05'],
])('formats with %s', (pattern, text) => {
  expect(formatTime('2021-07-04T19:05:09Z', pattern, 'America/Chicago')).toBe(text);
});
