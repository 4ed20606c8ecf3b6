/*
 * Raises the opacity of a wrapping view from 0 to 1 with a timed animation that starts on mount.
 */
import {useEffect, useState, type ReactNode} from 'react';
import {Animated, type StyleProp, type ViewStyle} from 'react-native';

import {useNativeDriver} from '@/platform/animation';

interface FadeInProps {
  children: ReactNode;
  /** Milliseconds. */
  delay?: number;
  duration?: number;
  style?: StyleProp<ViewStyle>;
}

/** Fades its content in once, when it is first drawn. */
export function FadeIn({children, delay = 200, duration = 300, style}: FadeInProps) {
  // The initializer runs once, so later renders keep the same animated value and don't hide the
  // content again.
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const fade = Animated.timing(opacity, {toValue: 1, delay, duration, useNativeDriver});
    fade.start();
    return () => fade.stop();
  }, [opacity, delay, duration]);
  return <Animated.View style={[style, {opacity}]}>{children}</Animated.View>;
}
