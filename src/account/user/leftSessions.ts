/** Sessions that users have left. The server hears of each, also when the app ends before there is a network. */
import {logFailure} from '@/core/logger';
import {isPassing, type RequestResult} from '@/core/queue';
import {encryptedRemove, encryptedSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {whenNoTabLeads} from '@/platform/tabs';

import {AuthApi} from '../accountRequests';
import {inBackground} from './inBackground';

const left = new Set<string>();

function keep(): void {
  const {LEFT_SESSIONS} = StorageKeys;
  inBackground(
    left.size ? encryptedSet(LEFT_SESSIONS, JSON.stringify([...left])) : encryptedRemove(LEFT_SESSIONS),
  );
}

export function endSession(token: string): void {
  if (token && !left.has(token)) end(token);
}

/** In a browser, a tab may still lead a code in this session. */
function end(token: string): void {
  left.add(token);
  keep();
  const ended = () => {
    left.delete(token);
    keep();
  };
  const failed = (failure: RequestResult) => {
    logFailure('Could not end a session', failure);
    if (!isPassing(failure)) ended();
  };
  whenNoTabLeads(() => void AuthApi.logoutToken(token).promise.then(ended, failed));
}

/** At the start of the app. */
export const endLeftSessions = (tokens: unknown[]): void =>
  tokens.filter((token) => typeof token === 'string').forEach(end);
