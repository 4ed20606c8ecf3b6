/** What the phone keeps across restarts: text under a name, plain or encrypted. */
import * as phone from '@/platform/storage';

import {decrypt, encrypt} from './cipher';
import {envVars} from './config';
import {dropOldestDeviceLogEntries} from './deviceLog';
import {logFailure, Logger} from './logger';

export const {storeGet, storeClear, storeKeys, storeGetMany, sealOldTexts} = phone;

/** The copy of the app's state, which nothing reads. */
export const STATE_COPY = 'persist:root';

let writes = 0;
/** The number of the last change of each key: a second try must not put an old value over a newer one. */
const lastWrites = new Map<string, number>();

/**
 * On a full phone, old material for problem reports is removed to make room. Events, doses, the PIN and the token
 * matter more: an old value of theirs could be somebody else's.
 */
export async function storeSet(key: string, value: string): Promise<void> {
  const number = ++writes;
  lastWrites.set(key, number);
  try {
    await phone.storeSet(key, value);
  } catch (error) {
    if (key === STATE_COPY) throw error;
    await storeRemove(STATE_COPY);
    await dropOldestDeviceLogEntries();
    if (lastWrites.get(key) === number) await phone.storeSet(key, value);
  }
}

const TRY_AGAIN_MS = 10_000;

/** For values that nothing else would write again: tries until the phone has room, unless the key has changed. */
export async function storeInTheEnd(key: string, value: string): Promise<void> {
  const write = storeSet(key, value);
  const number = lastWrites.get(key);
  try {
    await write;
  } catch (error) {
    logFailure(`Could not store ${key} yet`, error);
    setTimeout(() => {
      if (lastWrites.get(key) === number) void storeInTheEnd(key, value);
    }, TRY_AGAIN_MS);
  }
}

export function storeRemove(key: string): Promise<void> {
  lastWrites.set(key, ++writes);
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
