/*
 * Slides a panel in over a shaded screen and hides it again once it has slid out. `isOpen` starts
 * each slide in an effect, `shown` carries the position from 0 (outside) to 1 (in place), and
 * `away` records that the panel has come to rest closed. The contents are then hidden with
 * `display: 'none'`, not removed from the tree here.
 */
import {useEffect, useState, type ReactNode} from 'react';
import {Animated, StyleSheet, useWindowDimensions, View, type StyleProp, type ViewStyle} from 'react-native';

import {useNativeDriver} from '@/platform/animation';
import {createStyles} from '@/platform/sizes';

import {Layer} from './Layer';
import {Colors} from './theme';
import {OutsideTouch} from './Touchable';

interface SidePanelProps {
  title: string;
  isOpen: boolean;
  onClose: () => void;
  /** Its place and size at the right edge. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}

/**
 * A panel that slides in from the right over the dimmed screen. A press beside it closes it. It keeps its state while
 * it is closed.
 */
export function SidePanel({title, isOpen, onClose, style, testID, children}: SidePanelProps) {
  const {width} = useWindowDimensions();
  // One animated value serves for the life of the component. It starts at 0 even when `isOpen` is
  // already true, so a panel that is mounted open slides in too.
  const [shown] = useState(() => new Animated.Value(0));
  const [away, setAway] = useState(!isOpen);

  useEffect(() => {
    const slide = Animated.timing(shown, {toValue: isOpen ? 1 : 0, duration: 200, useNativeDriver});
    // A slide that is stopped by the next one reports `finished` as false and must not change
    // `away`.
    slide.start(({finished}) => finished && setAway(!isOpen));
    return () => slide.stop();
  }, [isOpen, shown]);

  // In a window 400 wide, `shown` at 0.25 puts the panel 300 to the right of its place.
  const translateX = shown.interpolate({inputRange: [0, 1], outputRange: [width, 0]});
  return (
    <Layer title={title} isOpen={isOpen} onBack={onClose}>
      <View style={[styles.window, away && !isOpen && styles.away]}>
        <OutsideTouch style={[StyleSheet.absoluteFill, styles.shade]} onPress={onClose} />
        <Animated.View testID={testID} style={[styles.panel, style, {transform: [{translateX}]}]}>
          {children}
        </Animated.View>
      </View>
    </Layer>
  );
}

const styles = createStyles({
  window: {flex: 1, overflow: 'hidden'},
  away: {display: 'none'},
  shade: {backgroundColor: 'rgba(31, 67, 87, 0.5)'},
  panel: {position: 'absolute', top: 0, bottom: 0, right: 0, backgroundColor: Colors.lightGrey},
});
