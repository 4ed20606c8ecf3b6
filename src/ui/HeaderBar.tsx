/*
 * Draws the top bar as one row: a slot for the back button, the logo in the space that remains,
 * extra buttons, and the bell or an empty slot. The bell reads the notices and the state of their
 * tray from the store, and a press dispatches the change. The tray itself isn't drawn here; the
 * bell only switches `showNoticeTray`.
 */
import type {ReactNode} from 'react';
import {Image, View} from 'react-native';

import {setShowNoticeTray} from '@/core/notices/operations';
import {shownNotices} from '@/core/notices/state';
import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import type {NavigationTarget} from '@/shell/routes';

import {BackButton} from './BackButton';
import {Icon} from './icons/Icon';
import {Images} from './images';
import {Text} from './Text';
import {Colors, Metrics} from './theme';
import {Touchable} from './Touchable';
import {useLowWindow} from './useLowWindow';
import {useSelector} from './useSelector';

interface HeaderBarProps {
  /**
   * Without the logo its slot still fills the middle, which keeps the bell at the right edge.
   */
  showLogo?: boolean;
  /** Adds a back button that leads there. */
  backTarget?: NavigationTarget;
  /**
   * Leaves an empty slot in place of the bell, as wide as the one for the back button.
   */
  hideNotificationIcon?: boolean;
  /** Buttons before the bell. */
  children?: ReactNode;
}

/** The bar at the top of most screens: the back button, the logo, and the bell that opens the notifications. */
export function HeaderBar({
  showLogo = false,
  backTarget,
  hideNotificationIcon = false,
  children,
}: HeaderBarProps) {
  const isLow = useLowWindow();
  // Without bell and back button, the logo is the only reason for a bar, and a low window gives
  // that up to win height. For example, `showLogo` with `hideNotificationIcon` draws a bar in a
  // high window and nothing in a low one; with a `backTarget` the bar stays in both.
  const isOnlyLogo = hideNotificationIcon && !backTarget;
  if (isOnlyLogo && (!showLogo || isLow)) return null;
  return (
    <View style={styles.bar}>
      <View style={styles.row}>
        <View style={styles.endSlot}>
          {backTarget && <BackButton to={backTarget} testID="HeaderBarBack" />}
        </View>
        <View style={styles.logoSlot}>
          {showLogo && <Image source={Images.headerBarLogo} style={styles.logo} />}
        </View>
        {children}
        {hideNotificationIcon ? <View style={styles.endSlot} /> : <NoticeBell />}
      </View>
    </View>
  );
}

function NoticeBell() {
  const count = useSelector(shownNotices).length;
  const open = useSelector((state) => state.notice.showNoticeTray);
  // An open tray is named by what the press will do, a closed one by its count, such as
  // "Notifications, 3". At zero the name still says 0, although no badge is drawn.
  const name = open ? 'Close notifications' : `Notifications, ${count}`;
  return (
    <Touchable
      aria-label={name}
      aria-expanded={open}
      testID="noticeIcon"
      onPress={() => dispatch(setShowNoticeTray(!open))}
      style={styles.bell}
    >
      {open ? (
        <View testID="closeNoticeTray">
          <Icon name="ios-close-circle-outline" size={28} color={Colors.background} />
        </View>
      ) : (
        <View testID="openNoticeTray">
          <Image source={count ? Images.notification : Images.noNotification} style={styles.bellPicture} />
        </View>
      )}
      {!open && count > 0 && (
        <View style={styles.badge}>
          <Text style={styles.count}>{count}</Text>
        </View>
      )}
    </Touchable>
  );
}

/**
 * Row, end slots and bell share the height 45, so change them together. Extra buttons take their
 * width from the logo's slot: one that is 40 wide moves the logo 20 to the left. The badge is
 * positioned absolutely and so doesn't shift the bell's picture.
 */
const styles = createStyles({
  bar: {
    backgroundColor: Colors.navigationBackground,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  row: {height: 45, flexDirection: 'row', alignItems: 'center'},
  // both ends are equally wide, also without a button, so that the logo stands in the middle
  endSlot: {width: Metrics.touchTarget, height: 45},
  logoSlot: {flex: 1, alignItems: 'center'},
  logo: {width: 200, height: 30, resizeMode: 'contain'},
  // a narrower bell would take presses beyond the edge of the window, and browsers would shift the page
  bell: {
    minWidth: Metrics.touchTarget,
    height: 45,
    paddingRight: 12,
    alignItems: 'flex-end',
    justifyContent: 'center',
  },
  bellPicture: {width: 26, height: 26, marginBottom: -2, resizeMode: 'contain'},
  badge: {
    position: 'absolute',
    top: 6,
    right: 4,
    minWidth: 18,
    height: 18,
    borderRadius: 13,
    borderWidth: 1,
    borderColor: Colors.white,
    backgroundColor: Colors.redBackground,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: {
    minWidth: 14,
    paddingHorizontal: 2,
    textAlign: 'center',
    color: Colors.white,
    fontSize: 15,
    lineHeight: 16,
    fontWeight: '300',
  },
});
