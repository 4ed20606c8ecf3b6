import AsyncStorage from '@react-native-async-storage/async-storage';

import {LONGEST_ROW, STORAGE_PREFIX} from './storagePrefix';
import {isSealed, seal, SEALS, unseal} from './vault';

/** Everything started so far. Each task waits for it: the last write stays, and a read sees all before it. */
let done: Promise<unknown> = Promise.resolve();

function inTurn<T>(task: () => Promise<T>): Promise<T> {
  const result = done.then(task);
  done = result.catch(() => undefined);
  return result;
}

export const storeSet = (key: string, value: string): Promise<void> => inTurn(() => write(key, value));

async function write(key: string, value: string): Promise<void> {
  const stored = await seal(value);
  const parts = partsOf(stored);
  if (parts.length === 1) await AsyncStorage.setItem(STORAGE_PREFIX + key, stored);
  else await AsyncStorage.multiSet([[STORAGE_PREFIX + key, DIVIDED + parts.length], ...named(key, parts)]);
  await dropParts(key, parts.length);
}

export function storeRemove(key: string): Promise<void> {
  return inTurn(async () => {
    await AsyncStorage.removeItem(STORAGE_PREFIX + key);
    await dropParts(key, 0);
  });
}

/** Removes every value of this app and nothing else. */
export function storeClear(): Promise<void> {
  return inTurn(async () => AsyncStorage.multiRemove(await ownNames()));
}

/** Null when the key was never written. */
export function storeGet(key: string): Promise<string | null> {
  return inTurn(async () => whole(key, await AsyncStorage.getItem(STORAGE_PREFIX + key)));
}

export function storeKeys(): Promise<string[]> {
  return inTurn(async () =>
    (await ownNames())
      .filter((name) => !name.includes(DIVIDED))
      .map((name) => name.slice(STORAGE_PREFIX.length)),
  );
}

/** Pairs of key and text, in the order of `keys`; null for a key that was never written. */
export function storeGetMany(keys: readonly string[]): Promise<[string, string | null][]> {
  return inTurn(async () => {
    const found = new Map(await AsyncStorage.multiGet(keys.map((key) => STORAGE_PREFIX + key)));
    const pairOf = async (key: string): Promise<[string, string | null]> => [
      key,
      await whole(key, found.get(STORAGE_PREFIX + key) ?? null),
    ];
    return Promise.all(keys.map(pairOf));
  });
}

/** The last text that an older version may have left readable has been sealed. */
const ALL_SEALED = 'ALL_SEALED';

/** Seals what an older version has stored in clear text. Whatever fails is tried again at the next start. */
export async function sealOldTexts(): Promise<void> {
  const keys = SEALS ? await storeKeys() : [ALL_SEALED];
  if (keys.includes(ALL_SEALED)) return;
  for (const key of keys) {
    await inTurn(async () => {
      const text = await joined(key, await AsyncStorage.getItem(STORAGE_PREFIX + key));
      if (text !== null && !isSealed(text)) await write(key, text);
    });
  }
  await storeSet(ALL_SEALED, '');
}

async function ownNames(): Promise<string[]> {
  return (await AsyncStorage.getAllKeys()).filter((name) => name.startsWith(STORAGE_PREFIX));
}

// ---- Texts that are too long for one row ----

/** Stands, with the number of parts, in place of a text that was divided. No text of the app begins with it. */
const DIVIDED = '\u0001';

/** How many parts lie in the store, of the keys that this run of the app has touched. */
const partCounts = new Map<string, number>();

const partNames = (key: string, from: number, to: number): string[] =>
  Array.from(
    {length: Math.max(0, to - from)},
    (_, place) => `${STORAGE_PREFIX}${key}${DIVIDED}${from + place}`,
  );

function partsOf(value: string): string[] {
  const parts: string[] = [];
  for (let start = 0; start < value.length || !parts.length;) {
    const end = start + LONGEST_ROW;
    const splitsSign = /[\uD800-\uDBFF]/.test(value.charAt(end - 1)); // the database would spoil both halves
    parts.push(value.slice(start, splitsSign ? end - 1 : end));
    start = splitsSign ? end - 1 : end;
  }
  return parts;
}

function named(key: string, parts: string[]): [string, string][] {
  const names = partNames(key, 0, parts.length);
  return parts.map((part, place) => [names[place]!, part]);
}

async function whole(key: string, stored: string | null): Promise<string | null> {
  const text = await joined(key, stored);
  return text === null ? null : unseal(text);
}

async function joined(key: string, stored: string | null): Promise<string | null> {
  if (!stored?.startsWith(DIVIDED)) return stored;
  const names = partNames(key, 0, Number(stored.slice(DIVIDED.length)));
  partCounts.set(key, names.length);
  const parts = new Map(await AsyncStorage.multiGet(names));
  return names.map((name) => parts.get(name) ?? '').join('');
}

/** A shorter text has followed a longer one. */
async function dropParts(key: string, used: number): Promise<void> {
  const before = partCounts.get(key) ?? 0;
  const now = used > 1 ? used : 0;
  partCounts.set(key, now);
  if (before > now) await AsyncStorage.multiRemove(partNames(key, now, before));
}
