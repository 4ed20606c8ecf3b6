/** @jest-environment node */
import './ownTime';

import {PASSWORD} from '../../server/accounts';
import {startServerHere, until, type TestServer} from '../../server/testing';

import {Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {storeGetMany, storeKeys} from '@/core/storage';
import {CareTypeIds} from '@/core/storageKeys';
import {openDialogs} from '@/platform/dialogs';
import {sendDocument} from '@/workspace/mail/documentMail';

import {createAppStore} from './testing';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));
const {HEART_ATTACK_CARE_TYPE_ID} = CareTypeIds;
const ANN = {email: 'ann@north.example', id: 7};

let server: TestServer;
beforeAll(async () => {
  server = await startServerHere();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});

const signIn = () => UserApi.login(ANN.email, PASSWORD, undefined, '1.0', 'ios').promise;

/** Ann's phone, signed in. */
async function phone() {
  await server.control('/reset');
  const app = createAppStore();
  Logger.setLoggingEnabled(true);
  RequestQueue.createQueue(server.url);
  await signIn();
  app.dispatch({type: 'SET_USER_ID', payload: ANN.id});
  app.dispatch({type: 'SET_USER_LOGGED_IN', payload: true});
  app.operations.closeSocket();
  return app;
}

type Phone = Awaited<ReturnType<typeof phone>>;

/** A new event with five answers. */
function work({operations, getState}: Phone): void {
  operations.create({typeId: HEART_ATTACK_CARE_TYPE_ID, initials: 'A B', room: '12', ownerId: ANN.id});
  for (const value of [1, 2, 3, 4, 5]) {
    operations.setAnswers({
      ...getState().scenario.answers,
      54011: {id: 54011, type: 'boolean', answer: value, time: new Date().toISOString()},
    });
    operations.updateServer();
  }
}

const lastAnswer = (record: {answers: Record<string, {answer: number}>}) =>
  Math.max(...Object.values(record.answers).map(({answer}) => answer));

/** What the server has received from the phone, apart from requests that only read. */
async function received() {
  const requests: {method: string; path: string; body: any; status?: number}[] =
    await server.control('/requests');
  const accepted = requests.filter(({status}) => status === 200);
  return {
    created: accepted.filter(({path}) => path === '/patient/scenario'),
    updated: accepted.filter(({path}) => path === '/patient/scenario/value'),
  };
}

async function expectDelivery(app: Phone): Promise<void> {
  const entry = () => app.getState().events.active[0]!;
  await until('the event is on the server', () => entry()?.scenario.serverId > 0 && !entry().pending);
  const {created, updated} = await received();
  const [event, ...others] = await server.control('/events');
  expect(others).toEqual([]);
  expect(created).toHaveLength(1);
  expect(lastAnswer(event.scenario)).toBe(5);
  const names = updated.map(({body}) => Number(body.patient_scenario_id));
  expect(names.filter((name) => name !== event.patient_scenario_id)).toEqual([]);
  expect(app.getState().scenario.serverId).toBe(event.patient_scenario_id);
}

test('an event made without a network reaches the server once, with its newest state', async () => {
  const app = await phone();
  app.operations.setConnected(false);
  work(app);
  await new Promise((resolve) => setTimeout(resolve, 1500));
  expect(await received()).toEqual({created: [], updated: []});

  await until('the queue has found the server', () => app.getState().app.connected);
  await expectDelivery(app);
  expect((await received()).updated).toHaveLength(1);
});

interface Fault {
  path: string;
  method: string;
  [what: string]: unknown;
}

test.each<[string, Fault]>([
  ['a fault of the server', {path: '/patient/scenario', method: 'POST', status: 500}],
  ['a fault of the server at an update', {path: '/patient/scenario/value', method: 'PUT', status: 500}],
  [
    'a proxy that finds nothing',
    {path: '/patient/scenario/value', method: 'PUT', status: 404, body: '<h1>Not Found</h1>', times: 3},
  ],
  ['a dropped connection', {path: '/patient/scenario', method: 'POST', drop: true}],
  ['a dropped connection at an update', {path: '/patient/scenario/value', method: 'PUT', drop: true}],
  ['a refusal', {path: '/patient/scenario', method: 'POST', status: 400, body: 'bad request'}],
  ...[400, 401, 403, 413, 422].map((status): [string, Fault] => [
    `a refusal of an update, ${status}`,
    {path: '/patient/scenario/value', method: 'PUT', status, body: 'Account is locked'},
  ]),
])('the same with %s in between', async (_name, fault) => {
  const app = await phone();
  await server.control('/faults', fault);
  work(app);
  const struck = ({path, status}: {path: string; status?: number}) => path === fault.path && status !== 200;
  await until('the fault has struck', async () => (await server.control('/requests')).some(struck));
  await expectDelivery(app); // by itself
});

test('an expired token holds everything until the new sign-in, and nothing goes out twice', async () => {
  const app = await phone();
  RequestQueue.setTokenExpired(app.operations.setTokenExpired);
  await server.control('/expire', {user_id: ANN.id});
  work(app);
  await until('the phone asks to sign in', () => app.getState().app.tokenExpired);
  await signIn();
  app.operations.syncLists(); // finds the event that is still on its way
  await expectDelivery(app);
});

describe('a document that is mailed as the session ends', () => {
  const mailed = async () => (await server.control('/mails')).map(({to}: {to: string}) => to);
  const told = () => openDialogs().map(({title, message}) => `${title}: ${message}`);

  async function heldBack() {
    const app = await phone();
    RequestQueue.setTokenExpired(app.operations.setTokenExpired);
    work(app);
    await expectDelivery(app);
    await server.control('/expire', {user_id: ANN.id});
    const outcome = sendDocument({
      patient_scenario_id: app.getState().scenario.patient_scenario_id,
      to_email: 'records@north.example',
    });
    await until('the session is over', () => app.getState().app.tokenExpired);
    expect(await mailed()).toEqual([]);
    return {app, outcome};
  }

  test.each([
    ['goes out', {}, 'Email has been sent'],
    ['is refused', {path: '/patient/scenario/share/email', status: 500}, 'Verify Email And Try Again'],
  ])('%s after the next sign-in, and its user is told', async (_, fault, title) => {
    const {outcome} = await heldBack();
    if ('path' in fault) await server.control('/faults', fault);
    await signIn();
    await outcome;
    expect(await mailed()).toEqual('path' in fault ? [] : ['records@north.example']);
    expect(told().at(-1)).toBe(`${title}: records@north.example`);
  });

  test('never goes out for the next user; only its own user hears of that', async () => {
    const {app, outcome} = await heldBack();
    await app.operations.signOut();
    await UserApi.login('bob@north.example', PASSWORD, undefined, '1.0', 'ios').promise;
    app.dispatch({type: 'SET_USER_ID', payload: 8});
    app.operations.setUserLoggedIn(true);
    await outcome;
    await UserApi.getEntityUsers().promise; // behind whatever waited
    expect([await mailed(), told()]).toEqual([[], []]);
    app.operations.setUserLoggedIn(false);
    app.dispatch({type: 'SET_USER_ID', payload: ANN.id});
    app.operations.setUserLoggedIn(true);
    expect(told().at(-1)).toBe('Verify Email And Try Again: records@north.example');
  });
});

test('what a locked phone still had to send is not sent by the next user', async () => {
  const app = await phone();
  app.operations.setConnected(false);
  app.dispatch({type: 'SET_USER_LOGGED_IN', payload: false});
  const late = UserApi.agreeEULA().promise;
  const nextUser = UserApi.login('bob@north.example', PASSWORD, undefined, '1.0', 'ios').promise;
  app.operations.setConnected(true);
  await nextUser;
  await expect(late).rejects.toMatchObject({problem: 'CANCEL_ERROR'});
});

test('a code from before sign-in belongs to the first who signs in, and to nobody after', () => {
  const {operations, getState, dispatch} = createAppStore();
  const code = {
    ...getState().scenario,
    typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID,
    answers: {102: {answer: false}},
  };
  operations.addEvent({...code, patient_scenario_id: 'made on this phone'}, true);
  dispatch({type: 'SET_USER_LOGGED_IN', payload: true});
  for (const userId of [ANN.id, 8]) {
    dispatch({type: 'SET_USER_ID', payload: userId});
    operations.syncLists(true); // it never reaches the server
    expect(getState().events.active[0]!.scenario.ownerId).toBe(ANN.id);
  }
});

test('neither the log nor anything stored in the clear holds a secret', async () => {
  const app = await phone();
  const {data} = await signIn();
  await UserApi.setPin(4711).promise;
  await UserApi.updatePassword('wrong-old-one', 'secret-new-one').promise.catch((failure) => {
    Logger.logError(failure);
    Logger.logError(JSON.stringify(failure));
  });
  await UserApi.nonce(ANN.email, data!.nonce!, undefined, '1.0', 'ios').promise.then(Logger.logDebug);
  work(app);
  await expectDelivery(app);

  const stored = await storeGetMany(await storeKeys());
  const texts = `${Logger.getLogData()} ${stored.flat().join(' ')}`;
  expect(texts).toContain('ACTIVE_EVENTS');
  const secrets = [
    data!.Token,
    data!.nonce!,
    RequestQueue.getToken(),
    PASSWORD,
    'wrong-old-one',
    'secret-new-one',
  ];
  expect(secrets.filter((secret) => !secret || texts.includes(secret))).toEqual([]);
  // This looks for the PIN by itself, because random ids may contain its four digits.
  expect(texts).not.toMatch(/(?<![\w+/.-])4711(?![\w+/=-])/);
});
