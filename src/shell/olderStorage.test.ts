/**
 * An older version kept unsent work in the lists of events, beside them, and under separate names for users who had
 * signed out. All of it must reach the server, in the right user's name.
 * @jest-environment node
 */
import './nodePhone';

import {startTestServer, type TestServer} from '../../server/testing';

import {RequestQueue} from '@/core/queue';
import {storeClear, storeKeys, storeSet} from '@/core/storage';
import {CareTypeIds} from '@/core/storageKeys';
import {recordsOf} from '@/scenariomodel/events/records';
import {isPending} from '@/scenariomodel/scenario/record';
import {startScenario} from '@/scenariomodel/scenario/state';

import {phonesOf} from './phonesOf';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'];
const [CODE, HEART_ATTACK] = [CareTypeIds.CODE_BLUE_CARE_TYPE_ID, CareTypeIds.HEART_ATTACK_CARE_TYPE_ID];

let server: TestServer;
const {startPhone, signIn, allSent, serverEvents, until} = phonesOf(() => server);
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});

const note = (id: number) => ({
  [id]: {id, type: 'freeTextString', answer: `note ${id}`, time: '2026-03-05T16:00:00Z'},
});

const eventOf = (localId: string, ownerId: number, more: object = {}) => ({
  ...startScenario,
  ...{patient_scenario_id: localId, typeId: HEART_ATTACK, ownerId, status: 'active', version: 3},
  ...{initials: localId},
  ...more,
});

beforeEach(async () => {
  await server.control('/reset');
  await storeClear();
});

test('unsent work of an older version reaches the server, whoever uses the phone first', async () => {
  const [ann, bob] = [await server.signIn(ANN), await server.signIn(BOB)];
  const entry = (localId: string, ownerId: number, notes: object, more: object = {}) => ({
    ...{status: 'active', owner_id: ownerId, created_on: '2026-03-05T16:00:00Z', pending: true},
    scenario: eventOf(localId, ownerId, {answers: notes}),
    ...more,
  });
  const {answers, ...scenario} = entry('known', ann.id, note(9001)).scenario;
  const created = await ann.send('POST', '/patient/scenario', {
    care_scenario_id: HEART_ATTACK,
    initials: 'known',
    scenario: {...scenario, answers: {...answers, ...note(9002)}},
  });
  const serverId = created.data.patient_scenario_id;
  const known = entry('known', ann.id, note(9001), {before: {answers: {}}});
  // Ann has removed 9002 and entered 9003. The newer entry is stored beside the list.
  const newer = entry(
    'known',
    ann.id,
    {...note(9001), ...note(9003)},
    {
      before: {answers: {...note(9002), 9003: null}},
    },
  );
  for (const one of [known, newer]) one.scenario.serverId = serverId;
  await storeSet('KEY_MAP', JSON.stringify([{localID: 'known', serverID: serverId}]));
  await storeSet('ACTIVE_EVENTS', JSON.stringify([known, entry('new', ann.id, note(9004))]));
  await storeSet('CHANGED_EVENTS', JSON.stringify([newer]));
  await storeSet(`UNSENT_EVENTS___${bob.id}___away`, JSON.stringify(entry('away', bob.id, note(9005))));

  for (const email of [ANN, BOB]) {
    const phone = await startPhone();
    await signIn(phone, email, true);
    await allSent(phone);
  }
  const events = (await serverEvents()).map(({owner_id, scenario: {initials, answers: sent}}) => [
    initials,
    owner_id,
    Object.keys(sent).join(),
  ]);
  expect(events.sort()).toEqual([
    ['away', bob.id, '9005'],
    ['known', ann.id, '9001,9003'],
    ['new', ann.id, '9004'],
  ]);
  expect((await storeKeys()).filter((key) => /^(CHANGED|UNSENT)_EVENTS/.test(key))).toEqual([]);
});

test('so does the end of an event, or its removal', async () => {
  const [ann, bob] = [await server.signIn(ANN), await server.signIn(BOB)];
  const keyMap = [];
  for (const [localID, owner] of [
    ['ended', ann],
    ['deleted', ann],
    ['ended by Bob', bob],
  ] as const) {
    const created = {care_scenario_id: HEART_ATTACK, initials: localID, scenario: eventOf(localID, owner.id)};
    const {data} = await owner.send('POST', '/patient/scenario', created);
    keyMap.push({localID, serverID: data.patient_scenario_id});
  }
  const scenario = eventOf('ended', ann.id, {status: 'complete', serverId: keyMap[0]!.serverID});
  const own = eventOf('code before the sign-in', 0, {typeId: CODE, status: 'complete'});
  const status = (localId: string, userId: number, now = 'complete') => ({
    ...{localId, userId, status: now, typeId: HEART_ATTACK, notify: false},
  });
  const statuses = [
    status('ended', ann.id),
    status('deleted', ann.id, 'deleted'),
    status('ended by Bob', bob.id),
    status(own.patient_scenario_id, 0),
  ];
  await storeSet('KEY_MAP', JSON.stringify(keyMap));
  await storeSet('ARCHIVED_EVENTS', JSON.stringify([{status: 'complete', owner_id: ann.id, scenario}]));
  await storeSet('UNSENT_STATUSES', JSON.stringify(statuses));
  const record = JSON.stringify({own, base: null, unsent: true});
  await storeSet(`EVENT_RECORD___0___${own.patient_scenario_id}`, record);

  for (const email of [ANN, BOB]) {
    const phone = await startPhone();
    await signIn(phone, email, true);
    await until(`all of ${email} is told`, () => {
      const state = phone.getState();
      return !recordsOf(state, state.user.UserId).some(isPending);
    });
  }
  expect(
    (await serverEvents()).map((event) => [event.scenario.initials, event.owner_id, event.status]),
  ).toEqual([
    ['ended', ann.id, 'complete'],
    ['deleted', ann.id, 'deleted'],
    ['ended by Bob', bob.id, 'complete'],
    ['code before the sign-in', ann.id, 'complete'],
  ]);
  expect(await storeKeys()).not.toContain('UNSENT_STATUSES');
});
