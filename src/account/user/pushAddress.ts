/** Where push messages reach the user: the server hears of it once after each sign-in, whichever way that was. */
import {logFailure} from '@/core/logger';
import {storeRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {platformKind} from '@/platform/device';

import {AuthApi} from '../accountRequests';
import {inBackground} from './inBackground';

const addressOf = (userId: number, fcmToken: string) => `${userId} ${fcmToken}`;

const set = (payload: string) => ({type: 'SET_PUSH_ADDRESS', payload}) as const;

/** A sign-in by password has told it. */
export function notePushAddress(userId: number, fcmToken: string): Operation {
  return (dispatch) => {
    if (!fcmToken) return;
    dispatch(set(addressOf(userId, fcmToken)));
    inBackground(storeSet(StorageKeys.PUSH_ADDRESS, addressOf(userId, fcmToken)));
  };
}

export function tellPushAddress(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {app, user} = getState();
    const {fcmToken} = app;
    const address = addressOf(user.UserId, fcmToken);
    if (!user.UserLoggedIn || !user.UserId || !fcmToken || app.pushAddress === address) return;
    dispatch(set(address)); // nobody else needs to ask
    const isStillIt = () => getState().app.pushAddress === address;
    try {
      await AuthApi.setFCM(fcmToken, platformKind()).promise;
      if (isStillIt()) dispatch(notePushAddress(user.UserId, fcmToken));
    } catch (failure) {
      logFailure('Could not tell where push messages go', failure);
      if (isStillIt()) dispatch(set(''));
    }
  };
}

/** The server sends nothing more to a phone that its user has left. */
export function forgetPushAddress(): Operation {
  return (dispatch) => {
    dispatch(set(''));
    inBackground(storeRemove(StorageKeys.PUSH_ADDRESS));
  };
}
