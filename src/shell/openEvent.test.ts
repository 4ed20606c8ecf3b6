/** @jest-environment node */
import './ownTime';

import AsyncStorage from '@react-native-async-storage/async-storage';

import {PASSWORD} from '../../server/accounts';
import {startServerHere, type TestServer} from '../../server/testing';

import {finishNow} from '@/core/afterFrame';
import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {storeClear, storeGet} from '@/core/storage';
import {CareTypeIds, StorageKeys} from '@/core/storageKeys';
import {openDialogs} from '@/platform/dialogs';
import {ListStatus} from '@/scenariomodel/constants';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {isPending} from '@/scenariomodel/scenario/record';

import {phonesOf, type Phone, type StoredEvent} from './phonesOf';

const CODE = CareTypeIds.CODE_BLUE_CARE_TYPE_ID;
const HEART_ATTACK = CareTypeIds.HEART_ATTACK_CARE_TYPE_ID;
const {STATUS_FAILED, STATUS_NORECORDS} = ListStatus;
const ANN = 'ann@north.example';
const BOB = 'bob@north.example';

let server: TestServer;
beforeAll(async () => {
  server = await startServerHere();
});
beforeEach(async () => {
  finishNow(); // otherwise the phone of the test before writes into this one's storage
  await server.control('/reset');
  await storeClear();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});

const {until, signIn, startPhone, serverEvents, allSent, settled} = phonesOf(() => server);

const NOTE = {id: 9001, type: 'freeTextString', text: 'Note'};
const SECOND_NOTE = {...NOTE, id: 9002};
const THIRD_NOTE = {...NOTE, id: 9003};

const isWaiting = ({getState}: Phone) => Object.values(getState().events.records).some(isPending);
const localIdOf = (phone: Phone) => phone.getState().scenario.patient_scenario_id;

/** The notes of an event on the server: text and author. */
const notes = ({scenario}: StoredEvent) =>
  [NOTE, SECOND_NOTE, THIRD_NOTE]
    .map(({id}) => scenario.answers[id])
    .filter(Boolean)
    .map(({answer, user}) => `${answer} (${user.name})`);

test('a new code has its launch time, its patient and its rows on the server', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create({
    typeId: CODE,
    room: '12',
    facility: 'North',
    ownerId: ann,
    patient: {first_name: 'Alpha', last_name: 'Bravo'},
  });
  await allSent(phone);
  const [event] = await serverEvents();
  expect(event!.scenario).toMatchObject({initials: 'A Bra', room: '12', status: 'active', ownerId: ann});
  expect(event!.scenario.answers['99'].user.id).toBe(ann);
  expect(event!.scenario.document).toContainEqual(expect.objectContaining({question_id: 99, step: 1}));
  for (const field of ['steps', 'serverId', 'version']) expect(event!.scenario).not.toHaveProperty(field);
});

test.each([
  ['its creation', 'POST', '/patient/scenario'],
  ['an upload', 'PUT', '/patient/scenario/value'],
])('what the server refused at %s goes out after a restart, once', async (_, method, path) => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  await server.control('/faults', {method, path, status: 500, times: 9});
  phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  phone.operations.answer(NOTE, 'aspirin given');
  await settled(path, 500);

  const restarted = await startPhone();
  await server.control('/faults/clear');
  await signIn(restarted, ANN);
  await allSent(restarted);
  const events = await serverEvents();
  expect(events.map(notes)).toEqual([['aspirin given (Ann Lee)']]);
});

test('a document with entries that the server lacks is as new as they are, after a restart, too', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  await server.control('/faults', {method: 'POST', path: '/patient/scenario', status: 500, times: 9});
  phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  await settled('/patient/scenario', 500);

  const restarted = await startPhone();
  await signIn(restarted, ANN);
  const {operations, getState} = restarted;
  operations.setLastActiveSync('2024-03-05T10:00:00Z');
  operations.loadScenario(getState().events.active[0]!.scenario);
  expect(getState().app.eventSeenAt > '2025').toBe(true);
});

test.each([
  ['creation', 'POST', '/patient/scenario'],
  ['an upload', 'PUT', '/patient/scenario/value'],
])('an event whose answer to %s got lost is there once', async (_, method, path) => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  await server.control('/faults', {method, path, drop: 'answer'});
  phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  phone.operations.answer(NOTE, 'aspirin given');
  await allSent(phone);
  phone.operations.loadActive();
  await until('the doubles are gone', async () => {
    const inUse = (await serverEvents()).filter(({status}) => status === 'active');
    return inUse.length === 1 && phone.getState().events.active.length === 1;
  });
  const [event] = (await serverEvents()).filter(({status}) => status === 'active');
  expect(notes(event!)).toEqual(['aspirin given (Ann Lee)']);
  expect(phone.getState().events.active[0]!.scenario.serverId).toBe(event!.patient_scenario_id);
});

test.each([CODE, HEART_ATTACK])(
  'an event of type %i that the server fails to create counts as no deleted one',
  async (typeId) => {
    const phone = await startPhone();
    const ann = await signIn(phone, ANN);
    const dialogs = openDialogs().length;
    await server.control('/faults', {method: 'POST', path: '/patient/scenario', status: 500, times: 1});
    phone.operations.create({typeId, initials: 'A B', room: '12', ownerId: ann});
    phone.operations.answer(NOTE, 'aspirin given');
    await settled('/patient/scenario', 500);
    await until('the upload has had its turn', () => !RequestQueue.isCreating(localIdOf(phone)));
    phone.operations.answer(SECOND_NOTE, 'on the way');
    await allSent(phone);
    expect((await serverEvents()).map(notes)).toEqual([['aspirin given (Ann Lee)', 'on the way (Ann Lee)']]);
    const requests: {status: number}[] = await server.control('/requests');
    expect(requests.filter(({status}) => status === 404)).toEqual([]);
    expect(openDialogs()).toHaveLength(dialogs);
  },
);

test("one user's unsent event waits for that user, whoever signs in between", async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  await server.control('/faults', {method: 'POST', path: '/patient/scenario', status: 500, times: 9});
  phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  phone.operations.answer(NOTE, 'aspirin given');
  await settled('/patient/scenario', 500);

  const second = await startPhone();
  await server.control('/faults/clear');
  await signIn(second, BOB, true);
  expect(second.getState().events).toMatchObject({active: [], archived: []});
  expect(await serverEvents()).toEqual([]);

  const third = await startPhone();
  await signIn(third, ANN, true);
  await allSent(third);
  const events = await serverEvents();
  expect(events.map(notes)).toEqual([['aspirin given (Ann Lee)']]);
  expect(events[0]!.owner_id).toBe(ann);
});

test('also on a phone that is full', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.setConnected(false);
  phone.operations.create({typeId: CODE, initials: 'A B', room: '12', ownerId: ann});
  phone.operations.answer(NOTE, 'found on the floor');
  finishNow();
  const room = 1.5 * (await storeGet(StorageKeys.ACTIVE_EVENTS))!.length;
  const setItem = jest.mocked(AsyncStorage.setItem);
  const write = setItem.getMockImplementation()!;
  setItem.mockImplementation(async (key, value) => {
    const stored = await AsyncStorage.multiGet(await AsyncStorage.getAllKeys());
    const used = stored.reduce((sum, [name, text]) => sum + (name === key ? 0 : text!.length), value.length);
    if (used > room) throw new Error('full');
    return write(key, value);
  });
  phone.operations.setConnected(true);
  await signIn(phone, BOB, true);
  setItem.mockImplementation(write);

  const third = await startPhone();
  await signIn(third, ANN, true);
  await allSent(third);
  expect((await serverEvents()).map(notes)).toEqual([['found on the floor (Ann Lee)']]);
});

test('a code that was started before sign-in belongs to whoever signs in', async () => {
  const phone = await startPhone();
  phone.operations.cbQuickLaunch({typeId: CODE, ownerId: 0});
  phone.operations.answer(NOTE, 'found on the floor');
  const bob = await signIn(phone, BOB, true);
  await allSent(phone);
  const [event, ...others] = await serverEvents();
  expect(others).toEqual([]);
  expect(event!.owner_id).toBe(bob);
  expect(notes(event!)).toEqual(['found on the floor (Bob Ray MD)']);
});

test.each([false, true])('one that was deleted before sign-in stays so (restarts: %s)', async (restarts) => {
  let phone = await startPhone();
  phone.operations.cbQuickLaunch({typeId: CODE, ownerId: 0});
  phone.operations.deleteScenario(localIdOf(phone));
  if (restarts) phone = await startPhone();
  await signIn(phone, BOB, true);
  await until('nothing waits', () => !isWaiting(phone));
  expect((await serverEvents()).map(({status}) => status)).toEqual(restarts ? [] : ['deleted']);
  expect(phone.getState().events.active).toEqual([]);
});

test('a code that was started before sign-in stays with its user when the server refuses it', async () => {
  const phone = await startPhone();
  phone.operations.cbQuickLaunch({typeId: CODE, ownerId: 0});
  phone.operations.answer(NOTE, 'found on the floor');
  await server.control('/faults', {method: 'POST', path: '/patient/scenario', status: 500, times: 9});
  await signIn(phone, ANN, true);
  await settled('/patient/scenario', 500);
  RequestQueue.stop(); // otherwise it tries again while Bob signs in, and the answer comes too late for Ann
  await server.control('/faults/clear');

  const second = await startPhone();
  await signIn(second, BOB, true);
  expect(second.getState().events.active).toEqual([]);
  const third = await startPhone();
  await signIn(third, ANN, true);
  await allSent(third);
  expect((await serverEvents()).map(notes)).toEqual([['found on the floor (Ann Lee RN)']]);
});

test("the next user finds nobody else's event open", async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  await allSent(phone);
  await signIn(phone, BOB, true);
  expect(phone.getState().scenario.patient_scenario_id).toBe('');
  phone.operations.answer(NOTE, 'meant for another patient');
  await phone.operations.getScenario(0);
  expect((await serverEvents()).map(notes)).toEqual([[]]);
});

test.each([
  ['its creation', 'POST', '/patient/scenario'],
  ['an upload', 'PUT', '/patient/scenario/value'],
])(
  'when the session ends before %s, the event is there and sent after the next sign-in',
  async (...given) => {
    const [, method, path] = given;
    const phone = await startPhone();
    const ann = await signIn(phone, ANN);
    await server.control('/faults', {method, path, status: 401, body: 'token is expired'});
    phone.operations.create({typeId: CODE, initials: 'A B', room: '12', ownerId: ann});
    phone.operations.answer(NOTE, 'found on the floor');
    await settled(path, 401);
    const login = UserApi.login(ANN, PASSWORD, undefined, '1.0', 'ios').promise;
    RequestQueue.createQueue(server.url);
    phone.operations.tokenExpiredLogin(ANN, await login);
    await allSent(phone);
    const events = await serverEvents();
    expect(events.map(notes)).toEqual([['found on the floor (Ann Lee)']]);
    expect(phone.getState().scenario.serverId).toBe(events[0]!.patient_scenario_id);
  },
);

test('a phone that is unlocked while an event is being created makes it once', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  await server.control('/faults', {method: 'POST', path: '/patient/scenario', delayMs: 200});
  phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  phone.operations.syncLists();
  phone.operations.create({typeId: HEART_ATTACK, initials: 'C D', room: '13', ownerId: ann});
  phone.operations.syncLists();
  await allSent(phone);
  expect((await serverEvents()).map(({scenario}) => scenario.initials)).toEqual(['A B', 'C D']);
});

test("the active list is the user's own while the home screen shows the archived one", async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.setEventsView(1);
  phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  const queries = async () =>
    (await server.control('/requests')).filter(({path}: any) => path.endsWith('/query'));
  await until('the list is asked for', async () => (await queries()).length > 0);
  expect((await queries()).map(({body}: any) => [body.statuses, body.emr_patient_id])).toEqual([
    [['active'], undefined],
  ]);
});

describe('late answers', () => {
  async function annsPhone() {
    const phone = await startPhone();
    return {phone, ann: await signIn(phone, ANN)};
  }
  const late = (method: string, path: string, delayMs = 300) =>
    server.control('/faults', {method, path, delayMs});

  test('an event that opens late leaves the one alone that was started meanwhile', async () => {
    const {phone, ann} = await annsPhone();
    phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
    await allSent(phone);
    const {serverId} = phone.getState().scenario;
    await late('GET', '/patient/scenario/value/extended');
    const opened = phone.operations.getScenario(serverId);
    phone.operations.create({typeId: CODE, initials: 'C D', room: '13', ownerId: ann});
    phone.operations.answer(NOTE, 'found on the floor');
    await opened;
    phone.operations.answer(SECOND_NOTE, 'no pulse');
    await allSent(phone);
    expect((await serverEvents()).map(notes)).toEqual([
      [],
      ['found on the floor (Ann Lee)', 'no pulse (Ann Lee)'],
    ]);
  });

  test('two events that were started at once are both there, and sent', async () => {
    const {phone, ann} = await annsPhone();
    await late('POST', '/patient/scenario');
    phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
    phone.operations.create({typeId: HEART_ATTACK, initials: 'C D', room: '13', ownerId: ann});
    phone.operations.answer(NOTE, 'aspirin given');
    await allSent(phone);
    expect((await serverEvents()).map(notes)).toEqual([[], ['aspirin given (Ann Lee)']]);
    expect(phone.getState().events.active).toHaveLength(2);
  });

  test('a list that was asked for before an event ended does not bring it back', async () => {
    const {phone, ann} = await annsPhone();
    phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
    await allSent(phone);
    await late('POST', '/patient/scenario/query');
    phone.operations.setActiveStatus(0);
    phone.operations.loadActive();
    phone.operations.answer(NOTE, 'aspirin given');
    phone.operations.archiveScenario(false);
    await until('the list has come', () => phone.getState().events.activeStatus > 1);
    expect(phone.getState().events).toMatchObject({active: [], archived: [{status: 'complete'}]});
    phone.operations.loadArchived(7);
    await until('the event is archived', async () => (await serverEvents())[0]!.status === 'complete');
    expect(phone.getState().events.archived).toHaveLength(1);
  });

  test('a list that could not be loaded says so, but not while a newer load is under way', async () => {
    const {phone} = await annsPhone();
    await late('POST', '/patient/scenario/query');
    const shown = new Set<number>();
    phone.store.subscribe(() => shown.add(phone.getState().events.activeStatus));
    for (let load = 0; load < 3; load++) phone.operations.loadActive();
    await until('the list has come', () => phone.getState().events.activeStatus === STATUS_NORECORDS);
    expect(shown).not.toContain(STATUS_FAILED);

    await server.control('/faults', {method: 'POST', path: '/patient/scenario/query', status: 500});
    phone.operations.loadActive();
    await until('it says so', () => phone.getState().events.activeStatus === STATUS_FAILED);

    phone.operations.setActiveStatus(STATUS_NORECORDS);
    await server.control('/faults', {method: 'POST', path: '/patient/scenario/query', body: []});
    phone.operations.loadActive();
    await until('odd data say so', () => phone.getState().events.activeStatus === STATUS_FAILED);
  });

  test('a list that has come is not called offline by a ping that got lost', async () => {
    const {phone} = await annsPhone();
    const status = () => phone.getState().events.activeStatus;
    await server.control('/faults', {method: 'GET', path: '/ping', drop: true, delayMs: 300});
    phone.operations.loadActive();
    await until('the list has come', () => status() === STATUS_NORECORDS);
    await new Promise((resolve) => setTimeout(resolve, 500));
    expect(status()).toBe(STATUS_NORECORDS);
  });

  test('an event that ended without a network is over after a restart, too', async () => {
    const {phone, ann} = await annsPhone();
    phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
    await allSent(phone);
    phone.operations.setConnected(false);
    phone.operations.answer(NOTE, 'aspirin given');
    phone.operations.archiveScenario();
    const restarted = await startPhone();
    await signIn(restarted, ANN);
    await until('the event is over', async () => (await serverEvents())[0]!.status === 'complete');
    await until('its entry has followed', async () => notes((await serverEvents())[0]!).length === 1);
    expect((await serverEvents()).map(notes)).toEqual([['aspirin given (Ann Lee)']]);
  });

  test('an event that ended before the server could create it is over there, too', async () => {
    const {phone, ann} = await annsPhone();
    await server.control('/faults', {method: 'POST', path: '/patient/scenario', status: 500, times: 1});
    await server.control('/faults', {
      method: 'PUT',
      path: '/patient/scenario/status',
      delayMs: 300,
      times: 1,
    });
    phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
    phone.operations.archiveScenario();
    await settled('/patient/scenario', 500);
    phone.operations.syncLists(true);
    await until('nothing waits', () => !isWaiting(phone));
    await until('the event is there', async () => (await serverEvents()).length === 1);
    await until('nothing is sent', () => phone.getState().events.archived.every(({pending}) => !pending));
    expect((await serverEvents()).map(({status}) => status)).toEqual(['complete']);
  });

  test.each([
    ['ended', 'complete', (phone: Phone) => phone.operations.archiveScenario()],
    [
      'deleted',
      'deleted',
      (phone: Phone) => phone.operations.deleteScenario(phone.getState().scenario.patient_scenario_id),
    ],
  ])('an event that was %s while the server failed stays so, also after a restart', async (...given) => {
    const [, status, end] = given;
    const {phone, ann} = await annsPhone();
    phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
    await allSent(phone);
    await server.control('/faults', {
      method: 'PUT',
      path: '/patient/scenario/status',
      status: 500,
      times: 99,
    });
    end(phone);
    await settled('/patient/scenario/status', 500);

    const listed = async ({operations, getState}: Phone) => {
      operations.setActiveStatus(0);
      operations.loadActive();
      await until('the list has come', () => getState().events.activeStatus > 1);
      return getState().events.active;
    };
    expect(await listed(phone)).toEqual([]);
    const restarted = await startPhone();
    await signIn(restarted, ANN);
    expect(await listed(restarted)).toEqual([]);
    await server.control('/faults/clear');
    await until('the server knows', async () => (await serverEvents())[0]!.status === status);
    await until('nothing waits', () => !isWaiting(restarted));
  });

  test('a document that is watched without a network asks once', async () => {
    const {phone, ann} = await annsPhone();
    phone.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
    await allSent(phone);
    const asked = async () =>
      (await server.control('/requests')).filter(({path}: any) => path.endsWith('/extended')).length;
    const before = await asked();
    phone.operations.setConnected(false);
    const refreshes = [1, 2, 3].map(() => phone.operations.updateScenarioAnswers());
    phone.operations.setConnected(true);
    RequestQueue.createQueue(server.url);
    await Promise.all(refreshes);
    expect(await asked()).toBe(before + 1);
  });
});

describe('taking an event over', () => {
  /** Ann's event with one note, open on Bob's phone. */
  async function watchedByBob() {
    const ann = await server.signIn(ANN);
    const scenario = {typeId: HEART_ATTACK, status: 'active', ownerId: ann.id, custom: {}, answers: {}};
    const created = await ann.send('POST', '/patient/scenario', {care_scenario_id: HEART_ATTACK, scenario});
    const id: number = created.data.patient_scenario_id;
    const user = {id: ann.id, email: ANN, name: 'Ann Lee', title: 'MD'};
    const written = (question: {id: number; type: string}, answer: string) => ({
      [question.id]: {...question, answer, user, time: '2026-03-05T16:00:00Z'},
    });
    const upload = (answers: object) =>
      ann.send('PUT', '/patient/scenario/value', {...scenario, patient_scenario_id: id, answers});
    await upload(written(NOTE, 'aspirin given'));
    await ann.send('POST', '/patient/scenario/user/email', {patient_scenario_id: id, email: BOB});

    const phone = await startPhone();
    const bob = await signIn(phone, BOB);
    const opened = phone.operations.getScenario(id);
    RequestQueue.createQueue(server.url);
    await opened;
    const annAdds = () =>
      upload({...written(NOTE, 'aspirin given'), ...written(SECOND_NOTE, 'heparin given')});
    return {phone, bob, id, annAdds};
  }

  test("keeps the previous owner's last entries and the new owner's first, also during a refresh", async () => {
    const {phone, bob, annAdds} = await watchedByBob();
    const refresh = phone.operations.updateScenarioAnswers();
    await annAdds();
    phone.operations.takeOwnership();
    phone.operations.answer(THIRD_NOTE, 'to the lab');
    await refresh;
    await until('the event is sent', async () => (await serverEvents())[0]!.scenario.transferHistory?.length);

    const [event] = await serverEvents();
    expect(notes(event!)).toEqual([
      'aspirin given (Ann Lee)',
      'heparin given (Ann Lee)',
      'to the lab (Bob Ray)',
    ]);
    expect(event!.owner_id).toBe(bob);
    expect(event!.scenario.transferHistory).toMatchObject([{target_user_id: bob}]);
    expect(phone.getState().scenario.answers).toMatchObject(event!.scenario.answers);
  });

  test('is not undone by a reload that was asked for before', async () => {
    const {phone, bob, id} = await watchedByBob();
    const reload = phone.operations.getScenario(id);
    phone.operations.takeOwnership();
    phone.operations.answer(THIRD_NOTE, 'to the lab');
    await reload;
    expect(phone.getState().scenario.ownerId).toBe(bob);
    await allSent(phone);
    expect((await serverEvents()).map(notes)).toEqual([['aspirin given (Ann Lee)', 'to the lab (Bob Ray)']]);
  });

  test('that the server refuses leaves the event with its owner, and says so', async () => {
    const {phone, bob} = await watchedByBob();
    await server.control('/faults', {path: '/patient/scenario/take', status: 403});
    phone.operations.takeOwnership();
    expect(phone.getState().scenario.ownerId).toBe(bob);
    await until('the owner is back', () => phone.getState().scenario.ownerId !== bob);
    expect(openDialogs().at(-1)!.title).toBe('Could not take ownership of this event.');
  });

  test('is asked for again after a fault that passes, and costs no entry', async () => {
    const {phone, bob} = await watchedByBob();
    await server.control('/faults', {path: '/patient/scenario/take', status: 502, times: 2});
    phone.operations.takeOwnership();
    phone.operations.answer(THIRD_NOTE, 'to the lab');
    await allSent(phone);
    const [event] = await serverEvents();
    expect(event!.owner_id).toBe(bob);
    expect(notes(event!)).toEqual(['aspirin given (Ann Lee)', 'to the lab (Bob Ray)']);
  });

  test('keeps what both entered when another event is opened before the answer comes', async () => {
    const {phone, bob, annAdds} = await watchedByBob();
    await annAdds();
    phone.operations.takeOwnership();
    phone.operations.answer(THIRD_NOTE, 'to the lab');
    phone.operations.create({typeId: HEART_ATTACK, initials: 'C D', ownerId: bob});
    await allSent(phone);
    expect((await serverEvents()).map(notes)).toEqual([
      ['aspirin given (Ann Lee)', 'heparin given (Ann Lee)', 'to the lab (Bob Ray)'],
      [],
    ]);
  });

  test('without a network keeps what both entered, also when the app ends before there is one', async () => {
    const {phone, annAdds} = await watchedByBob();
    phone.operations.loadActive();
    await until('the list is there', () => phone.getState().events.active.length);
    phone.operations.setConnected(false);
    phone.operations.loadActive(); // its answer, later, still names the owner before
    phone.operations.takeOwnership();
    phone.operations.answer(THIRD_NOTE, 'to the lab');
    await annAdds();
    const restarted = await startPhone();
    restarted.operations.loadActive();
    await signIn(restarted, BOB);
    await allSent(restarted);
    expect((await serverEvents()).map(notes)).toEqual([
      ['aspirin given (Ann Lee)', 'heparin given (Ann Lee)', 'to the lab (Bob Ray)'],
    ]);
  });

  test.each(['a network', 'a session'])(
    "without %s keeps the previous owner's entries when the event is opened again meanwhile",
    async (missing) => {
      const {phone, bob, id, annAdds} = await watchedByBob();
      phone.operations.loadActive();
      await until('the list is there', () => phone.getState().events.active.length);
      await annAdds();
      await phone.operations.updateScenarioAnswers();
      const isExpired = missing === 'a session';
      if (isExpired) {
        await server.control('/expire', {user_id: bob});
        await phone.operations.updateScenarioAnswers();
      }
      phone.operations.setTokenExpired(isExpired);
      phone.operations.setConnected(isExpired);
      phone.operations.takeOwnership();
      await phone.operations.getScenario(id);
      const shown = phone.getState().scenario.answers;
      if (isExpired) {
        phone.operations.setTokenExpired(false);
        await signIn(phone, BOB);
      }
      phone.operations.setConnected(true);
      await until('the event is Bob’s', async () => (await serverEvents())[0]!.owner_id === bob);
      phone.operations.answer(THIRD_NOTE, 'to the lab');
      await allSent(phone);
      expect((await serverEvents()).map(notes)).toEqual([
        ['aspirin given (Ann Lee)', 'heparin given (Ann Lee)', 'to the lab (Bob Ray)'],
      ]);
      expect(shown).toHaveProperty(String(SECOND_NOTE.id));
    },
  );

  test('says nothing to the event that was opened meanwhile', async () => {
    const {phone, bob} = await watchedByBob();
    phone.operations.takeOwnership();
    phone.operations.create({typeId: HEART_ATTACK, initials: 'C D', ownerId: bob});
    await allSent(phone);
    expect(phone.getState().scenario.transferHistory).toEqual([]);
  });
});

test.each(['the network is lost', 'the session ends', 'the server fails', 'a proxy answers'])(
  'an event that is loading when %s opens as the phone has it',
  async (fault) => {
    const phone = await startPhone();
    const ann = await signIn(phone, ANN);
    phone.operations.create({typeId: HEART_ATTACK, ownerId: ann});
    phone.operations.answer(NOTE, 'aspirin given');
    await allSent(phone);
    const {serverId} = phone.getState().scenario;
    phone.operations.create({typeId: HEART_ATTACK, ownerId: ann});
    await allSent(phone);

    const told = openDialogs();
    const path = '/patient/scenario/value/extended';
    if (fault === 'the network is lost') await server.control('/faults', {path, hold: true});
    if (fault === 'the session ends') await server.control('/expire', {user_id: ann});
    if (fault === 'the server fails') await server.control('/faults', {path, status: 500});
    if (fault === 'a proxy answers') await server.control('/faults', {path, status: 404, body: '<html>'});
    void phone.operations.getScenario(serverId);
    if (fault === 'the network is lost') phone.operations.setConnected(false);
    await until('the event is open', () => phone.getState().scenario.serverId === serverId);
    expect(phone.getState().scenario.answers).toHaveProperty(String(NOTE.id));
    expect(openDialogs()).toEqual(told);
  },
);

test('a user without access does not open the event', async () => {
  const cat = await server.signIn('cat@north.example');
  const scenario = {typeId: HEART_ATTACK, answers: {}};
  const {data} = await cat.send('POST', '/patient/scenario', {care_scenario_id: HEART_ATTACK, scenario});
  const phone = await startPhone();
  await signIn(phone, BOB);
  await phone.operations.getScenario(data.patient_scenario_id);
  expect(phone.getState().scenario.serverId).toBe(0);
  expect(openDialogs().at(-1)).toMatchObject({
    title: 'Failed to load event',
    message: 'You no longer have access to open this event.',
  });
});

test('a user who asks for access opens the event also if a colleague has given it meanwhile', async () => {
  const cat = await server.signIn('cat@north.example');
  const scenario = {typeId: HEART_ATTACK, answers: {}};
  const {data} = await cat.send('POST', '/patient/scenario', {care_scenario_id: HEART_ATTACK, scenario});
  const {patient_scenario_id} = data;
  const phone = await startPhone();
  await signIn(phone, BOB);
  await cat.send('POST', '/patient/scenario/user/email', {patient_scenario_id, email: BOB});
  void phone.operations.addCurrentUserAndGetScenario({patient_scenario_id} as EventListEntry);
  await until('the event is open', () => phone.getState().scenario.serverId === patient_scenario_id);
});

test('a user who asks a colleague to take an event over is told the result', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create({typeId: HEART_ATTACK, ownerId: ann, patient: {last_name: 'Ox', room: '12'}});
  await allSent(phone);
  const state = () => phone.getState().teams.ownershipRequest?.state;
  phone.operations.setConnected(false);
  phone.operations.requestTransferOwnership(8);
  expect(state()).toBe('waits');
  phone.operations.setConnected(true);
  await until('it is accepted', () => state() === 'sent');
  await server.control('/faults', {method: 'POST', path: '/notification/push', status: 400});
  phone.operations.requestTransferOwnership(8);
  expect(state()).toBe('waits');
  await until('it is refused', () => state() === 'failed');
});

test('a colleague who is added and asked as the session ends is told after the next sign-in', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create({typeId: HEART_ATTACK, ownerId: ann, patient: {last_name: 'Ox', room: '12'}});
  await allSent(phone);
  const told = openDialogs();
  await server.control('/expire', {user_id: ann});
  void phone.operations.addUserToScenario(HEART_ATTACK, 8, BOB, 'Bob', 'Ray');
  phone.operations.requestTransferOwnership(8);
  await until('the session is over', () => phone.getState().app.tokenExpired);
  await signIn(phone, ANN);
  const messages = async () =>
    (await server.control('/requests')).filter(
      ({path, status}: any) => path === '/notification/push' && status === 200,
    );
  await until('Bob is told of both', async () => (await messages()).length === 2);
  expect((await messages()).map(({body}: any) => body.type).sort()).toEqual(['EVENT_ADD', 'EVENT_TRANSFER']);
  expect((await serverEvents())[0]!.members).toEqual([ann, 8]);
  expect(phone.getState().teams.ownershipRequest?.state).toBe('sent');
  expect(openDialogs()).toEqual(told);
});

test('the next user hears nothing of a colleague whom the one before could not add', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create({typeId: HEART_ATTACK, ownerId: ann});
  await allSent(phone);
  const told = openDialogs();
  await server.control('/expire', {user_id: ann});
  const added = phone.operations.addUserToScenario(HEART_ATTACK, 9, 'cat@north.example', 'Cat', 'Day');
  await until('the session is over', () => phone.getState().app.tokenExpired);
  await signIn(phone, BOB, true);
  await added;
  expect(openDialogs()).toEqual(told);
  phone.operations.setUserLoggedIn(false);
  await signIn(phone, ANN, true);
  expect(openDialogs().at(-1)).toMatchObject({title: 'Failed to Add User'});
});

test('a colleague whose addition was answered too late for the phone is told all the same', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create({typeId: HEART_ATTACK, ownerId: ann});
  await allSent(phone);
  await server.control('/faults', {path: '/patient/scenario/user/email', drop: 'answer'});
  const added = phone.operations.addUserToScenario(HEART_ATTACK, 8, BOB, 'Bob', 'Ray');
  await settled('/patient/scenario/user/email', 400); // "Duplicate entry"
  RequestQueue.createQueue(server.url);
  await added;
  expect((await server.control('/pushes', {user_id: 8})).map(({data}: any) => data?.type)).toEqual([
    'EVENT_ADD',
  ]);
});

test('the team reads who is asked to take an event over, and that it has ended or goes on', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create({typeId: HEART_ATTACK, ownerId: ann, patient: {last_name: 'Ox', room: '12'}});
  await allSent(phone);
  const told = async (count: number): Promise<string[]> => {
    const messages = async () =>
      (await server.control('/requests')).filter(({path}: {path: string}) =>
        path.startsWith('/notification/'),
      );
    await until(`${count} messages`, async () => (await messages()).length === count);
    return (await messages()).map(({body}: any) => `${body.type} ${body.title}: ${body.body}`);
  };
  phone.operations.requestTransferOwnership(8);
  await told(1);
  phone.operations.archiveScenario();
  await told(2);
  phone.operations.reactivateScenario();
  expect(await told(3)).toEqual([
    'EVENT_TRANSFER Event Transfer Request: Ann Lee RN has requested you take ownership of a Heart Attack patient in room 12. Select to open event.',
    'EVENT_ARCHIVE Heart Attack Event Completed: Heart Attack event is completed.',
    'EVENT_REACTIVE Event Reactived: This Heart Attack event has been reactived. Switching to active view.',
  ]);
});
