/** A new account: the phone is made ready for its user, who is signed in at once. */
import {setPreviousUser} from '@/core/app/operations';
import {setLoggingEnabled, setTokenExpired} from '@/core/app/setters';
import {Logger, logFailure} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {appVersion} from '@/platform/device';
import {updateListsAtSignIn} from '@/scenariomodel/events/sync';

import {changePerson} from './change';
import {inBackground} from './inBackground';
import {loadUserInfo} from './loadUserInfo';
import {endSession} from './leftSessions';
import {keepSignInCode, type SignInResult} from './login';
import {setUserLoggedIn} from './session';
import * as setters from './setters';

export interface NewPerson {
  email: string;
  password: string;
  firstName: string;
  lastName: string;
  /** The clinical title. */
  role: string;
  organization: string;
}

/** So long the person waits for the first sign-in, once there is nothing else to read. */
const PATIENCE_MS = 30_000;

/**
 * Runs after the server has accepted a registration. The first sign-in goes on beside the next screen. The returned
 * promise waits for it, and tells whether it went well.
 */
export function startNewAccount(person: NewPerson): Operation<() => Promise<boolean>> {
  return (dispatch, getState) => {
    const {email, password, firstName, lastName, role, organization} = person;
    const {fcmToken} = getState().app;

    dispatch(changePerson(null)); // which hospital it is tells the server, with the id
    dispatch(setters.setCurrentUser(email));
    dispatch(setters.setUserInfo(0, firstName, lastName, organization, role));
    dispatch(setters.setNotifyUnverifiedEntityUser(true));
    dispatch(setTokenExpired(false));
    dispatch(setUserLoggedIn(true));

    // One after the other, without a pause: so the sign-in overtakes the others, which go out with its token.
    void dispatch(loadUserInfo());
    const request = UserApi.login(email, password, fcmToken, appVersion(), undefined);
    Logger.logDebug('Successfully registered new user');

    let isOpen = true;
    const signedIn = request.promise
      .then((result) => dispatch(takeOver(email, result)))
      .then(
        () => true,
        (failure) => {
          logFailure('Could not Login', failure);
          dispatch(setUserLoggedIn(false));
          return false;
        },
      );
    void signedIn.then(() => {
      isOpen = false;
    });
    return async () => {
      if (isOpen) RequestQueue.unpause(); // a bad network may have stopped it
      request.onRetrying = () => RequestQueue.cancelSignIns(); // and stops it again: there is a screen for that
      const timer = setTimeout(RequestQueue.cancelSignIns, PATIENCE_MS);
      return signedIn.finally(() => clearTimeout(timer));
    };
  };
}

/** From here on the phone is this user's. What the last one has not sent yet is kept for that person. */
function takeOver(email: string, result: SignInResult): Operation {
  return (dispatch) => {
    const answer = result.data;
    if (!result.ok || !answer?.Token) throw result;
    endSession(RequestQueue.getFormerToken());
    dispatch(setters.setUserId(answer.user_id));
    dispatch(setters.setUserRoles(answer.roles ?? []));
    dispatch(setPreviousUser(email));
    dispatch(setLoggingEnabled(false));
    keepSignInCode(email, answer);
    inBackground(dispatch(updateListsAtSignIn({isOtherUser: true})));
    void operations().updateTargetEntity(answer.entity_id);
  };
}
