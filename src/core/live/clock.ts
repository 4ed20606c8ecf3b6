/**
 * The times of a code are by its leader's clock. A colleague's phone may be set seconds or minutes off, and must still
 * show how much of the cycle is left. So each live message says when it was sent.
 */
import {getReadOnly} from '@/core/owner';
import {getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';

const SECOND = 1000;
/** A message may arrive late. A longer delay means that one of the clocks was set. */
const LONGEST_DELAY = 30 * SECOND;

/** How many milliseconds the leader's clock is ahead. Whole seconds, so that all phones draw a new second together. */
export function clockAhead(sentAt: number, known: number | undefined, now = Date.now()): number {
  const ahead = Math.round((sentAt - now) / SECOND) * SECOND;
  const isLate = known !== undefined && ahead < known && ahead > known - LONGEST_DELAY;
  return isLate ? known : ahead;
}

/** The present time in the open event. */
export const timeInEvent = (state: StoreState = getState()): Date =>
  new Date(Date.now() + (getReadOnly(state) ? (state.socket.clockAhead ?? 0) : 0));
