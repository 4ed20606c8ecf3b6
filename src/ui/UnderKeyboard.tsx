import type {ReactNode} from 'react';
import {View} from 'react-native';

import {useKeyboardShown} from '@/platform/keyboard';
import {createStyles} from '@/platform/sizes';

/**
 * For tabs at the bottom. They stay in place, and the on-screen keyboard covers them. An iPhone measures only once how
 * much of a page the keyboard covers. If the page grew after that, its end would be out of reach.
 */
export function UnderKeyboard({children}: {children: ReactNode}) {
  const isCovered = useKeyboardShown();
  return (
    <View aria-hidden={isCovered} style={isCovered && styles.covered}>
      {children}
    </View>
  );
}

const styles = createStyles({covered: {opacity: 0, pointerEvents: 'none'}});
