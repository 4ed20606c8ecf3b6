/** Reminds the app, some time after a request was given up, that the phone still holds what was entered. */
import type {After} from './clock';
import {isPassing} from './failures';
import type {RequestResult} from './types';

const SECOND = 1000;
const SEND_AGAIN_AFTER = 10 * SECOND;
const SLOWEST_SEND_AGAIN = 300 * SECOND;

export function createReminder(after: After, remind: () => void) {
  let set: {wait: number; stop: () => void} | undefined;
  let oddWait = SEND_AGAIN_AFTER;

  /** Gives whether no earlier reminder stands already. */
  function within(wait: number): boolean {
    if (set && set.wait <= wait) return false;
    set?.stop();
    const stop = after(wait, () => {
      set = undefined;
      remind();
    });
    set = {wait, stop};
    return true;
  }

  return {
    /** A refusal or a "not found" may pass, or be final. So the server is asked less and less often. */
    afterFailure(result: RequestResult): void {
      if (isPassing(result) && result.status !== 404) return void within(SEND_AGAIN_AFTER);
      if (within(oddWait)) oddWait = Math.min(2 * oddWait, SLOWEST_SEND_AGAIN);
    },
    /** With another network that may be over. */
    networkChanged(): void {
      oddWait = SEND_AGAIN_AFTER;
    },
    stop(): void {
      set?.stop();
      set = undefined;
    },
  };
}
