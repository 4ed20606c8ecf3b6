import {useEffect, useEffectEvent, useRef, useState} from 'react';

import {setConnected, setTokenExpired} from '@/core/app/setters';
import {logFailure} from '@/core/logger';
import {RequestQueue, type Queued, type RequestResult} from '@/core/queue';
import {UserApi, type LoginResponse} from '@/core/requests/users';
import {dispatch, getState} from '@/core/runtime';
import {serverAnswers} from '@/core/serverAnswers';
import {appVersion} from '@/platform/device';
import {useVisit} from '@/ui/useVisit';

import {AuthApi} from '../accountRequests';
import {notePushAddress} from '../user/pushAddress';
import {COULD_NOT_SIGN_IN, handleLoginError, offersRegistration, withoutHints} from '../signInErrors';
import {mayChangeUser} from '../unsavedWarning';

export type Credentials =
  | {email: string; password: string}
  /** The one-time code of the last sign-in, after a finger or face was recognised. */
  | {email: string; nonce: string}
  /** What the hospital's own page has given. */
  | {email: string; pageCode: string; entityId: number | string};

interface SignInOptions {
  /**
   * Takes a good answer. `isShown` is false when the user has left the screen meanwhile and must be left alone.
   */
  accept: (result: RequestResult<LoginResponse>, credentials: Credentials, isShown: boolean) => void;
  /** A new session, maybe of another user, who is told of the last one's unsent events. */
  newSession?: boolean;
  /** The present session goes on: nobody else may sign in. */
  sameUser?: boolean;
  /** The user chose to leave the phone to the last one. */
  onDecline?: () => void;
  firstStatus?: string;
}

/** After this long the sign-in has failed, and the user may press again. */
const PATIENCE_MS = 30_000;

export type SignIn = ReturnType<typeof useSignIn>;

/** Signs in from a screen: asks whether the server is there, sends, and says what went wrong. */
export function useSignIn({accept, newSession, sameUser, onDecline, firstStatus = ''}: SignInOptions) {
  const {isShown, whileShown} = useVisit();
  const [busy, setBusy] = useState(false);
  const [status, setStatus] = useState(firstStatus);
  const [mayRegister, setMayRegister] = useState(false);
  const [unanswered, setUnanswered] = useState<Credentials>();
  /** What waits for an answer. */
  const open = useRef<Credentials>(undefined);

  const finish = (text: string, failure?: unknown) => {
    open.current = undefined;
    setBusy(false);
    setStatus(text);
    setMayRegister(offersRegistration(failure));
  };
  /** By the time of the answer somebody else may hold the phone. */
  const giveUp = () => {
    finish(COULD_NOT_SIGN_IN);
    RequestQueue.cancelSignIns();
  };
  const onTimeout = useEffectEvent(() => {
    setUnanswered(undefined); // the server may have used the code up
    giveUp();
  });
  useEffect(() => {
    if (!busy) return;
    const timer = setTimeout(onTimeout, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [busy]);

  /** The same again changes nothing; anything else takes its place. */
  async function signIn(given: Credentials): Promise<void> {
    if (JSON.stringify(given) === JSON.stringify(open.current)) return;
    RequestQueue.cancelSignIns();
    const credentials = {...given};
    open.current = credentials;
    const isOver = () => open.current !== credentials;
    setBusy(true);
    setStatus('');
    setMayRegister(false);
    setUnanswered(credentials);
    const online = await whileShown(serverAnswers());
    if (isOver()) return;
    dispatch(setConnected(online));
    // a code of the hospital's page can't be typed once more
    if (!online) return finish('pageCode' in credentials ? COULD_NOT_SIGN_IN : '');

    if (newSession) {
      dispatch(setTokenExpired(false));
      setBusy(false); // a warning may be read for longer than half a minute
      if (!(await whileShown(mayChangeUser(credentials.email)))) {
        onDecline?.();
        return finish('');
      }
      setBusy(true);
    }

    const {fcmToken} = getState().app;
    let result: RequestResult<LoginResponse> | undefined;
    let failure: unknown;
    try {
      const request = requestOf(credentials, fcmToken);
      if (sameUser) request.onlyFor = getState().user.UserId;
      // the queue would repeat it only when the user presses again
      if (!('nonce' in credentials)) request.onRetrying = giveUp;
      result = await request.promise;
    } catch (error) {
      failure = error;
    }
    if (isOver()) return;
    setUnanswered(undefined);
    if (failure) {
      const why = handleLoginError(failure);
      return finish('pageCode' in credentials ? withoutHints(why) : why, failure);
    }
    try {
      // an answer that only says "ok" belongs to a request that never went out
      if (!result?.data?.Token) throw new Error('no token');
      if (!('pageCode' in credentials)) dispatch(notePushAddress(result.data.user_id, fcmToken));
      accept(result, credentials, isShown());
      finish('');
    } catch (error) {
      logFailure('Could not login', error);
      finish(COULD_NOT_SIGN_IN);
    }
  }

  return {
    busy,
    status,
    mayRegister,
    /** What the server has not decided on: the same may be tried again. */
    unanswered,
    sameUser,
    setStatus,
    signIn,
    whileShown,
  };
}

function requestOf(given: Credentials, fcmToken: string): Queued<LoginResponse> {
  if ('nonce' in given) {
    return UserApi.nonce(given.email, given.nonce, fcmToken, appVersion(), undefined);
  }
  if ('password' in given) {
    return UserApi.login(given.email, given.password, fcmToken, appVersion(), undefined);
  }
  return AuthApi.exchangePageCode(given.email || undefined, given.pageCode, given.entityId);
}
