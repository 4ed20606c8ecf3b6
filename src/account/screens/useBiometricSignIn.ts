import {useRef} from 'react';

import {Logger} from '@/core/logger';
import {getState} from '@/core/runtime';
import type {Visit} from '@/ui/useVisit';

import {recognisesUser, refreshSensor} from '../biometricCheck';
import {KeychainCredentials} from '../keychainCredentials';

interface BiometricSignIn {
  /** What the e-mail field holds. */
  email: string;
  setEmail: (email: string) => void;
  whileShown: Visit['whileShown'];
  /** `nonce` is the one-time code of the last sign-in, empty when the phone has none. */
  signIn: (email: string, nonce: string) => unknown;
}

/** A finger or a face signs in with the code that the last sign-in has left in the keychain. */
export function useBiometricSignIn({email, setEmail, whileShown, signIn}: BiometricSignIn) {
  const nonce = useRef('');

  /** Once for each visit. Gives the e-mail to sign in with. */
  async function prepare(): Promise<string> {
    void refreshSensor();
    const {TouchIdAvailable, TouchIdEnabled} = getState().user;
    if (!TouchIdAvailable || !TouchIdEnabled) return email;
    const entry = await whileShown(KeychainCredentials.getInternetCredentials().catch(() => null));
    if (!entry) {
      Logger.logError('Could not get credentials from keychain');
      return email;
    }
    nonce.current = entry.password;
    if (!email) setEmail(entry.user);
    return email || entry.user;
  }

  async function ask(user = email): Promise<void> {
    if (await whileShown(recognisesUser(`login as ${user}`))) signIn(user, nonce.current);
  }

  return {prepare, ask};
}
