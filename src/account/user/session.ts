/** Whether somebody is signed in, and the token that stays fresh as long as that is so. */
import {getState} from '@/core/runtime';
import type {Operation} from '@/core/store';

import {AuthApi} from '../accountRequests';

const REFRESH_EVERY_MS = 15 * 60 * 1000;

let timer: ReturnType<typeof setInterval> | undefined;
let isAsking = false;

export function setUserLoggedIn(signedIn: boolean): Operation {
  return (dispatch) => {
    dispatch({type: 'SET_USER_LOGGED_IN', payload: signedIn});
    clearInterval(timer);
    timer = signedIn ? setInterval(refreshToken, REFRESH_EVERY_MS) : undefined;
  };
}

/** The queue keeps the token that the answer brings. Without a connection one question waits, not one for each time. */
function refreshToken(): void {
  if (isAsking || !getState().user.UserLoggedIn) return;
  isAsking = true;
  const done = () => {
    isAsking = false;
  };
  AuthApi.refresh().promise.then(done, done);
}
