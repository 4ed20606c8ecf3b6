import AsyncStorage from '@react-native-async-storage/async-storage';
import {STORAGE_PREFIX} from './storagePrefix';

/** Everything started so far; each write waits for it, so that the last one started is the one that stays. */
let written: Promise<unknown> = Promise.resolve();

function write(change: () => Promise<unknown>): Promise<void> {
  const done = written.then(change).then(() => undefined);
  written = done.catch(() => undefined);
  return done;
}

export function storeSet(key: string, value: string): Promise<void> {
  return write(() => AsyncStorage.setItem(STORAGE_PREFIX + key, value));
}

export function storeRemove(key: string): Promise<void> {
  return write(() => AsyncStorage.removeItem(STORAGE_PREFIX + key));
}

/** Removes every value of this app and nothing else. */
export function storeClear(): Promise<void> {
  return write(async () => AsyncStorage.multiRemove(await ownNames()));
}

/** Null when the key was never written. Sees every write that was started before. */
export async function storeGet(key: string): Promise<string | null> {
  await written;
  return AsyncStorage.getItem(STORAGE_PREFIX + key);
}

export async function storeKeys(): Promise<string[]> {
  await written;
  return (await ownNames()).map((name) => name.slice(STORAGE_PREFIX.length));
}

/** Pairs of key and text, in the order of `keys`; null for a key that was never written. */
export async function storeGetMany(keys: readonly string[]): Promise<[string, string | null][]> {
  await written;
  const found = new Map(await AsyncStorage.multiGet(keys.map((key) => STORAGE_PREFIX + key)));
  return keys.map((key) => [key, found.get(STORAGE_PREFIX + key) ?? null]);
}

async function ownNames(): Promise<string[]> {
  return (await AsyncStorage.getAllKeys()).filter((name) => name.startsWith(STORAGE_PREFIX));
}
