/** @jest-environment node */
import '@/shell/ownTime';
import {mockNetwork} from '@/shell/nodePhone';

import AsyncStorage from '@react-native-async-storage/async-storage';

import {PASSWORD} from '../../server/accounts';
import {startServerHere, until, type TestServer} from '../../server/testing';

import {finishNow} from '@/core/afterFrame';
import {Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {UserApi} from '@/core/requests/users';
import {navigate} from '@/core/runtime';
import {storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {pals_json_bands_master, pals_json_map} from '@/protocols';
import {tableOf} from '@/protocols/testing';
import {loadStoredState} from '@/shell/boot/loader';
import type {OpenRoute, RouteKey} from '@/shell/routes';
import {createAppStore} from '@/shell/testing';

import {KeychainCredentials} from './keychainCredentials';
import {storePin} from './newPin';
import {REFRESH_EVERY_MS} from './user/session';

jest.mock('@/core/serverAnswers', () => ({serverAnswers: async () => mockNetwork.up}));
jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));

const ANN = 'ann@north.example';
const DAN = 'dan@south.example';
const CODE = 3;
const STROKE = 2;
const HEART_ATTACK = 5;
/** A dose table that is not the built-in one. */
const TABLE = tableOf({calc_name: '41703', calc: '%KG% * 2', display: '%C1%mg'});

let server: TestServer;
beforeAll(async () => {
  server = await startServerHere();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});

let app: ReturnType<typeof createAppStore>;
let shown: RouteKey[];

beforeEach(async () => {
  mockNetwork.up = true;
  await server.control('/reset');
  await server.control('/account', {email: ANN, info: {PalsMetadata: JSON.stringify(TABLE)}});
  await AsyncStorage.clear();
  await storeSet(StorageKeys.LAST_VERSION_USED, ''); // nothing newer than what is installed
  await start();
});
afterEach(() => {
  app.operations.setUserLoggedIn(false);
  RequestQueue.stop();
  finishNow(); // or the next phone would find what this one was still writing
});

/** Opens the app, as after a restart: the phone has only what it stored. */
async function start(): Promise<void> {
  shown = [];
  app = createAppStore((route) => shown.push(route));
  RequestQueue.setTokenExpired((expired) => app.operations.setTokenExpired(expired));
  RequestQueue.createQueue(server.url);
  await loadStoredState();
}

const user = () => app.getState().user;
const infoLoaded = () => until('the user information is there', () => user().userInfoLoaded);
const send = (email: string) => UserApi.login(email, PASSWORD, undefined, '1.0', 'ios').promise;

async function signIn(email: string): Promise<void> {
  const result = await send(email);
  app.operations.login(email, result, {rememberMe: true});
  await infoLoaded();
}

const requests = async (path: string): Promise<any[]> =>
  (await server.control('/requests')).filter((request: any) => request.path === path);
const sessionsEnded = async () => (await requests('/logout')).filter(({status}) => status === 200);
const eventsOnServer = (): Promise<any[]> => server.control('/events');

test('a password opens the app with all that the hospital works with, and no secret stands in the clear', async () => {
  Logger.setLoggingEnabled(true);
  await signIn(ANN);
  expect(shown).toEqual(['PathwayEntry']);
  expect(user()).toMatchObject({
    UserId: 7,
    CurrentUser: ANN,
    FirstName: 'Ann',
    Organization: 'North Hospital',
    UserLoggedIn: true,
    PinSet: true,
    DefaultSenderEmail: 'records@north.example',
  });
  expect(user().EntityFacilities).toHaveLength(2);
  expect(pals_json_map.master).toMatchObject(TABLE);
  const consult = user().StrokeMetadata?.steps?.[3]?.questions.find(
    ({name}) => name === 'NeurologistConsult',
  );
  expect(consult?.options).toEqual([
    {text: 'Dr Hale', description: '555-0101', callable: true},
    {text: 'Other', description: '', callable: false},
  ]);
  expect(app.getState().app.quickLogins).toEqual([
    {email: ANN, firstName: 'Ann', lastName: 'Lee', title: 'RN'},
  ]);

  const code = (await KeychainCredentials.getInternetCredentials())!;
  expect(code.user).toBe(ANN);
  const stored = await AsyncStorage.multiGet(await AsyncStorage.getAllKeys());
  const readable = JSON.stringify(stored) + Logger.getLogData();
  for (const secret of [PASSWORD, code.password, RequestQueue.getToken(), '"1234"']) {
    expect(secret).toBeTruthy();
    expect(readable).not.toContain(secret);
  }
});

test('without a network the PIN opens the app after a restart, with the hospital’s features and doses', async () => {
  await signIn(ANN);
  mockNetwork.up = false;
  await start();
  expect(user().FeatureAccess).toEqual([]);

  expect(await app.operations.submitPin('0000')).toMatchObject({opened: false, locked: false});
  expect(shown).toEqual([]);
  expect(await app.operations.submitPin('1234')).toEqual({opened: true, status: '', locked: false});
  expect(shown).toEqual(['PathwayEntry']);
  expect(user()).toMatchObject({UserId: 7, CurrentUser: ANN, UserLoggedIn: true});
  expect(user().FeatureAccess).toEqual(expect.arrayContaining(['CodeBluePALSAndAdult', 'Handoff']));
  expect(pals_json_map.master).toMatchObject(TABLE);
});

describe('RRT CODE after a restart', () => {
  const table = (more: object) => JSON.stringify({...TABLE, ...more});

  test.each([
    ['offers children and adults', table({}), ['CodeBluePALSAndAdult']],
    ['keeps patients unnamed', table({no_phi: true}), ['CodeBluePALSAndAdult', 'NOPHI']],
    ['is for adults only', table({quick_launch_adult_only: true, no_phi: true}), ['NOPHI']],
    ['has the account’s features', '{}', expect.arrayContaining(['CodeBluePALSAndAdult', 'Handoff'])],
  ])('%s, as the hospital wants it', async (_what, PalsMetadata, features) => {
    await server.control('/account', {email: ANN, info: {PalsMetadata}});
    await signIn(ANN);
    await start();
    await Promise.all([app.operations.startQuickCode(), app.operations.startQuickCode()]);
    expect(shown).toEqual(['CBPathway']);
    expect(app.getState().events.active).toHaveLength(1);
    expect(user().FeatureAccess).toEqual(features);
    expect(pals_json_map.master === pals_json_bands_master).toBe(PalsMetadata === '{}');

    await app.operations.loadFeaturesFromAsync();
    expect(user().FeatureAccess).toContain('Handoff');
  });
});

test('a notification that was tapped before the sign-in opens its event', async () => {
  const ann = await server.signIn(ANN);
  const {data} = await ann.send('POST', '/patient/scenario', {
    care_scenario_id: STROKE,
    scenario: {typeId: STROKE, ownerId: 7, answers: {}, custom: {}, status: 'active'},
  });
  const notice = {title: 'Stroke', body: 'New event', patient_scenario_id: data.patient_scenario_id};
  app.operations.setUserNotification([notice]);
  app.operations.setNoticeScenarioInfo(notice);
  await app.operations.setPreviousUser(ANN);
  await signIn(ANN);
  await until('the event is open', () => app.getState().scenario.serverId === data.patient_scenario_id);
  expect(shown).not.toContain('PathwayEntry');
  expect(app.getState().notice).toMatchObject({notifications: [], selectedNotice: null});
});

test.each([['Welcome to our guest network'], [{}]])(
  'an answer that names no user changes nobody, and the PIN still opens the app: %j',
  async (body) => {
    await server.control('/faults', {method: 'GET', path: '/user', status: 200, body});
    app.operations.login(ANN, await send(ANN), {rememberMe: true});
    await UserApi.validateToken().promise; // comes after the answer
    await start();
    expect(user()).toMatchObject({UserId: 7, FirstName: 'Ann'});
    expect(app.getState().app.quickLogins).toEqual([]);
    expect((await app.operations.submitPin('1234')).opened).toBe(true);
  },
);

test.each([
  [true, [{lastName: 'Ray'}]],
  [false, []],
])('with "Remember Me" %s the PIN leaves %j to choose from', async (rememberMe, saved) => {
  app.operations.login(ANN, await send(ANN), {rememberMe});
  await infoLoaded();
  await server.control('/account', {email: ANN, info: {last_name: 'Ray'}});
  await start();
  await app.operations.submitPin('1234');
  await infoLoaded();
  expect(app.getState().app.quickLogins).toMatchObject(saved);
});

test('a PIN that was changed elsewhere counts here from the next sign-in: a wrong one asks no server', async () => {
  await signIn(ANN);
  await server.control('/account', {email: ANN, pin: 5678});
  await start();
  const before = (await requests('/user')).length;
  expect((await app.operations.submitPin('5678')).opened).toBe(false);
  expect((await app.operations.submitPin('1234')).opened).toBe(true);
  await infoLoaded();
  expect(await requests('/user')).toHaveLength(before + 1);
  await start();
  expect((await app.operations.submitPin('1234')).opened).toBe(true);
  await infoLoaded();
  await signIn(ANN);
  await start();
  expect((await app.operations.submitPin('5678')).opened).toBe(true);
});

test.each([
  ['a first', 'cat@north.example'],
  ['another', ANN],
])('%s PIN holds, whatever the server was asked before it', async (_which, email) => {
  const isAsked = (times: number) => async () => (await requests('/user')).length === times;
  await server.control('/faults', {method: 'GET', path: '/user', hold: true, times: 2});
  app.operations.login(email, await send(email));
  await until('the app asks again, beside the queue', isAsked(2));
  await storePin('0731');
  await server.control('/faults/release');
  await infoLoaded();
  expect(user().PinSet).toBe(true);
  await start();
  expect((await app.operations.submitPin('0731')).opened).toBe(true);
  await infoLoaded();
  await start();
  expect((await app.operations.submitPin('0731')).opened).toBe(true);
});

test('a PIN that the server has no more opens this phone no more', async () => {
  await signIn(ANN);
  await server.control('/account', {email: ANN, pin: 0});
  await start();
  expect((await app.operations.submitPin('1234')).opened).toBe(true);
  await infoLoaded();
  await start();
  expect((await app.operations.submitPin('1234')).opened).toBe(false);
});

test('five wrong PINs lock the app for fingers and faces too', async () => {
  await signIn(ANN);
  await start();
  for (let wrong = 1; wrong <= 4; wrong++) {
    expect((await app.operations.submitPin('4321')).locked).toBe(false);
  }
  expect((await app.operations.submitPin('4321')).locked).toBe(true);
  expect((await app.operations.submitPin('1234')).opened).toBe(false);
  await app.operations.pinLogin();
  expect(shown).toEqual([]);
  expect(user().UserLoggedIn).toBe(false);
  await until('the server knows', async () => (await requests('/user/pin/disable')).length === 1);
});

test('an update of the app ends the session: the PIN still opens it, and uploads wait for the sign-in', async () => {
  await signIn(ANN);
  await storeSet(StorageKeys.LAST_VERSION_USED, 'an older one');
  await start();
  await app.operations.submitPin('1234');
  expect(app.getState().app.tokenExpired).toBe(true);
  const before = (await requests('/user')).length;

  app.operations.tokenExpiredLogin(ANN, await send(ANN));
  expect(app.getState().app.tokenExpired).toBe(false);
  await infoLoaded();
  expect(await requests('/user')).toHaveLength(before + 1);
});

test('a session that the server has ended is renewed without a change of anything else', async () => {
  await signIn(ANN);
  app.operations.create({typeId: STROKE, ownerId: 7});
  await until('the server has the event', () => app.getState().scenario.serverId);
  await server.control('/expire', {user_id: 7});
  app.operations.updateNotes('EVENT_COMMENTS', [{text: 'kept'}]);
  await until('the sign-in is asked for', () => app.getState().app.tokenExpired);

  const {scenario, user: before} = app.getState();
  app.operations.tokenExpiredLogin(ANN, await send(ANN));
  await until('the comment arrives', async () => JSON.stringify(await eventsOnServer()).includes('kept'));
  expect(app.getState().user).toEqual(before);
  expect(app.getState().scenario.patient_scenario_id).toBe(scenario.patient_scenario_id);
  expect(shown).toEqual(['PathwayEntry']);
});

describe('another user of the same phone', () => {
  /** Ann documents without a network. */
  async function annLeavesAnEvent(): Promise<string> {
    await signIn(ANN);
    app.operations.setConnected(false);
    app.operations.create({typeId: STROKE, initials: 'A B', ownerId: 7});
    return app.getState().scenario.patient_scenario_id;
  }

  test.each(['a lock', 'a sign-out'])(
    'sees nothing of the first, who loses nothing, after %s',
    async (after) => {
      const localId = await annLeavesAnEvent();
      if (after === 'a lock') app.operations.setUserLoggedIn(false);
      else await app.operations.logout();
      app.operations.setUserInfoLoaded(false);
      app.operations.setConnected(true);
      // The app is closed, with everything that was on its way.
      await start();
      await signIn(DAN);
      expect(user()).toMatchObject({
        UserId: 10,
        CurrentUser: DAN,
        EntityFacilities: [],
        DefaultSenderEmail: '',
      });
      expect(user().Entity?.domain).toBe('south.example');
      expect(pals_json_map.master).toBe(pals_json_bands_master);
      expect(app.getState().events.active).toEqual([]);
      expect(await eventsOnServer()).toEqual([]);

      app.operations.setUserInfoLoaded(false);
      await signIn(ANN);
      await until('Ann’s event arrives', async () => (await eventsOnServer()).length === 1);
      expect((await eventsOnServer())[0]).toMatchObject({owner_id: 7});
      expect(app.getState().events.active.map(({scenario}) => scenario.patient_scenario_id)).toEqual([
        localId,
      ]);
    },
  );

  test('has neither the first one’s reminders nor an opened notification; a sign-out leaves the reminders', async () => {
    await signIn(ANN);
    const {id: ownerId, send: sendAs} = await server.signIn(ANN);
    const answers = {51050: {selectionText: new Date().toISOString()}};
    const scenario = {typeId: HEART_ATTACK, ownerId, answers, custom: {}, status: 'active'};
    const {data} = await sendAs('POST', '/patient/scenario', {care_scenario_id: HEART_ATTACK, scenario});
    const eventId = data.patient_scenario_id;
    const hasReminders = () => Object.keys(LocalNoticeScheduler.getNoticeMap()[eventId] ?? {}).length === 3;
    app.operations.loadActive();
    await until('the reminders are set', hasReminders);

    await app.operations.logout();
    expect(hasReminders()).toBe(true);
    app.operations.setNoticeScenarioInfo({title: 'Heart attack', body: '', patient_scenario_id: eventId});
    await signIn(DAN);
    expect(shown.at(-1)).toBe('PathwayEntry');
    expect(app.getState().notice.selectedNotice).toBeNull();
    expect(hasReminders()).toBe(false);

    await app.operations.logout();
    await signIn(ANN);
    await until('the reminders are back', hasReminders);
  });

  test('is known by the own id after a restart, even when the server told no more', async () => {
    await signIn(ANN);
    await server.control('/faults', {method: 'GET', path: '/user', status: 500});
    app.operations.login(DAN, await send(DAN));
    await start();
    expect(user()).toMatchObject({UserId: 10, FirstName: 'Dan', EmrConnection: false});
    expect(user().Entity?.domain).toBeUndefined();
  });
});

test.each([
  ['keeps the doses when a colleague signs in', 'bob@north.example', true],
  ['drops the doses of a hospital that isn’t the new user’s', DAN, false],
])(
  'a child’s code from before the sign-in %s, also while the server tells no more',
  async (_what, email, keeps) => {
    await signIn(ANN);
    await start();
    await app.operations.startQuickCode();
    await server.control('/faults', {method: 'GET', path: '/user', status: 500});
    app.operations.login(email, await send(email), {stayHere: true, insideCode: true});
    expect(pals_json_map.master !== pals_json_bands_master).toBe(keeps);
    expect(user().Entity?.domain).toBe(keeps ? 'north.example' : undefined); // chooses the protocol of the next code
  },
);

test('a new user who signed in during a code is led back to it after a restart; PIN and terms wait', async () => {
  const cat = 'cat@north.example';
  await app.operations.startQuickCode();
  app.operations.chooseAdult();
  app.operations.beginArrest();
  const {patient_scenario_id: code} = app.getState().scenario;
  app.operations.login(cat, await send(cat), {stayHere: true, insideCode: true});
  await infoLoaded();
  finishNow();
  await start();
  await signIn(cat);
  expect(shown).toEqual(['LoadingView', 'DocumentView']);
  expect(app.getState().scenario.patient_scenario_id).toBe(code);
});

describe('the terms, when the server answers late', () => {
  const open = (typeId: number, route: OpenRoute) => () => {
    app.operations.create({typeId, ownerId: 7});
    navigate(route);
  };

  test.each([
    ['open when nothing is under way', () => undefined, ['PathwayEntry', 'Eula']],
    ['don’t interrupt a code', open(CODE, 'CBPathway'), ['PathwayEntry', 'CBPathway']],
    ['nor a stroke, whose questions stay', open(STROKE, 'StrokeSteps'), ['PathwayEntry', 'StrokeSteps']],
  ])('%s', async (_what, begin, expected) => {
    await signIn(ANN);
    await server.control('/account', {email: ANN, eula: false});
    await start();
    await server.control('/faults', {method: 'GET', path: '/user', hold: true});
    await app.operations.submitPin('1234');
    begin();
    const {steps} = app.getState().scenario;
    await server.control('/faults/release');
    await infoLoaded();
    expect(shown).toEqual(expected);
    expect(user().CurrentEULA).toBe(false);
    if (app.getState().scenario.typeId === STROKE) expect(app.getState().scenario.steps).toBe(steps);
  });
});

test('a sign-in that is answered after RRT CODE moves nobody, and the code becomes the user’s', async () => {
  await server.control('/faults', {method: 'POST', path: '/token', hold: true});
  const answer = send(ANN);
  await until('the sign-in is under way', async () => (await requests('/token')).length);
  await app.operations.startQuickCode();
  await server.control('/faults/release');
  app.operations.applySignIn(ANN, await answer, {rememberMe: true, isShown: false});
  await until('the server has the code', async () => (await eventsOnServer()).length);
  expect(shown).toEqual(['CBPathway']);
  expect((await eventsOnServer())[0]).toMatchObject({owner_id: 7, care_scenario_id: CODE});
  expect(app.getState().scenario).toMatchObject({ownerId: 7, typeId: CODE});
});

test('a sign-out leaves the name and no way in, and the token is refreshed only until then', async () => {
  const pass = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));
  await signIn(ANN);
  await pass(REFRESH_EVERY_MS);
  await until('the token is refreshed', async () => (await requests('/refresh')).length === 1);
  await app.operations.logout();
  await pass(3 * REFRESH_EVERY_MS);
  await until('the server has ended the session', async () => (await requests('/logout')).length === 1);
  expect(await requests('/refresh')).toHaveLength(1);
  expect(shown.at(-1)).toBe('NewLogin');
  expect(user()).toMatchObject({UserLoggedIn: false, CurrentUser: '', FirstName: 'Ann', UserId: 7});
  expect(app.getState().app.previousUser).toBe(ANN);
  await until('the token is gone', () => RequestQueue.getToken() === '');

  await start();
  expect(app.getState().app.tokenValid).toBe(false);
  expect((await app.operations.submitPin('1234')).opened).toBe(false);
});

test('push messages find the phone after every way in, and the server hears of it no more than once', async () => {
  const told = async () =>
    (await requests('/user/fcm')).map(({user_id, body}) => `${user_id} ${body.fcm_token}`);
  const expected: string[] = [];
  const expectNew = async (address: string) => {
    expected.push(address);
    await until(`${address} is told`, async () => (await told()).length === expected.length);
    expect(await told()).toEqual(expected);
  };

  await signIn(ANN); // as on the hospital's page: without an address
  app.operations.setFCMToken('phone 1');
  await expectNew('7 phone 1');
  await start();
  app.operations.setFCMToken('phone 1');
  await app.operations.submitPin('1234');
  await infoLoaded();
  expect(await told()).toEqual(expected);
  app.operations.setFCMToken('phone 2');
  await expectNew('7 phone 2');

  await app.operations.logout();
  await signIn(ANN);
  await expectNew('7 phone 2');
  await app.operations.logout();
  await signIn(DAN);
  await expectNew('10 phone 2');
});

test('a session that was left without a network ends as soon as there is one, also after a restart', async () => {
  await signIn(ANN);
  const token = RequestQueue.getToken();
  app.operations.setConnected(false);
  await app.operations.logout();
  expect(await requests('/logout')).toEqual([]);
  expect(JSON.stringify(await AsyncStorage.multiGet(await AsyncStorage.getAllKeys()))).not.toContain(token);

  await start();
  await until('the server has ended the session', async () => (await sessionsEnded()).length === 1);
  await start();
  await signIn(DAN);
  expect(await sessionsEnded()).toHaveLength(1);
});

test('whoever signs in on a phone that somebody else has locked ends that session', async () => {
  await signIn(ANN);
  app.operations.setUserLoggedIn(false);
  await signIn(DAN);
  await until('the server has ended the session', async () => (await sessionsEnded()).length === 1);
  expect(await sessionsEnded()).toMatchObject([{user_id: 7}]);
  expect(RequestQueue.getToken()).not.toBe('');
});
