/*
 * Checks the flags that each event of a code sets for the two drugs. Most tests build a code from
 * numbers of shocks and doses, pass it to one rule, and compare what the rule returns. The rules
 * return only the flags they change, so a flag that is missing matters as much as one that is
 * false. Nothing is carried from one event to the next: whatever a rule needs from before is
 * handed in as answers or custom flags.
 */
import {getInitialCB} from '@/protocols';

import {Rhythms, ScenarioKeys as Keys} from '../keys';
import {startScenario} from '../scenario/state';
import {at, doses} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {
  afterAedCount,
  afterRhythm,
  afterShockStep,
  atCycleEnd,
  atCycleStart,
  atDose,
  awaitsDelivery,
  earlyEpinephrine,
} from './drugRules';

const NEW_CODE = getInitialCB(undefined, false);

/** A code with so many shocks and doses. */
function code(shocks = 0, epinephrine = 0, amiodarone = 0, more: ScenarioAnswers = {}, custom = {}) {
  const shock = {text: 'Clear and Deliver Shock', time: at('10:00:00')};
  const history = Array.from({length: shocks}, () => shock);
  // `more` comes last and may replace the shocks and doses built here. In the same way `custom`
  // overrides the flags of a new code, in which both drugs are hidden and locked.
  const answers = {301: {history}, 202: doses(epinephrine), 203: doses(amiodarone), ...more};
  return {...startScenario, steps: NEW_CODE.steps, answers, custom: {...NEW_CODE.custom, ...custom}};
}

/**
 * Undefined in the result means that the rule leaves the flag as it was, which is not the same as
 * setting it to false.
 */
const drugs = (flags: Record<string, unknown>) =>
  [Keys.SHOW_EPINEPHRINE, Keys.EPINEPHRINE_LOCKED, Keys.SHOW_AMIODARONE, Keys.AMIODARONE_LOCKED].map(
    (name) => flags[name],
  );

// The rules compare stored positions with these constants, and `atDose` even relies on their
// order, as it asks for a rhythm below PEA. Options that are moved in the question would change
// which drugs are offered.
test('the positions of the rhythms are those of their question', () => {
  const questions = getInitialCB(undefined, true).steps.flatMap((step) => step.questions);
  const options = questions.find(({name}) => name === 'HeartRhythms')?.options ?? [];
  const found = Object.entries(Rhythms).map(([name, position]) => [name, options[position]?.text]);
  expect(Object.fromEntries(found)).toEqual({
    HAS_PULSE: 'Has Pulse',
    VFIB: 'VFIB',
    VTACH: 'VTACH',
    PEA: 'PEA',
    ASYSTOLE: 'Asystole',
    SLOW_PULSE: 'Pulse < 60 BPM with instability',
  });
});

test('a new code offers no drug', () => {
  expect(drugs(NEW_CODE.custom)).toEqual([false, true, false, true]);
});

test.each([
  ['charged', [{text: 'Return to Compressions'}], false],
  ['its energy entered', [{text: 'Return to Compressions'}, {text: 'Charge to', value: 200}], true],
  ['shocked', [{text: 'Charge to', value: 200}, {text: 'Clear and Deliver Shock'}], false],
  ['charged for an earlier rhythm', [{text: 'Charge to', value: 200, time: '2024-03-05T09:58:00Z'}], false],
])('a defibrillator that is %s waits for nothing but the shock: %s %s', (_, steps, waits) => {
  // The rhythm lies 400 ms after the steps but in the same second. `awaitsDelivery` compares whole
  // seconds; by exact times the energy would seem older than the rhythm, and the second row would
  // fail.
  const answers = {
    300: {history: [{value: Rhythms.VFIB, time: '2024-03-05T10:00:00.400Z'}]},
    301: {history: steps.map((step) => ({time: '2024-03-05T10:00:00Z', ...step}))},
  };
  expect(awaitsDelivery(answers)).toBe(waits);
});

// Shocks, epinephrine, amiodarone; then epinephrine shown, locked, amiodarone shown, locked.
test.each([
  ['VFIB', 0, 0, 0, [true, true, false, true]],
  ['VTACH', 1, 0, 0, [true, true, false, true]],
  ['VFIB', 1, 1, 0, [true, false, true, true]], // given against the guideline
  ['VFIB', 2, 0, 0, [true, false, false, true]],
  ['VFIB', 2, 1, 0, [true, false, true, true]],
  ['VFIB', 3, 0, 0, [true, false, false, true]],
  ['VFIB', 3, 1, 0, [true, false, true, false]],
  ['VTACH', 0, 0, 1, [true, true, false, false]],
  ['PEA', 0, 0, 0, [true, false, false, undefined]],
  ['ASYSTOLE', 3, 1, 1, [true, false, false, undefined]],
  ['SLOW_PULSE', 0, 0, 0, [true, false, false, undefined]],
  ['HAS_PULSE', 3, 1, 0, [undefined, undefined, undefined, undefined]],
] as const)('%s after %i shocks, %i epinephrine, %i amiodarone', (rhythm, s, e, a, expected) => {
  // After 3 shocks and 1 epinephrine both conditions for amiodarone are met, so its lock opens. A
  // dose of amiodarone already given opens it as well, even without a shock. Rhythms that cannot
  // be shocked hide amiodarone and leave its lock alone.
  const flags = afterRhythm(Rhythms[rhythm], code(s, e, a));
  expect(drugs(flags)).toEqual(expected);
  expect(flags).toMatchObject({ONLY_COMPRESSIONS: true, SHOW_INTERVENTIONS: true});
});

test('a defibrillator that is charged already opens the shocks at the choice of energy', () => {
  const charged = {...code(), preChargeDefib: true};
  expect(afterRhythm(Rhythms.VFIB, charged).DISABLE_CHARGE_DEFIB).toBe(true);
  expect(afterRhythm(Rhythms.VFIB, code()).DISABLE_CHARGE_DEFIB).toBe(false);
});

test.each([
  [1, 0, 0, true, [true, true]],
  [2, 0, 0, true, [false, true]],
  [1, 0, 0, false, [false, true]], // unlocked by hand: never locked again here
  [3, 0, 0, false, [false, true]],
  [3, 1, 0, false, [false, false]],
  [0, 0, 1, true, [true, false]],
])('a shock is the %i.; %i epinephrine, %i amiodarone, locked: %s', (s, e, a, locked, expected) => {
  // Epinephrine stays locked only if it was locked before and fewer than 2 shocks were given. Its
  // own doses play no part in that here, unlike in `afterRhythm`.
  const flags = afterShockStep(code(s, e, a, {}, {EPINEPHRINE_LOCKED: locked}));
  expect([flags.EPINEPHRINE_LOCKED, flags.AMIODARONE_LOCKED]).toEqual(expected);
});

test.each([
  [1, 0, {EPINEPHRINE_LOCKED: true}],
  [2, 0, {EPINEPHRINE_LOCKED: false}],
  [1, 1, {}],
  [2, 1, {EPINEPHRINE_LOCKED: false}],
])('the AED has given %i shocks, the team %i epinephrine', (shocks, doses, flags) => {
  // Below two shocks the lock is set again, as when a shock is taken back, but not once
  // epinephrine was given: then no flag is returned.
  expect(afterAedCount(code(shocks, doses))).toEqual(flags);
});

// The last rhythm, shocks, doses before this one: amiodarone shown, locked.
test.each([
  [Rhythms.VFIB, 2, 0, [true, true]],
  [Rhythms.VTACH, 3, 0, [true, false]],
  [Rhythms.PEA, 3, 0, [undefined, false]],
  [Rhythms.VFIB, 3, 1, [true, undefined]],
  [undefined, 0, 0, [undefined, true]],
])('epinephrine after rhythm %s, %i shocks and %i doses', (rhythm, shocks, given, expected) => {
  const rhythms = {300: rhythm === undefined ? null : {history: [{value: 3}, {value: rhythm}]}};
  // The code is as it was before this dose, so 0 doses means that this is the first. Only the
  // first touches the lock of amiodarone, which opens from 3 shocks on; the row with one dose
  // before it therefore expects undefined.
  const flags = atDose(202, code(shocks, given, 0, rhythms, {EPI_AUDIO_RUNNING: true}));
  expect([flags.SHOW_AMIODARONE, flags.AMIODARONE_LOCKED]).toEqual(expected);
  expect(flags.EPI_AUDIO_RUNNING).toBe(false);
});

test('shocks and doses from before the code unlock nothing', () => {
  const entry = {time: at('09:50:00')};
  const earlier = {905: {history: [entry, entry, entry]}, 906: {history: [entry]}, 907: {history: [entry]}};
  // If these entries counted, 3 shocks and a dose of each drug would show amiodarone and open both
  // locks.
  expect(drugs(afterRhythm(Rhythms.VFIB, code(0, 0, 0, earlier)))).toEqual([true, true, false, true]);
});

// An outcome whose answer is null still counts as a record, and that is how a lost pulse is told
// from a first cycle, which has none.
test.each([
  ['a first cycle', {}, {}, {}],
  ['after a lost pulse', {}, {500: {answer: null}}, {SHOW_AMIODARONE: true, SHOW_EPINEPHRINE: true}],
  ['the same while a device analyses', {}, {500: {answer: null}, 201: {analyze: '2024-03-05T10:00:00Z'}}, {}],
  ['the same with epinephrine in sight', {SHOW_EPINEPHRINE: true}, {500: {answer: null}}, {}],
])('compressions begin: %s', (_, custom, answers, flags) => {
  const always = {
    ...{DISABLE_COMPRESSION_PAGE: false, ONLY_COMPRESSIONS: false, CHECK_PULSE: false},
    ...{TEN_SEC_WARNING_AUDIO_RUNNING: false, TEN_SEC_WARNING_AUDIO_RENDERED: false},
  };
  expect(atCycleStart(code(0, 0, 0, answers, custom))).toEqual({...always, ...flags});
});

test.each([
  ['a device analyses', true, false, [undefined, undefined, true]],
  ['no device yet', false, false, [false, false, undefined]],
  ['no device yet, where epinephrine comes early', false, true, [undefined, undefined, undefined]],
])('a cycle is over: %s', (_, analyses, isEarly, expected) => {
  const flags = atCycleEnd(analyses, isEarly);
  expect([flags.SHOW_EPINEPHRINE, flags.SHOW_AMIODARONE, flags.CHECK_PULSE]).toEqual(expected);
});

const CHILD = {1001: {answer: true}};

// The child gets the drug shown but locked, without regard to the devices. For an adult the
// devices must still be on offer and no dose may be running, and the lock is not touched.
test.each([
  ['an adult, devices offered', {}, {SHOW_AVAILABLE_DEVICES: true}, {SHOW_EPINEPHRINE: true}],
  ['a dose runs', {202: doses(1, 60)}, {SHOW_AVAILABLE_DEVICES: true}, {}],
  ['a device is chosen', {}, {SHOW_AVAILABLE_DEVICES: false}, {}],
  ['a child', CHILD, {}, {SHOW_EPINEPHRINE: true, EPINEPHRINE_LOCKED: true}],
])('hospitals that give epinephrine early: %s', (_, answers, custom, flags) => {
  expect(earlyEpinephrine(code(0, 0, 0, answers, custom), new Date())).toEqual(flags);
});
