import {useEffect, useState, type ReactNode} from 'react';
import {Animated, type StyleProp, type ViewStyle} from 'react-native';

export interface BeatingProps {
  /** The size that each beat leads to, and back from. */
  scale: number;
  /** Milliseconds of one beat. */
  duration: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Draws the eye for as long as it is shown. The display does it alone: no beat costs the app anything. */
export function Beating({scale, duration, style, children}: BeatingProps) {
  const [beat] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(beat, {toValue, duration: duration / 2, useNativeDriver: true, isInteraction: false});
    const beats = Animated.loop(Animated.sequence([to(scale), to(1)]));
    beats.start();
    return () => beats.stop();
  }, [beat, scale, duration]);
  return <Animated.View style={[style, {transform: [{scale: beat}]}]}>{children}</Animated.View>;
}
