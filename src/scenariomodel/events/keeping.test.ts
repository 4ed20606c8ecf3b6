/*
 * Checks that the stored events survive an end of the app after any single write. The mocked
 * storage adds a snapshot to `moments` for each write or removal; live() passes one list after
 * another to keepActive, and restored() reads every new snapshot as a restart would, laying
 * CHANGED_EVENTS over ACTIVE_EVENTS.
 */
import {finishNow} from '@/core/afterFrame';
import {Logger} from '@/core/logger';
import {storeRemove, storeSet} from '@/core/storage';
import {startScenario} from '@/scenariomodel/scenario/state';

import {keepActive, withChanges} from './keeping';
import type {EventListEntry} from './state';

jest.mock('@/core/storage', () => ({storeSet: jest.fn(), storeRemove: jest.fn()}));
// Jest lifts this call above the imports and lets the factory use outer variables only if their
// names begin with "mock". The list is read when getState is called, not when the module loads.
jest.mock('@/core/runtime', () => ({getState: () => ({events: {active: mockActive, archived: []}})}));

let mockActive: EventListEntry[] = [];

/** What the phone holds after each write. */
let moments: Record<string, string>[];
let isFull = false;

const write = (key: string, value?: string) => {
  // Each snapshot is a new object, so earlier moments stay as they were.
  const {[key]: _old, ...others} = moments.at(-1)!;
  moments.push(value === undefined ? others : {...others, [key]: value});
};

beforeAll(() => Logger.setLogLevel(0));
beforeEach(() => {
  moments = [{}];
  isFull = false;
  // The module is loaded once for all these tests, so each one starts it again from empty lists.
  withChanges([], []);
  jest.mocked(storeSet).mockImplementation(async (key, value) => {
    if (isFull && key === 'ACTIVE_EVENTS') throw new Error('full');
    write(key, value);
  });
  jest.mocked(storeRemove).mockImplementation(async (key) => write(key));
});

const entry = (localId: string, version: number): EventListEntry => ({
  status: 'active',
  owner_id: 7,
  created_on: '',
  scenario: {...startScenario, patient_scenario_id: localId, version},
});

const readable = (entries: readonly EventListEntry[]) =>
  entries.map(({scenario}) => `${scenario.patient_scenario_id}${scenario.version}`).join(' ');

/** The list as the next start of the app finds it. */
const restored = ({ACTIVE_EVENTS = '[]', CHANGED_EVENTS = '[]'}: Record<string, string>) => {
  const changed: EventListEntry[] = JSON.parse(CHANGED_EVENTS);
  const list: EventListEntry[] = JSON.parse(ACTIVE_EVENTS);
  // Compares first letters, which are the ids: with a list 'b1 a1' and a2 beside it, the result is
  // 'b1 a2'.
  return readable(
    list.map((one) => changed.find((other) => readable([other])[0] === readable([one])[0]) ?? one),
  );
};

/** Lists of events as letters, each with its version: answers, new events, events that go, a reload. */
const LIFE = ['a1', 'a2', 'a3', 'b1 a3', 'b2 a3', 'b2 a4', 'b3 a4', 'c1 b3 a4', 'c1 b4 a4', 'b4 a4', 'b4 a5'];

async function live(lists: string[]): Promise<void> {
  // The same name gives the same object in later lists, so from 'b2 a3' to 'b2 a4' only the entry
  // of a is a new one.
  const known = new Map<string, EventListEntry>();
  for (const list of lists) {
    const before = restored(moments.at(-1)!);
    const first = moments.length;
    mockActive = list.split(' ').map((name) => {
      if (!known.has(name)) known.set(name, entry(name[0]!, Number(name[1])));
      return known.get(name)!;
    });
    keepActive(mockActive);
    finishNow();
    // Lets the promises of the mocked writes settle before the snapshots are read.
    await new Promise((resolve) => setTimeout(resolve, 0));
    const found = moments.slice(first).map(restored);
    expect(found.at(-1)).toBe(list);
    // whenever the app ends, no event is older than it was
    for (const moment of found) {
      // Events that have left the list are exempt, since they may vanish at any moment.
      for (const name of before.split(' ').filter((one) => list.includes(one[0]!))) {
        const version = moment.split(' ').find((one) => one[0] === name[0])?.[1];
        // A lost event gives NaN, which fails the comparison as an older version does.
        expect(Number(version)).toBeGreaterThanOrEqual(Number(name[1]));
      }
    }
  }
}

test('wherever the app ends, the phone holds the newest entries; an answer writes one of them', async () => {
  await live(LIFE);
  const lengths = jest.mocked(storeSet).mock.calls.map(([key, text]) => [key, JSON.parse(text).length]);
  // One for each change in which events are listed: 'a1', 'b1 a3', 'c1 b3 a4' and 'b4 a4'. The
  // other seven steps only raise a version.
  expect(lengths.filter(([key]) => key === 'ACTIVE_EVENTS')).toHaveLength(4);
});

test('after a restart the list goes on from what stood beside it', async () => {
  await live(['b1 a1', 'b1 a2']);
  const {ACTIVE_EVENTS, CHANGED_EVENTS} = moments.at(-1)!;
  const list = withChanges(JSON.parse(ACTIVE_EVENTS!), JSON.parse(CHANGED_EVENTS!));
  expect(readable(list)).toBe('b1 a2');
  await live(['b1 a3', 'b1 a4', 'c1 b1 a4']);
});

test('while a list is too long for the phone, answers are kept all the same', async () => {
  await live(['b1 a1']);
  isFull = true;
  keepActive([entry('c', 1), entry('b', 1), entry('a', 1)]);
  await new Promise((resolve) => setTimeout(resolve, 0));
  // The list on the phone is still 'b1 a1', as its writes fail, so a2 can only come from
  // CHANGED_EVENTS.
  await live(['b1 a2']);
});
