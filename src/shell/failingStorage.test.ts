/** @jest-environment node */
import './nodePhone';

import AsyncStorage from '@react-native-async-storage/async-storage';

import {finishNow} from '@/core/afterFrame';
import {RequestQueue} from '@/core/queue';
import {storeClear, storeKeys} from '@/core/storage';
import {utcText} from '@/core/time';
import {codeBlue, longCode} from '@/scenariomodel/testing/code';

import {phonesOf} from './phonesOf';

/** Nothing answers at this address. */
const {startPhone} = phonesOf(() => ({url: 'http://127.0.0.1:9'}) as never);

/** How many characters the phone can store. */
let room: number;
/** What the phone had stored after each write. */
let moments: Record<string, string>[];

const store = jest.mocked(AsyncStorage);
const values = () => (AsyncStorage as any).__INTERNAL_MOCK_STORAGE__ as Record<string, string>;
const write = store.multiSet.getMockImplementation()!;
beforeEach(async () => {
  room = Infinity;
  moments = [];
  await storeClear();
  store.multiSet.mockImplementation(async (pairs) => {
    const after = Object.values({...values(), ...Object.fromEntries(pairs as [string, string][])});
    if (after.join('').length > room) throw new Error('The storage is full');
    await write(pairs);
    moments.push({...values()});
  });
});

afterAll(() => RequestQueue.stop());

const NOTE = {id: 9001, type: 'freeTextString', text: 'Note'};

/** Events of a busy week that the server already has. */
const sentEvents = (status: string, count: number) =>
  Array.from({length: count}, (_, place) => {
    const localId = `${status} ${place}`;
    const scenario = {...codeBlue(longCode(50)), patient_scenario_id: localId, serverId: place + 1, status};
    return {status, owner_id: 7, created_on: utcText(), pending: false, scenario: {...scenario, ownerId: 7}};
  });

/** Waits until every started write has succeeded or failed. */
async function written(): Promise<void> {
  finishNow();
  for (let turn = 0; turn < 20; turn++) await storeKeys();
}

/** What the next start finds of events that the server doesn't know. */
async function restored(): Promise<unknown[]> {
  await written();
  const {active, archived} = (await startPhone()).getState().events;
  return [...active, ...archived]
    .filter(({scenario}) => !scenario.serverId)
    .map(({status, scenario}) => [status, scenario.answers[NOTE.id]?.answer]);
}

test.each(['archived', 'active'] as const)(
  'where a long list of %s events has filled the phone, a code that only this phone has outlives a restart',
  async (list) => {
    const phone = await startPhone();
    phone.operations.setConnected(false);
    if (list === 'archived') phone.operations.setEventArchived(sentEvents('complete', 30));
    else phone.operations.setEventActive(sentEvents('active', 30));
    await written();
    room = Object.values(values()).join('').length + 1000;

    phone.operations.create({typeId: 3, initials: 'A B', room: '12', ownerId: 7});
    phone.operations.answer(NOTE, 'epinephrine given');
    expect(await restored()).toEqual([['active', 'epinephrine given']]);
  },
);

test('an event that ends where the archived ones are too many for the phone is not lost between the lists', async () => {
  const phone = await startPhone();
  phone.operations.setConnected(false);
  phone.operations.create({typeId: 5, initials: 'A B', room: '12', ownerId: 7});
  phone.operations.answer(NOTE, 'aspirin given');
  await written();
  room = Object.values(values()).join('').length + 1000;

  phone.operations.setEventArchived(sentEvents('complete', 30));
  phone.operations.archiveScenario();
  expect(await restored()).toEqual([['complete', 'aspirin given']]);
});

test('whenever the app ends while an event is ended or taken up again, one of its lists has it', async () => {
  const phone = await startPhone();
  phone.operations.setConnected(false);
  phone.operations.create({typeId: 5, initials: 'A B', room: '12', ownerId: 7});
  phone.operations.answer(NOTE, 'aspirin given');
  await written();
  moments = [];
  phone.operations.archiveScenario();
  await written();
  phone.operations.reactivateScenario();
  await written();
  const lists = moments.map((held) =>
    JSON.stringify(
      Object.entries(held).filter(([key]) => /(ACTIVE|ARCHIVED)_EVENTS$|EVENT_RECORD/.test(key)),
    ),
  );
  expect(lists.length).toBeGreaterThan(3);
  expect(lists.filter((text) => !text.includes('aspirin given'))).toEqual([]);
});

test('what a user has not sent waits in memory while a full phone has no room to set it aside', async () => {
  const phone = await startPhone();
  phone.operations.setConnected(false);
  const arrive = async (payload: number) => {
    phone.dispatch({type: 'SET_USER_ID', payload});
    phone.dispatch({type: 'SET_USER_LOGGED_IN', payload: true});
    await phone.operations.updateListsAtSignIn({isOtherUser: true});
    await written();
  };
  await arrive(7);
  phone.operations.create({typeId: 5, initials: 'A B', room: '12', ownerId: 7});
  phone.operations.answer(NOTE, 'aspirin given');
  await written();
  jest.useFakeTimers();
  room = 0;
  await arrive(8);
  room = Infinity;
  await jest.advanceTimersByTimeAsync(10_000);
  jest.useRealTimers();
  await arrive(7);
  expect(await restored()).toEqual([['active', 'aspirin given']]);
});

test('a phone that refuses to store says so until it has room again, and has then kept all entries', async () => {
  const phone = await startPhone();
  phone.operations.setConnected(false);
  const saysSo = () => phone.getState().app.entriesNotKept;
  jest.useFakeTimers();
  room = 0;
  phone.operations.create({typeId: 3, initials: 'A B', room: '12', ownerId: 7});
  phone.operations.answer(NOTE, 'epinephrine given');
  await written();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(saysSo()).toBe(true);

  room = Infinity;
  await jest.advanceTimersByTimeAsync(10_000);
  jest.useRealTimers();
  expect(saysSo()).toBe(false);
  expect(await restored()).toEqual([['active', 'epinephrine given']]);
});

test('what is entered in an event that had given way on a full phone outlives a restart', async () => {
  const phone = await startPhone();
  phone.operations.setConnected(false);
  phone.operations.setEventActive(sentEvents('active', 30));
  await written();
  room = Object.values(values()).join('').length + 1000;
  phone.operations.create({typeId: 3, initials: 'A B', room: '12', ownerId: 7});
  await written();

  const {scenario} = phone.getState().events.active.at(-1)!;
  for (const answer of ['first', 'second']) {
    phone.operations.updateEventScenario({...scenario, answers: {[NOTE.id]: {...NOTE, answer}}});
    await written();
  }
  const {active} = (await startPhone()).getState().events;
  expect(active.map((entry) => entry.scenario.answers[NOTE.id]?.answer)).toContain('second');
});

test('after a restart the lists name whoever has taken an event over, as it was on display last', async () => {
  const phone = await startPhone();
  phone.operations.setEventActive(sentEvents('active', 1));
  const {scenario} = phone.getState().events.active[0]!;
  phone.operations.updateEventScenario({...scenario, ownerId: 8}, false);
  await written();
  const [entry] = (await startPhone()).getState().events.active;
  expect([entry!.owner_id, entry!.scenario.ownerId]).toEqual([8, 8]);
});
