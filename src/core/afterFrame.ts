/**
 * What a press sets off and nobody sees is done right after the frame that shows the press: making texts of a long
 * event, and sending them. The store has changed by then, and whatever must not overtake this work finishes it first.
 */
import {logFailure} from './logger';

const waiting = new Map<string, () => void>();

/** A hidden page draws no frame. */
const WITHOUT_FRAME_MS = 100;

/** Of works with the same name only the newest is done. */
export function afterFrame(name: string, work: () => void): void {
  if (!waiting.size) {
    setTimeout(finishNow, WITHOUT_FRAME_MS);
    requestAnimationFrame(() => setTimeout(finishNow, 0));
  }
  waiting.set(name, work);
}

/** Before the app is left, a user signs out, or something follows that relies on the work. */
export function finishNow(): void {
  const works = [...waiting.values()];
  waiting.clear();
  for (const work of works) {
    try {
      work();
    } catch (error) {
      logFailure('Could not finish what a press has set off', error);
    }
  }
}
