import {logFailure} from '@/core/logger';

/** Runs a step that nothing else depends on. If it fails, the app goes on with what follows. */
export function attempt(what: string, step: () => unknown): void {
  try {
    step();
  } catch (error) {
    logFailure(`Failed: ${what}`, error);
  }
}
