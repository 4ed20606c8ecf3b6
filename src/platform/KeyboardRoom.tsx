import type {ReactNode} from 'react';
import {KeyboardAvoidingView, Platform, StyleSheet, View} from 'react-native';

/**
 * Ends above the on-screen keyboard. On iOS scroll views make room themselves, with
 * `automaticallyAdjustKeyboardInsets`.
 */
export function KeyboardRoom({children}: {children: ReactNode}) {
  if (Platform.OS === 'ios') return <View style={styles.room}>{children}</View>;
  return (
    <KeyboardAvoidingView behavior="padding" style={styles.room}>
      {children}
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({room: {flex: 1}});
