import {useEffect, useState} from 'react';
import {Animated, Easing, View} from 'react-native';

import {removeUserNotification} from '@/core/notices/operations';
import type {UserNotification} from '@/core/notices/state';
import {dispatch} from '@/core/runtime';
import {useNativeDriver} from '@/platform/animation';
import {createStyles} from '@/platform/sizes';
import {getDateWithTimeZone} from '@/scenariomodel/utils';
import {Icon} from '@/ui/icons/Icon';
import {AlertIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {ApplicationStyles, Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface NoticeTrayItemProps {
  noticeTitle: string;
  noticeBody: string;
  /** Missing for the notification that has started the app. */
  noticeDate?: string;
  noticeObject: UserNotification;
  noticeCallback: (notice: UserNotification) => void;
}

const UNCOVERED = 145;

/** A card that slides aside and shows its "Delete" button. */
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
        <Touchable
          aria-label={`Delete ${noticeTitle}`}
          testID="deleteNotice"
          style={styles.delete}
          onPress={() => {
            dispatch(removeUserNotification(noticeObject));
            toggleDelete();
          }}
        >
          <Text style={styles.deleteText}>Delete</Text>
        </Touchable>
      )}
      <Animated.View style={[ApplicationStyles.card, styles.front, {transform: [{translateX: place}]}]}>
        <AlertIcon />
        <Touchable
          aria-label={`${noticeTitle} ${noticeBody}`}
          testID="openNotice"
          style={styles.texts}
          onPress={() => noticeCallback(noticeObject)}
        >
          {!!noticeDate && (
            <Text style={styles.date}>
              {getDateWithTimeZone(noticeDate, 'MMMM Do YYYY, h:mm:ss\u00a0A\u00a0z')}
            </Text>
          )}
          <Text style={styles.title}>{noticeTitle}</Text>
          <Text style={styles.body}>{noticeBody}</Text>
        </Touchable>
        <Touchable
          aria-label="More"
          aria-expanded={showDelete}
          testID="moreNotice"
          style={styles.more}
          onPress={toggleDelete}
        >
          <Icon name="md-more" size={28} color={Colors.navigationBackground} />
        </Touchable>
      </Animated.View>
    </View>
  );
}

const styles = createStyles({
  row: {marginBottom: Space.s, borderRadius: 8, overflow: 'hidden'},
  front: {flexDirection: 'row', alignItems: 'center', gap: Space.m, padding: 0, paddingLeft: Space.m},
  texts: {flex: 1, minHeight: 72, justifyContent: 'center', paddingVertical: Space.s},
  date: {...Type.note, color: Colors.mediumGrey},
  title: {...Type.body, fontWeight: '600', color: Colors.navigationBackground},
  body: {...Type.note, color: Colors.darkGrey},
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
  deleteText: {...Type.body, fontWeight: '700', color: Colors.white},
});
