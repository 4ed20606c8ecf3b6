import {useState} from 'react';
import {StyleSheet} from 'react-native';

import {setFirstPinSetup, setTouchIdEnabled} from '@/account/user/setters';
import {Logger, logFailure} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {dispatch, getState, navigate} from '@/core/runtime';
import {encryptedSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {showDialog} from '@/platform/dialogs';
import {getPatientList} from '@/scenariomodel/emr/operations';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ModalTitle} from '@/ui/titles';
import {OutsideTouch} from '@/ui/Touchable';
import {useOnEntry} from '@/ui/useOnEntry';
import {useVisit} from '@/ui/useVisit';

import {refreshSensor} from '../biometricCheck';
import {PIN_LENGTH} from '../pin';
import {BiometricChoice} from './BiometricChoice';
import {HelpRequestLink} from './HelpRequestLink';
import {PinBoxes} from './PinBoxes';
import {PinPad} from './PinPad';
import {SignInActions} from './SignInActions';
import {SignInFrame} from './SignInFrame';
import {SignInStatus} from './SignInStatus';

interface SetAuthenticationProps {
  showBackArrow?: boolean;
  email?: string;
}

/** A signed-in user without a PIN chooses one, and on some phones the finger or face beside it. */
export function SetAuthentication({showBackArrow = true, email}: SetAuthenticationProps) {
  /** Both rows: the PIN, and the PIN again. */
  const [digits, setDigits] = useState('');
  const [touchId, setTouchId] = useState(false);
  const [keyboardVisible, setKeyboardVisible] = useState(false);
  const [busy, setBusy] = useState(false);
  const [status, setStatus] = useState('');
  const {isShown} = useVisit();
  useOnEntry(refreshSensor);

  const pin = digits.slice(0, PIN_LENGTH);
  const pinConfirm = digits.slice(PIN_LENGTH);

  const openKeyboard = () => setKeyboardVisible(true);
  const closeKeyboard = () => setKeyboardVisible(false);
  const enterPin = (digit: string) => {
    setDigits((typed) => (typed + digit).slice(0, 2 * PIN_LENGTH));
    if (digits.length >= 2 * PIN_LENGTH - 1) closeKeyboard();
  };

  const handleContinue = async () => {
    if (pin.length < PIN_LENGTH || pin !== pinConfirm) {
      setDigits('');
      Logger.logDebug('Pins do not match');
      return showDialog('Pins do Not Match', 'Pins must match to continue.');
    }
    setBusy(true);
    setStatus('');
    dispatch(setTouchIdEnabled(touchId && hasSensor()));
    if (await storePin(pin)) {
      if (isShown()) goOn();
    } else {
      setBusy(false);
      setStatus('Could not set pin. Please try again.');
    }
  };

  return (
    <SignInFrame
      withoutLogo
      header={
        <ModuleHeader moduleText="Set PIN/Biometric" backTarget={showBackArrow ? 'NewLogin' : undefined} />
      }
      links={!keyboardVisible && <HelpRequestLink email={email} onPress={() => undefined} />}
      pad={
        keyboardVisible && (
          <PinPad
            onDigit={enterPin}
            onClear={() => setDigits('')}
            last={{text: 'Close', icon: 'close', onPress: closeKeyboard}}
          />
        )
      }
    >
      <ModalTitle titleText="Set up Personal Identification Number (PIN)" />
      <PinBoxes label="Pin" filled={pin.length} onPress={openKeyboard} />
      <ModalTitle titleText="Re-enter PIN" />
      <PinBoxes label="Pin again" filled={pinConfirm.length} onPress={openKeyboard} />
      <BiometricChoice chosen={touchId} onChange={setTouchId} />
      <SignInActions text="Set PIN" busy={busy} onPress={handleContinue} />
      <SignInStatus text={status} offline={status} />
      {keyboardVisible && <OutsideTouch onPress={closeKeyboard} style={StyleSheet.absoluteFill} />}
    </SignInFrame>
  );
}

function hasSensor(): boolean {
  const {TouchIdAvailable} = getState().user;
  return TouchIdAvailable !== '' && TouchIdAvailable !== 'ERROR';
}

/** On the server, which keeps it as a number, and then on the phone, whichever screen shows by then. */
async function storePin(pin: string): Promise<boolean> {
  try {
    const result = await UserApi.setPin(Number(pin)).promise;
    if (!result.ok) throw result;
  } catch (failure) {
    logFailure('Could not set pin', failure);
    return false;
  }
  dispatch(setFirstPinSetup(true));
  encryptedSet(StorageKeys.USER_PIN, pin).catch((error) => logFailure('Could not store the pin', error));
  return true;
}

function goOn(): void {
  if (!getState().user.CurrentEULA) {
    navigate('Eula');
    return;
  }
  navigate('EventsMain');
  dispatch(getPatientList());
}
