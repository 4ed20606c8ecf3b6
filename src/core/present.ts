/**
 * A code has one clock: that of the phone on which it began. A colleague's phone may be set seconds or minutes off, and
 * must still show what is left of a cycle or dose, also once it has taken the code over. So each live message says when
 * it was sent.
 */
import type {Operation} from './store';

const SECOND = 1000;
/** Clocks that the network sets differ by less, and messages take as long. */
const NOTICEABLE = 3 * SECOND;

/** How many milliseconds the clock of the open code is ahead of this phone's, once that is known. */
let ahead: number | undefined;

/** The present time in the open event. */
export const present = (): Date => new Date(Date.now() + (ahead ?? 0));

/** A time of the open event as this phone's own clock shows it, in milliseconds since 1970. */
export const byOwnClock = (time: Date): number => time.getTime() - (ahead ?? 0);

/**
 * Learns from a live message how the clocks differ, in whole seconds, so that all phones draw a new second together. A
 * message may arrive minutes late, so the quickest one counts; and once the clocks agree, they have been set.
 */
export const followClock =
  (sentAt = -Infinity): Operation =>
  () => {
    const heard = Math.round((sentAt - Date.now()) / SECOND) * SECOND;
    if (Math.abs(heard) < NOTICEABLE) ahead = 0;
    else if (heard > (ahead ?? -Infinity)) ahead = heard;
  };

/** For another event, or another phone that leads it. */
export const forgetClock = (): void => void (ahead = undefined);
