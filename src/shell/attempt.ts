import {logFailure} from '@/core/logger';

/** For a step beside the one that matters: whatever fails in it, what follows still happens. */
export function attempt(what: string, step: () => unknown): void {
  try {
    step();
  } catch (error) {
    logFailure(`Failed: ${what}`, error);
  }
}
