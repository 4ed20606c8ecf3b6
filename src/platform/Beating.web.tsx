/*
 * Turns the size and duration into a looping CSS animation and lays it over the caller's style.
 */
import {useState} from 'react';
import {View, type ViewStyle} from 'react-native';

import type {BeatingProps} from './Beating';
import {createStyles} from './sizes';

/** The browser's own animations; the toolkit's would run as script, for every frame. */
export function Beating({scale, duration, style, children}: BeatingProps) {
  // Made on the first render only: a later scale or duration has no effect until it mounts anew.
  const [beats] = useState(() => {
    // With only the middle given, the browser starts and ends each beat at the element's own size.
    const animation = {
      animationKeyframes: [{'50%': {transform: `scale(${scale})`}}],
      animationDuration: `${duration}ms`,
      animationTimingFunction: 'ease-in-out',
      animationIterationCount: 'infinite',
    };
    return createStyles({animation: animation as ViewStyle}).animation;
  });
  return <View style={[style, beats]}>{children}</View>;
}
