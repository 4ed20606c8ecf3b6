/*
 * Takes a new password twice, checks both entries on the phone and sends the password through
 * UserApi. A mismatch or a short entry ends with a status text before a request is made; a refused
 * or failed request ends in one catch block that picks the text to show. Success leads on to
 * SetAuthentication. The status text is also handed over as the offline content, so it stays
 * readable when the connection is gone.
 */
import {useRef, useState} from 'react';

import {Logger, logFailure} from '@/core/logger';
import type {RequestResult} from '@/core/queue';
import {changeFault} from '@/core/requests/changeFault';
import {UserApi} from '@/core/requests/users';
import {navigate} from '@/core/runtime';
import {FullButton} from '@/ui/FullButton';
import type {TextInputHandle} from '@/ui/TextInput';
import {ModalTitle} from '@/ui/titles';
import {useVisit} from '@/ui/useVisit';

import {PasswordField} from './fields';
import {PasswordRule} from './PasswordRule';
import {SignInFrame} from './SignInFrame';
import {SignInStatus} from './SignInStatus';

const MIN_LENGTH = 8;
const TOO_SIMPLE = 'ERROR Password is not complex enough. Please try again.';
/**
 * Partial, because whatever was caught is passed in under a cast. An ordinary Error has no status,
 * so the first test fails and data isn't looked at.
 */
const isTooSimple = ({status, data}: Partial<RequestResult>) =>
  status === 400 && String(data).includes('Password is not complex enough');

/** A signed-in user chooses a password without giving the old one. */
export function SetPassword() {
  const [newpassword, setNewpassword] = useState('');
  const [confirmpassword, setConfirmpassword] = useState('');
  const [status, setStatus] = useState('');
  const confirmField = useRef<TextInputHandle>(null);
  const {whileShown} = useVisit();

  const handleSetPassword = async () => {
    // The mismatch is tested before the length: "abc" with "abd" reports the mismatch, "abc" typed
    // twice reports the length.
    if (newpassword !== confirmpassword) return setStatus('ERROR: Passwords do not match.');
    if (newpassword.length < MIN_LENGTH)
      return setStatus('ERROR: Password must be at least 8 characters long.');
    try {
      const result = await whileShown(UserApi.setPassword(newpassword).promise);
      // Thrown so that a refusal from the server lands in the same catch as a failed request, with
      // its status and data still there for isTooSimple.
      if (!result.ok) throw result;
    } catch (failure) {
      logFailure('Could not set password', failure);
      const refusal = isTooSimple(failure as RequestResult) ? TOO_SIMPLE : 'ERROR Could not set password.';
      return setStatus(changeFault(failure, 'password', refusal));
    }
    Logger.logDebug('Successfully set password');
    navigate('SetAuthentication');
  };

  return (
    <SignInFrame
      signedIn
      status={
        <>
          <ModalTitle titleText="Set your password" />
          <SignInStatus text={status} offline={status} />
        </>
      }
    >
      <PasswordField
        isNew
        autoFocus
        value={newpassword}
        onChange={setNewpassword}
        returnKey="next"
        onSubmit={() => confirmField.current?.focus()}
      />
      <PasswordField
        isNew
        ref={confirmField}
        placeholder="Re-enter Password"
        value={confirmpassword}
        onChange={setConfirmpassword}
        onSubmit={handleSetPassword}
      />
      <FullButton text="Set Password" onPress={handleSetPassword} />
      <PasswordRule />
    </SignInFrame>
  );
}
