import {useState, type ReactNode} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {ClockView} from './clocks';
import {Colors} from './theme';

interface FlashingProps {
  /** Milliseconds until the first flash. */
  delay?: number;
  /** The colour of a flash. The content can be read at any time. */
  ground?: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * Changes its background every second, together with the clocks. It may flash through a whole code. An animation would
 * redraw the display many times a second, and empty the battery.
 */
export function Flashing({delay = 0, ground = PALE, style, children}: FlashingProps) {
  const [start] = useState(() => Date.now() + delay);
  const colour = () => (Date.now() > start && new Date().getSeconds() % 2 ? ground : Colors.transparent);
  return (
    <ClockView changes="backgroundColor" read={colour} style={[styles.place, style]}>
      {children}
    </ClockView>
  );
}

/** For the colours of drugs. */
const PALE = 'rgba(255, 255, 255, 0.3)';

const styles = createStyles({place: {borderRadius: 4}});
