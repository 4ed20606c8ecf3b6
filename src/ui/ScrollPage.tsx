import type {ReactNode, Ref} from 'react';
import {ScrollView, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';

import {KeyboardRoom} from '@/platform/KeyboardRoom';

interface ScrollPageProps {
  children: ReactNode;
  ref?: Ref<ScrollView>;
  /** Of the content. */
  style?: StyleProp<ViewStyle>;
}

/** The scrolling part of a screen: fills it, and keeps the field in use above the on-screen keyboard. */
export function ScrollPage({children, ref, style}: ScrollPageProps) {
  return (
    <KeyboardRoom>
      <ScrollView
        ref={ref}
        automaticallyAdjustKeyboardInsets
        keyboardShouldPersistTaps="handled" // a button works with the first tap, also while typing
        contentContainerStyle={[styles.content, style]}
      >
        {children}
      </ScrollView>
    </KeyboardRoom>
  );
}

const styles = StyleSheet.create({content: {flexGrow: 1}});
