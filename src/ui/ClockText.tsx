import type {TextProps} from 'react-native';

import {Text} from './Text';
import {useClock} from './useClock';

interface ClockTextProps extends Omit<TextProps, 'children'> {
  /** Gives the text for the present time. */
  read: () => string;
}

/** A time that runs: a second draws nothing else anew. */
export const ClockText = ({read, ...props}: ClockTextProps) => <Text {...props}>{useClock(read)}</Text>;
