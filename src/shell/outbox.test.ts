/** @jest-environment node */
import './ownTime';

import {startServerHere, type TestServer} from '../../server/testing';

import {CareTypeIds} from '@/core/storageKeys';

import type {StoredEvent} from './phonesOf';
import {separatePhone, type SeparatePhone} from './separatePhones';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'] as const;
const VFIB = 20511;

let server: TestServer;
let phones: [SeparatePhone, SeparatePhone];
let minutes = 0;

beforeAll(async () => {
  const {now} = Date;
  jest.spyOn(Date, 'now').mockImplementation(() => now() + minutes * 60_000);
  server = await startServerHere();
  phones = [separatePhone(server), separatePhone(server)];
});
beforeEach(async () => {
  minutes = 0;
  await server.control('/reset');
  for (const phone of phones) {
    await phone.clear();
    await phone.start();
    await phone.signIn(ANN);
  }
});
afterEach(() => phones.forEach((phone) => phone.stop()));
afterAll(() => server.close());

async function begin(typeId: number): Promise<number> {
  const [phone] = phones;
  phone.operations.create({typeId, initials: 'AB', room: '4', ownerId: phone.state().user.UserId});
  await phone.allSent();
  return phone.event().serverId;
}

async function restart(phone: SeparatePhone, user: string = ANN): Promise<void> {
  await phone.start();
  await phone.signIn(user);
}

const eventThere = async () => ((await server.control('/events')) as StoredEvent[])[0]!;

/** The photos of the event as a colleague sees them: each title with the picture stored under its number. */
async function photosThere(): Promise<string[]> {
  const {scenario, images} = await eventThere();
  const {photos, ...rhythms} = scenario.answers.CB_PHOTOS ?? {};
  return (photos ?? Object.values(rhythms)).map(
    ({text, imageNumber}: {text: string; imageNumber: number}) =>
      `${text}: ${atob(images[imageNumber] ?? '')}`,
  );
}

/** Lets time pass until the phones have nothing left to send or to check. */
async function settled(): Promise<void> {
  for (const phone of phones)
    await phone.until('nothing waits', () => {
      minutes += 0.02; // no request takes minutes
      phones.forEach(({operations}) => operations.syncLists(true));
      return phones.every((one) => !one.state().app.outbox.length);
    });
}

test('two phones of one user have each taken a photo of a heart attack without a network, and were restarted', async () => {
  const serverId = await begin(CareTypeIds.HEART_ATTACK_CARE_TYPE_ID);
  void phones[1].operations.getScenario(serverId);
  await phones[1].until('the event is open', () => phones[1].event().serverId === serverId);
  for (const [place, phone] of phones.entries()) {
    phone.operations.setConnected(false);
    phone.photograph(`ECG ${place}`, `picture ${place}`);
  }
  minutes += 10;
  await Promise.all(phones.map((phone) => restart(phone)));
  await settled();
  expect((await photosThere()).sort()).toEqual(['ECG 0: picture 0', 'ECG 1: picture 1']);
  const {scenario} = await eventThere();
  expect(scenario.answers.CB_PHOTOS.photos.map(({imageNumber}: any) => imageNumber)).toEqual([0, 1]);
});

test('a photo keeps its picture, though another one was sent under its number while its record waited', async () => {
  const serverId = await begin(CareTypeIds.HEART_ATTACK_CARE_TYPE_ID);
  const [first, second] = phones;
  const isOpen = (phone: SeparatePhone) => () => phone.event().serverId === serverId;
  const pictureThere = async () => atob((await eventThere()).images[0] ?? '');
  const colleague = await server.signIn(ANN);
  await colleague.send('POST', '/patient/scenario/user/email', {patient_scenario_id: serverId, email: BOB});

  const takeOver = async () => {
    void second.operations.getScenario(serverId);
    await second.until('the event is open', isOpen(second));
    const before = (await eventThere()).scenario.transferHistory.length;
    second.operations.takeOwnership();
    await second.until(
      'everybody can read of the takeover',
      async () => (await eventThere()).scenario.transferHistory.length > before,
    );
  };
  await server.control('/faults', {method: 'PUT', path: '/patient/scenario/value', status: 500, times: 99});
  first.photograph('ECG 0', 'picture 0');
  await first.until('the picture is there', async () => (await pictureThere()) === 'picture 0');
  first.stop(); // switched off
  void second.operations.getScenario(serverId);
  await second.until('the event is open', isOpen(second));
  second.photograph('ECG 1', 'picture 1');
  await second.until('the other picture is there', async () => (await pictureThere()) === 'picture 1');
  second.stop();
  await server.control('/faults/clear');

  await restart(second, BOB);
  await takeOver();
  await restart(second, ANN);
  await second.until('the loss is told', () => second.told().some((text) => text.includes('was not saved')));
  await takeOver();
  await restart(first);
  await settled();
  expect(await photosThere()).toEqual(['ECG 0: picture 0']);
});

test('whoever takes an event over and photographs at once leaves the earlier picture as it is', async () => {
  const serverId = await begin(CareTypeIds.HEART_ATTACK_CARE_TYPE_ID);
  const [first, second] = phones;
  const colleague = await server.signIn(ANN);
  await colleague.send('POST', '/patient/scenario/user/email', {patient_scenario_id: serverId, email: BOB});
  await second.signIn(BOB);
  void second.operations.getScenario(serverId);
  await second.until('the event is open', () => second.event().serverId === serverId);
  first.photograph('ECG 0', 'picture 0');
  await first.until('the photo is there', async () => (await photosThere()).join() === 'ECG 0: picture 0');
  await first.allSent();

  second.operations.takeOwnership();
  second.photograph('ECG 1', 'picture 1');
  await settled();
  expect(await photosThere()).toEqual(['ECG 0: picture 0', 'ECG 1: picture 1']);
});

test('a photo waits for its own user, while a colleague has the phone', async () => {
  await begin(CareTypeIds.HEART_ATTACK_CARE_TYPE_ID);
  const [phone] = phones;
  phone.operations.setConnected(false);
  phone.photograph('ECG', 'picture');
  await restart(phone, BOB);
  await phone.allSent();
  expect(await photosThere()).toEqual([]);
  await restart(phone);
  await phone.until('the photo is there', async () => String(await photosThere()) === 'ECG: picture');
});

test('the photo of a rhythm, whose upload was cut off by a restart, gets into its code', async () => {
  await begin(CareTypeIds.CODE_BLUE_CARE_TYPE_ID);
  const [phone] = phones;
  await server.control('/faults', {method: 'POST', path: '/patient/scenario/image', status: 500});
  phone.photograph('VFib', 'strip', VFIB);
  await phone.until('the server has failed', async () =>
    (await server.control('/requests')).some(({status}: any) => status === 500),
  );
  await restart(phone);
  await phone.until('the photo is there', async () => String(await photosThere()) === 'VFib: strip');
  expect(phone.state().app.outbox).toEqual([]);
});

test('a request for help reaches the support team after a restart, though nobody signs in; its log lies hidden', async () => {
  const [phone] = phones;
  await phone.start();
  phone.operations.setConnected(false);
  phone.askForHelp('I can not sign in');
  await phone.until('it is kept', async () => (await phone.storedTexts()).length > 1);
  expect(String(await phone.storedTexts())).not.toContain('sign in');
  await phone.start();
  const messages = async () => (await server.control('/mails')).map(({content}: any) => content);
  await phone.until('it is there', async () => String(await messages()).includes('I can not sign in'));
  expect(await messages()).toHaveLength(1);
  await phone.until('nothing is left of it', async () => (await phone.storedTexts()).length === 1);
});

test.each([
  ['it goes out after a restart', 'active', ['EVENT_REACTIVE']],
  ['not once a colleague has ended the event', 'complete', []],
])('a message to the team that could not be sent: %s', async (_what, status, heard) => {
  const event = {patient_scenario_id: await begin(CareTypeIds.HEART_ATTACK_CARE_TYPE_ID)};
  const [phone] = phones;
  const [ann, bob] = await Promise.all([ANN, BOB].map(server.signIn));
  await ann!.send('POST', '/patient/scenario/user/email', {...event, email: BOB});
  phone.operations.setConnected(false);
  const {patient_scenario_id: localId} = phone.event();
  phone.operations.notifyAllScenarioUsers('Event Reactived', 'Look', 'EVENT_REACTIVE', localId);
  await bob!.send('POST', '/patient/scenario/take', event);
  await bob!.send('PUT', '/patient/scenario/status', {...event, status});
  minutes += 10;
  await restart(phone);
  await settled();
  const pushes: any[] = await server.control('/pushes', {user_id: bob!.id});
  expect(pushes.map(({data}) => data.type)).toEqual(heard);
});

test.each([
  ['it goes out while that is so', 1, ['EVENT_ALERT']],
  ['not once it is too late for the drug', 5, []],
])('a message that a patient may get the drug for a stroke: %s', async (_what, hours, heard) => {
  const event = {patient_scenario_id: await begin(CareTypeIds.STROKE_CARE_TYPE_ID)};
  const [phone] = phones;
  const [ann, bob] = await Promise.all([ANN, BOB].map(server.signIn));
  await ann!.send('POST', '/patient/scenario/user/email', {...event, email: BOB});
  phone.operations.setConnected(false);
  const lastNormal = {id: 5104, name: 'LastKnownNormal', type: 'boolSelectTimeWithOption'};
  phone.operations.answer(lastNormal, true);
  phone.operations.answer(lastNormal, new Date(Date.now() - hours * 3600_000).toISOString());
  phone.operations.outcome('stepFourOutcome', 10);
  const {patient_scenario_id: localId} = phone.event();
  phone.operations.notifyAllScenarioUsers('Stroke TPA Candidate Identified', 'Look', 'EVENT_ALERT', localId);
  minutes += 10;
  await restart(phone);
  await settled();
  const pushes: any[] = await server.control('/pushes', {user_id: bob!.id});
  expect(pushes.map(({data}) => data.type).filter((type) => type === 'EVENT_ALERT')).toEqual(heard);
});

test('a message to the team goes out once the takeover of its event is settled, though nothing was entered', async () => {
  const event = {patient_scenario_id: await begin(CareTypeIds.HEART_ATTACK_CARE_TYPE_ID)};
  const [phone] = phones;
  const [ann, bob] = await Promise.all([ANN, BOB].map(server.signIn));
  await ann!.send('POST', '/patient/scenario/user/email', {...event, email: BOB});
  await bob!.send('POST', '/patient/scenario/take', event);
  void phone.operations.getScenario(event.patient_scenario_id);
  await phone.until('Ann watches', () => phone.event().ownerId === bob!.id);
  phone.operations.setConnected(false);
  phone.operations.takeOwnership();
  const {patient_scenario_id: localId} = phone.event();
  phone.operations.notifyAllScenarioUsers('Event Reactived', 'Look', 'EVENT_REACTIVE', localId);
  minutes += 10;
  await restart(phone);
  await phone.until('nothing waits', () => !phone.state().app.outbox.length);
  const pushes: any[] = await server.control('/pushes', {user_id: bob!.id});
  expect(pushes.map(({data}) => data.type)).toContain('EVENT_REACTIVE');
});
