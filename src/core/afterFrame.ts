/**
 * Work that a press sets off and nobody sees: making texts of a long event, and sending them. It runs right after the
 * frame that shows the press. The store has changed by then. Whatever must not overtake this work finishes it first.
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

/** Call it before the app is left, before a sign-out, and before anything that relies on this work. */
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
