/** Reminds the app, some time after a request was given up, that the phone still holds what was entered. */
import type {After} from './clock';
import type {RequestResult} from './types';

const SECOND = 1000;
const SEND_AGAIN_AFTER = 10 * SECOND;
const SLOWEST_SEND_AGAIN = 300 * SECOND;
/** Within the minute for which the app relies on its copy of an event: its next upload then needn't wait. */
const LOOK_AGAIN_AFTER = 50 * SECOND;

export function createReminder(after: After, remind: () => void) {
  let set: {wait: number; stop: () => void} | undefined;
  let notFoundWait = SEND_AGAIN_AFTER;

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
    /** "Not found" may be a proxy's word, which passes, or an odd one of the server, which doesn't: ever more rarely. */
    afterFailure({status}: RequestResult): void {
      if (status !== 404) return void within(SEND_AGAIN_AFTER);
      if (within(notFoundWait)) notFoundWait = Math.min(2 * notFoundWait, SLOWEST_SEND_AGAIN);
    },
    /** Uploads may have been replaced by another phone of the same user. */
    lookAgain: (): void => void within(LOOK_AGAIN_AFTER),
    /** With another network "not found" may be over. */
    networkChanged(): void {
      notFoundWait = SEND_AGAIN_AFTER;
    },
    stop(): void {
      set?.stop();
      set = undefined;
    },
  };
}
