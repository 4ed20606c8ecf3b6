import {useEffect, useState, type ReactNode} from 'react';
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {eachSecond} from '@/core/eachSecond';
import {createStyles} from '@/platform/sizes';

interface FlashingProps {
  /** Milliseconds until the first flash. */
  delay?: number;
  /** Of a flash. What stands on it can be read at any time. */
  ground?: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * Has another ground in every other second, together with the clocks. It may flash for a whole code: an animation would
 * keep the display at work for each of its frames, and empty the battery.
 */
export function Flashing({delay = 0, ground = PALE, style, children}: FlashingProps) {
  const [isLit, setLit] = useState(false);
  useEffect(() => {
    const start = Date.now() + delay;
    return eachSecond((now) => setLit(now.getTime() > start && now.getSeconds() % 2 === 1));
  }, [delay]);
  return <View style={[styles.place, style, isLit && {backgroundColor: ground}]}>{children}</View>;
}

/** On the colour of a drug. */
const PALE = 'rgba(255, 255, 255, 0.3)';

const styles = createStyles({place: {borderRadius: 4}});
