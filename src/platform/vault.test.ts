/**
 * The storage as phones have it. The browser's cipher stands in for the phone's.
 * @jest-environment node
 */

jest.mock('./vault', () => jest.requireActual('./vault.ts'));
// Sealing lengthens a text: the 24 characters of EVENTS fit into one row of 40 when clear, but are
// divided once sealed.
jest.mock('./storagePrefix', () => ({STORAGE_PREFIX: '', LONGEST_ROW: 40}));

/** These are loaded once, however often the app restarts. */
const mockCipher = jest.requireActual('expo-crypto');
// Jest lifts its mock calls above these constants. That works because a factory runs only when
// restarted() loads the modules, and may use outer variables whose names begin with "mock".
jest.mock('expo-crypto', () => mockCipher);
const mockStorage = jest.requireActual('@react-native-async-storage/async-storage/jest/async-storage-mock');
jest.mock('@react-native-async-storage/async-storage', () => mockStorage);

/** The phone's keychain; `isLocked` since it was switched on. */
const mockKeychain = {entries: new Map<string, string>(), isLocked: false, works: true};
jest.mock('expo-secure-store', () => ({
  async getItemAsync(name: string) {
    if (mockKeychain.isLocked) throw new Error('User interaction is not allowed.');
    return mockKeychain.entries.get(name) ?? null;
  },
  async setItemAsync(name: string, value: string) {
    if (!mockKeychain.works) throw new Error('KeyStoreException');
    mockKeychain.entries.set(name, value);
  },
}));

const EVENTS = '[{"patient":"Marsh 💊"}]';

/** The app after a restart. */
function restarted(): typeof import('./storage') {
  // A fresh copy of the storage and vault modules forgets the key, the queue and the part counts.
  // Functions taken from an earlier copy keep theirs.
  jest.resetModules();
  return jest.requireActual('./storage');
}

const onDisk = async () => JSON.stringify(await mockStorage.multiGet(await mockStorage.getAllKeys()));

beforeEach(async () => {
  await mockStorage.clear();
  Object.assign(mockKeychain, {entries: new Map(), isLocked: false, works: true});
});

test('nothing that is stored can be read without the key, and all of it is there after a restart', async () => {
  await restarted().storeSet('EVENTS', EVENTS);
  await restarted().storeSet('NOTES', '');
  expect(await onDisk()).not.toContain('Marsh');
  expect(await restarted().storeGetMany(['EVENTS', 'NOTES', 'other'])).toEqual([
    ['EVENTS', EVENTS],
    ['NOTES', ''],
    ['other', null],
  ]);
});

test('what an older version has left readable is taken over, and sealed once', async () => {
  await mockStorage.multiSet([
    ['EVENTS', EVENTS],
    ['USER_PIN', '1234'],
  ]);
  const {storeGet, storeSet, sealOldTexts} = restarted();
  expect(await storeGet('EVENTS')).toBe(EVENTS);
  const sealing = sealOldTexts();
  // This write queues right behind the listing of the keys, before any old text is sealed. Sealing
  // reads each row in its own turn, so it finds 5678 already sealed and doesn't put 1234 back.
  void storeSet('USER_PIN', '5678'); // meanwhile
  await sealing;
  expect(await onDisk()).not.toMatch(/Marsh|1234|5678/);
  expect(await restarted().storeGet('EVENTS')).toBe(EVENTS);
  expect(await restarted().storeGet('USER_PIN')).toBe('5678');
});

test('while the key can not be read, nothing is read or written over; then everything is there', async () => {
  await restarted().storeSet('EVENTS', EVENTS);
  mockKeychain.isLocked = true;
  const {storeGet, storeSet} = restarted();
  await expect(storeGet('EVENTS')).rejects.toThrow();
  // Sealing fails before the store is touched, so the old row stays.
  await expect(storeSet('EVENTS', '[]')).rejects.toThrow();
  mockKeychain.isLocked = false;
  // No restart is needed: a failed reading of the key isn't remembered, and the next call asks the
  // keychain again.
  expect(await storeGet('EVENTS')).toBe(EVENTS);
});

test('on a phone whose keychain does not work entries are kept all the same', async () => {
  mockKeychain.works = false;
  await restarted().storeSet('EVENTS', EVENTS);
  // Without a key the text was stored unsealed, and a text without the mark is returned as it is.
  expect(await restarted().storeGet('EVENTS')).toBe(EVENTS);
});

test('with the key lost, the phone starts as a new one', async () => {
  await restarted().storeSet('EVENTS', EVENTS);
  mockKeychain.entries.clear();
  const {storeGet, storeSet} = restarted();
  // The empty keychain leads to a new key, which can't open the old text. Since the vault knows
  // that the former key is lost, it answers null instead of failing.
  expect(await storeGet('EVENTS')).toBeNull();
  await storeSet('EVENTS', '[]');
  expect(await restarted().storeGet('EVENTS')).toBe('[]');
});
