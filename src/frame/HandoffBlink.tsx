/*
 * Lays two faces over each other and fades between them without end. One animated value drives
 * both: at 0 the children show, at 1 the request. The effect starts the loop on mount and stops it
 * on unmount.
 */
import {useEffect, useState, type ReactNode} from 'react';
import {Animated, StyleSheet, View} from 'react-native';

import {useNativeDriver} from '@/platform/animation';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';

const PAUSE_MS = 4000;
const FADE_MS = 600;
const RISE = 12;

/** Somebody asks for the code: the tab says so in turns with its own face. */
export function HandoffBlink({children}: {children: ReactNode}) {
  // Kept in state so that each render uses the same value, the one the running loop moves.
  const [turn] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // Each step waits before it fades, so a full round takes 2 × (4000 + 600) = 9200 ms.
    const to = (toValue: number) =>
      Animated.timing(turn, {
        toValue,
        duration: FADE_MS,
        delay: PAUSE_MS,
        useNativeDriver,
        isInteraction: false,
      });
    const blink = Animated.loop(Animated.sequence([to(1), to(0)]));
    blink.start();
    return () => blink.stop();
  }, [turn]);

  // Halfway, at 0.5, a range of 0 to -12 gives -6.
  const between = (outputRange: number[]) => turn.interpolate({inputRange: [0, 1], outputRange});
  return (
    <View>
      <Animated.View
        style={[styles.face, {opacity: between([1, 0]), transform: [{translateY: between([0, -RISE])}]}]}
      >
        {children}
      </Animated.View>
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          styles.face,
          {opacity: turn, transform: [{translateY: between([RISE, 0])}]},
        ]}
      >
        <Text style={styles.request}>Handoff Requested!</Text>
      </Animated.View>
    </View>
  );
}

const styles = createStyles({
  face: {minWidth: 76, alignItems: 'center', justifyContent: 'center'},
  request: {...Type.label, fontWeight: '700', textAlign: 'center', color: Colors.redBackground},
});
