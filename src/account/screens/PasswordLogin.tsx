/*
 * Signs in with a typed address and password, or by a biometric check that is given the same
 * signIn and status setter, so both ways report in one place. A successful answer passes through
 * accept, which applies the sign-in together with the Remember Me choice. On entry the biometric
 * side is prepared first, and asked at once only if the launch flag was already set. Picking a
 * saved account fills the address and moves on to the password.
 */
import {useRef, useState} from 'react';
import {View} from 'react-native';

import {applySignIn} from '@/account/user/login';
import {setTouchIdLaunchAtLogin} from '@/account/user/setters';
import {dispatch, getState, navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import type {TextInputHandle} from '@/ui/TextInput';
import {TickRow} from '@/ui/TickRow';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {offerPasswordReset} from '../resetPassword';
import {keepSignInWay} from '../singleSignOn';
import {BiometricButton} from './BiometricButton';
import {EmailField, PasswordField} from './fields';
import {PinOffer} from './PinOffer';
import {RRTCodeButton} from './RRTCodeButton';
import {SavedAccounts} from './SavedAccounts';
import {SignInActions} from './SignInActions';
import {SignInFooter} from './SignInFooter';
import {SignInFrame} from './SignInFrame';
import {RegisterLink, SignInStatus} from './SignInStatus';
import {SignOnPageLink} from './SignOnPageLink';
import {useBiometricSignIn} from './useBiometricSignIn';
import {useSignIn} from './useSignIn';

/** E-mail and password, or the finger or face that stands for them. */
export function PasswordLogin({firstEmail, firstStatus}: {firstEmail: string; firstStatus: string}) {
  // Decides whether the RRT code button stands beside LOGIN.
  const isKnownPhone = useSelector((state) => state.app.previousUser !== '');
  // The prop is just the starting value; a later change of it doesn't overwrite what was typed.
  const [email, setEmail] = useState(firstEmail);
  const [password, setPassword] = useState('');
  const [rememberMe, setRememberMe] = useState(true);
  const passwordField = useRef<TextInputHandle>(null);

  const signingIn = useSignIn({
    // The address comes from the user who was signed in, not from the field's state, which can be
    // edited separately.
    accept: (result, user, isShown) => {
      dispatch(applySignIn(user.email, result, {rememberMe, isShown}));
      if ('password' in user) keepSignInWay(false);
    },
    newSession: true,
    // Takes back the password alone. The address stays, so that a mistyped password doesn't cost
    // the user both fields.
    onDecline: () => setPassword(''),
    firstStatus,
  });
  const {busy, status, mayRegister, setStatus, signIn, whileShown} = signingIn;
  const submit = () => signIn({email, password});
  // Gets the setters as well as the values, so the hook can fill in the address and report into
  // the same status line.
  const biometric = useBiometricSignIn({email, password, setEmail, setStatus, signIn, whileShown});

  useOnEntry(async () => {
    // Must be read before the dispatch below. If the flag is false, the store becomes true for the
    // next visit, but this constant stays false and the last step skips the question. Read
    // afterwards, it would ask at once.
    const {TouchIdLaunchAtLogin} = getState().user;
    // whoever has just signed out isn't asked for a finger at once, but on the next visit
    if (!TouchIdLaunchAtLogin) dispatch(setTouchIdLaunchAtLogin(true));
    // Awaited even when no question follows. Its result is passed to ask here, whereas the button
    // in the password field calls ask without a user.
    const user = await biometric.prepare();
    if (TouchIdLaunchAtLogin) await biometric.ask(user);
  });

  return (
    <SignInFrame
      name="Login"
      status={
        <>
          <SavedAccounts
            email={email}
            onSelect={(saved) => {
              // Fills in the address without signing in; the focus shows that the password is
              // still to come.
              setEmail(saved);
              passwordField.current?.focus();
            }}
          />
          <SignInStatus text={status} offline={<PinOffer />}>
            {mayRegister && <RegisterLink email={email} />}
            <PinOffer />
          </SignInStatus>
        </>
      }
      links={<SignInFooter email={email} onHelp={setStatus} backTo="NewLogin" />}
    >
      <EmailField value={email} onChange={setEmail} onSubmit={() => passwordField.current?.focus()} />
      <PasswordField
        ref={passwordField}
        value={password}
        onChange={setPassword}
        onSubmit={submit}
        right={<BiometricButton onPress={() => biometric.ask()} />}
      />
      <View style={styles.row}>
        <TickRow text="Remember Me" ticked={rememberMe} onPress={() => setRememberMe(!rememberMe)} />
        <Button kind="link" text="Forgot Password" onPress={() => offerPasswordReset('NewLogin')} />
      </View>
      <SignInActions text="LOGIN" busy={busy} onPress={submit}>
        {isKnownPhone && <RRTCodeButton />}
      </SignInActions>
      <SignOnPageLink
        email={email}
        signingIn={signingIn}
        onFound={() => navigate('SsoLogin', {typedEmail: email})}
      />
    </SignInFrame>
  );
}

const styles = createStyles({
  row: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between'},
});
