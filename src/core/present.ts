/**
 * A code has one clock: that of the phone on which it began. A colleague's phone may be set minutes or hours off, and
 * must still show what is left of a cycle or dose, also once it has taken the code over. So each live message says when
 * it was sent. And the code's clock goes on when somebody, or the network, sets back that of the phone.
 *
 * When this phone has heard of something is no entry: that goes by its own clock, `new Date()`.
 */
import type {Operation} from './store';

const SECOND = 1000;
/** Clocks that the network sets differ by less, and messages take as long. */
const NOTICEABLE = 3 * SECOND;
/** A clock that was set by hand, in another zone or on another day, differs by less. The rest are no times. */
const POSSIBLE = 48 * 3600 * SECOND;

/** No message is likely to be later. */
const LATE = 60 * SECOND;

/** How many milliseconds the clock of the open code is ahead of this phone's, once that is known. */
let ahead: number | undefined;

/** A message that was late, unless this phone is fast. */
let doubtful: {heard: number; sentAt: number} | undefined;

/** While a code is open: this phone's time without the milliseconds that it counts by itself. */
let countsFrom: number | undefined;

/** The present time in the open event. */
export function present(): Date {
  const own = Date.now();
  if (countsFrom !== undefined) {
    const from = own - performance.now();
    if (countsFrom - from > NOTICEABLE) goOnBy(countsFrom - from); // the phone's time was set back
    countsFrom = from;
  }
  return new Date(own + (ahead ?? 0));
}

const goOnBy = (milliseconds: number) => {
  ahead = (ahead ?? 0) + Math.round(milliseconds / SECOND) * SECOND; // so that all phones draw a new second together
};

/**
 * Learns from a live message how the clocks differ. A message may arrive late, so the quickest one counts; and once the
 * clocks agree, they have been set.
 */
export const followClock =
  (sentAt = -Infinity): Operation =>
  () => {
    present(); // otherwise a time that was set back would count twice
    const heard = Math.round((sentAt - Date.now()) / SECOND) * SECOND;
    if (Math.abs(heard) < NOTICEABLE) ahead = 0;
    else if (Math.abs(heard) < POSSIBLE && heard > (ahead ?? -Infinity) && !isDoubtful(heard, sentAt))
      ahead = heard;
  };

/**
 * The first message may only have been late. This phone is fast if one that was sent later says the same: messages that
 * were held up together don't.
 */
function isDoubtful(heard: number, sentAt: number): boolean {
  if (ahead !== undefined || heard > 0 || heard <= -LATE) return false;
  const before = doubtful;
  doubtful = {heard, sentAt};
  return !before || sentAt - before.sentAt < NOTICEABLE || Math.abs(heard - before.heard) >= NOTICEABLE;
}

/** No clock of a code begins in the future. If one seems to, this phone's time is behind. */
export function followStart(start: Date): void {
  const behind = start.getTime() - present().getTime();
  if (behind > NOTICEABLE && behind < POSSIBLE) goOnBy(behind);
}

/** For another event. */
export function beginClock(isCode: boolean): void {
  ahead = doubtful = undefined;
  countsFrom = isCode ? Date.now() - performance.now() : undefined;
}
