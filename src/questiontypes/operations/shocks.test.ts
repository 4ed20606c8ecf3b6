/*
 * Plays sequences of presses through the shock rules and checks the stored answer, the energies on
 * offer and the counter beside an AED. A press returns a new cycle and sometimes a new answer, and
 * both must go into the next press, since the cycle holds the unconfirmed choice and the answer
 * holds the history.
 */
import type {QuestionDefinition} from '@/scenariomodel/types';

import {
  canFinishJoules,
  countShock,
  palsEnergies,
  pressShock,
  startShockCycle,
  type ShockAnswer,
  type ShockPress,
} from './shocks';

const question: QuestionDefinition = {
  id: 301,
  name: 'ShockSequence',
  type: 'shockSequence',
  options: [{text: 'Return to Compressions'}, {text: 'Clear and Deliver Shock'}],
  chargeJoulesText: 'Charge to',
  shockText: 'Clear and Deliver Shock',
};
const now = new Date('2024-03-05T16:00:00Z');
const time = '2024-03-05T16:00:00Z';

const phase: ShockPress = {press: 'phase'};
const done: ShockPress = {press: 'done'};
const choose200: ShockPress = {press: 'choose', choice: {kind: 'listed', value: 200, position: 1}};
const neonate: ShockPress = {press: 'choose', choice: {kind: 'neonate'}};

/** Runs presses one after the other, and stores each answer before the next press. */
function run(presses: ShockPress[], charged = false, stored: ShockAnswer | null = null) {
  let cycle = startShockCycle(charged);
  let record = stored;
  const flags: string[] = [];
  for (const press of presses) {
    const outcome = pressShock(question, record, {cycle, press}, now);
    // A press that does not fit the current step gives null, and the cycle and the record stay as
    // they were.
    if (!outcome) continue;
    cycle = outcome.cycle;
    // Choosing or typing an energy changes the cycle alone, so the last stored answer is kept.
    record = outcome.report ?? record;
    if (outcome.besides?.charged) flags.push('charged');
    if (outcome.besides?.neonate) flags.push('neonate');
  }
  return {cycle, record, flags};
}

test('a cycle records the charge, the energy and the shock, and counts the shock', () => {
  // The first phase press records the charge, "done" records 200 and moves to step 1, and the
  // second phase press adds the shock. That last press is the one that raises the answer to 1.
  const {record, flags} = run([phase, choose200, done, phase]);
  expect(record).toEqual({
    answer: 1,
    history: [
      {text: 'Return to Compressions', time},
      {value: 200, text: 'Charge to', time},
      {text: 'Clear and Deliver Shock', time},
    ],
  });
  expect(flags).toEqual(['charged']);
});

test('a charged defibrillator opens at the energy, and a second cycle builds on the first', () => {
  const first = run([phase, choose200, done, phase]).record;
  // Starting charged skips the first phase press, so the second cycle adds two entries to the
  // three that are stored.
  const {record} = run([choose200, done, phase], true, first);
  expect(record?.answer).toBe(2);
  expect(record?.history.map((entry) => entry.text)).toEqual([
    'Return to Compressions',
    'Charge to',
    'Clear and Deliver Shock',
    'Charge to',
    'Clear and Deliver Shock',
  ]);
});

test('a neonate without an indicated shock counts as one, without a shock press', () => {
  const {record, flags} = run([phase, neonate, done]);
  expect(record?.answer).toBe(1);
  expect(record?.history[1]).toEqual({value: 'Shock Not Indicated - Neonate', text: 'Charge to', time});
  expect(flags).toEqual(['charged', 'neonate']);
});

test.each([
  ['', null],
  ['0', null],
  ['000', null],
  ['-', null],
  ['15', '15'],
  ['015', '15'],
  ['1x5', null],
  ['7.5', '7.5'],
])('a custom amount of "%s" is stored as %s', (text, stored) => {
  // Typing replaces the listed 200 with a custom amount, so a refused text does not fall back to
  // 200.
  const {cycle, record} = run([phase, choose200, {press: 'type', text}, done]);
  // The phase press has already left one entry, and an accepted amount adds the second.
  expect(record?.history).toHaveLength(stored ? 2 : 1);
  if (stored) expect(record?.history[1]?.value).toBe(stored);
  else expect(canFinishJoules(cycle)).toBe(false);
});

test('without a choice there is nothing to finish', () => {
  expect(run([phase, done]).record?.history).toHaveLength(1);
});

test('the counter beside an AED takes the newest entry back, whatever it is, and never goes below 0', () => {
  const charged = run([phase, choose200, done]).record!;
  const counted = countShock(question, charged, 1, now)!;
  expect(counted).toEqual({
    answer: 1,
    history: [...charged.history, {text: 'Clear and Deliver Shock', time}],
  });
  expect(countShock(question, counted, -1, now)).toEqual(charged);
  // Here the newest entry is the energy, not a shock. It is removed all the same, and the count
  // stays at 0.
  expect(countShock(question, charged, -1, now)).toEqual({answer: 0, history: charged.history.slice(0, -1)});
  for (const none of [{answer: 0, history: []}, null]) {
    expect(countShock(question, none, -1, now)).toBeNull();
  }
});

test('energies for a child need a weight', () => {
  // With 5 kg the choices are 2 * 5 = 10 and 4 * 5 = 20 joules, stored as text.
  expect(palsEnergies(question, 5)).toEqual({
    choices: [
      {value: '10', label: '10J (2J/kg)'},
      {value: '20', label: '20J (4J/kg)'},
    ],
    recommendation: 'Rec 20-50J',
  });
  expect(palsEnergies(question, 0)).toBeNull();
  // A weight alone is not enough: the dosing table has no energies for this question id.
  expect(palsEnergies({...question, id: 999}, 5)).toBeNull();
});
