import {setTokenExpired} from '@/core/app/setters';
import {isSessionOver, NOT_SENT, type RequestResult} from '@/core/queue';
import {dispatch, getState} from '@/core/runtime';

/** Tells the user what is in force when a change failed, and what to do when nobody knows. */
const TEXTS = {
  PIN: [
    'Your PIN has not changed.',
    'Your PIN may have changed: until the next login this phone opens with the old one.',
  ],
  'first PIN': ['Your PIN is not set yet.', 'Please set your PIN again.'],
  profile: ['Your profile has not changed.', 'Your profile may have changed. Please save it again.'],
  password: [
    'Your password has not changed.',
    'Your password may have changed: if the new one fails at the next login, use the old one.',
  ],
} as const;

/** A gateway has given up on the server, which may have done its work all the same. */
const GAVE_UP = [408, 502, 504];

/**
 * Why a new password, PIN or profile was not accepted, or why nobody knows. `refusal` stands where the server has decided. When
 * the session is over, a new sign-in is offered.
 */
export function changeFault(failure: unknown, what: keyof typeof TEXTS, refusal: string): string {
  const {status, data} = (failure ?? {}) as Partial<RequestResult>;
  const [unchanged, uncertain] = TEXTS[what];
  if (isSessionOver(failure)) dispatch(setTokenExpired(true));
  if (data === NOT_SENT || isSessionOver(failure)) {
    const {connected, tokenExpired} = getState().app;
    return `${tokenExpired && connected !== false ? 'Session expired' : 'Not sent'}. ${unchanged}`;
  }
  return status && !GAVE_UP.includes(status) ? refusal : `The server has not answered. ${uncertain}`;
}
