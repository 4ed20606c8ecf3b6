/**
 * Two phones and one event that had the wrong patient at first.
 * @jest-environment node
 */
import {hurry} from './nodePhone';

import {startTestServer, type TestServer} from '../../server/testing';

import {CareTypeIds} from '@/core/storageKeys';

import {separatePhone, type SeparatePhone} from './separatePhones';

jest.mock('@/core/socket', () => ({
  SocketClient: new Proxy({}, {get: (_, name) => () => name === 'isAuthorized'}),
}));
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

hurry();

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'];
const OMAR = {last_name: 'Diaz', emr_patient_id: '70002'};
const JUNE = {last_name: 'Marsh', emr_patient_id: '70005'};

let server: TestServer;
let first: SeparatePhone;
let second: SeparatePhone;
beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(async () => {
  await server.control('/reset');
  [first, second] = [separatePhone(server), separatePhone(server)];
  await first.start();
  await second.start();
});
afterEach(() => [first, second].forEach((phone) => phone.stop()));
afterAll(() => server.close());

/** An event of Ann's with the readings of its patient. It is also open on the second phone. */
async function shared(colleague: string, patient?: object) {
  const ann = await first.signIn(ANN);
  const typeId = CareTypeIds.SEPSIS_EMR_CARE_TYPE_ID;
  first.operations.create({typeId, ownerId: ann, patient});
  await first.allSent();
  const {serverId} = first.event();
  const sender = await server.signIn(ANN);
  if (colleague !== ANN)
    await sender.send('POST', '/patient/scenario/user/email', {
      patient_scenario_id: serverId,
      email: colleague,
    });
  await second.signIn(colleague);
  second.operations.setEmrConnection(true);
  const opening = second.operations.getScenario(serverId);
  second.hurry();
  await opening;
  await second.until('the patient is there', () => readBy(second) === (patient ? '70002' : undefined));
}

const readBy = (phone: SeparatePhone) => phone.state().emr.fullPatient?.patient_id;

const choose = (phone: SeparatePhone, patient: object) =>
  phone.operations.updateScenarioPatient(phone.event().patient_scenario_id, '', '', '', patient);

test.each([
  ['was corrected', OMAR],
  ['was named', undefined],
])('who takes an event over has the readings of the patient who %s meanwhile', async (_, before) => {
  await shared(BOB, before);
  choose(first, JUNE);
  await first.allSent();
  second.operations.takeOwnership();
  await second.until('the readings are there', () => readBy(second) === '70005');
  await second.allSent();
  const [event] = await server.control('/events');
  expect([event.scenario.patient.last_name, second.event().patient?.last_name]).toEqual(['Marsh', 'Marsh']);
});
