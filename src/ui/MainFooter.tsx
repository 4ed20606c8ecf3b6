/*
 * Draws a bar of three tabs, each with an icon and a label. The caller says which tab is active,
 * as nothing here reads the current route. A press runs the caller's handler if there is one, and
 * otherwise navigates to the tab's screen. The footer is memoized, so handlers that are created
 * anew on each render of the parent make it draw again.
 */
import {memo} from 'react';
import {View} from 'react-native';

import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';

import {Icon, type IconName} from './icons/Icon';
import {Text} from './Text';
import {Colors} from './theme';
import {Touchable} from './Touchable';

interface MainFooterProps {
  isEventsActive?: boolean;
  /**
   * Marks the tab labelled "Create Event", which opens `PathwayEntry`.
   */
  isPathwaysActive?: boolean;
  isManageActive?: boolean;
  /** Runs instead of opening the tab's own screen. */
  onPressEvents?: (() => unknown) | null;
  /**
   * Null and undefined both mean the default screen. A handler replaces the navigation, so it must
   * navigate itself if the screen should change.
   */
  onPressPathways?: (() => unknown) | null;
  onPressManage?: (() => unknown) | null;
}

/** The tabs of the home screens. */
export const MainFooter = memo(function MainFooter(props: MainFooterProps) {
  return (
    <View style={styles.bar} role="tablist">
      <Tab
        label="Events"
        icon="ios-photos"
        active={props.isEventsActive}
        onPress={props.onPressEvents || (() => navigate('EventsMain'))}
      />
      <Tab
        label="Create Event"
        icon="md-add"
        active={props.isPathwaysActive}
        onPress={props.onPressPathways || (() => navigate('PathwayEntry'))}
      />
      <Tab
        label="Settings"
        icon="md-settings"
        active={props.isManageActive}
        testID="SettingsFooter"
        onPress={props.onPressManage || (() => navigate('Settings'))}
      />
    </View>
  );
});

interface TabProps {
  label: string;
  icon: IconName;
  active?: boolean;
  testID?: string;
  onPress: () => unknown;
}

function Tab({label, icon, active = false, testID, onPress}: TabProps) {
  return (
    <Touchable
      role="tab"
      aria-label={label}
      aria-selected={active}
      testID={testID}
      onPress={onPress}
      style={[styles.tab, active && styles.activeTab]}
      pressedStyle={styles.pressed}
    >
      <Icon name={icon} size={25} color={active ? Colors.lightBlueBackground : Colors.navigationBackground} />
      <Text style={styles.label}>{label}</Text>
    </Touchable>
  );
}

/**
 * The bar's 50 are the 49 of a tab and the border of 1 above it. Every tab has a lower border of
 * 3, white while inactive, so activating one changes colours and doesn't move its icon.
 */
const styles = createStyles({
  bar: {
    height: 50,
    flexDirection: 'row',
    backgroundColor: Colors.white,
    borderTopWidth: 1,
    borderTopColor: Colors.lightGrey,
  },
  tab: {
    flex: 1,
    height: 49,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 3,
    borderBottomColor: Colors.white,
  },
  activeTab: {borderBottomColor: Colors.lightBlueBackground},
  pressed: {opacity: 0.9},
  label: {color: Colors.navigationBackground, fontSize: 10, fontWeight: '100'},
});
