/*
 * Has a signed-in user enter a new PIN twice and optionally choose the biometric check, then
 * stores both choices and moves on. The pad is open only while digits are being entered and closes
 * itself after the last one. handleContinue first rejects a PIN that is incomplete, mismatched or
 * not allowed, then stores it, and only after that marks the setup as done. goOn picks the next
 * page from the store.
 */
import {useState} from 'react';
import {StyleSheet} from 'react-native';

import {setFirstPinSetup, setTouchIdEnabled} from '@/account/user/setters';
import {Logger, logFailure} from '@/core/logger';
import {changeFault} from '@/core/requests/changeFault';
import {dispatch, getState, navigate} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';
import {getPatientList} from '@/scenariomodel/emr/operations';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ModalTitle} from '@/ui/titles';
import {OutsideTouch} from '@/ui/Touchable';
import {useOnEntry} from '@/ui/useOnEntry';
import {useVisit} from '@/ui/useVisit';

import {refreshSensor} from '../biometricCheck';
import {storePin} from '../newPin';
import {isNoPin, NO_SUCH_PIN, PIN_LENGTH} from '../pin';
import {BiometricChoice} from './BiometricChoice';
import {HelpRequestLink} from './HelpRequestLink';
import {NewPinBoxes, useNewPin} from './NewPin';
import {PinPad} from './PinPad';
import {SignInActions} from './SignInActions';
import {SignInFrame} from './SignInFrame';
import {SignInStatus} from './SignInStatus';

interface SetAuthenticationProps {
  /**
   * When false, the header gets no back target.
   */
  showBackArrow?: boolean;
  email?: string;
}

/** A signed-in user without a PIN chooses one, and on some phones the finger or face beside it. */
export function SetAuthentication({showBackArrow = true, email}: SetAuthenticationProps) {
  const {pin, pinConfirm, enterPin, clearPin} = useNewPin();
  const [touchId, setTouchId] = useState(false);
  const [keyboardVisible, setKeyboardVisible] = useState(false);
  const [busy, setBusy] = useState(false);
  const [status, setStatus] = useState('');
  const {isShown} = useVisit();
  useOnEntry(refreshSensor);

  const openKeyboard = () => setKeyboardVisible(true);
  const closeKeyboard = () => setKeyboardVisible(false);
  const onDigit = (digit: string) => {
    enterPin(digit);
    // pinConfirm is still the value from before this digit. With a length of 4 it holds 3 digits
    // when the eighth is pressed, which is the moment to close the pad.
    if (pinConfirm.length >= PIN_LENGTH - 1) closeKeyboard();
  };

  const handleContinue = async () => {
    // The length is checked as well, since two rows without digits would match each other.
    if (pin.length < PIN_LENGTH || pin !== pinConfirm) {
      clearPin();
      Logger.logDebug('Pins do not match');
      return showDialog('Pins do Not Match', 'Pins must match to continue.');
    }
    // Asked once both rows agree, so the message is about the PIN itself and not about a typing
    // slip.
    if (isNoPin(pin)) {
      clearPin();
      return setStatus(NO_SUCH_PIN);
    }
    setBusy(true);
    setStatus('');
    // A tick counts only together with a usable sensor; without one, false is stored.
    dispatch(setTouchIdEnabled(touchId && hasSensor()));
    try {
      // Awaited so that a failed write leaves through the catch: the button is freed for another
      // try and the setup isn't marked as done.
      await storePin(pin);
    } catch (failure) {
      logFailure('Could not set pin', failure);
      setBusy(false);
      return setStatus(changeFault(failure, 'first PIN', 'Could not set pin. Please try again.'));
    }
    dispatch(setFirstPinSetup(true));
    // Storing takes time, and the user may have left meanwhile. The PIN then still counts, but the
    // page they are on stays.
    if (isShown()) goOn();
  };

  // OutsideTouch is the last child and so lies over the content while the pad is open: a tap there
  // closes the pad instead of pressing what is underneath.
  return (
    <SignInFrame
      withoutLogo
      signedIn
      header={
        <ModuleHeader moduleText="Set PIN/Biometric" backTarget={showBackArrow ? 'NewLogin' : undefined} />
      }
      links={!keyboardVisible && <HelpRequestLink email={email} onPress={() => undefined} />}
      pad={
        keyboardVisible && (
          <PinPad
            onDigit={onDigit}
            onClear={clearPin}
            last={{text: 'Close', icon: 'close', onPress: closeKeyboard}}
          />
        )
      }
    >
      <ModalTitle titleText="Set up Personal Identification Number (PIN)" />
      <NewPinBoxes pin={pin} pinConfirm={pinConfirm} onPress={openKeyboard} />
      <BiometricChoice chosen={touchId} onChange={setTouchId} />
      <SignInActions text="Set PIN" busy={busy} onPress={handleContinue} />
      <SignInStatus text={status} offline={status} />
      {keyboardVisible && <OutsideTouch onPress={closeKeyboard} style={StyleSheet.absoluteFill} />}
    </SignInFrame>
  );
}

/**
 * Reads the store when called, so it sees what refreshSensor has found by then. ERROR is one of
 * the two values that count as no sensor.
 */
function hasSensor(): boolean {
  const {TouchIdAvailable} = getState().user;
  return TouchIdAvailable !== '' && TouchIdAvailable !== 'ERROR';
}

/**
 * The licence page comes first if CurrentEULA isn't set, and then no patient list is requested.
 */
function goOn(): void {
  if (!getState().user.CurrentEULA) {
    navigate('Eula');
    return;
  }
  navigate('EventsMain');
  // Not awaited: the page opens first and the list follows.
  dispatch(getPatientList());
}
