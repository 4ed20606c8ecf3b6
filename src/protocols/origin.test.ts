/*
 * Plays a code through the app's store while its steps are exchanged for another hospital's, then
 * reads the rows made from the answers. `open` loads the code, `answer` applies a rule to the
 * loaded question and its record, `handTo` changes the steps, and `rowsOf` shows the result. Each
 * entry must still read as in the protocol under which it was made. The store and the clock are
 * new for each test.
 */
import {siteAdded, siteChoice, valueTyped} from '@/questiontypes/operations';
import {transform} from '@/scenariomodel/document';
import {transform as serverRecords} from '@/scenariomodel/records';
import {codeBlue} from '@/scenariomodel/testing/code';
import type {ProtocolStep, ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {initialCB, initialCBFenmarch, initialCBOrrin, initialCBTalbeck} from './definitions';

const {steps: pediatric} = initialCB(true);
const START = Date.parse('2024-03-05T10:05:00Z');

let phone: ReturnType<typeof createAppStore>;

function open(steps: readonly ProtocolStep[], answers?: ScenarioAnswers): void {
  phone.dispatch({type: 'SET_SCENARIO', payload: {...codeBlue(answers), patient_scenario_id: 'code', steps}});
}

beforeEach(() => {
  jest.useFakeTimers({now: START});
  phone = createAppStore();
});
afterEach(() => jest.useRealTimers());

const event = () => phone.getState().scenario;
const handTo = (steps: readonly ProtocolStep[]) => phone.operations.setSteps(steps);

function answer(
  id: number,
  rule: (question: any, record: any, press: any, now: Date) => any,
  press: unknown,
) {
  // Moves the clock on, so that no two entries of a test share a time.
  jest.advanceTimersByTime(1000);
  const question = event()
    .steps.flatMap(({questions}) => questions)
    .find((one) => one.id === id)!;
  phone.operations.answer(question, rule(question, event().answers[id], press, new Date()));
}

const rowsOf = (id: number) =>
  transform(event(), {features: []})
    .flatMap(({data}) => data)
    .filter((row) => String(row.id).split('-')[0] === String(id))
    .map(({text, answer: given}) => `${text}: ${given}`.replace(/\s+/g, ' ').trim());

test('each dose of a drug keeps the unit of the hospital that gave it', () => {
  open(initialCB(false).steps);
  answer(40708, valueTyped, ['5']);
  handTo(initialCBFenmarch(false).steps);
  answer(40708, valueTyped, ['6']);
  handTo(initialCB(false).steps);
  // The default protocol is loaded again by now, so units/min can only come from the protocol
  // noted in the second entry.
  expect(rowsOf(40708)).toEqual(['Vasopressin: 5 units/hr', 'Vasopressin: 6 units/min']);
});

test('a site has the choices of the hospital where it was entered, also for what is added to it elsewhere', () => {
  open(initialCBTalbeck(true).steps);
  answer(400, siteAdded, {kind: 1});
  answer(400, siteChoice, {kind: 1, place: 0, group: 2, option: 1});
  handTo(initialCBOrrin(true).steps);
  answer(400, siteChoice, {kind: 1, place: 0, group: 0, option: 5});
  answer(400, siteAdded, {kind: 1});
  answer(400, siteChoice, {kind: 1, place: 1, group: 2, option: 1});
  // The same press, group 2 and option 1, reads as 15 gauge at the first site and as Adult 25mm
  // (blue) at the second, which was added with Orrin's steps.
  expect(rowsOf(400)).toEqual(['IO #1: Site : Sternum Size : 15 gauge', 'IO #2: Size : Adult 25mm (blue)']);
});

test('a drug without a note of its protocol stays where the loaded one has no such drug', () => {
  // The entry has no protocol, as it didn't go through `answer`, so its question has to be found
  // by searching the protocols for 40427.
  const saline = {id: 40427, type: 'cbFreeText', history: [{value: '30', time: '2024-03-05T10:02:00Z'}]};
  open(initialCBOrrin(true).steps, {...codeBlue().answers, 40427: saline});
  expect(rowsOf(40427)).toEqual(['3% Saline: 30 ml']);
  const sent = () => serverRecords(3, event().steps, event().answers, event());
  const own = sent().filter((row) => 'question_id' in row && row.question_id === 40427);
  expect(own).toMatchObject([{userdata: '30', step: 4}]);
  handTo(pediatric);
  expect(sent()).toEqual(expect.arrayContaining(own));
});
