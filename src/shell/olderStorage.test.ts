/**
 * Phones may hold unsent work in their lists of events alone, or two records of one event, from two tabs of a browser.
 * @jest-environment node
 */
import './ownTime';

import {startServerHere, type TestServer} from '../../server/testing';

import {RequestQueue} from '@/core/queue';
import {storeClear, storeSet} from '@/core/storage';
import {CareTypeIds} from '@/core/storageKeys';
import {startScenario} from '@/scenariomodel/scenario/state';

import {phonesOf, type StoredEvent} from './phonesOf';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'];
const CODE = CareTypeIds.CODE_BLUE_CARE_TYPE_ID;

let server: TestServer;
const {startPhone, signIn, allSent, serverEvents} = phonesOf(() => server);
beforeAll(async () => {
  server = await startServerHere();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});

beforeEach(async () => {
  await server.control('/reset');
  await storeClear();
});

test('unsent work in the lists reaches the server in the right name, whoever uses the phone first', async () => {
  const [ann, bob] = [await server.signIn(ANN), await server.signIn(BOB)];
  const entry = (initials: string, ownerId: number, noteId: number, more: object = {}) => ({
    ...{status: 'active', owner_id: ownerId, created_on: '2026-03-05T16:00:00Z', pending: true},
    scenario: {
      ...startScenario,
      ...{patient_scenario_id: initials, initials, typeId: CODE, ownerId, status: 'active', version: 3},
      answers: {[noteId]: {id: noteId, type: 'freeTextString', answer: 'a note'}},
    },
    ...more,
  });
  const known = entry('known', ann.id, 9001);
  const {data} = await ann.send('POST', '/patient/scenario', {
    ...{care_scenario_id: CODE, initials: 'known'},
    scenario: entry('known', ann.id, 9002).scenario,
  });
  known.scenario.serverId = data.patient_scenario_id;
  const map = [{localID: 'known', serverID: known.scenario.serverId}];
  const begun = entry('before the sign-in', 0, 9003, {quickLaunch: true});
  await storeSet('KEY_MAP', JSON.stringify(map));
  await storeSet('ACTIVE_EVENTS', JSON.stringify([known, begun, entry('new', ann.id, 9004)]));
  await storeSet('ARCHIVED_EVENTS', JSON.stringify([entry('away', bob.id, 9005)]));

  for (const email of [ANN, BOB]) {
    const phone = await startPhone();
    await signIn(phone, email, true);
    await allSent(phone);
  }
  const events = (await serverEvents()).map(({owner_id, scenario: {initials, answers}}) => [
    initials,
    owner_id,
    Object.keys(answers).join(),
  ]);
  expect(events.sort()).toEqual([
    ['away', bob.id, '9005'],
    ['before the sign-in', ann.id, '9003'],
    ['known', ann.id, '9001,9002'],
    ['new', ann.id, '9004'],
  ]);
});

test('two records of one event become one, and the later answer holds', async () => {
  const ann = await server.signIn(ANN);
  const typeId = CareTypeIds.SEPSIS_CARE_TYPE_ID;
  const event = {...startScenario, initials: 'J D', typeId, ownerId: ann.id, status: 'active', version: 3};
  const {data} = await ann.send('POST', '/patient/scenario', {care_scenario_id: typeId, scenario: event});
  const serverId = data.patient_scenario_id;
  const answer = (minute: number, given: boolean) => ({answer: given, time: `2026-03-05T16:${minute}:00Z`});
  const tabs = {
    one: {1101: answer(48, true), 1102: answer(48, true)},
    two: {1101: answer(53, false), 1103: answer(53, true)},
  };
  for (const [patient_scenario_id, answers] of Object.entries(tabs)) {
    const own = {...event, serverId, patient_scenario_id, answers};
    const record = {own, base: {answers: {1101: null, 1102: null, 1103: null}}, unsent: true};
    await storeSet(`EVENT_RECORD___${ann.id}___${patient_scenario_id}`, JSON.stringify(record));
  }
  const map = Object.keys(tabs).map((localID) => ({localID, serverID: serverId}));
  await storeSet('KEY_MAP', JSON.stringify(map));
  const scenario = {...event, serverId, patient_scenario_id: 'one'};
  await storeSet('ACTIVE_EVENTS', JSON.stringify([{status: 'active', owner_id: ann.id, scenario}]));

  const phone = await startPhone();
  await signIn(phone, ANN);
  expect(phone.getState().events.active).toHaveLength(1);
  await allSent(phone);
  const [{scenario: there}, ...others] = (await serverEvents()) as [StoredEvent];
  expect(others).toEqual([]);
  expect(there.answers).toMatchObject({...tabs.one, ...tabs.two});
});
