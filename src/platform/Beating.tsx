import {useEffect, useState, type ReactNode} from 'react';
import {Animated, type StyleProp, type ViewStyle} from 'react-native';

export interface BeatingProps {
  /** Where each beat leads to, and back from. */
  opacity?: number;
  scale?: number;
  /** Milliseconds of one beat. */
  duration: number;
  /** Before the first. */
  delay?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Draws the eye for as long as it is shown. The display does it alone: no beat costs the app anything. */
export function Beating({opacity = 1, scale = 1, duration, delay = 0, style, children}: BeatingProps) {
  const [beat] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(beat, {toValue, duration: duration / 2, useNativeDriver: true, isInteraction: false});
    const beats = Animated.loop(Animated.sequence([to(1), to(0)]));
    const timer = setTimeout(() => beats.start(), delay);
    return () => {
      clearTimeout(timer);
      beats.stop();
    };
  }, [beat, duration, delay]);
  const between = (end: number) => beat.interpolate({inputRange: [0, 1], outputRange: [1, end]});
  return (
    <Animated.View style={[style, {opacity: between(opacity), transform: [{scale: between(scale)}]}]}>
      {children}
    </Animated.View>
  );
}
