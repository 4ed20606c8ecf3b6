/** Stand-ins for the phone's services, for tests that run in Node. Import this file first. */

import type {WireRequest} from '@/core/queue/transport';

/** A test may switch the phone's network off. */
export const mockNetwork = {up: true};

/**
 * Speeds up the queue for this test file. Usually it waits a second between requests, and ten before it repeats one. What
 * a phone does again and again ends with the last test.
 */
export function hurry(): void {
  const {setTimeout: once, setInterval: often} = globalThis;
  globalThis.setTimeout = ((run: () => void, wait = 0) => once(run, wait / 10)) as never;
  globalThis.setInterval = ((run: () => void, wait = 0) => often(run, wait / 10).unref()) as never;
}

jest.mock('@react-native-async-storage/async-storage', () =>
  jest.requireActual('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
jest.mock('cookie', () => ({})); // only for requests with cookies, and Jest can't read it
// On a busy machine, a slow answer must not count as a missing one.
jest.mock('@/core/queue/transport', () => {
  const {send} = jest.requireActual('@/core/queue/transport');
  return {send: (request: WireRequest) => send({...request, timeout: 10 * request.timeout})};
});
jest.mock('@/platform/network', () => ({
  isConnected: async () => mockNetwork.up,
  onConnectionChange: () => () => {},
}));
// A phone has no tabs, and Node may have a browser's locks.
jest.mock('@/platform/tabs', () => jest.requireActual('../platform/tabs.ts'));
jest.mock('@/platform/reminders', () => ({
  scheduleReminder: async () => undefined,
  cancelReminder: async () => undefined,
  dismissShown: async () => undefined,
}));
jest.mock('@/platform/keepAwake', () => ({
  keepScreenAwake: () => undefined,
  letScreenSleep: () => undefined,
}));

/** The clocks of all phones. They stop with the last test, or Node would wait for them for ever. */
const mockClocks = {isOver: false, stops: new Set<() => void>()};
jest.mock('@/core/eachSecond', () => {
  const actual = jest.requireActual<typeof import('@/core/eachSecond')>('@/core/eachSecond');
  return {
    ...actual,
    eachSecond(tick: () => void) {
      const stop = mockClocks.isOver ? () => undefined : actual.eachSecond(tick);
      mockClocks.stops.add(stop);
      return stop;
    },
  };
});
afterAll(() => {
  mockClocks.isOver = true;
  mockClocks.stops.forEach((stop) => stop());
});

/** From now on the test sets the date. Everything else runs in real time. */
export function setDateByHand(now: Date | number): void {
  const timers = ['hrtime', 'nextTick', 'performance', 'queueMicrotask'] as const;
  const more = ['setImmediate', 'clearImmediate', 'setInterval', 'clearInterval', 'setTimeout'] as const;
  jest.useFakeTimers({now, doNotFake: [...timers, ...more, 'clearTimeout']});
  // or the phones would notice that their clocks stand still
  jest.spyOn(performance, 'now').mockImplementation(() => Date.now());
}

/** Time stands from now on, until a test lets it pass. What needs no time goes on. */
export function stopTime(now: string): void {
  jest.useFakeTimers({
    now: new Date(now),
    doNotFake: ['nextTick', 'setImmediate', 'clearImmediate', 'queueMicrotask'],
  });
}

/** Waits for all that needs no time. Nothing takes more turns than these, on any machine. */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 15; turn++) await new Promise((resolve) => setImmediate(resolve));
}
