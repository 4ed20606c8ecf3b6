/*
 * Settles on one e-mail address at entry and offers the hospital's sign-in for it. Without an
 * address it leaves for NewLogin at once, and the other ways to sign in lead there too. An
 * accepted result goes through useSignIn to applySignIn. The status of the sign-in and the report
 * of a help request share one line, where the status comes first.
 */
import {useState} from 'react';

import {applySignIn} from '@/account/user/login';
import {dispatch, getState, navigate} from '@/core/runtime';
import {Button} from '@/ui/Button';
import {useOnEntry} from '@/ui/useOnEntry';

import {savedEmail} from '../savedSignIns';
import {keepSignInWay} from '../singleSignOn';
import {HospitalSignIn} from './HospitalSignIn';
import {PinOffer} from './PinOffer';
import {RRTCodeButton} from './RRTCodeButton';
import {SignInFooter} from './SignInFooter';
import {SignInFrame} from './SignInFrame';
import {SignInStatus} from './SignInStatus';
import {useSignIn} from './useSignIn';

interface SsoLoginProps {
  email?: string;
  /** Just typed: counts more than whoever is saved on the phone. */
  typedEmail?: string;
}

/** The way in for people whose hospital has a sign-in page of its own. */
export function SsoLogin({email: given = '', typedEmail = ''}: SsoLoginProps) {
  // Chosen at the first render and kept, even if the props or the store change later. An empty
  // string counts as missing: with nothing typed, the saved address wins over the given one.
  const [email] = useState(() => typedEmail || savedEmail(getState().app) || given);
  const [report, setReport] = useState('');
  const signingIn = useSignIn({
    accept: (result, user, isShown) =>
      dispatch(applySignIn(result.data?.email || user.email, result, {rememberMe: true, isShown})),
  });
  // With an empty address the form below isn't rendered either, so there would be nothing to sign
  // in with here.
  useOnEntry(() => !email && navigate('NewLogin'));

  return (
    <SignInFrame
      name="Login"
      status={
        <SignInStatus text={signingIn.status || report} offline={<PinOffer />}>
          <PinOffer />
        </SignInStatus>
      }
      footer={<RRTCodeButton alone />}
      links={
        <SignInFooter
          email={email}
          onHelp={setReport}
          backTo="SsoLogin"
          links={[{text: 'Switch User', onPress: () => navigate('NewLogin', {withPassword: true})}]}
        />
      }
    >
      {email !== '' && (
        <HospitalSignIn
          email={email}
          signingIn={signingIn}
          onPassword={() => {
            // Records the change to a password before leaving. "Login another way" opens the same
            // screen without this call, so it leaves the recorded way as it was.
            keepSignInWay(false);
            navigate('NewLogin', {email});
          }}
        >
          <Button kind="link" text="Login another way" onPress={() => navigate('NewLogin', {email})} />
        </HospitalSignIn>
      )}
    </SignInFrame>
  );
}
