import {useEffect, useState, type ReactNode} from 'react';
import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {eachSecond} from '@/core/eachSecond';

interface FlashingProps {
  /** Milliseconds until the first flash. */
  delay?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * Pale in every other second, together with the clocks. It may flash for a whole code: an animation would keep the
 * display at work for each of its frames, and empty the battery.
 */
export function Flashing({delay = 0, style, children}: FlashingProps) {
  const [isPale, setPale] = useState(false);
  useEffect(() => {
    const start = Date.now() + delay;
    return eachSecond((now) => setPale(now.getTime() > start && now.getSeconds() % 2 === 1));
  }, [delay]);
  return <View style={[style, isPale && styles.pale]}>{children}</View>;
}

const styles = StyleSheet.create({pale: {opacity: 0.45}});
