import {useContext, useEffect, useState, useSyncExternalStore} from 'react';
import {StyleSheet, View} from 'react-native';
import {SafeAreaInsetsContext} from 'react-native-safe-area-context';

import {afterMoment} from '@/platform/moment';
import {createStyles, enlarged} from '@/platform/sizes';
import {tellTaps, type Tap} from '@/platform/taps';

import {Metrics} from './theme';

let lastTap: Tap | undefined;

/** For the view around everything that is pressed. */
export const remembersTaps = tellTaps((tap) => void (lastTap = tap));

/** Whoever has typed since doesn't tap twice. */
export const forgetTap = () => void (lastTap = undefined);

/**
 * Ignores the second tap of a thumb that presses twice: for a moment, nothing can be pressed where the thumb is. So
 * "Back" goes back only once, and a double tap on an answer doesn't give the dose behind it. Other places react at once.
 * A question that may have appeared by itself ignores all presses for that moment, because they were meant for the screen.
 * Everything that a press opens contains a `SecondTap`, with a new key.
 */
export function SecondTap({isUnread = false}: {isUnread?: boolean}) {
  const [tap] = useState(lastTap);
  const [isOver, setOver] = useState(!tap && !isUnread);
  const insets = useContext(SafeAreaInsetsContext);
  useEffect(() => (isOver ? undefined : afterMoment(() => setOver(true))), [isOver]);
  if (isOver) return null;
  if (isUnread || !tap) return <View collapsable={false} style={StyleSheet.absoluteFill} />;
  const left = tap.pageX - (insets?.left ?? 0) - REACH;
  const top = tap.pageY - (insets?.top ?? 0) - REACH;
  return (
    <View collapsable={false} style={[styles.guard, {left, top, width: 2 * REACH, height: 2 * REACH}]} />
  );
}

let uncovered = 0;
const listeners = new Set<() => void>();
const howOften = () => uncovered;
function onUncovered(listener: () => void) {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Must be called when something disappears that covered a part of the screen, unless it was a layer. */
export function uncoverScreen(): void {
  uncovered += 1;
  listeners.forEach((listener) => listener());
}

/** Ignores the second tap of a thumb that has closed such a thing. */
export function UncoveredScreen() {
  const count = useSyncExternalStore(onUncovered, howOften, howOften);
  return count > 0 && <SecondTap key={count} />;
}

/** The second tap lands slightly beside the first. */
const REACH = enlarged(Metrics.touchTarget / 2);

const styles = createStyles({
  guard: {position: 'absolute', zIndex: 1},
});
