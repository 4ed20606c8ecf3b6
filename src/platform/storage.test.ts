/*
 * Runs the store against the page's localStorage and checks the order of its queue, how failures
 * reach the caller, and which names count as its own. Several writes are started without waiting,
 * so the awaited reads prove that earlier tasks finish first. The module is loaded once: its queue
 * and part counts live on from test to test, while the rows are emptied.
 */
import {storeClear, storeGet, storeGetMany, storeKeys, storeRemove, storeSet} from './storage';

beforeEach(() => localStorage.clear());

test('writes end in the order in which they were started, and a read sees them all', async () => {
  void storeSet('PIN', 'first');
  void storeRemove('PIN');
  void storeSet('PIN', 'second');
  void storeSet('TOKEN', 'kept');
  expect(await storeGet('PIN')).toBe('second');
  void storeClear();
  void storeSet('PIN', 'third');
  expect(await storeGetMany(['TOKEN', 'PIN'])).toEqual([
    ['TOKEN', null],
    ['PIN', 'third'],
  ]);
});

test('a failed write is reported to its caller and does not hold up the next one', async () => {
  // Throws for one call only. The queue swallows that failure for the tasks behind it, while the
  // promise from storeSet still rejects.
  const full = jest.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new Error('the store is full');
  });
  await expect(storeSet('EVENTS', 'too long')).rejects.toThrow('the store is full');
  full.mockRestore();
  await storeSet('EVENTS', 'short');
  expect(await storeGet('EVENTS')).toBe('short');
});

test('what other pages of the same address store is neither listed nor cleared', async () => {
  localStorage.setItem('theirs', 'stays');
  await storeSet('ours', '');
  expect(await storeKeys()).toEqual(['ours']);
  expect(await storeGet('ours')).toBe('');
  expect(await storeGet('theirs')).toBeNull();
  await storeClear();
  expect(await storeKeys()).toEqual([]);
  expect(localStorage.getItem('theirs')).toBe('stays');
});
