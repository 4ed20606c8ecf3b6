/*
 * Makes sure the connection query ends by itself when the phone stays silent.
 */
import NetInfo from '@react-native-community/netinfo';

import {isConnected} from './network';

jest.mock('@react-native-community/netinfo', () => ({configure: jest.fn(), fetch: jest.fn()}));

test('a phone that never tells its network state holds nobody up', async () => {
  jest.useFakeTimers();
  jest.mocked(NetInfo.fetch).mockReturnValue(new Promise(() => undefined));
  // Attached before the clock moves, so the rejection finds a handler at once.
  const answer = expect(isConnected()).rejects.toThrow('network state');
  await jest.advanceTimersByTimeAsync(1000);
  await answer;
  jest.useRealTimers();
});
