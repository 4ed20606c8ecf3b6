/**
 * Two phones and one patient, about whom both know something.
 * @jest-environment node
 */
import './ownTime';

import {startServerHere, type TestServer} from '../../server/testing';

import {CareTypeIds} from '@/core/storageKeys';
import {getEventsOutcome} from '@/scenariomodel/outcomes';

import {separatePhone, type SeparatePhone} from './separatePhones';

jest.mock('@/core/socket', () => ({
  SocketClient: new Proxy({}, {get: (_, name) => () => name === 'isAuthorized'}),
}));
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'];
const OMAR = {last_name: 'Diaz', emr_patient_id: '70002'};
const JUNE = {last_name: 'Marsh', emr_patient_id: '70005'};

let server: TestServer;
let first: SeparatePhone;
let second: SeparatePhone;
beforeAll(async () => {
  server = await startServerHere();
});
beforeEach(async () => {
  await server.control('/reset');
  [first, second] = [separatePhone(server), separatePhone(server)];
  await first.start();
  await second.start();
});
afterEach(() => [first, second].forEach((phone) => phone.stop()));
afterAll(() => server.close());

/** An event of Ann's that is also open on the second phone. */
async function shared(colleague: string, typeId: number, patient?: object) {
  const ann = await first.signIn(ANN);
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
}

const readBy = (phone: SeparatePhone) => phone.state().emr.fullPatient?.patient_id;

const choose = (phone: SeparatePhone, patient: object) =>
  phone.operations.updateScenarioPatient(phone.event().patient_scenario_id, '', '', '', patient);

test.each([
  ['was corrected', OMAR],
  ['was named', undefined],
])('who takes an event over has the readings of the patient who %s meanwhile', async (_, before) => {
  await shared(BOB, CareTypeIds.SEPSIS_EMR_CARE_TYPE_ID, before);
  await second.until('the patient is there', () => readBy(second) === (before && '70002'));
  choose(first, JUNE);
  await first.allSent();
  second.operations.takeOwnership();
  await second.until('the readings are there', () => readBy(second) === '70005');
  await second.allSent();
  const [event] = await server.control('/events');
  expect([event.scenario.patient.last_name, second.event().patient?.last_name]).toEqual(['Marsh', 'Marsh']);
});

test('the readings of a patient who was chosen wrongly never come back from the server', async () => {
  const ann = await first.signIn(ANN);
  first.operations.create({typeId: CareTypeIds.SEPSIS_EMR_CARE_TYPE_ID, ownerId: ann, patient: OMAR});
  const [question, pressed] = first.event().steps[0]!.questions;
  first.operations.answerAll([
    {question: question!, value: true, fromRecord: true},
    {question: pressed!, value: true},
  ]);
  const answered = async () => {
    const [{scenario}] = await server.control('/events');
    return Object.keys(scenario.answers).filter((id) => Number(id));
  };
  await first.allSent();
  expect(await answered()).toHaveLength(2);
  choose(first, JUNE);
  await first.allSent();
  expect(await answered()).toEqual([String(pressed!.id)]);
  expect(first.event().answers[question!.id]).toBeUndefined();
});

function sayYes(phone: SeparatePhone, name: string): void {
  const questions = phone.event().steps.flatMap((step) => step.questions);
  phone.operations.answer(
    questions.find((question) => question.name === name)!,
    true,
  );
  phone.operations.determineHeartAttackStepThreeOutcome();
}

const onServer = async () => getEventsOutcome((await server.control('/events'))[0].scenario);
const uploads = async () =>
  (await server.control('/requests')).filter(
    ({method, path}: any) => method === 'PUT' && path.startsWith('/patient/scenario/value'),
  ).length;

test.each([
  ['another phone of its owner', ANN],
  ['the phone of whoever takes it over', BOB],
])('an event says what follows from the answers of both phones: %s', async (_, colleague) => {
  await shared(colleague, CareTypeIds.HEART_ATTACK_CARE_TYPE_ID);
  for (const phone of [first, second]) phone.watchOverEvents(); // one of two simultaneous uploads may be replaced
  sayYes(first, 'ECGSTElevation');
  if (colleague !== ANN) {
    await first.allSent();
    second.operations.takeOwnership();
  }
  sayYes(second, 'PCI Capable');
  await second.allSent();
  await first.allSent();
  await second.until('the outcome is there', async () => (await onServer()) === 'STEMI-PCI ONLY');
  await second.until('no phone uploads any more', async () => {
    const before = await uploads();
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    return before === (await uploads());
  });
  expect(await onServer()).toBe('STEMI-PCI ONLY');
});
