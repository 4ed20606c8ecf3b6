import type {ReactNode, Ref} from 'react';
import {ScrollView, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {KeyboardRoom} from '@/platform/KeyboardRoom';

import {useMoreBelow} from './useMoreBelow';

interface ScrollPageProps {
  children: ReactNode;
  ref?: Ref<ScrollView>;
  /** Of the content. */
  style?: StyleProp<ViewStyle>;
}

/**
 * The scrolling part of a screen: fills it, and keeps the field in use above the on-screen keyboard. A soft edge says
 * that it goes on below.
 */
export function ScrollPage({children, ref, style}: ScrollPageProps) {
  const {isMore, handlers} = useMoreBelow();
  return (
    <KeyboardRoom>
      <ScrollView
        ref={ref}
        {...handlers}
        automaticallyAdjustKeyboardInsets
        keyboardShouldPersistTaps="handled" // a button works with the first tap, also while typing
        contentContainerStyle={[styles.content, style]}
      >
        {children}
      </ScrollView>
      {isMore && <View testID="MoreBelow" style={styles.edge} />}
    </KeyboardRoom>
  );
}

const styles = StyleSheet.create({
  content: {flexGrow: 1},
  edge: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 24,
    pointerEvents: 'none',
    boxShadow: 'inset 0 -18px 14px -12px rgba(31, 67, 87, 0.45)',
  },
});
