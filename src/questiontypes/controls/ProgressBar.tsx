import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

interface ProgressBarProps {
  /** 0 to 1. */
  progress: number;
  color: string;
  /** On white, where the rest of the bar is a shade of its colour; else it is a lighter one. */
  rounded?: boolean;
  style?: StyleProp<ViewStyle>;
}

export const ProgressBar = ({progress, color, rounded = false, style}: ProgressBarProps) => (
  <View style={[styles.bar, {backgroundColor: color}, rounded && styles.rounded, style]}>
    <View
      style={[
        styles.rest,
        rounded && styles.pale,
        {left: `${Math.min(1, Math.max(0, progress)) * 100}%` as const},
      ]}
    />
  </View>
);

const styles = StyleSheet.create({
  bar: {minHeight: 10, overflow: 'hidden'},
  rounded: {borderRadius: 4},
  rest: {position: 'absolute', top: 0, right: 0, bottom: 0, backgroundColor: 'rgba(255, 255, 255, 0.25)'},
  pale: {backgroundColor: 'rgba(255, 255, 255, 0.88)'},
});
