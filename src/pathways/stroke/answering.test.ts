/*
 * Runs the stroke operations against a full app store with a fixed clock, and checks outcomes,
 * clocks, reminders, messages to the team and opened pages. `open` puts an event of Ann's into the
 * store and hands back `dispatch` with readers for the current state. Reminders are caught by a
 * mock of the phone, and `reminders` turns its calls into minutes from now. That helper also
 * clears all mocks, so later checks see only calls made after it.
 */
import {strokeProtocol} from '../../../server/protocols/stroke';

import {RequestQueue} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import * as phone from '@/platform/reminders';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {answerForCandidate, answerForDecision, answerSymptom, carryOut, dropOtherSymptoms} from './answering';
import {afterEligibility} from './rules';

// Both functions return promises, as async mocks, so code that awaits or chains them goes on
// working.
jest.mock('@/platform/reminders', () => ({
  scheduleReminder: jest.fn(async () => undefined),
  cancelReminder: jest.fn(async () => undefined),
}));

const NOW = new Date('2024-03-05T16:00:00Z');
const HOUR_AGO = '2024-03-05T15:00:00Z';
const questions = strokeProtocol.steps.flatMap((step) => step.questions);
/**
 * The `!` skips the check for undefined: a wrong id shows up only where the question is used.
 */
const question = (id: number) => questions.find((each) => each.id === id)!;
const [LAST_NORMAL, ARRIVAL, DRUG] = [5104, 5105, 5420].map(question) as [any, any, any];

/** When the phone will remind, in minutes from now. */
function reminders(): number[] {
  // Collects the ids of all cancelled reminders since the last clearing. A planned one with such
  // an id is left out, whichever of the two calls came first.
  const cancelled = jest.mocked(phone.cancelReminder).mock.calls.flat();
  const planned = jest.mocked(phone.scheduleReminder).mock.calls.filter(([{id}]) => !cancelled.includes(id));
  jest.clearAllMocks();
  return planned.map(([, at]) => (new Date(at).getTime() - NOW.getTime()) / 60_000);
}

function open(answers: ScenarioAnswers = {}, room = '') {
  const opened: string[] = [];
  const app = createAppStore((route) => opened.push(route));
  // Ties the local id of the event to its server id, the same pair that the event below carries.
  RequestQueue.setKmap([{localID: 'local', serverID: 42}]);
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  const event = {...startScenario, ...strokeProtocol, patient_scenario_id: 'local', serverId: 42};
  app.dispatch({
    type: 'SET_SCENARIO',
    payload: {...event, status: 'active', typeId: 2, ownerId: 7, answers, room},
  });
  // `event` and `clocks` are functions so that each call reads the state of that moment; a stored
  // object would go stale after a dispatch.
  return {...app, opened, event: () => app.getState().scenario, clocks: () => app.getState().timer};
}

// Freezes the time at NOW, on which the minutes in `reminders` depend.
beforeEach(() => {
  jest.useFakeTimers({now: NOW});
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

test('without a last normal time nobody gets the drug; the time starts the clock and takes that back', () => {
  const {dispatch, event, clocks} = open();
  const enter = (value: unknown) => dispatch(answerSymptom(LAST_NORMAL, value));
  enter(false);
  expect(event().answers.stepOneOutcome).toMatchObject({id: 9});
  enter(1);
  // A bare yes brings no time, so the outcome stays. Only a time entered on top of a stored yes
  // takes it back.
  enter(true);
  expect(event().answers.stepOneOutcome).toMatchObject({id: 9});
  enter(HOUR_AGO);
  expect(event().answers.stepOneOutcome).toBeNull();
  expect(clocks()).toMatchObject({NormalTimerRunning: true, LastNormal: HOUR_AGO});
  enter(false);
  expect(clocks().NormalTimerRunning).toBe(false);
});

test('the arrival clock follows its answer', () => {
  const {dispatch, clocks} = open();
  // `true` is no time and starts nothing, the time starts the clock, `false` stops it.
  const running = [true, HOUR_AGO, false].map((value) => {
    dispatch(answerSymptom(ARRIVAL, value));
    return clocks().ArrivalTimerRunning;
  });
  expect(running).toEqual([false, true, false]);
});

/**
 * One hour before NOW: reminders 90 and 180 minutes from now therefore fall 150 and 240 minutes
 * after the last normal time.
 */
const lastNormal = {5104: {answer: true, SelectionText: HOUR_AGO}};

test.each([
  ['12', 'Stroke patient is a tPA candidate in room 12. Select to open event.'],
  ['', 'Stroke patient is a tPA candidate. Select to open event.'],
])(
  'a candidate in room "%s" is told to the team once, and reminds until the drug is ordered',
  (room, text) => {
    const tell = jest.spyOn(ScenarioApi, 'notifyAllScenarioUsers');
    const {dispatch, opened, event} = open(lastNormal, room);
    dispatch(carryOut(afterEligibility));
    expect(tell.mock.calls).toEqual([['Stroke TPA Candidate Identified', text, 'EVENT_ALERT', 'local']]);
    expect(reminders()).toEqual([90, 180]); // and forgets the calls so far
    // Kept to compare by identity below: the second run must not write the outcome again, even
    // with equal content.
    const {stepFourOutcome} = event().answers;
    dispatch(carryOut(afterEligibility));
    expect(event().answers.stepFourOutcome).toBe(stepFourOutcome);
    expect(opened).toEqual(['IVTPAconsider', 'IVTPAconsider']);
    // The first message was wiped by `reminders`, so an empty list means that the second run told
    // nobody.
    expect(tell.mock.calls).toEqual([]);
    dispatch(answerForCandidate(DRUG, true));
    expect(event().custom.tpaOrdered).toBe(true);
    expect(reminders()).toEqual([]);
    dispatch(answerForCandidate(DRUG, false));
    // Taking the order back plans both reminders anew.
    expect(reminders()).toEqual([90, 180]);
  },
);

// The last two columns are the entry that rules the patient out and the one that does not; some
// questions take a number, others a list of indexes.
test.each([
  ['few platelets', 5401, 1, 0],
  ['a bleeding in the head', 5413, [0], [2]],
])(
  '%s found later: the patient is no candidate any more, unless and as long as the drug is ordered',
  (_, id, found, not) => {
    const all = questions.filter(({PageIndex}) => PageIndex === 0 || PageIndex === 1);
    // Every question of the first two pages gets an answer, so that no missing one holds the
    // decision up.
    const {dispatch, event} = open({
      ...lastNormal,
      ...Object.fromEntries(all.map((each) => [each.id, {answer: true}])),
    });
    // Decides first and answers second, so the result shows whether the answer left the decision
    // standing. Undefined means it was opened again.
    const after = (value: unknown) => {
      dispatch(carryOut(afterEligibility));
      dispatch(answerForDecision(question(id), value));
      return event().answers.stepFourOutcome?.id;
    };
    expect([after(not), after(found)]).toEqual([11, undefined]);
    // another device has found it while the page of the drug is open here
    dispatch(answerForCandidate(DRUG, true));
    // The finding is still stored, but an order outweighs it: 11 while ordered, 9 once the order
    // is withdrawn.
    expect(event().answers.stepFourOutcome).toMatchObject({id: 11});
    dispatch(answerForCandidate(DRUG, false));
    expect(event().answers.stepFourOutcome).toMatchObject({id: 9});
    dispatch(answerForDecision(question(id), not));
    expect(event().answers.stepFourOutcome).toBeNull();
    dispatch(carryOut(afterEligibility));
    dispatch(answerForCandidate(DRUG, true));
    // With the order in place the same finding no longer reopens the decision.
    expect(after(found)).toBe(11);
    // Withdrawing twice gives 9 both times, and ordering again gives 11, so the outcome follows
    // the order and not the number of taps.
    const decided = [false, false, true].map((isOrdered) => {
      dispatch(answerForCandidate(DRUG, isOrdered));
      return event().answers.stepFourOutcome?.id;
    });
    expect(decided).toEqual([9, 9, 11]);
  },
);

test('a consult after the decision changes nothing of it', () => {
  const met = (selectedIndexes: number[]) => ({answer: true, selectedIndexes});
  const {dispatch, event} = open({
    ...lastNormal,
    ...{5410: {answer: true}, 5411: {answer: false}, 5412: met([0, 1]), 5413: met([2]), 5414: met([2])},
  });
  const tell = jest.spyOn(ScenarioApi, 'notifyAllScenarioUsers');
  dispatch(carryOut(afterEligibility));
  const {stepFourOutcome} = event().answers;
  expect(reminders()).toEqual([90, 180]); // and forgets the calls so far
  dispatch(answerForDecision(question(5415), [0]));
  // Checked by identity, since a fresh outcome with the same id would also be a change.
  expect(event().answers.stepFourOutcome).toBe(stepFourOutcome);
  expect(phone.cancelReminder).not.toHaveBeenCalled();
  dispatch(carryOut(afterEligibility));
  // The message of the first decision was cleared by `reminders`; this looks at the second run
  // alone.
  expect(tell).not.toHaveBeenCalled();
});

test('a stroke that turns out to be over 3 hours old has further criteria, which nobody has answered yet', () => {
  const {dispatch, event} = open({
    5410: {answer: true},
    5414: {answer: true, selectedIndexes: [2]},
    stepFourOutcome: {id: 10},
  });
  const enter = (id: number, value: unknown) => dispatch(answerForDecision(question(id), value));
  // A no keeps the criteria in 5414 as they were; the change to yes clears them together with the
  // decision.
  enter(5411, false);
  expect(event().answers[5414]).toMatchObject({answer: true});
  enter(5411, true);
  expect([event().answers[5414], event().answers.stepFourOutcome]).toEqual([null, null]);
  enter(5414, [2]);
  // The same yes a second time changes nothing, so the criteria answered since then must survive.
  enter(5411, true);
  expect(event().answers[5414]).toMatchObject({answer: true});
});

test('other symptoms go once one of the first three is there; pending results are flagged', () => {
  const no = {answer: false};
  const {dispatch, event} = open({
    5101: no,
    5102: no,
    5103: no,
    5107: {selectedIndexes: [1]},
  });
  // With a no to all three questions the other symptoms still count, and nothing is dropped.
  dispatch(dropOtherSymptoms());
  expect(event().answers[5107]).toBeTruthy();
  dispatch(answerSymptom(question(5102), true));
  dispatch(dropOtherSymptoms());
  // Dropping enters an empty list, which the store keeps as null.
  expect(event().answers[5107]).toBeNull();
  dispatch(answerForDecision(question(5401), 2));
  // The platelet entry 2 raises its own flag and leaves the other one down.
  expect(event().custom).toMatchObject({plateletWarning: true, inrWarning: false});
});
