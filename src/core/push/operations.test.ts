/*
 * Runs the operations that add people to an event and take them out, on a real store with a mocked
 * server. `phone` signs Ann in with an open event, each test lets the ScenarioApi succeed or fail,
 * and the effects are read from the push spy, the open dialogs, the cancelled reminders and the
 * routes. The push spy is shared and set up anew before each test. Dialogs live outside the store,
 * so they have to be closed after each test or they would show up in the next one.
 */
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';

/**
 * In the order of the operations' parameters: care type 1, which the texts call Sepsis, then user
 * id 8.
 */
const BOB = [1, 8, 'bob@north.example', 'Bob', 'Ray'] as const;

const succeeds = () => ({promise: Promise.resolve({ok: true})}) as never;
const fails = (data: string) => () =>
  ({promise: Promise.reject({ok: false, problem: 'CLIENT_ERROR', status: 400, data})}) as never;

function phone(room = '12') {
  const navigate = jest.fn();
  const app = createAppStore(navigate);
  app.operations.setUserLoggedIn(true);
  const name = {firstName: 'Ann', lastName: 'Lee', title: 'RN'};
  app.dispatch({type: 'SET_USER_NAME', payload: name});
  app.dispatch({type: 'SET_CURRENT_USER', payload: 'ann@north.example'});
  // The two ids differ so that a test can tell which one was used: pushes carry 'local', cancelled
  // reminders 42.
  const event = {
    ...startScenario,
    patient_scenario_id: 'local',
    serverId: 42,
    patient: {...startScenario.patient!, room},
  };
  app.dispatch({type: 'SET_SCENARIO', payload: event});
  return {...app, routes: () => navigate.mock.calls.map(([route]) => route)};
}

let push: jest.SpyInstance;
beforeEach(() => {
  push = jest.spyOn(UserApi, 'sendNotificationByUserId').mockImplementation(succeeds);
});
afterEach(() => {
  openDialogs().forEach((dialog) => closeDialog(dialog));
  jest.restoreAllMocks();
});
const told = () => openDialogs().map(({title, message}) => `${title}: ${message}`);

test('whoever is added to an event hears of it', async () => {
  jest.spyOn(ScenarioApi, 'addUserToScenario').mockImplementation(succeeds);
  await phone().operations.addUserToScenario(...BOB);
  const body = 'Ann Lee RN has added you to a Sepsis patient in room 12. Select to open event.';
  expect(push.mock.calls).toEqual([[8, 'New Sepsis Event', body, 'EVENT_ADD', 'local']]);
});

// This request has no `retryCount`, so the duplicate counts as an answer to the first try: no
// dialog and no push. The other refusal opens a dialog.
test.each([
  ['Duplicate entry for user 8', []],
  ['No such user', ['Failed to Add User: Could not add Bob Ray to event.']],
])('an addition that fails with "%s"', async (answer, expected) => {
  jest.spyOn(ScenarioApi, 'addUserToScenario').mockImplementation(fails(answer));
  await phone().operations.addUserToScenario(...BOB);
  expect(told()).toEqual(expected);
  expect(push).not.toHaveBeenCalled();
});

test('whoever is removed hears of it; who leaves goes to the events', async () => {
  jest.spyOn(ScenarioApi, 'removeUserFromScenario').mockImplementation(succeeds);
  const {operations, routes} = phone('');
  await operations.removeUserFromScenario(...BOB);
  const body = 'Ann Lee RN has removed you from a Sepsis patient.';
  expect(push.mock.calls).toEqual([[8, 'Removed from Sepsis Event', body, 'EVENT_REMOVE', 'local']]);
  expect(routes()).toEqual([]);

  // This email is the signed-in user's, which makes it a departure: the push count stays at 1 and
  // the route changes.
  await operations.removeUserFromScenario(1, 7, 'ann@north.example', 'Ann', 'Lee');
  expect(push).toHaveBeenCalledTimes(1);
  expect(routes()).toEqual(['EventsMain']);
});

test('reminders stay with whoever removes a colleague, and go with whoever leaves', async () => {
  jest.spyOn(ScenarioApi, 'removeUserFromScenario').mockImplementation(succeeds);
  const cancel = jest.spyOn(LocalNoticeScheduler, 'removeCancelScenarioNotices');
  const {operations} = phone();
  await operations.removeUserFromScenario(...BOB);
  expect(cancel).not.toHaveBeenCalled();
  await operations.removeUserFromScenario(1, 7, 'ann@north.example', 'Ann', 'Lee');
  expect(cancel.mock.calls).toEqual([[42]]);
});

test.each<[string, (phone: ReturnType<typeof createAppStore>['operations']) => Promise<void>]>([
  [
    'removed themselves',
    (operations) => operations.removeUserFromScenario(1, 7, 'ann@north.example', 'Ann', 'Lee'),
  ],
  [
    'asked for another event',
    (operations) => operations.addCurrentUserAndGetScenario({patient_scenario_id: 43} as EventListEntry),
  ],
])('a late answer takes nobody out of a code who %s before it began', async (_what, ask) => {
  for (const name of ['removeUserFromScenario', 'addUserToScenarioServerId'] as const)
    jest.spyOn(ScenarioApi, name).mockImplementation(succeeds);
  const {operations, dispatch, routes} = phone();
  // Not awaited yet: the operation has noted 'local' as the open event and sent its request. The
  // dispatch below opens 'code' before the answer is dealt with, so nothing may navigate.
  const asked = ask(operations);
  dispatch({type: 'SET_SCENARIO', payload: {...startScenario, patient_scenario_id: 'code', typeId: 3}});
  await asked;
  expect(routes()).toEqual([]);
});
