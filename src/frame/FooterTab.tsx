/*
 * Supplies the bar and the single tab that the footers of an event are built from. FooterTabs sets
 * the height and lays its children in a row, where each FooterTab takes an equal share of the
 * width. A tab draws its icon and label through TabFace unless it is given children, and those can
 * use TabFace themselves.
 */
import type {ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useLowWindow} from '@/ui/useLowWindow';

const HEIGHT = 65;
const LOW_HEIGHT = 50;

/** The place of an event's tabs. Those of a pathway leave more room to its questions. */
export function FooterTabs({low, children}: {low?: boolean; children: ReactNode}) {
  // A low window gets the lower bar whatever the caller says: 50 instead of 65.
  const isSideways = useLowWindow();
  return (
    <View role="tablist" style={[styles.bar, (low || isSideways) && styles.lowBar]}>
      {children}
    </View>
  );
}

/** The tabs of an event that the user works on: its working screen, its document, its team. */
export interface WorkingTabs {
  onPressActive: () => unknown;
  onPressDocument: () => unknown;
  onPressShare: () => unknown;
  isActiveActive?: boolean;
  isDocumentActive?: boolean;
  isShareActive?: boolean;
}

interface FooterTabProps {
  label: string;
  icon: ReactNode;
  active?: boolean;
  testID?: string;
  /** A line under the open tab, beside its colour. */
  underlined?: boolean;
  onPress: () => unknown;
  /** In place of icon and label. */
  children?: ReactNode;
}

/**
 * The default test ID comes from the label without its blanks and signs: "My Tab" gives
 * FooterMyTab. A changed label changes the ID too, unless testID is passed.
 */
export function FooterTab({
  label,
  icon,
  active = false,
  testID = `Footer${label.replace(/\W/g, '')}`,
  underlined,
  onPress,
  children,
}: FooterTabProps) {
  // An underlined tab has its line of 3 while closed as well, only in white, so icon and label
  // don't shift when the tab opens.
  return (
    <Touchable
      role="tab"
      aria-label={label}
      aria-selected={active}
      testID={testID}
      reach="none"
      onPress={onPress}
      style={[styles.tab, underlined && styles.underline, underlined && active && styles.activeUnderline]}
    >
      {children ?? <TabFace icon={icon} label={label} active={active} />}
    </Touchable>
  );
}

export const TabFace = ({icon, label, active}: Pick<FooterTabProps, 'icon' | 'label' | 'active'>) => (
  <>
    {icon}
    <Text numberOfLines={1} style={[styles.label, active && styles.activeLabel]}>
      {label}
    </Text>
  </>
);

const styles = createStyles({
  bar: {
    height: HEIGHT,
    flexDirection: 'row',
    backgroundColor: Colors.white,
    borderTopWidth: 1,
    borderTopColor: Colors.lightGrey,
  },
  lowBar: {height: LOW_HEIGHT},
  tab: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    borderRightWidth: 1,
    borderRightColor: Colors.lightGrey,
  },
  underline: {borderBottomWidth: 3, borderBottomColor: Colors.white},
  activeUnderline: {borderBottomColor: Colors.lightBlueBackground},
  label: {fontSize: 10, lineHeight: 14, color: Colors.mediumGrey},
  activeLabel: {color: Colors.navigationBackground, fontWeight: '700'},
});
