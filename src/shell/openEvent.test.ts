/** @jest-environment node */
import {startTestServer, type TestServer} from '../../server/testing';

import {RequestQueue} from '@/core/queue';
import {storeClear} from '@/core/storage';
import {CareTypeIds} from '@/core/storageKeys';
import {openDialogs} from '@/platform/dialogs';

import {phonesOf, type StoredEvent} from './phonesOf';

jest.mock('@react-native-async-storage/async-storage', () =>
  jest.requireActual('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
jest.mock('@/platform/network', () => ({isConnected: async () => true, onConnectionChange: () => () => {}}));
jest.mock('@/platform/reminders', () => ({
  scheduleReminder: async () => undefined,
  cancelReminder: async () => undefined,
}));
jest.mock('@/platform/keepAwake', () => ({
  keepScreenAwake: () => undefined,
  letScreenSleep: () => undefined,
}));
jest.setTimeout(60_000);

const CODE = CareTypeIds.CODE_BLUE_CARE_TYPE_ID;
const HEART_ATTACK = CareTypeIds.HEART_ATTACK_CARE_TYPE_ID;
const ANN = 'ann@north.example';
const BOB = 'bob@north.example';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(async () => {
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

/** What the server holds of an event's notes: text and author. */
const notes = ({scenario}: StoredEvent) =>
  [NOTE, SECOND_NOTE, THIRD_NOTE]
    .map(({id}) => scenario.answers[id])
    .filter(Boolean)
    .map(({answer, user}) => `${answer} (${user.name})`);

test('a new code has its launch time, its patient and its rows on the server', async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  phone.operations.create(CODE, '', '12', 'North', ann, {first_name: 'Alpha', last_name: 'Bravo'});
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
  phone.operations.create(HEART_ATTACK, 'A B', '12', '', ann);
  phone.operations.answer(NOTE, 'aspirin given');
  await settled(path, 500);

  const restarted = await startPhone();
  await server.control('/faults/clear');
  await signIn(restarted, ANN);
  await allSent(restarted);
  const events = await serverEvents();
  expect(events.map(notes)).toEqual([['aspirin given (Ann Lee)']]);
});

test.each([
  ['creation', 'POST', '/patient/scenario'],
  ['an upload', 'PUT', '/patient/scenario/value'],
])('an event whose answer to %s got lost is there once', async (_, method, path) => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  await server.control('/faults', {method, path, drop: 'answer'});
  phone.operations.create(HEART_ATTACK, 'A B', '12', '', ann);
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

test("one user's unsent event waits for that user, whoever signs in between", async () => {
  const phone = await startPhone();
  const ann = await signIn(phone, ANN);
  await server.control('/faults', {method: 'POST', path: '/patient/scenario', status: 500, times: 9});
  phone.operations.create(HEART_ATTACK, 'A B', '12', '', ann);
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

test('a code that was started before sign-in belongs to whoever signs in', async () => {
  const phone = await startPhone();
  phone.operations.cbQuickLaunch(CODE, '', '', '', 0, undefined, true);
  phone.operations.answer(NOTE, 'found on the floor');
  const bob = await signIn(phone, BOB, true);
  await allSent(phone);
  const [event, ...others] = await serverEvents();
  expect(others).toEqual([]);
  expect(event!.owner_id).toBe(bob);
  expect(notes(event!)).toEqual(['found on the floor (Bob Ray MD)']);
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

  test('that the server refuses leaves the event with its owner, and says so', async () => {
    const {phone, bob} = await watchedByBob();
    await server.control('/faults', {path: '/patient/scenario/take', status: 500});
    phone.operations.takeOwnership();
    expect(phone.getState().scenario.ownerId).toBe(bob);
    await until('the owner is back', () => phone.getState().scenario.ownerId !== bob);
    expect(openDialogs().at(-1)!.title).toBe('Could not take ownership of this event.');
  });

  test('says nothing to the event that was opened meanwhile', async () => {
    const {phone, bob} = await watchedByBob();
    phone.operations.takeOwnership();
    phone.operations.create(HEART_ATTACK, 'C D', '', '', bob);
    await allSent(phone);
    expect(phone.getState().scenario.transferHistory).toEqual([]);
  });
});

test('who is shut out by the server does not open the event', async () => {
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
