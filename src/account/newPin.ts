import {logFailure} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {getState} from '@/core/runtime';
import {encryptedSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';

let pinsSet = 0;
/** Grows with each new PIN. What the server was asked before says nothing about it. */
export const countPins = (): number => pinsSet;

/**
 * Sets the PIN on the server, which keeps it as a number, and then on the phone. It goes on when the user leaves the
 * screen. Throws the server's refusal.
 */
export async function storePin(pin: string): Promise<void> {
  const {CurrentUser} = getState().user;
  const result = await UserApi.setPin(Number(pin)).promise;
  if (!result.ok) throw result;
  if (getState().user.CurrentUser !== CurrentUser) return; // it would open the app of whoever came after
  pinsSet += 1;
  encryptedSet(StorageKeys.USER_PIN, pin).catch((error) => logFailure('Could not store the pin', error));
}
