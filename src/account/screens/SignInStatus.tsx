import type {ReactNode} from 'react';
import {View} from 'react-native';

import {navigate} from '@/core/runtime';
import {createStyles, enlarged} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {StatusText} from '@/ui/StatusText';
import {Space, Type} from '@/ui/theme';
import {useLowWindow} from '@/ui/useLowWindow';
import {useSelector} from '@/ui/useSelector';

export const CANNOT_CONNECT = 'Login connectivity issues. Try again.';
export const LOGIN_ERROR = 'We experienced a login error. Try again.';

interface SignInStatusProps {
  text: string;
  /** Takes the place of the text while the server can't be reached. */
  offline: ReactNode;
  /** For which room is kept. */
  lines?: number;
  /** The text tells of a success. */
  isGood?: boolean;
  /** What the user can do about the text. */
  children?: ReactNode;
}

/** The place on a sign-in screen that says what went wrong. Nothing jumps away from the finger when that comes. */
export function SignInStatus({text, offline, lines = 2, isGood, children}: SignInStatusProps) {
  const isOffline = useSelector((state) => state.app.connected) === false;
  const isLow = useLowWindow();
  const shown = isOffline ? offline : text;
  return (
    <View
      role="alert"
      style={[styles.place, {minHeight: enlarged(lines * Type.body.lineHeight)}, isLow && styles.sideways]}
    >
      {typeof shown === 'string' ? shown !== '' && <StatusText isGood={isGood}>{shown}</StatusText> : shown}
      {!isOffline && children}
    </View>
  );
}

export function RegisterLink({email}: {email: string}) {
  return <Button kind="link" text="Register" onPress={() => navigate('StartRegistration', {email})} />;
}

const styles = createStyles({
  place: {justifyContent: 'flex-end'},
  // the height is for the fields: three short lines, and beside them what can be done
  sideways: {
    minHeight: 3 * Type.note.lineHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space.m,
  },
});
