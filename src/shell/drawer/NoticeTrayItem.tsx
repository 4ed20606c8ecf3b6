import {useEffect, useState} from 'react';
import {Animated, Easing, Pressable, StyleSheet, View} from 'react-native';

import type {UserNotification} from '@/core/notices/state';
import {operations} from '@/core/runtime';
import {useNativeDriver} from '@/platform/animation';
import {getDateWithTimeZone} from '@/scenariomodel/utils';
import {Icon} from '@/ui/icons/Icon';
import {AlertIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {ApplicationStyles, Colors, Metrics} from '@/ui/theme';

interface NoticeTrayItemProps {
  noticeTitle: string;
  noticeBody: string;
  /** The notification that started the app has none. */
  noticeDate?: string;
  noticeObject: UserNotification;
  noticeCallback: (notice: UserNotification) => void;
}

const UNCOVERED = 145;

/** A card that slides aside to uncover its "Delete". */
export function NoticeTrayItem(props: NoticeTrayItemProps) {
  const {noticeTitle, noticeBody, noticeDate, noticeObject, noticeCallback} = props;
  const [showDelete, setShowDelete] = useState(false);
  const [place] = useState(() => new Animated.Value(0));
  const toggleDelete = () => setShowDelete((shown) => !shown);

  useEffect(() => {
    const toValue = showDelete ? -UNCOVERED : 0;
    Animated.timing(place, {toValue, duration: 200, easing: Easing.in(Easing.ease), useNativeDriver}).start();
  }, [showDelete, place]);

  return (
    <View style={styles.row}>
      {showDelete && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`Delete ${noticeTitle}`}
          testID="deleteNotice"
          style={styles.delete}
          onPress={() => {
            operations().removeUserNotification(noticeObject);
            toggleDelete();
          }}
        >
          <Text style={styles.deleteText}>Delete</Text>
        </Pressable>
      )}
      <Animated.View style={[ApplicationStyles.card, styles.front, {transform: [{translateX: place}]}]}>
        <AlertIcon />
        <Pressable
          accessibilityRole="button"
          testID="openNotice"
          style={({pressed}) => [styles.texts, pressed && styles.pressed]}
          onPress={() => noticeCallback(noticeObject)}
        >
          {!!noticeDate && (
            <Text style={styles.date}>{getDateWithTimeZone(noticeDate, 'MMMM Do YYYY, h:mm:ss A z')}</Text>
          )}
          <Text style={styles.title}>{noticeTitle}</Text>
          <Text style={styles.body}>{noticeBody}</Text>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="More"
          accessibilityState={{expanded: showDelete}}
          testID="moreNotice"
          style={styles.more}
          onPress={toggleDelete}
        >
          <Icon name="md-more" size={28} color={Colors.navigationBackground} />
        </Pressable>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {marginBottom: 10, borderRadius: 8, overflow: 'hidden'},
  front: {flexDirection: 'row', alignItems: 'center', gap: 10, padding: 0, paddingLeft: 12},
  texts: {flex: 1, minHeight: 72, justifyContent: 'center', paddingVertical: 10, gap: 2},
  pressed: {opacity: 0.6},
  date: {color: Colors.mediumGrey, fontSize: 13},
  title: {color: Colors.navigationBackground, fontSize: 17, fontWeight: '600'},
  body: {color: Colors.darkGrey, fontSize: 15},
  more: {
    width: Metrics.touchTarget,
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
  },
  delete: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    right: 0,
    width: UNCOVERED,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.redBackground,
  },
  deleteText: {color: Colors.white, fontSize: 18, fontWeight: '600'},
});
