import type {ReactNode} from 'react';
import {Platform, StyleSheet, View} from 'react-native';

import {KeyboardLift} from './KeyboardLift';

/**
 * Ends above the on-screen keyboard. On iOS scroll views make room themselves, with
 * `automaticallyAdjustKeyboardInsets`.
 */
export function KeyboardRoom({children}: {children: ReactNode}) {
  const Room = Platform.OS === 'android' ? KeyboardLift : View;
  return <Room style={styles.room}>{children}</Room>;
}

const styles = StyleSheet.create({room: {flex: 1}});
