/*
 * Asks for an e-mail address and requests a link for a new password. One screen has two faces: the
 * form, and after a successful request the news that the mail is on its way. A failure stays on
 * the form with one of two texts, depending on whether the request failed in passing or was turned
 * down.
 */
import {useState} from 'react';

import {logFailure} from '@/core/logger';
import {isPassing, type RequestResult} from '@/core/queue';
import {navigate} from '@/core/runtime';
import {UserApi} from '@/core/requests/users';
import type {NavigationTarget} from '@/shell/routes';
import {Button} from '@/ui/Button';
import {FullButton} from '@/ui/FullButton';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ModalTitle} from '@/ui/titles';
import {useVisit} from '@/ui/useVisit';

import {EmailField} from './fields';
import {SignInFrame} from './SignInFrame';
import {CANNOT_CONNECT, SignInStatus} from './SignInStatus';

const NOT_RESET = 'ERROR: Could not reset password. Please verify email address.';

/** Has the server mail a link for a new password. */
export function NewForgotPassword({lastPage}: {lastPage: NavigationTarget}) {
  const [email, setEmail] = useState('');
  const [status, setStatus] = useState('');
  // Switches between the two faces. Send Link Again only sets it back to false: the form returns
  // with the address still in it, and the next request goes out when it is submitted.
  const [emailEntered, setEmailEntered] = useState(false);
  const {whileShown} = useVisit();

  const handleReset = async () => {
    // Takes away the text of the last attempt, so that it doesn't stand there while the new one
    // runs.
    setStatus('');
    try {
      const result = await whileShown(UserApi.forgotPassword(email).promise);
      // A result that isn't ok is thrown to share the catch with a rejected promise, so both are
      // logged and explained alike.
      if (!result.ok) throw result;
      setEmailEntered(true);
    } catch (failure) {
      logFailure('Could not ask for a new password', failure);
      // The catch gets either kind of failure as unknown, hence the cast. Only a failure that
      // isn't passing asks the user to check the address, since for a passing one the address may
      // be right.
      setStatus(isPassing(failure as RequestResult) ? CANNOT_CONNECT : NOT_RESET);
    }
  };

  return (
    <SignInFrame withoutLogo header={<ModuleHeader moduleText="Forgot Password" backTarget={lastPage} />}>
      {emailEntered ? (
        <>
          <ModalTitle titleText="We have sent a link to reset the password associated with the account. Please check your email and click the “Reset Password” button to reset it." />
          <FullButton text="Send Link Again" onPress={() => setEmailEntered(false)} />
          <FullButton text="Login" onPress={() => navigate('NewLogin')} />
        </>
      ) : (
        <>
          <ModalTitle titleText="Enter your email address" />
          <SignInStatus text={status} offline={CANNOT_CONNECT} />
          <EmailField
            placeholder="name@hospital.example"
            value={email}
            onChange={setEmail}
            returnKey="go"
            onSubmit={handleReset}
          />
          <Button text="Submit" disabled={email === ''} onPress={handleReset} />
        </>
      )}
    </SignInFrame>
  );
}
