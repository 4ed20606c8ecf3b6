/*
 * Checks the selectors on store states built by hand, without a store. Each state comes from
 * `stateWith` and holds just a few fields. Besides values, two tests compare identity: one
 * selector must give a copy, another the same record again.
 */
import type {Scenario} from '@/scenariomodel/types';

import {ScenarioSelectors, UserSelectors} from './selectors';
import type {StoreState} from './store';

const stateWith = (scenario: Record<string, unknown>, user: Record<string, unknown> = {}) =>
  ({scenario: {answers: {}, steps: [], custom: {}, ...scenario}, user}) as unknown as StoreState;

// The ids 8 and '8' count as the same person. A user id of 0 makes nothing read-only, but an owner
// id of 0 does for user 8.
test.each([
  [0, 7, false],
  [7, 7, false],
  [8, 7, true],
  [8, '8', false],
  [8, 0, true],
])('user %j watches the event of %j: %j', (UserId, ownerId, watches) => {
  expect(ScenarioSelectors.getReadOnly(stateWith({ownerId}, {UserId}))).toBe(watches);
});

/**
 * The total time is found by its place, the fourth question of the first step, hence the three
 * empty ones.
 */
const code = [{questions: [{}, {}, {}, {id: 103}]}];
// A mode that is set decides alone, even 0: the running code isn't over although its total time
// has an end. Without a mode that end decides.
test.each<[string, Partial<Record<keyof Scenario, unknown>>, boolean | null]>([
  ['a stroke', {typeId: 2, steps: code, custom: {CB_MODE: 4}}, false],
  ['a running code', {typeId: 3, steps: code, custom: {CB_MODE: 0}, answers: {103: {end: 'x'}}}, false],
  ['a finished code', {typeId: 3, steps: code, custom: {CB_MODE: 4}}, true],
  ['an old code without an end', {typeId: 3, steps: code, answers: {103: {}}}, false],
  ['an old code with its end', {typeId: 3, steps: code, answers: {103: {end: 'x'}}}, true],
  ['an old code, unanswered', {typeId: 3, steps: code}, false],
  ['a code without its protocol', {typeId: 3}, null],
])('whether the code is over: %s', (_name, scenario, over) => {
  expect(ScenarioSelectors.getFinishedCB(stateWith(scenario))).toBe(over);
});

test('the stroke scale counts the chosen options but the first', () => {
  // Index 2 scores 2, while 0, -1 and 7 add nothing. If the first option counted, its 9 would
  // show.
  const options = [{score: 9}, {score: 1}, {score: 2}];
  const scale = {
    questions: [
      {id: 1, options},
      {id: 2, options},
      {id: 3, options},
      {id: 4, options},
    ],
  };
  const answers = {
    1: {selectedIndex: 0},
    2: {selectedIndex: 2},
    3: {selectedIndex: -1},
    4: {selectedIndex: 7},
  };
  const state = stateWith({typeId: 2, steps: [{questions: []}, scale], answers});
  expect(ScenarioSelectors.getPreNih(state)).toBe(2);
  // Reads the step at index 4, which this event lacks; a missing step sums to 0.
  expect(ScenarioSelectors.getPostNih(state)).toBe(0);
  expect(ScenarioSelectors.getPreNih(stateWith({typeId: 3}))).toBeNull();
});

test('a question is found by number and by text, as a copy', () => {
  const question = {id: 2164, name: 'TimeZeroTimer'};
  const state = stateWith({steps: [{questions: []}, {questions: [question]}]});
  expect(ScenarioSelectors.getQuestion(state, 2164)).toEqual(question);
  expect(ScenarioSelectors.getQuestion(state, '2164')).not.toBe(question);
  expect(ScenarioSelectors.getQuestion(state, 1)).toBeUndefined();
});

test('the stamp of a user stays the same record while the user does', () => {
  const state = stateWith({}, {UserId: 7, CurrentUser: 'ann@north.example', FirstName: 'Ann', Title: 'RN'});
  const stamp = UserSelectors.getUserAnswerObject(state);
  expect(stamp).toEqual({id: 7, email: 'ann@north.example', name: 'Ann', title: 'RN'});
  // A new state around the same `user` object, on which the selector is memoised.
  expect(UserSelectors.getUserAnswerObject({...state})).toBe(stamp);
});
