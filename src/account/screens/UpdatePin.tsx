/*
 * Collects a new PIN twice from the on-screen pad and sends it by itself once the second entry is
 * full. An effect watches that entry and starts the change after a short delay. A failure empties
 * both entries for a fresh start; a success shows its message for a moment and returns to
 * Settings. While a request runs, the pad can be closed but the entry can't be cleared with its
 * clear key.
 */
import {useEffect, useEffectEvent, useState} from 'react';

import {Logger, logFailure} from '@/core/logger';
import {changeFault} from '@/core/requests/changeFault';
import {navigate} from '@/core/runtime';
import type {PageStack} from '@/settings/menu';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {ScreenTitle} from '@/ui/titles';
import {SettingsPage} from '@/ui/SettingsPage';
import {useVisit} from '@/ui/useVisit';

import {storePin} from '../newPin';
import {isNoPin, NO_SUCH_PIN, PIN_LENGTH, SHOW_LAST_DIGIT_MS} from '../pin';
import {NewPinBoxes, useNewPin} from './NewPin';
import {PinPad} from './PinPad';
import {SignInStatus} from './SignInStatus';

/** So long the news can be read before the menu comes back. */
const SHOW_SUCCESS_MS = 1200;

/** A signed-in user chooses another PIN. The eighth digit sends it. */
export function UpdatePin({pageStack}: {pageStack?: PageStack}) {
  const {pin, pinConfirm, enterPin, clearPin} = useNewPin();
  const [status, setStatus] = useState('');
  const [keyboardVisible, setKeyboardVisible] = useState(true);
  const [busy, setBusy] = useState(false);
  const [isDone, setDone] = useState(false);
  const {whileShown} = useVisit();

  // Emptying both entries also shortens pinConfirm, so the effect below waits until it is filled
  // anew.
  const fail = (text: string) => {
    setStatus(text);
    setBusy(false);
    clearPin();
  };
  // As an effect event it sees the pin and pinConfirm of the latest render, though the effect that
  // schedules it depends on pinConfirm alone.
  const handleChangePin = useEffectEvent(async () => {
    if (pin !== pinConfirm) return fail('ERROR PINs do not match.');
    // Tested after the comparison, so a PIN that isNoPin turns down is reported as such when both
    // entries agree, and as a mismatch when they don't.
    if (isNoPin(pin)) return fail(NO_SUCH_PIN);
    setStatus('');
    setBusy(true);
    try {
      await storePin(pin);
    } catch (failure) {
      logFailure('Could not update PIN', failure);
      return fail(changeFault(failure, 'PIN', 'ERROR Could not update PIN.'));
    }
    Logger.logInfo('Successfully updated PIN');
    setStatus('PIN has been updated successfully.');
    setDone(true);
    setBusy(false);
    // The emptied entries keep the effect from sending the same PIN a second time.
    clearPin();
    setKeyboardVisible(false);
    await whileShown(new Promise((resolve) => setTimeout(resolve, SHOW_SUCCESS_MS)));
    navigate('Settings');
  });
  useEffect(() => {
    // With PIN_LENGTH at 4, three digits in the second entry do nothing and the fourth starts the
    // timer.
    if (pinConfirm.length < PIN_LENGTH) return;
    const timer = setTimeout(handleChangePin, SHOW_LAST_DIGIT_MS);
    // Drops a waiting change when the entry is altered or the screen goes away, so a PIN cleared
    // during the delay isn't sent.
    return () => clearTimeout(timer);
  }, [pinConfirm]);

  return (
    <SettingsPage
      pageStack={pageStack}
      pad={
        keyboardVisible && (
          <PinPad
            onDigit={enterPin}
            onClear={() => !busy && clearPin()}
            last={
              busy // what is on its way can't be cancelled
                ? {text: 'Close', icon: 'close', onPress: () => setKeyboardVisible(false)}
                : {text: 'Cancel', icon: 'close', onPress: () => navigate('Settings')}
            }
          />
        )
      }
    >
      <ScreenTitle titleText="Update PIN" />
      <SignInStatus text={status} offline={status} isGood={isDone} />
      <NewPinBoxes pin={pin} pinConfirm={pinConfirm} onPress={() => setKeyboardVisible(true)} />
      {busy && <LoadingIndicator isButton text="UPDATING..." />}
    </SettingsPage>
  );
}
