/*
 * Checks the clock texts and the seconds behind them. The present time is an argument of these
 * functions, so each case sets it as a distance from one fixed start, and no timer has to be
 * faked.
 */
import {
  elapsedTimeText,
  pulselessSince,
  remainingTimeText,
  timerSecondsLeft,
  totalPulselessText,
} from './clocks';

const START = '2024-03-05T10:00:00Z';
const after = (seconds: number) => new Date(Date.parse(START) + seconds * 1000);

test.each([
  [120, -5, '2m:00s'], // this phone's clock is behind
  [120, 0, '2m:00s'],
  [120, 0.9, '2m:00s'],
  [120, 1, '1m:59s'],
  [120, 111, '0m:09s'],
  [120, 500, '0m:00s'],
  [1200, 0, '20m:00s'],
])('%i seconds, %f after their start: %s are left', (seconds, passed, text) => {
  expect(remainingTimeText(START, seconds, after(passed))).toBe(text);
});

// The two largest units are shown: 3660 seconds are 1h:01m, 90000 are 1d:01h.
test.each([
  [-30, '0m:00s'],
  [3599, '59m:59s'],
  [3660, '1h:01m'],
  [86400, '1d:00h'],
  [90000, '1d:01h'],
])('%i seconds have passed: %s', (passed, text) => {
  expect(elapsedTimeText(START, after(passed))).toBe(text);
});

test('a timer that does not run has no seconds left, whatever its last text was', () => {
  const stopped = {running: false, startTime: START, display: '1m:30s'};
  expect(timerSecondsLeft({interval: 120}, stopped, after(30))).toBe(-1);
  expect(timerSecondsLeft({interval: 120}, {...stopped, running: true}, after(30))).toBe(90);
  // One second late, 120 - 121 would give -1, the sign of a stopped timer, so the result must end
  // at 0.
  expect(timerSecondsLeft({interval: 120}, {...stopped, running: true}, after(121))).toBe(0);
});

/**
 * The marks are one minute apart, beginning at 10:00; the single digit allows ten of them.
 */
const span = (...answers: ('start' | 'end')[]) => ({
  history: answers.map((answer, minute) => ({answer, time: `2024-03-05T10:0${minute}:00Z`})),
});

test.each([
  [span('start'), '2024-03-05T10:00:00Z'],
  [span('start', 'end'), undefined],
  [span('start', 'end', 'start'), '2024-03-05T10:02:00Z'],
  [{startTime: START}, START], // events of older phones
  [{startTime: START, end: START}, undefined],
  [undefined, undefined],
])('the present time without a pulse: %j', (record, since) => {
  expect(pulselessSince(record)).toBe(since);
});

// Now is 10:10. With start, end, start, one minute and the open span from 10:02 make 9. After two
// starts, only the time from the second at 10:01 counts.
test.each([
  [span('start', 'end'), '1m:00s'],
  [span('start', 'end', 'start', 'end'), '2m:00s'],
  [span('start', 'end', 'start'), '9m:00s'], // nobody has ended the second one
  [span('start', 'start'), '9m:00s'],
  [span('end', 'start', 'end'), '1m:00s'],
  // ended on a phone whose clock is behind: nothing is taken from the first time
  [
    {
      history: [
        ...span('start', 'end').history,
        {answer: 'start' as const, time: '2024-03-05T10:05:20Z'},
        {answer: 'end' as const, time: '2024-03-05T10:05:00Z'},
      ],
    },
    '1m:00s',
  ],
  [undefined, '0s'],
])('all times without a pulse together: %j', (record, text) => {
  expect(totalPulselessText({103: record}, after(600))).toBe(text);
});
