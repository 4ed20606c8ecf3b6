/**
 * A press changes the state in about ten steps, and each second of a code in up to four. Screens look at the state only
 * after the last step, because each look goes through everything on display.
 */
import {logFailure} from './logger';

type Look = () => void;

const looks = new Set<Look>();
let depth = 0;

/** Runs steps that belong together. Groups may be nested: screens look when the outermost one is done. */
export function together<Result>(steps: () => Result): Result {
  depth++;
  try {
    return steps();
  } finally {
    depth--;
    lookIfDone();
  }
}

/** Looks at once, or when the steps under way are done. */
export function lookOnce(look: Look): void {
  looks.add(look);
  lookIfDone();
}

function lookIfDone(): void {
  if (depth) return;
  for (const look of looks) {
    looks.delete(look);
    try {
      look();
    } catch (error) {
      logFailure('Could not show the present state', error); // the others go on
    }
  }
}
