/** Restores what the last run has stored on the phone. Meanwhile the splash screen shows. */
import {setBooting, setConnected, setQuickLaunchedFrom, setTokenValid} from '@/core/app/setters';
import {logFailure, Logger} from '@/core/logger';
import {getCurrentScene} from '@/core/navigation';
import {RequestQueue} from '@/core/queue';
import {dispatch, getState, navigate} from '@/core/runtime';
import {encryptedGet, storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {isInForeground} from '@/platform/appState';
import {onConnectionChange} from '@/platform/network';

import {firstScene} from '../firstScene';
import {StartupLoadTable, type StartupEntry} from './startupTable';

/** How often to try reading the storage again while somebody waits for the app. */
const STORAGE_TRIES = 4;
const STORAGE_PAUSE_MS = 250;

export async function loadStoredState(): Promise<void> {
  try {
    await storageOpens();
    for (const entry of StartupLoadTable) await loadEntry(entry);
    dispatch(setTokenValid(await hasStoredSignIn()));
  } catch (error) {
    logFailure('Could not read the stored sign-in', error);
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

async function hasStoredSignIn(): Promise<boolean> {
  const token = await encryptedGet(StorageKeys.USER_TOKEN);
  const pin = await encryptedGet(StorageKeys.USER_PIN);
  return Boolean(token && pin);
}

/**
 * Asks the server whether it still takes the stored sign-in. Nobody waits for the answer: the PIN screen shows already,
 * and gives way if the server refuses. Whoever is in by then is offered to sign in again, and a code goes on.
 */
export async function checkStoredSignIn(): Promise<void> {
  if (!getState().app.token || (await RequestQueue.checkToken())) return;
  dispatch(setTokenValid(false));
  const signIn = firstScene({...getState().app, firstLaunch: false}); // also on the day the app was installed
  dispatch(setQuickLaunchedFrom(signIn)); // no way back from a code leads to the PIN
  if (getCurrentScene() === 'NewPinLogin') navigate(signIn);
}
