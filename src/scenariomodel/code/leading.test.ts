/*
 * Checks to which code a PIN leads back at 11:00. Each row fills a store's active list with its
 * events, signs the user in and compares the id that codeLeft picks, then signs out and expects
 * nothing from the same events. Events that have ended by themselves are built by left, the others
 * by code.
 */
import {createAppStore} from '@/shell/testing';

import {at, codeBlue} from '../testing/code';
import type {Scenario, ScenarioAnswers} from '../types';
import {codeLeft} from './leading';

const [ANN, BOB] = [7, 8];
const NOW = new Date(at('11:00:00'));

/**
 * These times are later than any other entry in the rows, so by time alone this code would win. It
 * must lose to one with entries, because hasEntries does not count what is stored before care.
 */
const BEGUN = {99: {time: at('10:59:00')}, 1001: {answer: false, time: at('10:59:10')}};
const entered = (clock: string): ScenarioAnswers => ({102: {answer: false, time: at(clock)}});

const code = (name: string, answers: ScenarioAnswers, fields: Partial<Scenario> = {}): Scenario => ({
  ...codeBlue(answers),
  ...{patient_scenario_id: name, ownerId: ANN, custom: {CB_MODE: 2}, ...fields},
});

/** Its phone was left after this entry, and the user is back at 10:55. */
const left = (
  name: string,
  lastEntry: string,
  since: ScenarioAnswers = {},
  fields: Partial<Scenario> = {},
) => {
  // beforeEnd puts these old values back, and only then does the code count as running.
  const undo = {answers: {103: {history: []}}, custom: {CB_MODE: 3}};
  const custom = {CB_MODE: 4, ENDED_BY_ITSELF: {lastEntry: Date.parse(at(lastEntry)), undo}};
  // An outcome is a decision only if it is later than this end: 10:56 is, 10:30 is not.
  const ended = {time: at('10:55:00')};
  return code(name, {...entered(lastEntry), 103: ended, ...since}, {custom, ...fields});
};

// The hour reaches back to 10:00, so an entry at 09:59 is just too old, even where the end was
// stored at 10:55.
test.each<[what: string, events: Scenario[], leadsTo: string | undefined]>([
  ['the latest that runs', [code('A', entered('10:20:00')), code('B', entered('10:40:00'))], 'B'],
  ['none after an hour', [code('A', entered('09:59:00'))], undefined],
  ['one that has ended by itself', [left('A', '10:30:00')], 'A'],
  ['none of these an hour after the last entry by hand', [left('A', '09:59:00')], undefined],
  [
    'none whose end was decided since',
    [left('A', '10:30:00', {500: {answer: 1, time: at('10:56:00')}})],
    undefined,
  ],
  ['care, which was decided before', [left('A', '10:30:00', {500: {answer: 0, time: at('10:30:00')}})], 'A'],
  ['none that was archived', [left('A', '10:30:00', {}, {status: 'complete'})], undefined],
  ['none that somebody has ended', [code('A', entered('10:40:00'), {custom: {CB_MODE: 4}})], undefined],
  ['none that a colleague has', [left('A', '10:30:00', {}, {ownerId: BOB})], undefined],
  ['none without entries before one with', [code('A', BEGUN), code('B', entered('10:20:00'))], 'B'],
  ['one without entries where there is no other', [code('A', BEGUN)], 'A'],
])('a PIN leads back to %s', (_what, events, leadsTo) => {
  const phone = createAppStore();
  phone.operations.setUserInfo(ANN, 'Ann', 'Lee', '', 'RN');
  const rows = events.map((scenario) => ({scenario}));
  phone.dispatch({type: 'SET_EVENT_ACTIVE', payload: rows as never});
  phone.operations.setUserLoggedIn(true);
  expect(codeLeft(phone.getState(), NOW)?.patient_scenario_id).toBe(leadsTo);
  // All these events have an owner, so none may show without a sign-in.
  phone.operations.setUserLoggedIn(false);
  expect(codeLeft(phone.getState(), NOW)).toBeUndefined();
});
