import {View, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {ClockView} from '@/ui/clocks';

interface ProgressBarProps {
  /** Gives the current progress, from 0 to 1. */
  progress: () => number;
  color: string;
  /** For white backgrounds. The rest of the bar is then a shade of its colour, otherwise a lighter one. */
  rounded?: boolean;
  style?: StyleProp<ViewStyle>;
}

export const ProgressBar = ({progress, color, rounded = false, style}: ProgressBarProps) => (
  <View style={[styles.bar, {backgroundColor: color}, rounded && styles.rounded, style]}>
    <ClockView
      changes="left"
      read={() => `${Math.min(1, Math.max(0, progress())) * 100}%`}
      style={[styles.rest, rounded && styles.pale]}
    />
  </View>
);

const styles = createStyles({
  bar: {minHeight: 10, overflow: 'hidden'},
  rounded: {borderRadius: 4},
  rest: {position: 'absolute', top: 0, right: 0, bottom: 0, backgroundColor: 'rgba(255, 255, 255, 0.25)'},
  pale: {backgroundColor: 'rgba(255, 255, 255, 0.88)'},
});
