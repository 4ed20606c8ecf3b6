import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';

import {navigate} from '@/core/runtime';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {Colors, Metrics} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

export const CANNOT_CONNECT = 'Login connectivity issues. Try again.';
export const LOGIN_ERROR = 'We experienced a login error. Try again.';

interface SignInStatusProps {
  text: string;
  /** Takes the place of the text while the server can't be reached. */
  offline: ReactNode;
  /** What the user can do about the text. */
  children?: ReactNode;
}

/** The place on a sign-in screen that says what went wrong. */
export function SignInStatus({text, offline, children}: SignInStatusProps) {
  const isOffline = useSelector((state) => state.app.connected) === false;
  const shown = isOffline ? offline : text;
  return (
    <View role="alert" style={styles.place}>
      {typeof shown === 'string' ? shown !== '' && <StatusText>{shown}</StatusText> : shown}
      {!isOffline && children}
    </View>
  );
}

export function StatusText({children}: {children: ReactNode}) {
  return <Text style={styles.text}>{children}</Text>;
}

export function RegisterLink({email}: {email: string}) {
  return <Button kind="quiet" text="Register" onPress={() => navigate('StartRegistration', {email})} />;
}

const styles = StyleSheet.create({
  // room for a short text, so that the fields don't jump away from the finger when it comes
  place: {minHeight: Metrics.windowHeight < 641 ? 0 : 24, justifyContent: 'center'},
  text: {color: Colors.redBackground, fontSize: 17, lineHeight: 23, fontWeight: '600', textAlign: 'center'},
});
