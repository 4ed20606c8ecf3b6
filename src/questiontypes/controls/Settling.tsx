import {useEffect, useState, type ReactNode} from 'react';
import {View} from 'react-native';

const SETTLED_AFTER_MS = 300;

interface SettlingProps {
  /** With each new value its contents move. */
  after: number | null;
  children: ReactNode;
}

/** Takes no press for a moment after it moved: a thumb may press twice, and would choose what came under it. */
export function Settling({after, children}: SettlingProps) {
  const [settledAfter, setSettledAfter] = useState<number | null>();
  useEffect(() => {
    const timer = setTimeout(() => setSettledAfter(after), SETTLED_AFTER_MS);
    return () => clearTimeout(timer);
  }, [after]);
  return <View style={{pointerEvents: settledAfter === after ? 'auto' : 'none'}}>{children}</View>;
}
