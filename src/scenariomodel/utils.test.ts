/*
 * Pins down what the shared helpers return for ordinary, empty and odd input. The helpers are
 * called directly with small literal records, and nothing is mocked or carried over from one test
 * to the next. Where the text depends on a time zone the zone is passed in, so the expected text
 * doesn't depend on the machine that runs the test. The tables hold the edge cases: a new rule for
 * a helper belongs there as a row.
 */
import {
  checkAnswers,
  durationText,
  getDateWithTimeZone,
  getInitials,
  isTotalTimeEnded,
  makeCancelable,
} from './utils';

// Two units are shown and the rest is cut off, not rounded. 3725 seconds are 62 full minutes, and
// 62 % 60 leaves 02 beside 1h, while the last 5 seconds vanish. 90061 seconds are 25 full hours,
// so 25 % 24 gives 01 beside 1d. Days don't roll over into a larger unit, and a negative duration
// is raised to 0.
test.each([
  [0, '0m:00s'],
  [75, '1m:15s'],
  [3725, '1h:02m'],
  [90061, '1d:01h'],
  [40 * 86400, '40d:00h'],
  [-5, '0m:00s'],
])('%i seconds read %s', (seconds, text) => {
  expect(durationText(seconds)).toBe(text);
});

// A number picks the pattern by kind of care: 3 gets the seconds, which the helper adds for
// CODEBLUEID alone, and 1 falls back to minutes. A text is used as the pattern itself. 15:04:05
// UTC is 09:04:05 in Chicago, which is six hours behind in January.
test.each([
  [3, '1/5/2024 09:04:05 CST'],
  [1, '1/5/2024 09:04 CST'],
  ['MMMM Do YYYY, HH:mm z', 'January 5th 2024, 09:04 CST'],
])('a stored time in the format %s', (format, text) => {
  expect(getDateWithTimeZone('2024-01-05T15:04:05Z', format, 'America/Chicago')).toBe(text);
  // A missing time must give an empty text whatever the format, and no zone is needed for that.
  expect(getDateWithTimeZone(null, format)).toBe('');
});

// No pattern, or no entries in it, holds because nothing is demanded. Key 2 is there but null,
// which counts as missing. A plain lookup of `constructor` would find the one that objects inherit
// and satisfy '*', so this row fails if the check for own keys is lost. The last row keeps the
// comparison strict: the text '51' is not the id 51.
test.each([
  [undefined, true],
  [{1: '*'}, true],
  [{2: '*'}, false],
  [{constructor: '*'}, false],
  [{1: 'yes', stepThreeOutcome: 51}, true],
  [{stepThreeOutcome: '51'}, false],
])('answers against %j', (pattern, holds) => {
  const answers = {1: {answer: 'yes'}, 2: null, stepThreeOutcome: {id: 51}};
  expect(checkAnswers(pattern, answers)).toBe(holds);
});

// Either mark is enough: a filled `end`, or a history whose last entry is 'end'. The third case
// has an 'end' followed by a 'start', so the code is running again and an earlier end must not
// count.
test('a code is over with its last end mark, in old records and new ones', () => {
  expect(isTotalTimeEnded({startTime: 'x', end: 'y'})).toBe(true);
  expect(isTotalTimeEnded({history: [{answer: 'start'}, {answer: 'end'}]})).toBe(true);
  expect(isTotalTimeEnded({history: [{answer: 'end'}, {answer: 'start'}]})).toBe(false);
  expect(isTotalTimeEnded(undefined)).toBe(false);
});

test('a cancelled operation gives nothing, whether it succeeds or not', async () => {
  for (const result of [Promise.resolve(1), Promise.reject(new Error('late'))]) {
    const {promise, cancel} = makeCancelable(result);
    // The operation has already settled here, but its handlers run later, as microtasks. A cancel
    // in the same turn therefore still comes first and turns both the value and the error into the
    // same refusal.
    cancel();
    await expect(promise).rejects.toEqual({isCanceled: true});
  }
  await expect(makeCancelable(Promise.resolve(1)).promise).resolves.toBe(1);
});

// The first word is cut to its first letter and the others stay whole. ' Lee' splits into an empty
// part and 'Lee'; the empty one is dropped and LEE is not shortened. The blank before "by" belongs
// to the result, so a caller can append it directly, and a name made of blanks gives nothing even
// if there is a title.
test.each([
  [{name: 'alpha beta gamma', title: 'MD'}, ' by A BETA GAMMA MD'],
  [{name: 'Ann', title: ''}, ' by A'],
  [{name: ' Lee', title: 'RN'}, ' by LEE RN'],
  [{name: '  ', title: 'RN'}, ''],
  [undefined, ''],
])('%j is named as "%s"', (user, text) => {
  expect(getInitials(user)).toBe(text);
});
