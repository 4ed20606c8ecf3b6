/*
 * Exercises the logger through a silenced `console.log`, the text it gathers and what lands in
 * storage. Its state belongs to the module and outlives a test, so logging is switched on before
 * each one and off after it, which also empties the text. The console level isn't put back, so
 * each test sets its own.
 */
import {Logger, logFailure} from './logger';
import {storeGet} from './storage';

let printed: jest.SpyInstance;
beforeEach(() => {
  printed = jest.spyOn(console, 'log').mockImplementation(() => undefined);
  Logger.setLoggingEnabled(true);
});
afterEach(() => {
  Logger.setLoggingEnabled(false);
  printed.mockRestore();
});

test.each([
  [0, []],
  [1, ['CRITICAL', 'ERROR']],
  [2, ['CRITICAL', 'ERROR', 'WARNING']],
  [3, ['CRITICAL', 'ERROR', 'WARNING', 'DEBUG']],
  [4, ['CRITICAL', 'ERROR', 'WARNING', 'DEBUG', 'INFO']],
])('console level %i prints %j; the device log takes every line', (level, levels) => {
  Logger.setLogLevel(level);
  Logger.logCritical('a');
  Logger.logError('a');
  Logger.logWarning('a');
  Logger.logDebug('a');
  Logger.logInfo('a');
  // A line reads `[time] LEVEL text` and the time has no space, so the second piece is the level.
  expect(printed.mock.calls.map(([line]) => line.split(' ')[1])).toEqual(levels);
  expect(Logger.getLogData().match(/<br>\r\n/g)).toHaveLength(5);
});

test('a line has the local time with its offset, and records as JSON without what is secret', async () => {
  Logger.setLogLevel(0);
  // A record that contains itself can't become JSON and gives no line; the pattern below, anchored
  // at both ends, would fail on one.
  const itself: Record<string, unknown> = {};
  itself.me = itself;
  Logger.logError(itself);
  Logger.logDebug({
    room: '12',
    data: {Token: 's3', pin: 1234, nonce: 's3'},
    headers: {Authorization: 's3', cog_token: 's3'},
    payload: {password: 's3', old_password: 's3', new_password: 's3'},
  });
  expect(Logger.getLogData()).toMatch(
    /^\[\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d[+-]\d\d:\d\d\] DEBUG \{"room":"12".*<br>\r\n$/,
  );
  expect(Logger.getLogData()).not.toMatch(/s3|1234/);

  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(await storeGet('logData')).toBe(Logger.getLogData());
  Logger.setLoggingEnabled(false);
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(await storeGet('logData')).toBe('');
});

test('a failure is logged by its reason, never by what was sent or answered', () => {
  Logger.setLogLevel(0);
  // The log takes only `problem` and `status` from this; the `SyntaxError` has neither, so its
  // name stands in and its message is dropped.
  const failure = {ok: false, problem: 'CLIENT_ERROR', status: 403, data: 'Ann Bell', config: {url: 'x'}};
  logFailure('Could not sign in', failure);
  logFailure('Could not read', new SyntaxError('Unexpected Ann Bell'));
  expect(Logger.getLogData()).toMatch(
    /ERROR Could not sign in CLIENT_ERROR 403<br>.*ERROR Could not read SyntaxError<br>/s,
  );
});
