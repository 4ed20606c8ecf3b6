import {useEffect, useState, type ReactNode} from 'react';
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {afterMoment} from '@/platform/moment';

type Moved = number | string | null;

interface SettlingProps {
  /** With each new value its contents move. */
  after: Moved;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Takes no press for a moment after it moved: a thumb may press twice, and would choose what came under it. */
export function Settling({after, style, children}: SettlingProps) {
  const [settledAfter, setSettledAfter] = useState<Moved>();
  useEffect(() => afterMoment(() => setSettledAfter(after)), [after]);
  return <View style={[style, {pointerEvents: settledAfter === after ? 'auto' : 'none'}]}>{children}</View>;
}
