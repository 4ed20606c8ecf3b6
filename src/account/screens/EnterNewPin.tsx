/*
 * Lays out the page for a new PIN: two rows of boxes, a keypad that fills them and a biometric
 * switch that can't be turned. The digits live in useNewPin, which the pad writes to and the boxes
 * read from. The button at the end moves on without looking at them.
 */
import {useState} from 'react';

import {navigate} from '@/core/runtime';
import {FullButton} from '@/ui/FullButton';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ModalTitle} from '@/ui/titles';

import {BiometricSwitch, TOUCH_ID_MISSING} from './BiometricChoice';
import {NewPinBoxes, useNewPin} from './NewPin';
import {PinPad} from './PinPad';
import {SignInFrame} from './SignInFrame';

/** Shows how a PIN is set up, and stores none. */
export function EnterNewPin() {
  const {pin, pinConfirm, enterPin, clearPin} = useNewPin();
  // A press on the boxes opens the pad and its Close key hides it. The digits are kept outside the
  // pad, so they are still there when it opens again.
  const [keyboardVisible, setKeyboardVisible] = useState(false);
  return (
    <SignInFrame
      withoutLogo
      header={<ModuleHeader moduleText="Set PIN/Biometric" />}
      pad={
        keyboardVisible && (
          <PinPad
            onDigit={enterPin}
            onClear={clearPin}
            last={{text: 'Close', icon: 'close', onPress: () => setKeyboardVisible(false)}}
          />
        )
      }
    >
      <ModalTitle titleText="Set up Personal Identification Number (PIN)" />
      <NewPinBoxes pin={pin} pinConfirm={pinConfirm} onPress={() => setKeyboardVisible(true)} />
      <BiometricSwitch disabled sensor="Touch ID" notes={[TOUCH_ID_MISSING]} />
      <FullButton text="Set PIN" onPress={() => navigate('NewPinLogin')} />
    </SignInFrame>
  );
}
