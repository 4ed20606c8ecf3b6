import {useContext, useEffect, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {SafeAreaInsetsContext} from 'react-native-safe-area-context';

import {afterMoment} from '@/platform/moment';
import {createStyles, enlarged} from '@/platform/sizes';
import {tellTaps, type Tap} from '@/platform/taps';

import {Metrics} from './theme';

let lastTap: Tap | undefined;

/** For the view around everything that is pressed. */
export const remembersTaps = tellTaps((tap) => void (lastTap = tap));

/**
 * A thumb may press twice. What a press has led to gets this with a new key: for a moment nothing is pressed where the
 * thumb is, so that "Back" goes back once and no answer gives the dose that stands under it. Other places count at
 * once, except in a question that may have come by itself: nobody answers it with a press that was meant for the screen.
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

/** The second tap lands a little beside the first. */
const REACH = enlarged(Metrics.touchTarget / 2);

const styles = createStyles({
  guard: {position: 'absolute', zIndex: 1},
});
