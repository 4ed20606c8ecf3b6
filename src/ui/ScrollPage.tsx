import {useImperativeHandle, useMemo, useRef, type ReactNode, type Ref} from 'react';
import {ScrollView, View, type StyleProp, type ViewStyle} from 'react-native';

import {KeyboardRoom} from '@/platform/KeyboardRoom';
import {createStyles} from '@/platform/sizes';

import {ScrollingPage} from './sight';
import {useMoreBelow} from './useMoreBelow';

interface ScrollPageProps {
  children: ReactNode;
  ref?: Ref<ScrollView>;
  /** The style of the content. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/**
 * The scrolling part of a screen. It fills the screen, and keeps the active field above the on-screen keyboard. A soft
 * edge shows that there is more below.
 */
export function ScrollPage({children, ref, style, testID}: ScrollPageProps) {
  const {isMore, handlers} = useMoreBelow();
  const scroll = useRef<ScrollView>(null);
  const top = useRef<View>(null);
  const page = useMemo(() => ({scroll, top}), []);
  useImperativeHandle(ref, () => scroll.current!);
  return (
    <KeyboardRoom>
      <ScrollView
        ref={scroll}
        testID={testID}
        {...handlers}
        automaticallyAdjustKeyboardInsets
        keyboardShouldPersistTaps="handled" // a button works with the first tap, also while typing
        contentContainerStyle={[styles.content, style]}
      >
        <View ref={top} style={styles.top} />
        <ScrollingPage value={page}>{children}</ScrollingPage>
      </ScrollView>
      {isMore && <View testID="MoreBelow" style={styles.edge} />}
    </KeyboardRoom>
  );
}

const styles = createStyles({
  content: {flexGrow: 1},
  top: {position: 'absolute', top: 0},
  edge: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 24,
    pointerEvents: 'none',
    boxShadow: 'inset 0 -18px 14px -12px rgba(31, 67, 87, 0.45)',
  },
});
