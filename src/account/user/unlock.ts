/** Opening the app again with the PIN, a finger or the face. No server is asked. */
import {setConnected, setLoggingEnabled, setTokenExpired} from '@/core/app/setters';
import {startHandoffSocket} from '@/core/live/connection';
import {logFailure} from '@/core/logger';
import {getCurrentScene} from '@/core/navigation';
import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {serverAnswers} from '@/core/serverAnswers';
import {encryptedGet, encryptedRemove} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {updateListsAtSignIn} from '@/scenariomodel/events/sync';

import {isPinLocked, matches, NO_PIN, PIN_LOCKED, wrongPinText} from '../pin';
import {inBackground} from './inBackground';
import {loadUserInfo} from './loadUserInfo';
import {loadLastEntityFacilities, loadLastEntityTransFacilities, loginNav} from './login';
import {restoreFeatures} from './quickLaunch';
import {setUserLoggedIn} from './session';
import {setCurrentUser, setFailedPinAttempts} from './setters';

interface PinAnswer {
  /** The app is open, and the next screen shows already. */
  opened: boolean;
  /** What the screen says; empty when there is nothing to say. */
  status: string;
  /** Only the password opens the app now. */
  locked: boolean;
}

/** Checks four digits against the PIN on the phone, and opens the app or counts a wrong try. */
export function submitPin(entry: string, goOn?: () => void): Operation<Promise<PinAnswer>> {
  return async (dispatch, getState) => {
    if (isPinLocked(getState().user.FailedPinAttempts)) {
      return {opened: false, status: PIN_LOCKED, locked: true};
    }
    const stored = await encryptedGet(StorageKeys.USER_PIN);
    if (!stored) return {opened: false, status: NO_PIN, locked: false}; // there is nothing to guess
    if (matches(entry, stored)) {
      await dispatch(pinLogin(goOn));
      return {opened: true, status: '', locked: false};
    }
    const failed = getState().user.FailedPinAttempts + 1;
    const locked = isPinLocked(failed);
    dispatch(setFailedPinAttempts(failed));
    if (locked) void dispatch(disabledPin());
    return {opened: false, status: wrongPinText(failed), locked};
  };
}

/** Whether this phone has a PIN, or a finger or face that may stand for it. One that can't be read may be there. */
export function canUnlock(): Operation<Promise<boolean>> {
  return async (_dispatch, getState) => {
    const {TouchIdEnabled, TouchIdAvailable, FailedPinAttempts} = getState().user;
    if (TouchIdEnabled && ['Touch ID', 'Face ID'].includes(TouchIdAvailable)) return true;
    if (isPinLocked(FailedPinAttempts)) return true; // the screen says so
    return Boolean(await encryptedGet(StorageKeys.USER_PIN).catch(() => true));
  };
}

/** After a right PIN, or a finger or face that was recognised. Once the PIN is locked, neither opens the app. */
export function pinLogin(goOn?: () => void): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    if (isPinLocked(getState().user.FailedPinAttempts)) return;
    const shown = getCurrentScene();
    await dispatch(restoreFeatures(false));

    void dispatch(checkReallyOnline());
    const {token, previousUser} = getState().app;
    if (token) {
      RequestQueue.unpause();
    } else {
      // An update of the app has ended the session. Uploads wait until the banner's sign-in.
      RequestQueue.pause();
      dispatch(setTokenExpired(true));
    }
    dispatch(setCurrentUser(previousUser));
    dispatch(setUserLoggedIn(true));
    inBackground(dispatch(updateListsAtSignIn({})));
    inBackground(dispatch(loadLastEntityFacilities()));
    inBackground(dispatch(loadLastEntityTransFacilities()));
    void dispatch(loadUserInfo({navigateToTerms: true}));
    if (getCurrentScene() === shown) (goOn ?? (() => dispatch(loginNav())))();
    dispatch(setLoggingEnabled(false));
    if (token) dispatch(startHandoffSocket());
  };
}

/** After too many wrong tries, on the phone and on the server. */
export function disabledPin(): Operation<Promise<void>> {
  return async () => {
    inBackground(encryptedRemove(StorageKeys.USER_PIN));
    try {
      const result = await UserApi.disabledPin().promise;
      if (!result.ok) logFailure('Could not disable user pin', result);
    } catch (failure) {
      logFailure('Could not disable user pin', failure);
    }
  };
}

/** The phone's own word on the network is not always right. */
export function checkReallyOnline(): Operation<Promise<void>> {
  return async (dispatch) => {
    dispatch(setConnected(await serverAnswers()));
  };
}
