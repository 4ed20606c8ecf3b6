/**
 * A press changes the state in some ten steps, and each second of a code in up to four. Whoever shows the state looks at
 * it after the last of them: a look goes through everything on display.
 */
import {logFailure} from './logger';

type Look = () => void;

const looks = new Set<Look>();
let depth = 0;

/** Runs steps that belong together. They may be part of others: the looks come when all are done. */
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
