/** What the phone keeps across restarts: text under a name, plain or encrypted. */
import * as phone from '@/platform/storage';

import {decrypt, encrypt} from './cipher';
import {envVars} from './config';
import {dropOldestDeviceLogEntries} from './deviceLog';
import {logFailure, Logger} from './logger';
import {dispatch} from './runtime';
import {isOfEverybody, StorageKeys} from './storageKeys';

export const {storeClear, storeKeys, storeGetMany, sealOldTexts} = phone;

/** The copy of the app's state, which nothing reads. */
export const STATE_COPY = 'persist:root';

let isOthers = false;

/**
 * From now on somebody else uses the phone. This tab of the browser neither reads what is theirs, as their PIN, nor stores
 * anything that would count as theirs.
 */
export function leaveStorageToOthers(): void {
  isOthers = true;
}

const isOpen = (key: string): boolean => !isOthers || isOfEverybody(key);

export const storeGet = async (key: string): Promise<string | null> =>
  isOpen(key) ? phone.storeGet(key) : null;

let writes = 0;
/** The number of the last change of each key: a second try must not put an old value over a newer one. */
const lastWrites = new Map<string, number>();

/** Removes something that matters less than what has no room. */
type MakeRoom = () => Promise<void>;

const dropReports: MakeRoom = () => storeRemove(STATE_COPY).then(dropOldestDeviceLogEntries);

/** What the server has: the next load of the lists brings it back. */
const dropLists: MakeRoom[] = [StorageKeys.ARCHIVED_EVENTS, StorageKeys.ACTIVE_EVENTS].map(
  (key) => () => storeRemove(key),
);

async function write(key: string, value: string, waysToMakeRoom: MakeRoom[]): Promise<void> {
  if (!isOpen(key)) return;
  const number = ++writes;
  lastWrites.set(key, number);
  for (const makeRoom of waysToMakeRoom) {
    try {
      return await phone.storeSet(key, value);
    } catch {
      await makeRoom().catch(() => undefined);
    }
    if (lastWrites.get(key) !== number) return;
  }
  await phone.storeSet(key, value);
}

/**
 * On a full phone, old material for problem reports is removed to make room. Events, doses, the PIN and the token
 * matter more: an old value of theirs could be somebody else's.
 */
export const storeSet = (key: string, value: string): Promise<void> =>
  write(key, value, key === STATE_COPY ? [] : [dropReports]);

const TRY_AGAIN_MS = 10_000;

/** What would be lost if the app ended now. */
const notKept = new Set<string>();

function setKept(key: string, isKept: boolean): void {
  if (notKept.has(key) !== isKept) return;
  if (isKept) notKept.delete(key);
  else notKept.add(key);
  dispatch({type: 'SET_ENTRIES_NOT_KEPT', payload: notKept.size > 0});
}

/**
 * For what stands nowhere else, as entries that were not sent: tries until the phone has room, unless the key has changed,
 * and returns then. Its user is told meanwhile.
 */
export async function storeInTheEnd(key: string, value: string): Promise<void> {
  const writing = write(key, value, [dropReports, ...dropLists]);
  const number = lastWrites.get(key);
  const isNewest = () => lastWrites.get(key) === number;
  try {
    await writing;
    if (isNewest()) setKept(key, true);
  } catch (error) {
    logFailure(`Could not store ${key} yet`, error);
    if (!isNewest()) return;
    setKept(key, false);
    await new Promise((resolve) => setTimeout(resolve, TRY_AGAIN_MS));
    if (isNewest()) await storeInTheEnd(key, value);
  }
}

export async function storeRemove(key: string): Promise<void> {
  if (!isOpen(key)) return;
  lastWrites.set(key, ++writes);
  setKept(key, true);
  return phone.storeRemove(key);
}

export const encryptedRemove = storeRemove;

/** Empty text is stored as it is; anything but text is refused. */
export async function encryptedSet(
  key: string,
  value: string,
  passphrase = envVars.STORAGE_PASSPHRASE,
): Promise<void> {
  if (typeof value !== 'string' || value === '') {
    Logger.logError('EncryptedAsyncStorage can not encrypt null or non-string type');
    return value === '' ? storeSet(key, value) : undefined;
  }
  let hidden: string;
  try {
    hidden = encrypt(value, passphrase);
  } catch {
    Logger.logError('EncryptedAsyncStorage error encrypting ');
    return;
  }
  await storeSet(key, hidden);
}

/** Null when nothing is stored, or nothing that this passphrase opens. */
export async function encryptedGet(
  key: string,
  passphrase = envVars.STORAGE_PASSPHRASE,
): Promise<string | null> {
  const hidden = await storeGet(key);
  if (!hidden) return null;
  try {
    return decrypt(hidden, passphrase);
  } catch {
    Logger.logError('EncryptedAsyncStorage error decrypting ');
    return null;
  }
}

/** The same storage as the PIN screens use it. */
export class EncryptedAsyncStorage {
  constructor(private readonly secret = envVars.STORAGE_PASSPHRASE) {}

  async getItem(key: string): Promise<string | null> {
    if (await storeGet(key)) Logger.logError('Decrypting ');
    return encryptedGet(key, this.secret);
  }

  async setItem(key: string, value: string): Promise<void> {
    if (value && typeof value === 'string') Logger.logDebug('Encrypting ');
    return encryptedSet(key, value, this.secret);
  }

  async removeItem(key: string): Promise<void> {
    return storeRemove(key);
  }
}
