/*
 * Signs the current user in again after the session has ended, by password, by biometrics or on
 * the hospital's page, and then goes back to the work. All three share the one useSignIn state, so
 * they report in the same status line. An accepted result is dispatched first and navigation
 * follows. During a code the links for switching user and for a forgotten password are left out. A
 * new code can be started without signing in, unless one already leads the display.
 */
import {useState} from 'react';

import {tokenExpiredLogin} from '@/account/user/login';
import {codeOnDisplay} from '@/core/codeHere';
import {dispatch, getState, navigate} from '@/core/runtime';
import {CareScenarioIds, noPatient} from '@/scenariomodel/constants';
import {create} from '@/scenariomodel/scenario/lifecycle';
import {HeaderBar} from '@/ui/HeaderBar';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {offerPasswordReset} from '../resetPassword';
import {withoutHints} from '../signInErrors';
import {maySwitchUser} from '../unsavedWarning';
import {wayBack} from '../wayBack';
import {BiometricButton} from './BiometricButton';
import {EmailField, PasswordField} from './fields';
import {LinkRow} from './LinkRow';
import {HospitalSignIn} from './HospitalSignIn';
import {FlashButton} from './RRTCodeButton';
import {SignInActions} from './SignInActions';
import {SignInFrame} from './SignInFrame';
import {LOGIN_ERROR, SignInStatus} from './SignInStatus';
import {useBiometricSignIn} from './useBiometricSignIn';
import {useSignIn} from './useSignIn';

/**
 * Both props matter when the screen is left: nextPage replaces the computed way back, and
 * deleteOutcome is passed on to wayBack.
 */
interface TokenExpiredLoginProps {
  /** Where to go on to, in place of the screen that was left. */
  nextPage?: () => unknown;
  /** Set by the screen that was just recording the outcome of a code: it starts over. */
  deleteOutcome?: boolean;
}

/** The session has ended while somebody works. The same user signs in and goes on where the work was. */
export function TokenExpiredLogin({nextPage, deleteOutcome}: TokenExpiredLoginProps) {
  const connected = useSelector((state) => state.app.connected);
  const isCode = useSelector((state) => state.scenario.typeId === CareScenarioIds.CODEBLUEID);
  const leads = useSelector((state) => codeOnDisplay(state) === 'leading');
  const onPage = useSelector((state) => state.app.ssoLogin) === true;
  const [hasPassword, setHasPassword] = useState(false);
  // The store says whether the hospital's page is in use; hasPassword overrides that for as long
  // as this screen is mounted and isn't written back to the store.
  const usesPage = onPage && !hasPassword;
  // Read once at mount. The e-mail field gets no onChange, so it can't be edited by typing;
  // setEmail is handed to the biometric sign-in.
  const [email, setEmail] = useState(() => getState().user.CurrentUser);
  const [password, setPassword] = useState('');

  // Also the target of the header's back button, so going back without a sign-in leads to the same
  // place as a successful one.
  const doNavigate = () => {
    if (nextPage) return nextPage();
    const {lastRoute, navArray} = getState().app;
    const {route, inputs} = wayBack(lastRoute, navArray, deleteOutcome);
    return navigate(route, inputs);
  };
  const signingIn = useSignIn({
    // The new session is stored even if the user has left this screen meanwhile. Navigation
    // depends on isShown, since it would otherwise pull the user away from wherever they are by
    // then.
    accept: (result, user, isShown) => {
      dispatch(tokenExpiredLogin(user.email, result));
      if (isShown) doNavigate();
    },
    sameUser: true,
  });
  const {busy, status, setStatus, signIn, whileShown} = signingIn;
  const submit = () => signIn({email, password});
  const biometric = useBiometricSignIn({email, password, setEmail, setStatus, signIn, whileShown});
  useOnEntry(biometric.prepare);

  // Falsy while there is no connection, so the button vanishes in both layouts: beside the
  // password field, or above the hospital's page with its name.
  const finger = connected && <BiometricButton named={usesPage} onPress={() => biometric.ask()} />;
  // Shown in one of two places: in the footer when the hospital's page is used, otherwise beside
  // the LOGIN button.
  const codeBlue = !leads && <FlashButton text="Code Blue" onPress={startCode} alone={usesPage} />;
  return (
    <SignInFrame
      name="Login"
      status={<SignInStatus text={isCode ? withoutHints(status) : status} offline={LOGIN_ERROR} />}
      header={<HeaderBar backTarget={doNavigate} hideNotificationIcon />}
      footer={usesPage && codeBlue}
      links={
        !isCode && (
          <LinkRow
            links={[
              {text: 'Switch User', onPress: () => switchUser(() => setPassword(''))},
              ...(usesPage ? [] : [FORGOT_PASSWORD]),
            ]}
          />
        )
      }
    >
      <EmailField value={email} />
      {usesPage ? (
        <>
          {finger}
          <HospitalSignIn email={email} signingIn={signingIn} onPassword={() => setHasPassword(true)} />
        </>
      ) : (
        <>
          <PasswordField value={password} onChange={setPassword} onSubmit={submit} right={finger} />
          <SignInActions text="LOGIN" busy={busy} onPress={submit}>
            {codeBlue}
          </SignInActions>
        </>
      )}
    </SignInFrame>
  );
}

/**
 * Joins the links in the password layout; with the hospital's page there is no password here to
 * reset.
 */
const FORGOT_PASSWORD = {text: 'Forgot Password', onPress: () => offerPasswordReset('TokenExpiredLogin')};

/** The server hears of it after the sign-in. */
function startCode(): void {
  // The user in the store outlives the session, so the code has an owner before anybody signs in
  // again.
  const {UserId} = getState().user;
  dispatch(create({typeId: CareScenarioIds.CODEBLUEID, ownerId: UserId, patient: noPatient}));
  navigate('CBPathway');
}

/**
 * If the user decides to stay, onCancel runs instead of the navigation; here it empties the
 * password field.
 */
async function switchUser(onCancel: () => void): Promise<void> {
  if (await maySwitchUser()) navigate('NewLogin');
  else onCancel();
}
