/*
 * Covers the path of a notification: which texts it gets in the list, how list, badge and storage
 * change together, and when its event opens. List and tap run against a real store, with the
 * badge, platform or `navigate` replaced so that calls can be read. The start of the app is
 * checked on `initialNotice` alone, with two mocks in place of the store.
 */
import {initialNotice} from '@/core/push/helpers';
import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import * as device from '@/platform/device';
import * as reminders from '@/platform/reminders';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';

import {textsOf} from './operations';

const ME = 7;
const notice = (title: string) => ({title, body: 'B'});

// A nested place replaces the outer texts as a whole and isn't merged with them: `notification`
// with only a title leaves the entry unlisted, although the outer title and body are complete.
test.each([
  ['plain texts', {title: 'T', body: 'B'}, true],
  ['the iOS form', {aps: {alert: {title: 'T', body: 'B'}}}, true],
  ['the Android form', {title: '', fcm: {title: 'T', body: 'B'}}, true],
  ['a notification inside', {title: 'x', body: 'y', notification: {title: 'T', body: 'B'}}, true],
  ['one inside without a body', {title: 'T', body: 'B', notification: {title: 'T'}}, false],
  ['a silent message', {}, false],
])('texts of %s', (_name, payload, listed) => {
  expect(textsOf(payload)).toEqual(listed ? {title: 'T', body: 'B'} : undefined);
});

test('only the given entry goes, also when another says the same; badge and storage follow', async () => {
  const badge = jest.spyOn(reminders, 'setBadge').mockResolvedValue();
  const platform = jest.spyOn(device, 'platformKind').mockReturnValue('ios');
  const {operations, getState} = createAppStore();
  const list = () => getState().notice.notifications;
  [notice('one'), notice('same'), notice('same')].forEach((each) => operations.addUserNotification(each));
  const [one, first, second] = list();

  operations.removeUserNotification(first!);
  expect(list()).toEqual([one, second]);
  // `toEqual` can't tell the two alike entries apart; only identity shows that the right one
  // stayed.
  expect(list()[1]).toBe(second);
  // Already gone, so the list stays at two, but it is stored and counted again.
  operations.removeUserNotification(first!);
  expect(JSON.parse((await storeGet(StorageKeys.USER_NOTIFICATIONS))!)).toHaveLength(2);

  platform.mockReturnValue('android');
  operations.setUserNotification([]);
  // Three additions give 1, 2, 3, and the two removals 2 and 2. Emptying the list adds no 0,
  // because on Android the badge isn't touched.
  expect(badge.mock.calls.flat()).toEqual([1, 2, 3, 2, 2]);
  expect(await storeGet(StorageKeys.USER_NOTIFICATIONS)).toBe('[]');
});

/**
 * Run by the user on display; the cases below change one trait at a time, such as the owner or the
 * screen title.
 */
const code = {...startScenario, typeId: 3, status: 'active', ownerId: ME, custom: {CB_MODE: 2}};

test.each([
  ['opens its event', {}, '42', true],
  ['opens nothing while nobody is signed in', {signedIn: false}, '42', false],
  ['does nothing when it names no event', {}, '', false],
  ['leaves a code alone that the user runs', {scenario: code}, 42, false],
  ['leaves it alone on each of its screens', {scenario: code, title: 'Interventions'}, 42, false],
  ['opens it when the code was left for the home', {scenario: code, title: ''}, 42, true],
  ['opens it when the code has ended', {scenario: {...code, custom: {CB_MODE: 4}}}, 42, true],
  ['opens it when the user only watches the code', {scenario: {...code, ownerId: 8}}, 42, true],
])(
  'a notification tapped outside the app %s',
  (_what, {signedIn = true, scenario = startScenario, title = 'Code Blue'}: any, event, opens) => {
    const navigate = jest.fn();
    const {operations, dispatch} = createAppStore(navigate);
    operations.setUserLoggedIn(signedIn);
    dispatch({type: 'SET_USER_ID', payload: ME});
    dispatch({type: 'SET_CURRENT_SCENARIO', payload: title});
    dispatch({type: 'SET_SCENARIO', payload: scenario});
    operations.handleOpenNotification(event);
    // Only the first move counts: `LoadingView` shows that opening began, whatever follows it.
    expect(navigate.mock.calls.map(([route]) => route).slice(0, 1)).toEqual(opens ? ['LoadingView'] : []);
  },
);

// The last column is the event id handed on for opening, `undefined` if none is. A tap is enough
// whatever the type, except for account notices; without a tap there must be a type, and not one
// that says the user has lost the event.
test.each([
  ['tapped', {patient_scenario_id: '42', opened_from_tray: 1}, 42],
  [
    'about an event that the user left, but tapped',
    {patient_scenario_id: '42', opened_from_tray: 1, type: 'EVENT_REMOVE'},
    42,
  ],
  [
    'not tapped, about an event that the user left',
    {patient_scenario_id: '42', type: 'EVENT_REMOVE'},
    undefined,
  ],
  ['not tapped, about another', {patient_scenario_id: '42', type: 'EVENT_ADD'}, 42],
  [
    'about the account',
    {patient_scenario_id: '42', opened_from_tray: 1, fcm: {title: 'Verify Account'}},
    undefined,
  ],
  ['about no event', {opened_from_tray: 1, type: 'OTHER'}, undefined],
])('a notification that starts the app: %s', (_name, launch, selected) => {
  const [select, keep] = [jest.fn(), jest.fn()];
  initialNotice(launch, select, keep);
  // The id arrives as the text '42' and is handed on as the number 42.
  expect(select.mock.calls[0]?.[0].patient_scenario_id).toBe(selected);
  // The list finds the entry again by the record itself.
  if (selected) expect(keep.mock.calls[0][0]).toBe(select.mock.calls[0][0]);
  else expect(keep).toHaveBeenCalledTimes(1);
});
