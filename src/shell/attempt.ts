import {logFailure} from '@/core/logger';

/** Runs a step that others don't depend on: if it fails, what follows still happens. */
export function attempt(what: string, step: () => unknown): void {
  try {
    step();
  } catch (error) {
    logFailure(`Failed: ${what}`, error);
  }
}
