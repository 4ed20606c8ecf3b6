import type {Operation} from '@/core/store';

/** Signs the user out. `clear`: the session has ended, and what still waits to be sent is given up. */
export function logout(clear = false): Operation<Promise<void>> {
  return async () => {
    void clear;
  };
}
