/** Whether somebody is signed in, and the token that stays fresh as long as that is so. */
import {getState} from '@/core/runtime';
import type {Operation} from '@/core/store';

import {AuthApi} from '../accountRequests';

export const REFRESH_EVERY_MS = 15 * 60 * 1000;

let timer: ReturnType<typeof setInterval> | undefined;
let isAsking = false;

/** A sign-out and the lock both come through here, and end the refreshing. */
export function setUserLoggedIn(signedIn: boolean): Operation {
  return (dispatch) => {
    if (!signedIn) clearInterval(timer);
    dispatch({type: 'SET_USER_LOGGED_IN', payload: signedIn});
  };
}

/** So that the session outlives a long code. */
export function keepTokenFresh(): Operation {
  return () => {
    clearInterval(timer);
    isAsking = false; // a sign-out can drop the question without an answer
    timer = setInterval(refreshToken, REFRESH_EVERY_MS);
  };
}

/** The queue keeps the token that the answer brings. Without a connection one question waits, and no more. */
function refreshToken(): void {
  if (isAsking || !getState().user.UserLoggedIn) return;
  isAsking = true;
  const done = () => {
    isAsking = false;
  };
  AuthApi.refresh().promise.then(done, done);
}
