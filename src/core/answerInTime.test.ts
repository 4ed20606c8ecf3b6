/*
 * Races a delayed answer on fake time against a ten-second limit and against a lost network or
 * session.
 */
import {createAppStore} from '@/shell/testing';

import {answerInTime} from './answerInTime';

let app: ReturnType<typeof createAppStore>;
beforeEach(() => {
  jest.useFakeTimers();
  app = createAppStore();
  app.operations.setConnected(true);
});
afterEach(() => jest.useRealTimers());

const after = (seconds: number, answer: string) =>
  new Promise<string>((resolve) => setTimeout(() => resolve(answer), 1000 * seconds));

test.each<[string, number, () => unknown, string]>([
  ['an answer that comes in time', 9, () => undefined, 'answer'],
  ['none of one that comes too late', 20, () => undefined, 'none'],
  ['none once the network is gone', 9, () => app.operations.setConnected(false), 'none'],
  ['none once the session is over', 9, () => app.operations.setTokenExpired(true), 'none'],
])('gives %s', async (_, seconds, happens, given) => {
  // The event strikes after one second, so an answer due at nine would still win if the loss went
  // unnoticed.
  const answer = answerInTime(after(seconds, 'answer'), 10);
  await jest.advanceTimersByTimeAsync(1000);
  happens();
  // At 31 seconds even the 20-second answer has fired, so its own timer can't upset the count
  // below.
  await jest.advanceTimersByTimeAsync(30_000);
  expect(await answer).toBe(given);
  expect(jest.getTimerCount()).toBe(0);
});
