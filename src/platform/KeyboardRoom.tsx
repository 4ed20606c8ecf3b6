import type {ReactNode} from 'react';
import {Platform, View} from 'react-native';

import {KeyboardLift} from './KeyboardLift';
import {createStyles} from './sizes';

/**
 * Ends above the on-screen keyboard. On iOS scroll views make room themselves, with
 * `automaticallyAdjustKeyboardInsets`.
 */
export function KeyboardRoom({children}: {children: ReactNode}) {
  const Room = Platform.OS === 'android' ? KeyboardLift : View;
  return <Room style={styles.room}>{children}</Room>;
}

const styles = createStyles({room: {flex: 1}});
