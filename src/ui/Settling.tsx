import {useEffect, useState, type ReactNode} from 'react';
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {afterMoment} from '@/platform/moment';

type Moved = number | string | null;

interface SettlingProps {
  /** Changes whenever the contents have moved. */
  after: Moved;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * Ignores presses for a moment after its contents have moved. A thumb that presses twice would otherwise choose what
 * has moved under it.
 */
export function Settling({after, style, children}: SettlingProps) {
  const [settledAfter, setSettledAfter] = useState<Moved>();
  useEffect(() => afterMoment(() => setSettledAfter(after)), [after]);
  return <View style={[style, {pointerEvents: settledAfter === after ? 'auto' : 'none'}]}>{children}</View>;
}
