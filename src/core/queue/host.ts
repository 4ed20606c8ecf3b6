import {Logger} from '@/core/logger';

import type {KeyMapEntry, QueuedRequest} from './types';

/** What the queue asks of the app, and what it tells it. */
export interface QueueHost {
  /** Whose requests they are; 0 while nobody is signed in. */
  signedInUser(): number;
  /** An answer brought a new token. */
  tokenCame(token: string): void;
  /** The session of the present token has ended. */
  tokenEnded(): void;
  /** Some answers bring server ids for records made on this phone. */
  keyMapChanged(map: KeyMapEntry[], gained: readonly KeyMapEntry[]): void;
  /** Requests have to be repeated, or go through again. */
  badConnection(bad: boolean): void;
  ownerChanged(request: QueuedRequest): void;
  /** The server answers although the app counts as offline. */
  serverAnswers(): void;
  /** Some time ago requests were given up, for a reason that passes. The phone still holds what was entered. */
  sendAgain(): void;
}

/** A fault in what the app does with the news must not cost an entry. */
export function tell(news: () => void): void {
  try {
    news();
  } catch (error) {
    Logger.logError(`Request queue: the app could not take the news. ${(error as Error)?.name}`);
  }
}
