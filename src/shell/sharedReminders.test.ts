/**
 * Users who follow an event get the same reminders of its deadlines as its owner.
 * @jest-environment node
 */
import './ownTime';

import {startServerHere, type TestServer} from '../../server/testing';

import {separatePhone, type SeparatePhone} from './separatePhones';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

/** The reminders that each phone will show, in the order in which the phones were made. */
const phones: Map<string, Date>[] = [];
jest.doMock('@/platform/reminders', () => {
  const planned = new Map<string, Date>();
  phones.push(planned);
  return {
    scheduleReminder: async ({id}: {id: string}, at: Date) => void planned.set(id, at),
    cancelReminder: async (id: string) => void planned.delete(id),
  };
});

const SEPSIS = 6;
const LOADING = 1;
const [ANN, BOB] = ['ann@north.example', 'bob@north.example'];
const HOUR = 3_600_000;
const now = Math.floor(Date.now() / 1000) * 1000;
const hoursAgo = (hours: number) => new Date(now - hours * HOUR);

let server: TestServer;
let ann: SeparatePhone;
let bob: SeparatePhone;
beforeAll(async () => {
  server = await startServerHere();
  [ann, bob] = [separatePhone(server), separatePhone(server)];
  await ann.start();
  await bob.start();
});
afterAll(async () => {
  [ann, bob].forEach((phone) => phone.stop());
  await server.close();
});

/** The hours until each reminder. */
const reminders = () =>
  phones.map((planned) => [...planned.values()].map((at) => (at.getTime() - now) / HOUR).sort());

async function answered(phone: SeparatePhone, asks: Promise<void>): Promise<void> {
  phone.hurry();
  await asks;
}

/** Ann starts an event, and Bob has it open too. */
async function share(): Promise<void> {
  const ownerId = await ann.signIn(ANN);
  ann.operations.create({typeId: SEPSIS, initials: 'A B', room: '12', ownerId});
  await ann.allSent();
  const {serverId} = ann.event();
  const sender = await server.signIn(ANN);
  await sender.send('POST', '/patient/scenario/user/email', {patient_scenario_id: serverId, email: BOB});
  await bob.signIn(BOB);
  await answered(bob, bob.operations.getScenario(serverId));
}

test('sepsis: both phones remind of the bundles that are still due', async () => {
  await share();

  const steps: [enter: () => void, due: number[]][] = [
    [() => ann.operations.outcome('stepOneOutcome', 3), []],
    [() => ann.operations.setTimeZero(hoursAgo(1), {byHand: true}), [1.5]],
    [() => ann.operations.outcome('stepThreeOutcome', 7), [1.5, 4.5]],
    [() => ann.operations.setTimeZero(hoursAgo(2), {byHand: true}), [0.5, 3.5]],
    [() => ann.operations.outcome('threeHourBundleCompleteOutcome', 15), [3.5]],
    [() => ann.operations.setTimeZero(null, {byHand: true}), []],
  ];
  for (const [enter, due] of steps) {
    enter();
    await ann.allSent();
    await answered(bob, bob.operations.updateScenarioAnswers());
    expect(reminders()).toEqual([due, due]);
  }
});

test.each(['complete', 'deleted'])(
  'an event that becomes %s while a phone sleeps reminds nobody there once its list is loaded',
  async (status) => {
    await share();
    ann.operations.outcome('stepOneOutcome', 3);
    ann.operations.setTimeZero(hoursAgo(1), {byHand: true});
    await ann.allSent();
    await answered(bob, bob.operations.updateScenarioAnswers());
    expect(reminders()).toEqual([[1.5], [1.5]]);

    bob.operations.resetScenario(); // back at the list of events
    if (status === 'complete') ann.operations.archiveScenario(false);
    else ann.operations.deleteScenario(ann.event().patient_scenario_id);
    await ann.allSent();
    bob.operations.loadActive();
    bob.hurry();
    await bob.until('the list is loaded', () => bob.state().events.activeStatus !== LOADING);
    expect(reminders()).toEqual([[], []]);
  },
);
