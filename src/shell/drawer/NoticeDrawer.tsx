import {useEffect, useState} from 'react';
import {Animated, StyleSheet, View} from 'react-native';

import {setShowNoticeTray} from '@/core/notices/operations';
import {dispatch} from '@/core/runtime';
import {useNativeDriver} from '@/platform/animation';
import {Layer} from '@/ui/Layer';
import {Colors} from '@/ui/theme';
import {OutsideTouch} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {NoticeTrayList} from './NoticeTrayList';

const WIDTH = 430;

/** Slides in from the bell's side, over whatever screen is on display. */
export function NoticeDrawer() {
  const open = useSelector((state) => state.notice.showNoticeTray);
  const [place] = useState(() => new Animated.Value(open ? 0 : WIDTH));
  const [away, setAway] = useState(!open);

  useEffect(() => {
    const slide = Animated.timing(place, {toValue: open ? 0 : WIDTH, duration: 200, useNativeDriver});
    slide.start(({finished}) => finished && setAway(!open));
    return () => slide.stop();
  }, [open, place]);

  const close = () => dispatch(setShowNoticeTray(false));
  return (
    <Layer title="Notifications" isOpen={open} onBack={close}>
      <View style={[styles.window, away && !open && styles.away]}>
        <OutsideTouch style={[StyleSheet.absoluteFill, styles.shade]} onPress={close} />
        <Animated.View testID="noticeDrawer" style={[styles.drawer, {transform: [{translateX: place}]}]}>
          <NoticeTrayList />
        </Animated.View>
      </View>
    </Layer>
  );
}

const styles = StyleSheet.create({
  window: {flex: 1, overflow: 'hidden'},
  away: {display: 'none'},
  shade: {backgroundColor: 'rgba(31, 67, 87, 0.4)'},
  drawer: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    right: 0,
    width: '100%',
    maxWidth: WIDTH,
    backgroundColor: Colors.lightGrey,
  },
});
