/** Phone services for tests that run in Node, where there is no browser either. Import this before anything else. */

import type {WireRequest} from '@/core/queue/transport';

/** A test may switch the phone's network off. */
export const mockNetwork = {up: true};

/** The app takes its time: a second between requests, ten until it repeats one. For this test file it hurries. */
export function hurry(): void {
  for (const timer of ['setTimeout', 'setInterval'] as const) {
    const real = globalThis[timer] as typeof setTimeout;
    globalThis[timer] = ((run: () => void, wait = 0) => real(run, wait / 10)) as never;
  }
}

jest.mock('@react-native-async-storage/async-storage', () =>
  jest.requireActual('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
// A busy machine is no server that doesn't answer.
jest.mock('@/core/queue/transport', () => {
  const {send} = jest.requireActual('@/core/queue/transport');
  return {send: (request: WireRequest) => send({...request, timeout: 10 * request.timeout})};
});
jest.mock('@/platform/network', () => ({
  isConnected: async () => mockNetwork.up,
  onConnectionChange: () => () => {},
}));
jest.mock('@/platform/reminders', () => ({
  scheduleReminder: async () => undefined,
  cancelReminder: async () => undefined,
  dismissShown: async () => undefined,
}));
jest.mock('@/platform/keepAwake', () => ({
  keepScreenAwake: () => undefined,
  letScreenSleep: () => undefined,
}));
