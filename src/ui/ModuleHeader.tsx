/*
 * Draws a dark title bar with an optional back button on the left and the title beside it.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {NavigationTarget} from '@/shell/routes';

import {BackButton} from './BackButton';
import {asTitle} from './headings';
import {Text} from './Text';
import {Colors} from './theme';

interface ModuleHeaderProps {
  /**
   * Left out, it becomes "Login", so other screens must pass their own title.
   */
  moduleText?: string;
  backTarget?: NavigationTarget;
}

/** The title bar of the sign-in, password, PIN and patient screens. */
export function ModuleHeader({moduleText = 'Login', backTarget}: ModuleHeaderProps) {
  return (
    <View style={styles.bar}>
      <View style={styles.row}>
        <View style={styles.slot}>
          {backTarget && <BackButton to={backTarget} testID="ModuleHeaderBack" style={styles.chevron} />}
        </View>
        <View style={styles.column}>
          {moduleText !== '' && (
            <Text {...asTitle} style={styles.title}>
              {moduleText}
            </Text>
          )}
        </View>
      </View>
    </View>
  );
}

/**
 * The slot keeps its width without a button, so titles start at the same left edge, 15 + 30 = 45.
 * The chevron's offset of -12 puts the button 3 from the left and 1 from the top of the row. Bar
 * height is a minimum, which lets a long title wrap.
 */
const styles = createStyles({
  bar: {
    minHeight: 45,
    backgroundColor: Colors.navigationBackground,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersDark,
  },
  row: {width: '100%', flexDirection: 'row', alignItems: 'flex-start'},
  slot: {width: 30, height: 30, marginLeft: 15, marginTop: 13},
  // large enough for a thumb, but the picture keeps its place in the bar
  chevron: {position: 'absolute', left: -12, top: -12},
  column: {flex: 1, marginRight: 15, marginTop: 10, paddingBottom: 8},
  title: {color: Colors.background, fontSize: 22, fontWeight: '300'},
});
