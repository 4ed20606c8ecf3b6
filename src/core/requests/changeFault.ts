import {setTokenExpired} from '@/core/app/setters';
import {isSessionOver, NOT_SENT, type RequestResult} from '@/core/queue';
import {dispatch} from '@/core/runtime';

const IF_CHANGED = {
  PIN: 'Until the next login this phone opens with the old one.',
  password: 'If the new one fails at the next login, use the old one.',
};

/** A gateway has given up on the server, which may have done its work all the same. */
const GAVE_UP = [408, 502, 504];

/**
 * Why a new password or PIN was not accepted, or why nobody knows. `refusal` stands where the server has decided. When
 * the session is over, a new sign-in is offered.
 */
export function changeFault(failure: unknown, what: keyof typeof IF_CHANGED, refusal: string): string {
  const {status, data} = (failure ?? {}) as Partial<RequestResult>;
  if (data === NOT_SENT) return `Not sent. Your ${what} has not changed.`;
  if (isSessionOver(failure)) {
    dispatch(setTokenExpired(true));
    return `Session expired. Your ${what} has not changed.`;
  }
  if (status && !GAVE_UP.includes(status)) return refusal;
  return `The server has not answered: your ${what} may have changed. ${IF_CHANGED[what]}`;
}
