import {useEffect, useState} from 'react';
import {View, type ViewProps} from 'react-native';

const SETTLED_AFTER_MS = 300;

/** Takes no press in its first moment: a thumb may press twice, and would choose what has just come under it. */
export function Settling({style, ...view}: ViewProps) {
  const [isSettled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(true), SETTLED_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return <View {...view} style={[style, {pointerEvents: isSettled ? 'auto' : 'none'}]} />;
}
