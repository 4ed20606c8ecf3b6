import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import Svg, {Circle} from 'react-native-svg';

interface ProgressRingProps {
  size: number;
  /** Width of the stroke. */
  width: number;
  color: string;
  backgroundColor: string;
  /** Percent. The ring begins at the top. */
  progress: number;
  /** Stands inside. */
  children?: ReactNode;
}

export function ProgressRing({size, width, color, backgroundColor, progress, children}: ProgressRingProps) {
  const radius = (size - width) / 2;
  const length = 2 * Math.PI * radius;
  const ring = {cx: size / 2, cy: size / 2, r: radius, strokeWidth: width, fill: 'none'};
  return (
    <View style={{width: size, height: size}}>
      <Svg width={size} height={size} style={styles.ring}>
        <Circle {...ring} stroke={backgroundColor} />
        <Circle
          {...ring}
          stroke={color}
          strokeDasharray={length}
          strokeDashoffset={length * (1 - Math.min(100, Math.max(0, progress)) / 100)}
        />
      </Svg>
      <View style={styles.inside}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  ring: {transform: [{rotate: '-90deg'}]},
  inside: {...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center'},
});
