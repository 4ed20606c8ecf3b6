import {logFailure} from '@/core/logger';

/** For what reads or writes the storage while nobody waits. A failure costs no more than the stored value. */
export function inBackground(work: Promise<unknown>): void {
  work.catch((error) => logFailure('The storage failed', error));
}
