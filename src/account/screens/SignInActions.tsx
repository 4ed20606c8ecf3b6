import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';

import {Button} from '@/ui/Button';
import {LoadingIndicator} from '@/ui/LoadingIndicator';

interface SignInActionsProps {
  text: string;
  busy?: boolean;
  onPress: () => unknown;
  /** A second button at the right: the way into a code. */
  children?: ReactNode;
}

/** The button that signs in; while it is at work nobody can press it again. */
export function SignInActions({text, busy, onPress, children}: SignInActionsProps) {
  return (
    <View style={styles.row}>
      <View style={styles.main}>
        {busy ? <LoadingIndicator isButton /> : <Button text={text} onPress={onPress} />}
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', gap: 12, alignItems: 'center'},
  main: {flex: 1},
});
