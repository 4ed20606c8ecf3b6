import type {ReactNode} from 'react';
import {View} from 'react-native';

import {useKeyboardShown} from '@/platform/keyboard';
import {createStyles} from '@/platform/sizes';

/**
 * For tabs at the lower edge. They keep their place while the on-screen keyboard lies over them: an iPhone measures
 * what a page loses to the keyboard only once, and would leave the end of a page that grew afterwards out of reach.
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
