/*
 * Checks which local reminders stay due as an event is created, synchronised, finished and taken
 * up again. Operations on a test store reach the mocked phone functions, and due() works out from
 * their recorded calls what is left. withEvent begins with three reminders under the local id,
 * which learnServerIds then has to replace by three under 42.
 */
import {LocalNoticeScheduler} from '@/core/reminders';
import {utcText} from '@/core/time';
import * as phone from '@/platform/reminders';
import {startScenario} from '@/scenariomodel/scenario/state';

import {createAppStore} from './testing';

jest.mock('@/platform/reminders', () => ({
  scheduleReminder: jest.fn(async () => undefined),
  cancelReminder: jest.fn(async () => undefined),
}));

/** The reminders that the phone will show: the event of each one, in order of time. */
function due(): unknown[] {
  // An id counts as cancelled wherever in the test the call came, so a reminder set anew under a
  // cancelled id would not show up here.
  const cancelled = jest.mocked(phone.cancelReminder).mock.calls.flat();
  return jest
    .mocked(phone.scheduleReminder)
    .mock.calls.filter(([{id}]) => !cancelled.includes(id))
    .map(([{data}]) => data.patient_scenario_id);
}

const ANSWERS = {51050: {selectionText: utcText()}};
const heartAttack = {
  ...startScenario,
  patient_scenario_id: 'local',
  typeId: 5,
  status: 'active',
  answers: ANSWERS,
};

function withEvent() {
  const app = createAppStore();
  app.operations.setUserLoggedIn(true);
  app.dispatch({type: 'SET_SCENARIO', payload: heartAttack});
  app.operations.addEvent(heartAttack);
  app.operations.setScenarioNotifications();
  expect(due()).toEqual(['local', 'local', 'local']);
  return app;
}

beforeEach(() => {
  // The scheduler's map lives in its module and outlasts a test. Clearing the mocks forgets their
  // calls and keeps their implementations.
  LocalNoticeScheduler.setMap({});
  jest.clearAllMocks();
});

const pair = {localID: 'local', serverID: 42};

test.each([
  ['while it is open', false],
  ['after another event was opened', true],
])('an event that gets its server id %s reminds once, and of that id', (_when, left) => {
  const {operations, dispatch, getState} = withEvent();
  if (left) dispatch({type: 'SET_SCENARIO', payload: {...startScenario, patient_scenario_id: 'other'}});
  operations.learnServerIds([pair], [pair]);
  expect(due()).toEqual([42, 42, 42]);
  // Scheduling the active events again must not double the three.
  getState().events.active.forEach(({scenario}) => operations.setScenarioNotifications(scenario));
  expect(due()).toEqual([42, 42, 42]);
});

test('a finished event reminds nobody, and one that is taken up again does', () => {
  const {operations} = withEvent();
  operations.setStatus('complete');
  expect(due()).toEqual([]);
  operations.learnServerIds([pair], [pair]); // the event was finished without a network
  expect(due()).toEqual([]);
  operations.setStatus('active');
  expect(due()).toEqual([42, 42, 42]);
});
