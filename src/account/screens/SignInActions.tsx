import type {ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Space} from '@/ui/theme';

interface SignInActionsProps {
  text: string;
  busy?: boolean;
  onPress: () => unknown;
  /** A second button at the right: the way into a code. */
  children?: ReactNode;
}

/** The button that signs in; while it is at work nobody can press it again. */
export function SignInActions({children, ...main}: SignInActionsProps) {
  return (
    <View style={styles.row}>
      <Button {...main} style={styles.main} />
      {children}
    </View>
  );
}

const styles = createStyles({
  row: {flexDirection: 'row', gap: Space.m, alignItems: 'center'},
  main: {flex: 1},
});
