/*
 * Leads through a sign-in in steps on one sheet: the e-mail is looked up with checkEntity, and the
 * answer decides between the hospital's page and a password field. The state page, when set, takes
 * the place of the whole form; otherwise asksPassword decides what the form shows and what its
 * button does. Both ways end in the same useSignIn, whose accepted result goes to applySignIn.
 * Closing the sheet returns it to the e-mail step. While hidden, the contents are kept and merely
 * not displayed.
 */
import {useRef, useState} from 'react';
import {View} from 'react-native';

import {applySignIn} from '@/account/user/login';
import {setSsoLogin} from '@/core/app/setters';
import {dispatch, getState} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Icon} from '@/ui/icons/Icon';
import {Layer} from '@/ui/Layer';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {ScrollPage} from '@/ui/ScrollPage';
import type {TextInputHandle} from '@/ui/TextInput';
import {ApplicationStyles, Colors, Metrics, Space} from '@/ui/theme';
import {TickRow} from '@/ui/TickRow';
import {OutsideTouch, Touchable} from '@/ui/Touchable';
import {useLowWindow} from '@/ui/useLowWindow';
import {useSelector} from '@/ui/useSelector';

import {offerPasswordReset} from '../resetPassword';
import {savedEmail} from '../savedSignIns';
import {checkEntity, keepSignInWay, type SignOnPage} from '../singleSignOn';
import {EmailField, PasswordField} from './fields';
import {HospitalSignIn} from './HospitalSignIn';
import {RRTCodeButton} from './RRTCodeButton';
import {SignInActions} from './SignInActions';
import {SignInFooter} from './SignInFooter';
import {CANNOT_CONNECT, RegisterLink, SignInStatus} from './SignInStatus';
import {SignOnPageLink} from './SignOnPageLink';
import {useSignIn} from './useSignIn';

interface WelcomeLoginProps {
  /**
   * Seeds the field at the first render; a later change of this prop doesn't replace what has been
   * typed.
   */
  email?: string;
  statusMessage?: string;
  /** Hidden, it still goes on with a sign-in that was sent. */
  visible: boolean;
  /**
   * Called through closeModal by the chevron, by the back action and by a touch above the sheet,
   * so the steps are reset in all three cases.
   */
  onClose: () => void;
}

/** The sheet over the welcome cards: first the e-mail, then whatever the hospital of that address asks for. */
export function WelcomeLogin({email: given, statusMessage, visible, onClose}: WelcomeLoginProps) {
  const firstLaunch = useSelector((state) => state.app.firstLaunch);
  const [email, setEmail] = useState(() => given || savedEmail(getState().app));
  const [password, setPassword] = useState('');
  const [rememberMe, setRememberMe] = useState(true);
  const [asksPassword, setAsksPassword] = useState(false);
  // Set by the lookup on "Proceed" or by SignOnPageLink beside the password. It outranks
  // asksPassword, which may still be true when the link finds a page.
  const [page, setPage] = useState<SignOnPage>();
  const [report, setReport] = useState('');
  const isLow = useLowWindow();
  const passwordField = useRef<TextInputHandle>(null);

  const signingIn = useSignIn({
    // The address in the server's answer is preferred to the one in user, and the state of the
    // "Remember Me" tick goes along with it.
    accept: (result, user, isShown) =>
      dispatch(applySignIn(result.data?.email || user.email, result, {rememberMe, isShown})),
    newSession: true,
    // Empties the password after a declined sign-in, while the e-mail stays for the next try.
    onDecline: () => setPassword(''),
    firstStatus: statusMessage,
  });
  const {busy, status, mayRegister, setStatus, signIn, whileShown} = signingIn;
  const submit = () => signIn({email, password});

  // Three outcomes: a page replaces the form, a password answer opens the password field, and an
  // unknown answer opens that field too.
  const checkForSSO = async () => {
    setStatus('');
    const check = await whileShown(checkEntity(email));
    if (check.way === 'page') {
      setPage(check.page);
      keepSignInWay(true);
      return;
    }
    if (check.way === 'password') return askForPassword();
    // Without a clear answer the user can still try a password. Unlike the password answer, this
    // one doesn't go through keepSignInWay; it sets the ssoLogin flag in the store.
    setAsksPassword(true);
    dispatch(setSsoLogin(false));
  };
  const askForPassword = () => {
    // Needed when HospitalSignIn calls this: as long as page is set, the form with the password
    // field isn't rendered.
    setPage(undefined);
    setAsksPassword(true);
    keepSignInWay(false);
  };

  /** Opened again it asks for the e-mail first: it may be another one, or the server is there now. */
  const closeModal = () => {
    // Only the step is reset. The e-mail, the password and the "Remember Me" tick keep their
    // values for the next opening.
    setAsksPassword(false);
    setPage(undefined);
    onClose();
  };

  // Rendered in one of two places: fixed below the scrolling form, or as its last item in a low
  // window, where the height is needed for the fields.
  const links = <SignInFooter email={email} onHelp={setReport} backTo="NewLogin" />;
  // Hiding goes through display "none" on the window, so the sign-in state isn't thrown away by
  // this component and a request under way can finish. While asksPassword is false, the main
  // button gets no busy value, because the lookup it starts isn't covered by the busy flag of
  // useSignIn.
  return (
    <Layer title="Login" isOpen={visible} onBack={closeModal}>
      <View style={[styles.window, !visible && styles.hidden]}>
        {!isLow && <OutsideTouch style={styles.above} onPress={closeModal} />}
        <View style={[styles.sheet, ApplicationStyles.shadow]}>
          <Touchable aria-label="Close" testID="closeLogin" style={styles.close} onPress={closeModal}>
            <Icon name="chevron-down" size={30} color={Colors.mediumGrey} />
          </Touchable>
          <ScrollPage style={[ScreenStyles.wrapper, styles.form]}>
            <SignInStatus text={status || report} offline={CANNOT_CONNECT}>
              {mayRegister && <RegisterLink email={email} />}
            </SignInStatus>
            {page ? (
              <HospitalSignIn page={page} email={email} signingIn={signingIn} onPassword={askForPassword} />
            ) : (
              <>
                <EmailField
                  value={email}
                  onChange={setEmail}
                  returnKey={asksPassword ? 'next' : 'go'}
                  onSubmit={asksPassword ? () => passwordField.current?.focus() : checkForSSO}
                />
                {asksPassword && (
                  <PasswordField
                    ref={passwordField}
                    value={password}
                    onChange={setPassword}
                    onSubmit={submit}
                    autoFocus={email !== ''}
                  />
                )}
                <View style={styles.row}>
                  <TickRow
                    text="Remember Me"
                    ticked={rememberMe}
                    onPress={() => setRememberMe(!rememberMe)}
                  />
                  {asksPassword && (
                    <Button
                      kind="link"
                      text="Forgot Password"
                      onPress={() => offerPasswordReset('NewWelcome')}
                    />
                  )}
                </View>
                <SignInActions
                  text={asksPassword ? 'Login' : 'Proceed'}
                  busy={asksPassword ? busy : undefined}
                  onPress={asksPassword ? submit : checkForSSO}
                />
                {asksPassword && <SignOnPageLink email={email} signingIn={signingIn} onFound={setPage} />}
              </>
            )}
            {!firstLaunch && <RRTCodeButton />}
            {isLow && links}
          </ScrollPage>
          {!isLow && links}
        </View>
      </View>
    </Layer>
  );
}

/**
 * The area above and the sheet share the height 1 to 5: of 600 points, 100 stay free to touch for
 * closing and 500 go to the sheet. In a low window the upper area isn't rendered and the sheet
 * takes it all.
 */
const styles = createStyles({
  window: {flex: 1},
  hidden: {display: 'none'},
  above: {flex: 1},
  sheet: {flex: 5, borderTopLeftRadius: 16, borderTopRightRadius: 16, backgroundColor: Colors.background},
  close: {height: Metrics.touchTarget, alignItems: 'center', justifyContent: 'center'},
  row: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between'},
  form: {gap: Space.m, paddingBottom: Space.l},
});
