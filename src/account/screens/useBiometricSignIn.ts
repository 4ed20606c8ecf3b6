import {useRef} from 'react';

import {Logger} from '@/core/logger';
import {getState} from '@/core/runtime';
import type {Visit} from '@/ui/useVisit';

import {recognisesUser, refreshSensor} from '../biometricCheck';
import {KeychainCredentials} from '../keychainCredentials';
import {USE_PASSWORD} from '../signInErrors';
import type {Credentials} from './useSignIn';

interface BiometricSignIn {
  /** What the fields hold. */
  email: string;
  password: string;
  setEmail: (email: string) => void;
  setStatus: (text: string) => void;
  signIn: (credentials: Credentials) => unknown;
  whileShown: Visit['whileShown'];
}

/** A finger or a face signs in with the code that the last sign-in has left in the keychain. */
export function useBiometricSignIn({whileShown, signIn, ...fields}: BiometricSignIn) {
  const nonce = useRef('');

  /** Once for each visit. Gives the e-mail to sign in with. */
  async function prepare(): Promise<string> {
    const {email, setEmail} = fields;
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

  async function ask(email = fields.email): Promise<void> {
    if (!(await whileShown(recognisesUser(`login as ${email}`)))) return;
    const {password, setStatus} = fields;
    if (nonce.current && email) signIn({email, nonce: nonce.current});
    else if (password) signIn({email, password});
    else setStatus(USE_PASSWORD); // an empty one would only count as a wrong one
  }

  return {prepare, ask};
}
