import {useState} from 'react';

import {getState, navigate} from '@/core/runtime';
import {Button} from '@/ui/Button';
import {useSelector} from '@/ui/useSelector';

import {savedEmail} from '../savedSignIns';
import {PasswordLogin} from './PasswordLogin';
import {PinOffer} from './PinOffer';
import {RRTCodeButton} from './RRTCodeButton';
import {SignInActions} from './SignInActions';
import {SignInFooter} from './SignInFooter';
import {SignInFrame} from './SignInFrame';
import {SignInStatus} from './SignInStatus';

interface NewLoginProps {
  email?: string;
  statusMessage?: string;
  /** Also on a phone whose last user signed in on the hospital's page. */
  withPassword?: boolean;
}

/** The way in for everybody who has used the phone before. */
export function NewLogin({email: given, statusMessage = '', withPassword = false}: NewLoginProps) {
  const [email] = useState(() => given || savedEmail(getState().app));
  const [wantsPassword, setWantsPassword] = useState(withPassword);
  const hasSignOnPage = useSelector((state) => state.app.ssoLogin) === true;
  return hasSignOnPage && email && !wantsPassword ? (
    <SignOnPageLogin
      email={email}
      firstStatus={statusMessage}
      onWantPassword={() => setWantsPassword(true)}
    />
  ) : (
    <PasswordLogin firstEmail={email} firstStatus={statusMessage} />
  );
}

interface SignOnPageLoginProps {
  email: string;
  firstStatus: string;
  onWantPassword: () => void;
}

/** People of a hospital with a sign-in page of its own have no password here; others may use the phone too. */
function SignOnPageLogin({email, firstStatus, onWantPassword}: SignOnPageLoginProps) {
  const [status, setStatus] = useState(firstStatus);
  return (
    <SignInFrame
      name="Login"
      status={
        <SignInStatus text={status} offline={<PinOffer />}>
          <PinOffer />
        </SignInStatus>
      }
      links={<SignInFooter email={email} onHelp={setStatus} backTo="NewLogin" />}
    >
      <SignInActions text="LOGIN" onPress={() => navigate('SsoLogin', {email})}>
        <RRTCodeButton />
      </SignInActions>
      <Button kind="link" text="Login with password" onPress={onWantPassword} />
    </SignInFrame>
  );
}
