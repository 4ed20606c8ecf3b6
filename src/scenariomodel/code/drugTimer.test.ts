/*
 * Checks which single state the timer of a drug shows, given the flags, the doses and the patient.
 * Several conditions can hold at once, so the rows also fix which one wins.
 */
import {initialCB} from '@/protocols';

import {Questions, ScenarioKeys as Keys} from '../keys';
import {doses} from '../testing/code';
import {drugTimerState} from './drugTimer';

const {EPINEPHRINE, AMIODARONE} = Questions;

const both = {[Keys.SHOW_EPINEPHRINE]: true, [Keys.SHOW_AMIODARONE]: true};
const locked = {...both, [Keys.EPINEPHRINE_LOCKED]: true, [Keys.AMIODARONE_LOCKED]: true};
const waiting = {...both, [Keys.DISABLE_COMPRESSION_PAGE]: true};
const child = {1001: {answer: true}, 1000: {answer: '12.5'}};
const now = new Date();
/**
 * A dose 60 seconds old still has time left on its timer; at 180 seconds the next one is due.
 */
const given = (id: number, count: number, running = false) => ({
  [id]: doses(count, running ? 60 : 180, now.getTime()),
});

// A lock wins over a running time, and having had all doses wins over both. Nine doses of
// epinephrine reach no limit, while amiodarone ends after two for an adult and three for a child.
test.each([
  ['not offered', EPINEPHRINE, {}, {}, 'hidden'],
  ['offered', EPINEPHRINE, {}, both, 'ready'],
  ['locked', EPINEPHRINE, {}, locked, 'locked'],
  ['locked while its time runs', EPINEPHRINE, given(EPINEPHRINE, 1, true), locked, 'locked'],
  ['given', EPINEPHRINE, given(EPINEPHRINE, 9, true), both, 'running'],
  ['due again', EPINEPHRINE, given(EPINEPHRINE, 9), both, 'ready'],
  ['an adult had two', AMIODARONE, given(AMIODARONE, 2, true), locked, 'allGiven'],
  ['a child had two', AMIODARONE, {...child, ...given(AMIODARONE, 2)}, both, 'ready'],
  ['a child had three', AMIODARONE, {...child, ...given(AMIODARONE, 3)}, both, 'allGiven'],
  ['a child without a weight', EPINEPHRINE, {1001: {answer: true}}, both, 'hidden'],
  ['an adult before compressions', EPINEPHRINE, {}, waiting, 'ready'],
  ['a child before compressions', EPINEPHRINE, child, waiting, 'awaited'],
])('a drug: %s', (_case, id, answers, custom, state) => {
  const code = {steps: initialCB(false).steps, answers: {200: {dosageCount: 1}, ...answers}, custom};
  expect(drugTimerState(id, code, now)).toBe(state);
});
