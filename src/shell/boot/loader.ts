/** Brings back what the last run left on the phone, then lets the app begin. The splash shows meanwhile. */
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

/** The network is asked for this long; then the app goes on as if there were one. */
const NETWORK_ANSWER_MS = 3000;
/** The whole check of the stored sign-in; after that it counts as valid, as with a server that doesn't answer. */
const TOKEN_CHECK_MS = 3500;

/** How often a storage that can't be read is asked again while somebody waits for the app. */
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
 * A phone that was switched on and not unlocked yet lets nothing be read, but a push message may start the app. It would
 * come up empty, and write that over what has not been sent.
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

/** The answer, or `otherwise` when it fails or isn't there in time. */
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
