/*
 * Checks and sends a new password for the signed-in user. The three fields share one state object;
 * a fault found on the phone is shown at once and nothing is sent. While a request runs, a second
 * one can't start and cancelling isn't offered. A success empties the fields, a failure leaves
 * them as typed, so the user can correct them.
 */
import {useRef, useState} from 'react';

import {Logger, logFailure} from '@/core/logger';
import type {RequestResult} from '@/core/queue';
import {changeFault} from '@/core/requests/changeFault';
import {UserApi} from '@/core/requests/users';
import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Labelled} from '@/ui/Labelled';
import {PasswordField} from '@/ui/PasswordField';
import {Text} from '@/ui/Text';
import type {TextInputHandle} from '@/ui/TextInput';
import {Colors, Type} from '@/ui/theme';
import {useVisit} from '@/ui/useVisit';

import {FormButtons} from '../FormButtons';
import {FormPage} from '../FormPage';
import type {PageStack} from '../menu';
import {NOTHING_TYPED, passwordFault, refusalText} from '../password';
import type {Status} from '../StatusLine';

/** The signed-in user chooses another password. */
export function UpdatePassword({pageStack}: {pageStack?: PageStack}) {
  // Has the keys current, chosen and again, one for each field. The button stays disabled as long
  // as one of them is empty.
  const [typed, setTyped] = useState(NOTHING_TYPED);
  const [status, setStatus] = useState<Status>();
  const [updating, setUpdating] = useState(false);
  // These two refs let the keyboard's key lead from the current password to the new one, and from
  // there to its confirmation, where it submits.
  const newField = useRef<TextInputHandle>(null);
  const confirmField = useRef<TextInputHandle>(null);
  const {whileShown} = useVisit();

  const handleChangePassword = async () => {
    // the keyboard's key would send the old password once more, which by then is the wrong one
    if (updating) return;
    // The keyboard's key gets here even when the button is disabled, so this check can't rely on
    // the fields being filled.
    const fault = passwordFault(typed);
    if (fault) {
      Logger.logDebug(fault.log);
      return setStatus({text: fault.text});
    }
    setUpdating(true);
    try {
      // Only the current and the chosen password are sent. The repeated one serves the check
      // above.
      await whileShown(UserApi.updatePassword(typed.current, typed.chosen).promise);
      Logger.logInfo('Successfully updated user Password');
      setStatus({text: 'Password has been updated successfully.', isGood: true});
      // Empties the fields, which also disables the button until a password is typed again.
      setTyped(NOTHING_TYPED);
    } catch (failure) {
      logFailure('Could not update password', failure);
      setStatus({text: changeFault(failure, 'password', refusalText(failure as RequestResult))});
    }
    // Reached after success and failure alike, since the catch block doesn't return.
    setUpdating(false);
  };

  // Gives a field its value and its change handler. The name is a key of typed, so a misspelt one
  // doesn't compile.
  const field = (name: keyof typeof typed) => ({
    value: typed[name],
    // Builds on the latest state, not on that of the last render, so two changes in quick
    // succession don't undo each other.
    onChange: (text: string) => setTyped((before) => ({...before, [name]: text})),
  });
  return (
    <FormPage title="Update Password" status={status} pageStack={pageStack}>
      <Labelled label="Current Password">
        <PasswordField
          {...field('current')}
          autoFocus
          placeholder="Enter Current Password"
          returnKey="next"
          onSubmit={() => newField.current?.focus()}
        />
      </Labelled>
      <Labelled label="New Password">
        <PasswordField
          {...field('chosen')}
          ref={newField}
          isNew
          placeholder="Enter New Password"
          returnKey="next"
          onSubmit={() => confirmField.current?.focus()}
        />
      </Labelled>
      <PasswordField
        {...field('again')}
        ref={confirmField}
        isNew
        placeholder="Confirm New Password"
        onSubmit={handleChangePassword}
      />
      <FormButtons
        text="Update Password"
        disabled={Object.values(typed).includes('')}
        busy={updating}
        busyText="UPDATING..."
        onPress={handleChangePassword}
        onCancel={updating ? undefined : () => navigate('Settings', {pageStack})}
      />
      <Text style={styles.note}>Password must be at least 8 characters</Text>
    </FormPage>
  );
}

const styles = createStyles({note: {...Type.note, color: Colors.mediumGrey}});
