import {useState} from 'react';

import {ModalTitle} from '@/ui/titles';

import {PIN_LENGTH} from '../pin';
import {PinBoxes} from './PinBoxes';

/** A new PIN is entered twice: digits fill one row and then the other, and are only taken back all at once. */
export function useNewPin() {
  const [digits, setDigits] = useState('');
  return {
    pin: digits.slice(0, PIN_LENGTH),
    pinConfirm: digits.slice(PIN_LENGTH),
    enterPin: (digit: string) => setDigits((entered) => (entered + digit).slice(0, 2 * PIN_LENGTH)),
    clearPin: () => setDigits(''),
  };
}

interface NewPinBoxesProps {
  pin: string;
  pinConfirm: string;
  onPress: () => void;
}

export function NewPinBoxes({pin, pinConfirm, onPress}: NewPinBoxesProps) {
  return (
    <>
      <PinBoxes label="Pin" filled={pin.length} onPress={onPress} />
      <ModalTitle titleText="Re-enter PIN" />
      <PinBoxes label="Pin again" filled={pinConfirm.length} onPress={onPress} />
    </>
  );
}
