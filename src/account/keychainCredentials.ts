/** The one-time code of the last sign-in, with which a finger or a face signs in next time. */
import {bundleIdentifier} from '@/platform/device';
import {keychainGet, keychainSet, type KeychainEntry} from '@/platform/keychain';

export const KeychainCredentials = {
  setInternetCredentials: (server: string, user: string, password: string): Promise<void> =>
    keychainSet(server, {user, password}),
  /** The app's own entry: the e-mail as `user`, the code as `password`. */
  getInternetCredentials: (): Promise<KeychainEntry | null> => keychainGet(bundleIdentifier()),
};
