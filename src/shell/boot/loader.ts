/** Restores what the last run has stored on the phone, then starts the app. Meanwhile the splash screen shows. */
import {setBooting, setConnected, setTokenValid} from '@/core/app/setters';
import {logFailure, Logger} from '@/core/logger';
import {isPassing, type RequestResult} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {dispatch} from '@/core/runtime';
import {encryptedGet, storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {isInForeground} from '@/platform/appState';
import {isConnected, onConnectionChange} from '@/platform/network';

import {StartupLoadTable, type StartupEntry} from './startupTable';

/** How long to wait for the state of the network. After that the app assumes that there is one. */
const NETWORK_ANSWER_MS = 3000;
/**
 * How long the whole check of the stored sign-in may take. After that it counts as valid, as it does when the server
 * doesn't answer.
 */
const TOKEN_CHECK_MS = 3500;

/** How often to try reading the storage again while somebody waits for the app. */
const STORAGE_TRIES = 4;
const STORAGE_PAUSE_MS = 250;

export async function loadStoredState(): Promise<void> {
  try {
    await storageOpens();
    for (const entry of StartupLoadTable) await loadEntry(entry);
    await within(TOKEN_CHECK_MS, checkStoredToken(), undefined);
  } catch (error) {
    logFailure('Could not check the stored sign-in', error);
  } finally {
    dispatch(setBooting(false));
    onConnectionChange((connected) => dispatch(setConnected(connected as boolean)));
  }
}

/**
 * Waits until the storage can be read. A push message may start the app on a phone that nobody has unlocked since it
 * was switched on. Nothing can be read then. The app would start empty, and overwrite unsent work with that.
 */
async function storageOpens(): Promise<void> {
  for (let tries = 0; tries < STORAGE_TRIES;) {
    try {
      await storeGet(StorageKeys.LAST_VERSION_USED);
      return;
    } catch {
      if (isInForeground()) tries += 1;
      await new Promise((resolve) => setTimeout(resolve, STORAGE_PAUSE_MS));
    }
  }
}

/**
 * If one value is broken, the others are still read. A failed read says nothing about the value, so the value stays.
 */
async function loadEntry({key, encrypted, read, present, absent}: StartupEntry): Promise<void> {
  try {
    const stored = await (encrypted ? encryptedGet(key) : storeGet(key));
    if (stored === null) {
      await absent?.();
      return;
    }
    const value = read(stored);
    if (value === undefined) Logger.logWarning(`The stored ${key} can't be read`);
    else await present(value);
  } catch (error) {
    logFailure(`Could not load ${key}`, error);
  }
}

async function checkStoredToken(): Promise<void> {
  const token = await encryptedGet(StorageKeys.USER_TOKEN);
  const pin = await encryptedGet(StorageKeys.USER_PIN);
  if (!token || !pin) return;
  dispatch(setTokenValid(true)); // until the server says otherwise
  const connected = await within(NETWORK_ANSWER_MS, isConnected(), true);
  dispatch(setConnected(connected as boolean));
  if (connected === false) return;
  dispatch(setTokenValid(await serverAccepts()));
}

/**
 * Only a clear refusal ends the sign-in. Without a connection no password could be checked either, and a code may be
 * running.
 */
async function serverAccepts(): Promise<boolean> {
  try {
    return (await UserApi.validateToken().promise).ok;
  } catch (failure) {
    return isPassing(failure as RequestResult);
  }
}

/** Gives the answer, or `otherwise` if it fails or comes too late. */
function within<T>(milliseconds: number, answer: Promise<T>, otherwise: T): Promise<T> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(otherwise), milliseconds);
    const settle = (value: T) => {
      clearTimeout(timer);
      resolve(value);
    };
    answer.then(settle, () => settle(otherwise));
  });
}
