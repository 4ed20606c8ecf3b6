/*
 * A pressable chevron that hands `to` to `navigate`. The caller names the destination; no history
 * is consulted here.
 */
import {Image, type StyleProp, type ViewStyle} from 'react-native';

import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import type {NavigationTarget} from '@/shell/routes';

import {Images} from './images';
import {Touchable} from './Touchable';

interface BackButtonProps {
  to: NavigationTarget;
  testID?: string;
  /**
   * Comes after the 45 by 45 slot in the style list, so its values win over the slot's size and
   * centring.
   */
  style?: StyleProp<ViewStyle>;
}

/** The chevron at the left of a header. */
export function BackButton({to, testID = 'BackButton', style}: BackButtonProps) {
  return (
    <Touchable aria-label="Back" testID={testID} onPress={() => navigate(to)} style={[styles.slot, style]}>
      <Image source={Images.chevronLeft} style={styles.chevron} />
    </Touchable>
  );
}

const styles = createStyles({
  slot: {width: 45, height: 45, alignItems: 'center', justifyContent: 'center'},
  chevron: {width: 20, height: 20, resizeMode: 'contain'},
});
