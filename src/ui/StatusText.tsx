import type {ReactNode} from 'react';

import {createStyles} from '@/platform/sizes';

import {Text} from './Text';
import {Colors, Type} from './theme';
import {useLowWindow} from './useLowWindow';

/** The theme's green is made for backgrounds. As a text colour it is hard to read. */
const DONE = '#1E7B4B';

interface StatusTextProps {
  /** The status is a success. Every other status asks for attention. */
  isGood?: boolean;
  children: ReactNode;
}

/** The line of a form that says whether it was sent. */
export function StatusText({isGood, children}: StatusTextProps) {
  const isLow = useLowWindow();
  return <Text style={[styles.text, isGood && styles.good, isLow && styles.small]}>{children}</Text>;
}

const styles = createStyles({
  text: {...Type.body, fontWeight: '600', textAlign: 'center', color: Colors.redBackground},
  good: {color: DONE},
  small: {...Type.note, flexShrink: 1},
});
