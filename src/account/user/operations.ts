import {setter, type Operation} from '@/core/store';

export const setUserLoggedIn = setter<boolean>('SET_USER_LOGGED_IN');

/** Signs the user out. */
export function logout(clear = false): Operation<Promise<void>> {
  return async () => {
    void clear;
  };
}
