/**
 * Phones may hold unsent work in their lists of events alone.
 * @jest-environment node
 */
import './nodePhone';

import {startTestServer, type TestServer} from '../../server/testing';

import {RequestQueue} from '@/core/queue';
import {storeClear, storeSet} from '@/core/storage';
import {CareTypeIds} from '@/core/storageKeys';
import {startScenario} from '@/scenariomodel/scenario/state';

import {phonesOf} from './phonesOf';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'];
const CODE = CareTypeIds.CODE_BLUE_CARE_TYPE_ID;

let server: TestServer;
const {startPhone, signIn, allSent, serverEvents} = phonesOf(() => server);
beforeAll(async () => {
  server = await startTestServer();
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
