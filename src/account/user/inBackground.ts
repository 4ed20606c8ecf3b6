import {logFailure} from '@/core/logger';

/** Nobody waits for the write: the state holds the value, whether the phone could store it or not. */
export function inBackground(write: Promise<unknown>): void {
  write.catch((error) => logFailure('Could not write to the storage', error));
}
