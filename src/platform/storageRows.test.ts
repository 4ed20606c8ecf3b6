/*
 * Lowers the longest row to ten characters, so that a short text already has to be divided, and
 * follows its rows through writing, reading, shortening and removal. The raw rows are checked
 * beside the returned text, because parts left over from a longer version would show only there.
 */
import {storeClear, storeGet, storeGetMany, storeKeys, storeRemove, storeSet} from './storage';

jest.mock('./storagePrefix', () => ({STORAGE_PREFIX: 'app.', LONGEST_ROW: 10}));

const longest = () => Math.max(...Object.values(localStorage).map((row: string) => row.length));

test('a text that is too long for one row comes back whole, and leaves nothing behind', async () => {
  const events = '[{"room":""},{"a":"💊💊"},{"room":"14"}]';
  await storeSet('EVENTS', events);
  expect(longest()).toBe(10);
  Object.values(localStorage).forEach(encodeURIComponent); // fails on half a sign
  expect(await storeGet('EVENTS')).toBe(events);
  expect(await storeKeys()).toEqual(['EVENTS']);

  const reading = storeGetMany(['EVENTS', 'other']);
  void storeSet('EVENTS', events.slice(0, 25)); // a read never mixes two versions
  expect(await reading).toEqual([
    ['EVENTS', events],
    ['other', null],
  ]);
  expect(await storeGet('EVENTS')).toBe(events.slice(0, 25));
  // 25 characters make three parts, and the row that holds their number is the fourth.
  expect(localStorage).toHaveLength(4);

  await storeSet('EVENTS', '[]');
  expect({...localStorage}).toEqual({'app.EVENTS': '[]'});

  for (const empty of [() => storeRemove('EVENTS'), storeClear]) {
    await storeSet('EVENTS', events);
    await empty();
    expect(localStorage).toHaveLength(0);
  }
});
