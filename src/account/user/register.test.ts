/** @jest-environment node */
import '@/shell/ownTime';
import {mockNetwork} from '@/shell/nodePhone';

import AsyncStorage from '@react-native-async-storage/async-storage';

import {startServerHere, until, type TestServer} from '../../../server/testing';

import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {encryptedGet, storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {createAppStore} from '@/shell/testing';

import {KeychainCredentials} from '../keychainCredentials';
import {startNewAccount, type NewPerson} from './register';

jest.mock('@/core/serverAnswers', () => ({serverAnswers: async () => mockNetwork.up}));
jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));

const ANN = 'ann@north.example';
const CODE = 3;
const STROKE = 2;
const NINA: NewPerson = {
  email: 'nina@south.example',
  password: 'Secret99',
  firstName: 'Nina',
  lastName: 'Ode',
  role: 'RN',
  organization: 'South ward',
};

let server: TestServer;
let app: ReturnType<typeof createAppStore>;

beforeAll(async () => {
  server = await startServerHere();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});
beforeEach(async () => {
  await server.control('/reset');
  await AsyncStorage.clear();
  app = createAppStore();
  RequestQueue.createQueue(server.url);
});
afterEach(() => app.operations.setUserLoggedIn(false));

/** Ann has worked here and left an event that the server doesn't have; the phone is locked. */
async function annWasHere(): Promise<void> {
  const answer = await UserApi.login(ANN, 'Secret99', undefined, '1.0', 'ios').promise;
  app.operations.login(ANN, answer, {rememberMe: true});
  await until('Ann is known', () => app.getState().user.userInfoLoaded);
  app.operations.setConnected(false);
  app.operations.create({typeId: STROKE, initials: 'A B', ownerId: 7});
  app.operations.setUserLoggedIn(false);
  app.operations.setConnected(true);
}

async function register(person: NewPerson): Promise<() => Promise<boolean>> {
  const {firstName, lastName, email, role, organization, password} = person;
  await UserApi.register(firstName, lastName, email, role, organization, password).promise;
  return app.dispatch(startNewAccount(person));
}

test('the phone is the new user’s, and the last one loses nothing', async () => {
  await annWasHere();
  app.operations.setFCMToken('push');
  app.operations.setLoggingEnabled(true); // Ann's choice
  const signedIn = await register(NINA);
  expect(app.getState().user).toMatchObject({
    UserId: 0,
    CurrentUser: NINA.email,
    FirstName: 'Nina',
    Title: 'RN',
    Organization: 'South ward',
    Entity: null,
    userRoles: [],
    FeatureAccess: [],
    NotifyUnverifiedEntityUser: true,
  });
  expect(await signedIn()).toBe(true);
  await until('the server has told', () => app.getState().user.userInfoLoaded);

  const {user, events} = app.getState();
  expect(user).toMatchObject({
    UserLoggedIn: true,
    UnverifiedEntityUser: true,
    Organization: 'South Hospital',
  });
  expect(user.UserId).toBeGreaterThan(13);
  expect(app.getState().app).toMatchObject({previousUser: NINA.email, loggingEnabled: false});
  expect(events.active).toEqual([]);
  expect((await KeychainCredentials.getInternetCredentials())!.user).toBe(NINA.email);
  expect(await encryptedGet(StorageKeys.USER_PIN)).toBeNull();
  expect(await storeGet(StorageKeys.DEFAULT_SENDER_EMAIL)).toBeNull();

  await until('the phone can be reached', async () =>
    (await server.control('/requests')).some(({path}: any) => path === '/user/fcm'),
  );
  const sent: any[] = await server.control('/requests');
  const after = sent.slice(sent.findIndex(({path}) => path === '/reg/user') + 1);
  expect(after[0].path).toBe('/token');
  const senders = after.filter(({path}) => path.startsWith('/user')).map((request) => request.user_id);
  expect(new Set(senders)).toEqual(new Set([user.UserId]));
  expect(await server.control('/events')).toEqual([]);

  app.operations.login(ANN, await UserApi.login(ANN, 'Secret99', undefined, '1.0', 'ios').promise);
  await until('Ann’s event arrives', async () => (await server.control('/events')).length === 1);
});

test('a code that was started before the registration becomes the new user’s', async () => {
  await app.operations.startQuickCode();
  const signedIn = await register(NINA);
  expect(await signedIn()).toBe(true);
  await until('the server has the code', async () => (await server.control('/events')).length === 1);
  const [code] = await server.control('/events');
  expect(code).toMatchObject({care_scenario_id: CODE, owner_id: app.getState().user.UserId});
});

test('a first sign-in that a bad network has stopped goes on when somebody waits for it', async () => {
  await server.control('/faults', {path: '/token', drop: true});
  const signedIn = await register(NINA);
  await until('it was tried', async () =>
    (await server.control('/requests')).some(({path}: any) => path === '/token'),
  );
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(app.getState().user.UserId).toBe(0);
  expect(await signedIn()).toBe(true);
});

test('without the first sign-in nobody is signed in, and the next one is that of another user', async () => {
  await annWasHere();
  await server.control('/faults', {path: '/token', status: 500});
  const signedIn = await register(NINA);
  expect(await signedIn()).toBe(false);
  expect(app.getState().user.UserLoggedIn).toBe(false);
  expect(app.getState().app.previousUser).toBe(ANN);
  expect(await storeGet(StorageKeys.PREVIOUS_USER)).toBe(ANN); // else RRT CODE is gone after a restart
});
