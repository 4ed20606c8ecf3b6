/*
 * Offers to sign out, but asks first. A press picks one of two dialogs, depending on whether the
 * session has expired, and the sign-out starts from the "Sign Out" choice in either of them. Both
 * dialogs share the same way back.
 */
import {getState, operations} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Icon} from '@/ui/icons/Icon';
import {Colors, Space} from '@/ui/theme';

export function SignOutButton() {
  return (
    <Button
      text="SIGN OUT"
      kind="quiet"
      icon={<Icon name="log-out-outline" size={24} color={Colors.blueBase} />}
      onPress={askToSignOut}
      style={styles.button}
    />
  );
}

/** With an expired session nothing that waits can be sent before the next sign-in. */
function askToSignOut(): void {
  // Read at the moment of the press, not while rendering, so a session that expired while the
  // button was on the screen still gets the warning.
  if (getState().app.tokenExpired) {
    // Here `logout` gets `true`, unlike in the ordinary case below. Keep the two calls apart when
    // changing the dialogs.
    showDialog(
      'Unsaved Data Warning',
      'What has not been saved yet waits on this phone until you log in here again. To save it now, login via the session expired banner before logging out.',
      [{text: 'Sign Out', style: 'destructive', onPress: () => operations().logout(true)}, cancel],
    );
  } else {
    showDialog('Confirm Sign Out', 'Are you sure you want to sign out?', [
      {text: 'Sign Out', onPress: () => operations().logout()},
      cancel,
    ]);
  }
}

/**
 * Stands below the function that uses it, which works because that function runs on a press, long
 * after the module has loaded. `as const` keeps the style as the literal 'cancel' instead of
 * widening it to string. Without an `onPress`, choosing it calls nothing here.
 */
const cancel = {text: 'Cancel', style: 'cancel'} as const;

const styles = createStyles({button: {marginTop: Space.xl}});
