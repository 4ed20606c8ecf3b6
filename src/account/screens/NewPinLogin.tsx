/*
 * Unlocks the app by PIN, or by finger or face, for the previous user. On entry three jobs start
 * side by side: asking whether unlocking is possible at all, refreshing the sensor and prompting
 * for the person. Digits gather in entry; once it is full, a timer hands it to checkPin, which
 * submits it, shows the answer's status and empties the boxes. The lock after failed attempts is
 * read from the store.
 */
import {useEffect, useEffectEvent, useState} from 'react';
import {View} from 'react-native';

import {startQuickCode} from '@/account/user/quickLaunch';
import {canUnlock, pinLogin, submitPin} from '@/account/user/unlock';
import {dispatch, getState, navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';
import {useVisit} from '@/ui/useVisit';

import {recognisesUser, refreshSensor} from '../biometricCheck';
import {isPinLocked, PIN_LENGTH, PIN_LOCKED_ON_OPENING, SHOW_LAST_DIGIT_MS} from '../pin';
import {BiometricButton} from './BiometricButton';
import {PinBoxes} from './PinBoxes';
import {PinPad} from './PinPad';
import {SignInFooter} from './SignInFooter';
import {SignInFrame} from './SignInFrame';
import {LOGIN_ERROR, SignInStatus} from './SignInStatus';

/**
 * Reads the store at the moment of the call, for the first status and the prompt; `locked` below
 * is the subscribed twin that redraws the screen.
 */
const isLocked = () => isPinLocked(getState().user.FailedPinAttempts);

/** Opens the app again for whoever used it last. No server is asked. `goOn`: where the user was about to go. */
export function NewPinLogin({goOn}: {goOn?: () => void}) {
  const email = useSelector((state) => state.app.previousUser);
  const onPage = useSelector((state) => state.app.ssoLogin) === true;
  const locked = useSelector((state) => isPinLocked(state.user.FailedPinAttempts));
  const [entry, setEntry] = useState('');
  const [status, setStatus] = useState(() => (isLocked() ? PIN_LOCKED_ON_OPENING : ''));
  const {whileShown} = useVisit();

  // The lock is checked here as well as at the button, since the call on entry doesn't come
  // through the button.
  const askForPerson = async () => {
    if (isLocked()) return;
    if (await whileShown(recognisesUser('continue'))) await dispatch(pinLogin(goOn));
  };
  // The address goes along to the sign-in page here, whereas Switch User passes none.
  const askForPassword = async () => {
    if (!(await whileShown(dispatch(canUnlock())))) navigate(onPage ? 'SsoLogin' : 'NewLogin', {email});
  };
  useOnEntry(() => {
    void askForPassword();
    void refreshSensor();
    void askForPerson();
  });

  // Builds on the latest value, so quick taps don't overwrite each other. With a length of 4, a
  // fifth digit after 1234 leaves 1234; the unchanged string doesn't restart the timer.
  const enterPin = (digit: string) => setEntry((typed) => (typed + digit).slice(0, PIN_LENGTH));
  const checkPin = useEffectEvent(async () => {
    // A rejected submit is turned into an ordinary answer. Without that, the full entry would stay
    // and further digits would be cut off until Clear is pressed.
    const unreadable = () => ({status: LOGIN_ERROR});
    const answer = await whileShown(dispatch(submitPin(entry, goOn)).catch(unreadable));
    setStatus(answer.status);
    setEntry('');
  });
  useEffect(() => {
    if (entry.length < PIN_LENGTH) return;
    // The pause lets the last box be seen filled. Pressing Clear within it changes entry, and the
    // cleanup then cancels the check; leaving the screen does the same.
    const timer = setTimeout(checkPin, SHOW_LAST_DIGIT_MS);
    return () => clearTimeout(timer);
  }, [entry]);

  return (
    <SignInFrame
      name="Login with PIN"
      status={<SignInStatus text={status} offline={status} />}
      pad={
        <View>
          <View style={[ScreenStyles.wrapper, styles.bar]}>
            <Button
              kind="link"
              text="Switch User"
              onPress={() => navigate(onPage ? 'SsoLogin' : 'NewLogin')}
            />
            {!locked && <BiometricButton named onPress={askForPerson} />}
          </View>
          <PinPad
            onDigit={enterPin}
            onClear={() => setEntry('')}
            last={{text: 'RRT CODE', icon: 'flash', onPress: () => dispatch(startQuickCode())}}
          />
        </View>
      }
    >
      {locked && <Button text="LOGIN" onPress={() => navigate('NewLogin', {email})} />}
      <Text style={styles.name}>
        Enter Pin for <Text style={styles.bold}>{email}</Text>
      </Text>
      <PinBoxes filled={entry.length} label="Pin" />
      <SignInFooter
        email={email}
        onHelp={setStatus}
        backTo="NewPinLogin"
        links={[{text: 'Forgot Pin', onPress: () => navigate('NewLogin')}]}
      />
    </SignInFrame>
  );
}

const styles = createStyles({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  name: {...Type.body, textAlign: 'center', color: Colors.navigationBackground},
  bold: {fontWeight: '700'},
});
