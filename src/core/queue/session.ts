/**
 * Decides which requests may go out, and under which token. The queue pauses for two reasons: a code that was started
 * before sign-in waits for its user, and an upload with an expired token waits for a new one.
 */
import {isRecord} from '@/core/fromOutside';
import {Logger} from '@/core/logger';

import {isSignIn, refusesUser} from './failures';
import {tell, type QueueHost} from './host';
import type {Item} from './item';
import type {Line} from './line';
import type {QueuedRequest, RequestResult} from './types';

/** Goes out with the user's token, not with a credential of its own. */
const isOfSession = ({request}: Item) => request.bearer === undefined;
/** For requests such as a forgotten password: a pause doesn't stop them, and they don't end it. */
const passesPause = ({request, priority}: Item) => priority && !isSignIn(request.endPoint);

const tokenIn = (answer: unknown): string | undefined => {
  const token = isRecord(answer) && Object.hasOwn(answer, 'Token') && answer.Token;
  return typeof token === 'string' && token ? token : undefined;
};

/** `validate` asks the server whether a token still stands. */
export function createSession(
  line: Line,
  host: QueueHost,
  validate: (token: string) => Promise<RequestResult>,
) {
  let token = '';
  let former = '';
  let isExpired = false;
  let isPaused = false;
  let onExpired: ((expired: boolean) => void) | undefined;

  const offerSignIn = () => tell(() => onExpired?.(true));

  function pause(why?: string): void {
    if (why) Logger.logError(why);
    isPaused = true;
  }

  /** What one user entered never goes out in the name of another. A code from before the sign-in is this user's now. */
  function handOverTo(userId: number): void {
    line.cancel((item) => isOfSession(item) && item.userId !== 0 && item.userId !== userId);
    for (const item of line.items().filter(isOfSession)) item.userId = userId;
  }

  return {
    getToken: () => token,
    /** Of the session that the last sign-in has replaced. */
    getFormerToken: () => former,
    setToken(text: string): void {
      token = text;
      isExpired = false;
    },
    isPaused: () => isPaused,
    pause,
    resume(): void {
      isPaused = false;
    },
    /** Who shall offer to sign in anew. */
    onExpired(callback: (expired: boolean) => void): void {
      onExpired = callback;
    },

    lets(item: Item): boolean {
      if (!isOfSession(item)) return true;
      return isPaused ? passesPause(item) : item.priority || token !== '';
    },
    joinInFront(item: Item): void {
      const nothingElseCanGo = isExpired || !token;
      line.joinInFront(item, nothingElseCanGo && item.priority);
      isPaused &&= passesPause(item);
    },

    /** The token that an answer brings for the present user. Asked while the request still has its place in the line. */
    newToken(item: Item, answer: unknown): string | undefined {
      return isOfSession(item) && !line.endedBySignOut(item) ? tokenIn(answer) : undefined;
    },
    begin(newToken: string, {request, priority}: Item, userId?: unknown): void {
      // Other answers may renew the token too; the `user_id` of a taken event, say, is its last owner.
      if (priority && userId != null) handOverTo(Number(userId));
      if (isSignIn(request.endPoint)) {
        isPaused = false; // a code was started while it was on its way
        former = token;
      }
      tell(() => host.tokenCame(newToken));
    },
    /** After a sign-out, whether the server heard of it or not, nothing more goes out under that token. */
    endAfter({endPoint, bearer}: QueuedRequest): void {
      if (endPoint !== '/logout' || bearer !== token) return;
      token = '';
      tell(() => host.tokenEnded());
    },

    /** The server takes the token no more. */
    expired(): void {
      isExpired = true;
      // A sign-in that waits behind an upload with this token would wait for ever.
      if (line.bringToFront(({request, priority}) => priority && isSignIn(request.endPoint)))
        isPaused = false;
      offerSignIn();
    },
    /** The server doesn't know the token. */
    rejected(): void {
      if (host.signedInUser()) offerSignIn();
    },
    /**
     * Whether the server still takes the token: asked at the start, and after a refusal that may have meant the session.
     * Only a clear refusal ends it. Without a connection no password could be checked either, and a code may be running.
     */
    async check(): Promise<boolean> {
      const asked = token;
      const result = await validate(asked);
      if (!refusesUser(result) || asked !== token) return true;
      pause('The session has ended. Pausing Queue.');
      if (host.signedInUser()) offerSignIn();
      return false;
    },

    forget(): void {
      token = former = '';
      isExpired = false;
      isPaused = false;
      onExpired = undefined;
    },
  };
}
