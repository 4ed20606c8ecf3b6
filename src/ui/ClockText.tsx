import type {TextProps} from 'react-native';

import {Text} from './Text';
import {useClock} from './useClock';

interface ClockTextProps extends Omit<TextProps, 'children'> {
  /** Gives the text for the current time. */
  read: () => string;
}

/** A text that changes with the time. Each second only this text is redrawn. */
export const ClockText = ({read, ...props}: ClockTextProps) => <Text {...props}>{useClock(read)}</Text>;
