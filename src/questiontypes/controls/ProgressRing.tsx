/*
 * Draws a full circle in the background colour and over it an arc that shows the progress.
 * `ClockArc` gets a function instead of a number, so the progress is worked out when it is read,
 * not when the ring renders. The children lie in a layer of their own above the drawing.
 */
import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import Svg, {Circle} from 'react-native-svg';

import {createStyles, enlarged} from '@/platform/sizes';
import {ClockArc} from '@/ui/clocks';

interface ProgressRingProps {
  size: number;
  /** Width of the stroke. */
  width: number;
  color: string;
  backgroundColor: string;
  /** Gives the current progress, from 0 to 1. The ring starts at the top. */
  progress: () => number;
  /** Shown inside the ring. */
  children?: ReactNode;
}

export function ProgressRing({color, backgroundColor, progress, children, ...given}: ProgressRingProps) {
  const [size, width] = [enlarged(given.size), enlarged(given.width)];
  // A stroke lies half outside its radius, so the radius is shortened to keep it within the box:
  // size 100 and width 10 give 45, and the outer edge is at 50.
  const radius = (size - width) / 2;
  // One dash is as long as the whole circle. At a progress of 0.25, `read` gives three quarters of
  // this length, and a quarter is left to draw.
  const length = 2 * Math.PI * radius;
  const ring = {cx: size / 2, cy: size / 2, r: radius, strokeWidth: width, fill: 'none'};
  return (
    <View style={{width: size, height: size}}>
      <Svg width={size} height={size} style={styles.ring}>
        <Circle {...ring} stroke={backgroundColor} />
        <ClockArc
          {...ring}
          stroke={color}
          strokeDasharray={length}
          read={() => length * (1 - Math.min(1, Math.max(0, progress())))}
        />
      </Svg>
      <View style={styles.inside}>{children}</View>
    </View>
  );
}

/**
 * SVG circles start at three o'clock. The quarter turn back moves the start to the top, and the
 * children are outside it, so they stay upright.
 */
const styles = createStyles({
  ring: {transform: [{rotate: '-90deg'}]},
  inside: {...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center'},
});
