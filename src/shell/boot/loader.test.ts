/*
 * Checks what a start of the app makes of the phone's storage. A case writes values through store
 * or usedPhone, runs loadStoredState by way of start, and then looks at the state, the storage and
 * the first scene. The values live in the AsyncStorage mock and outlast createAppStore, which
 * begins an empty state, so calling createAppStore and then start again plays a restart. Cases in
 * which storage fails swap the mock's getItem or setItem, and those that wait for something move a
 * fake clock.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import {AppState} from 'react-native';

import {settings} from '@/core/belongings';
import {tellOfEvent} from '@/core/eventNews';
import {RequestQueue} from '@/core/queue';
import {getState, navigate} from '@/core/runtime';
import {encryptedSet, storeGet, storeSet} from '@/core/storage';
import {appVersion} from '@/platform/device';
import {closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import {calcDosage} from '@/protocols';
import {tableOf} from '@/protocols/testing';

import {firstScene} from '../firstScene';
import {createAppStore} from '../testing';
import {checkStoredSignIn, loadStoredState} from './loader';

jest.mock('@react-native-async-storage/async-storage', () =>
  jest.requireActual('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);

beforeEach(async () => {
  await AsyncStorage.clear();
  createAppStore();
});
afterEach(() => jest.restoreAllMocks());

async function store(values: Record<string, string>): Promise<void> {
  for (const [key, value] of Object.entries(values)) await storeSet(key, value);
}

/** Sets up a phone that somebody has used before, with a stored sign-in. */
async function usedPhone(version = appVersion()): Promise<void> {
  // With the running version, checkLastVersion returns early and keeps the sign-in. With another
  // one it removes the token.
  await store({LAST_VERSION_USED: version, FIRST_TIME: 'false', SSO_LOGIN: 'false'});
  // hasStoredSignIn needs both the token and the PIN.
  await encryptedSet('USER_TOKEN', 'token-1');
  await encryptedSet('USER_PIN', '1234');
}

async function start(): Promise<string> {
  await loadStoredState();
  // The loader ends booting in its finally block, so this holds even after a read that failed.
  expect(getState().app.booting).toBe(false);
  return firstScene(getState().app);
}

test('a new phone starts empty and welcomes its user; the next start leads to the sign-in', async () => {
  // No version is stored, so the first entry of the table clears the storage before the lists of
  // events are read.
  await store({ACTIVE_EVENTS: '[{"pending":true}]'});
  expect(await start()).toBe('NewWelcome');
  expect(getState().events.active).toEqual([]);
  for (const key of ['FIRST_TIME', 'SSO_LOGIN', 'SET_AUDIO_AVAILABLE'])
    expect(await storeGet(key)).toBe('false');
  expect(await storeGet('LAST_VERSION_USED')).toBe(appVersion());

  // The storage stays and holds a version by now, so this start clears nothing. There is still no
  // token and no PIN.
  createAppStore();
  expect(await start()).toBe('NewLogin');
});

test('a new phone that is full at first does not count as new again once there is room', async () => {
  const setItem = jest.mocked(AsyncStorage.setItem);
  const write = setItem.getMockImplementation()!;
  // The mock's own write had to be taken out before this line replaces it. The start still comes
  // to its end, but the version isn't stored.
  setItem.mockRejectedValue(new Error('full'));
  jest.useFakeTimers();
  await start();
  setItem.mockImplementation(write);
  await store({ACTIVE_EVENTS: '[{"pending":true,"scenario":{}}]'});
  // Gives storeInTheEnd the time to write the version after all. If it were still absent, the next
  // start would clear the storage and the event with it.
  await jest.advanceTimersByTimeAsync(10_000);
  jest.useRealTimers();

  createAppStore();
  await start();
  expect(getState().events.active).toHaveLength(1);
});

const answer = (status: number, text: string) => async () =>
  ({ok: status < 300, status, text: async () => text}) as Response;

// The last column lists the scenes that follow the PIN screen. A 401 counts as a refusal with the
// text "token is expired", but not with "Forbidden", because a guest network may answer with the
// same status.
test.each<[string, () => Promise<Response>, string[]]>([
  ['accepts the token', answer(200, '{"ok": true}'), []],
  ['refuses it', answer(401, 'token is expired'), ['NewLogin']],
  ['is behind the sign-in of a guest network', answer(403, '<html></html>'), []],
  ...[401, 403, 407].map((status): [string, () => Promise<Response>, string[]] => [
    `is behind a guest network that refuses everybody with ${status}`,
    answer(status, 'Forbidden'),
    [],
  ]),
  ['is out of reach', () => Promise.reject(new TypeError('Failed to fetch')), []],
  ['is out of order', answer(500, 'out of order'), []],
])('the PIN screen waits for no server, and gives way only if the server %s', async (_, given, moves) => {
  const shown: string[] = [];
  createAppStore((route) => shown.push(route));
  await usedPhone();
  const asked = jest.fn(given);
  globalThis.fetch = asked;
  expect(await start()).toBe('NewPinLogin');
  expect(asked).not.toHaveBeenCalled();

  // checkStoredSignIn navigates only if the PIN screen is the current scene, so that has to be
  // shown first.
  navigate('NewPinLogin');
  await checkStoredSignIn();
  expect(shown).toEqual(['NewPinLogin', ...moves]);
});

test('a sign-in that the server refuses late: whoever is in is offered another one, and a code goes on', async () => {
  for (const isCode of [false, true]) {
    const shown: string[] = [];
    const {operations} = createAppStore((route) => shown.push(route));
    RequestQueue.setTokenExpired((expired) => operations.setTokenExpired(expired));
    await usedPhone();
    globalThis.fetch = answer(401, 'token is expired');
    await start();
    if (isCode) operations.setCBQuickLaunched(true);
    else operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
    operations.setUserLoggedIn(!isCode);
    // With another scene in front, checkStoredSignIn changes the state but doesn't navigate.
    // Somebody who is signed in gets tokenExpired, while in a code without a sign-in it stays
    // false.
    navigate('EventsMain');
    await checkStoredSignIn();
    expect(shown).toEqual(['EventsMain']);
    expect(getState().app.tokenExpired).toBe(!isCode);
  }
});

test('after an update everybody signs in again', async () => {
  // The version entry comes before the token entry in the table, so the token is gone before it
  // could reach the state.
  await usedPhone('0.0.1');
  expect(await start()).toBe('NewLogin');
  expect(await storeGet('USER_TOKEN')).toBeNull();
  expect(getState().app.token).toBe('');
});

test('broken values are skipped and stay where they are; the others are read', async () => {
  await usedPhone();
  // Each value fails in its own way: text that is cut off or empty doesn't parse, while null, 7 or
  // a quoted word parse but are of the wrong kind. Of the four active events, the reader drops
  // null and 5, loadEvents drops the one without a scenario, and the last gets its missing fields
  // filled in. LAST_LOGIN is plain text and needs no parsing.
  await store({
    USER_NOTIFICATIONS: 'null',
    KEY_MAP: '[{"localID":',
    ACTIVE_EVENTS:
      '[null, 5, {"pending": true}, {"pending": true, "scenario": {"patient_scenario_id": "a"}}]',
    ARCHIVED_EVENTS: '{"not": "a list"}',
    USER_INFO: '"text"',
    PALS_METADATA: '',
    USER_QUICK_LOGINS: '7',
    FAILED_PIN_ATTEMPTS: '"many"',
    TOUCH_ID_ENABLED: 'yes',
    LAST_LOGIN: 'ann@north.example',
  });
  expect(await start()).toBe('NewPinLogin');
  const {app, events, user} = getState();
  expect(events.active.map(({scenario}) => scenario)).toEqual([
    {patient_scenario_id: 'a', answers: {}, custom: {}, transferHistory: []},
  ]);
  expect(events.archived).toEqual([]);
  expect(user.FailedPinAttempts).toBe(0);
  expect(app).toMatchObject({previousUser: 'ann@north.example', unsavedWarning: true, quickLogins: []});
  expect(await storeGet('ARCHIVED_EVENTS')).toBe('{"not": "a list"}');
});

test("after a restart the hospital's own doses are in force, before anybody has signed in", async () => {
  await usedPhone();
  // At 10 kg the formula gives 10 * 2 = 20, and the display pattern makes "20mg" of it.
  const epinephrine = {calc_name: '41703', calc: '%KG% * 2', display: '%C1%mg'};
  await store({PALS_METADATA: JSON.stringify(tableOf(epinephrine))});
  await start();
  expect(calcDosage('41703', 10).calcResult).toBe('20mg');
});

test('an event that the server knows keeps its id there, though the key map is gone', async () => {
  await usedPhone();
  const scenario = {patient_scenario_id: 'local', serverId: 42};
  // The map is cut off and gets skipped. The pair of local and 42 can then come only from the
  // scenario in the list of events.
  await store({KEY_MAP: '[{"localID":', ACTIVE_EVENTS: JSON.stringify([{scenario}])});
  await start();
  expect(RequestQueue.getServerIdFromKmap('local')).toBe(42);
});

test('an app that is started on a phone nobody has unlocked yet waits until its storage can be read', async () => {
  await usedPhone();
  await store({ACTIVE_EVENTS: '[{"pending":true,"scenario":{}}]'});
  const getItem = jest.mocked(AsyncStorage.getItem);
  const read = getItem.getMockImplementation()!;
  let isLocked = true;
  getItem.mockImplementation((key) => (isLocked ? Promise.reject(new Error('locked')) : read(key)));
  // In the background storageOpens doesn't count its tries. The 10 seconds below hold 40 pauses of
  // 250 ms, and it must still be waiting after them; in the foreground it would give up after four
  // tries.
  const seen = jest.spyOn(AppState, 'currentState', 'get').mockReturnValue('background');
  jest.useFakeTimers();
  // Not awaited here, because the start can't end until the clock is moved and the storage
  // unlocked.
  const scene = start();
  await jest.advanceTimersByTimeAsync(10_000);
  expect(getState().app.booting).toBe(true);
  isLocked = false;
  seen.mockReturnValue('active');
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(await scene).toBe('NewPinLogin');
  expect(getState().events.active).toHaveLength(1);
});

test('a version that could not be read clears nothing', async () => {
  await usedPhone();
  await store({ACTIVE_EVENTS: '[{"pending":true,"scenario":{}}]'});
  const getItem = jest.mocked(AsyncStorage.getItem);
  const read = getItem.getMockImplementation()!;
  // Only this key fails. storageOpens gives up after four tries, and loadEntry then catches the
  // error without calling absent, which is what would clear the storage.
  getItem.mockImplementation((key) =>
    key.endsWith('LAST_VERSION_USED') ? Promise.reject(new Error('disk')) : read(key),
  );
  expect(await start()).toBe('NewPinLogin');
  expect(getState().events.active).toHaveLength(1);
});

test('news of lost entries that nobody has read outlives a restart, and only its user sees it', async () => {
  await usedPhone();
  const news = [7, 8].map((userId) => ({userId, title: `for ${userId}`, message: 'was not saved'}));
  await store({UNREAD_NEWS: JSON.stringify(news)});
  await start();
  const waiting = async () =>
    JSON.parse((await storeGet('UNREAD_NEWS')) ?? '[]').map(({title}: {title: string}) => title);
  // Nobody is signed in after the start, so the news has to wait in storage until user 7 comes.
  const {operations} = createAppStore();
  operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  operations.setUserLoggedIn(true);
  tellOfEvent('new', 'was not saved');
  const shown = openDialogs() as Question[];
  expect(shown.map(({title}) => title)).toEqual(['for 7', 'new']);
  expect(await waiting()).toEqual(['for 7', 'for 8', 'new']);
  // Pressing the button marks the news as read. What belongs to user 8 was never shown and must
  // stay stored.
  for (const dialog of shown) closeDialog(dialog, dialog.buttons[0]!.onPress);
  expect(await waiting()).toEqual(['for 8']);
});

test.each(Object.keys(settings) as (keyof typeof settings)[])(
  '%s outlives a sign-out and a restart',
  async (name) => {
    await usedPhone();
    const {dispatch, operations} = createAppStore();
    const {[name]: before} = getState().user;
    // The new value differs from the old one but keeps its kind: true becomes false, and a text
    // gets a 1 at its end. The reader of a setting refuses a value of another kind.
    const chosen = typeof before === 'boolean' ? !before : `${before}1`;
    dispatch({type: 'SET_SETTINGS', payload: {[name]: chosen}});
    await operations.signOut();
    expect(getState().user[name]).toBe(chosen);

    createAppStore();
    // The new state is back at its default, so the chosen value can only come from storage
    // afterwards.
    expect(getState().user[name]).toBe(before);
    await start();
    expect(getState().user[name]).toBe(chosen);
  },
);
