/*
 * Checks `follow` in a frame whose middle is (200, 300): growth between two fingers, its limits,
 * and how far a shift may go.
 */
import {follow, WHOLE} from './zoom';

const frame = {width: 400, height: 600};

test('two fingers enlarge what lies between them, from 1 to 5 times', () => {
  const from = [
    {x: 100, y: 300},
    {x: 200, y: 300},
  ];
  const to = [
    {x: 50, y: 300},
    {x: 250, y: 300},
  ];
  // The point at 150 lies 50 left of the middle; at twice the size it would lie 100 left of it.
  expect(follow(WHOLE, from, to, frame)).toEqual({scale: 2, x: 50, y: 0});
  // 4 times 2 would be 8, so the upper limit holds.
  expect(follow({scale: 4, x: 0, y: 0}, from, to, frame).scale).toBe(5);
  expect(follow({scale: 1.5, x: 90, y: 0}, to, from, frame)).toEqual(WHOLE);
});

test('one finger moves an enlarged picture, but never past its edge', () => {
  const enlarged = {scale: 2, x: 0, y: 0};
  const from = [{x: 200, y: 200}];
  expect(follow(enlarged, from, [{x: 260, y: 170}], frame)).toEqual({scale: 2, x: 60, y: -30});
  // Twice the size leaves 200 to spare sideways and 300 up and down; the finger asks for 700 each
  // way.
  expect(follow(enlarged, from, [{x: 900, y: 900}], frame)).toEqual({scale: 2, x: 200, y: 300});
  expect(follow(WHOLE, from, [{x: 260, y: 170}], frame)).toEqual(WHOLE);
});
