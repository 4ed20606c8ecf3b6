/*
 * Draws a bar of fixed height that holds a back button and nothing else.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {NavigationTarget} from '@/shell/routes';

import {BackButton} from './BackButton';
import {Colors} from './theme';

/** A plain top bar with only a back button. */
export function NavigationHeader({backButtonCallback}: {backButtonCallback: NavigationTarget}) {
  // Despite its name, `backButtonCallback` is a navigation target; it goes to `BackButton`
  // unchanged, which deals with the press.
  return (
    <View style={styles.bar}>
      <BackButton to={backButtonCallback} testID="NavigationHeaderBack" />
    </View>
  );
}

const styles = createStyles({
  bar: {
    width: '100%',
    height: 45,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: Colors.navigationBackground,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
});
