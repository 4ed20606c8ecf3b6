/*
 * Runs the pure rules of a heart attack on small tables of made-up answers, with no store and no
 * screen. The records hold just the fields that a rule reads, and the onset is passed in, so no
 * row depends on the clock.
 */
import type {QuestionDefinition} from '@/scenariomodel/types';

import {findingsOutcomes, heartScore, isOnsetOver12Hours, riskOf} from './rules';

const [YES, NO, OPEN] = [{answer: true}, {answer: false}, undefined];

// Null, an onset nobody knows, does not count as over 12 hours, so the third row gets no 52. In
// the eighth row a raised troponin alone decides nothing: it counts only once ST depression is
// answered no.
test.each([
  [YES, OPEN, OPEN, true, [50, 52]],
  [YES, OPEN, OPEN, false, [50, null]],
  [YES, NO, NO, null, [50, null]],
  [NO, NO, YES, true, [51, null]],
  [NO, YES, OPEN, false, [51, null]],
  [NO, NO, NO, false, [null, null]],
  [NO, NO, OPEN, false, [null, null]],
  [NO, OPEN, YES, false, [null, null]],
  [OPEN, YES, YES, true, [null, null]],
])('ST elevation %j, ST depression %j, troponin %j, over 12 hours %j', (ecg, st, troponin, isOver, ids) => {
  const found = findingsOutcomes({53110: ecg, 53120: st, 53130: troponin}, isOver);
  expect(found).toEqual([
    ['stepThreeOutcome', ids[0]],
    ['stepThreeSecondaryOutcome', ids[1]],
  ]);
});

test('who has a STEMI and a catheter in reach is for that also after another look at the ECG', () => {
  const of = (ecg: object) => findingsOutcomes({53110: ecg, 54110: YES}, false)[1];
  expect([NO, YES].map(of)).toEqual([
    ['stepThreeSecondaryOutcome', null],
    ['stepThreeSecondaryOutcome', 52],
  ]);
});

// Without a running clock the place in the list decides: -1 is no choice, 0 is under 12 hours,
// anything higher is over.
test.each([
  [undefined, null],
  [{answer: true, selectedIndex: -1}, null],
  [{answer: false, selectedIndex: 0}, false],
  [{answer: false, selectedIndex: 1}, true],
  [{answer: false, selectedIndex: 2}, true],
])('an onset answered with %j', (onset, isOver) => {
  expect(isOnsetOver12Hours({answers: {51040: onset}})).toBe(isOver);
});

const scores = (...points: number[]) => points.map((score, id) => ({id, text: String(score), score}));
const questions = [
  {id: 1, type: 'dropDownCounter', options: scores(0, 1, 2)},
  {id: 2, type: 'MultiSelectDropDownModal', options: scores(1, 1, 1, 2)},
  {id: 3, type: 'FreeText'},
] as QuestionDefinition[];

// Second row: 1 + (1 + 1 + 1) = 4. Third row: 2 + (1 + 2) = 5, as place 9 has no option and free
// text never scores.
test.each([
  [{}, 0],
  [{1: {selectedIndex: 1}, 2: {selectedIndexes: [0, 1, 2]}}, 4],
  [{1: {selectedIndex: 2}, 2: {selectedIndexes: [0, 3, 9]}, 3: {selectedIndex: 1}}, 5],
])('the HEART score of %j', (answers, score) => {
  expect(heartScore(questions, answers)).toBe(score);
});

// Both sides of each border: 3 to 4 and 6 to 7.
test.each([
  [0, 59],
  [3, 59],
  [4, 58],
  [6, 58],
  [7, 57],
])('%i points', (score, risk) => {
  expect(riskOf(score)).toBe(risk);
});
