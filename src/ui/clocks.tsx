/** What changes with the time. Each second only these elements are redrawn. */
import {View, type TextProps, type ViewProps} from 'react-native';
import {Circle, type CircleProps} from 'react-native-svg';

import {Text} from './Text';
import {useClock} from './useClock';

interface ClockTextProps extends Omit<TextProps, 'children'> {
  /** Gives the text for the current time. */
  read: () => string;
}

export const ClockText = ({read, ...props}: ClockTextProps) => <Text {...props}>{useClock(read)}</Text>;

interface ClockViewProps extends ViewProps {
  /** The part of its style that `read` gives. */
  changes: 'left' | 'backgroundColor';
  read: () => string;
}

export const ClockView = ({changes, read, style, ...props}: ClockViewProps) => (
  <View {...props} style={[style, {[changes]: useClock(read)}]} />
);

interface ClockArcProps extends CircleProps {
  /** Gives the offset of its stroke. */
  read: () => number;
}

export const ClockArc = ({read, ...props}: ClockArcProps) => (
  <Circle {...props} strokeDashoffset={useClock(read)} />
);
