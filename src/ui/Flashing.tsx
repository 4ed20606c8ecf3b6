import {useEffect, useState, type ReactNode} from 'react';
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {eachSecond} from '@/core/eachSecond';
import {createStyles} from '@/platform/sizes';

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
  const [isLit, setLit] = useState(false);
  useEffect(() => {
    const start = Date.now() + delay;
    return eachSecond((now) => setLit(now.getTime() > start && now.getSeconds() % 2 === 1));
  }, [delay]);
  return <View style={[styles.place, style, isLit && {backgroundColor: ground}]}>{children}</View>;
}

/** For the colours of drugs. */
const PALE = 'rgba(255, 255, 255, 0.3)';

const styles = createStyles({place: {borderRadius: 4}});
