import {Image, Pressable, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';

import {navigate} from '@/core/runtime';
import type {NavigationTarget} from '@/shell/routes';

import {Images} from './images';

interface BackButtonProps {
  to: NavigationTarget;
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

/** The chevron at the left of a header. */
export function BackButton({to, testID = 'BackButton', style}: BackButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Back"
      testID={testID}
      hitSlop={6}
      onPress={() => navigate(to)}
      style={({pressed}) => [styles.slot, style, pressed && styles.pressed]}
    >
      <Image source={Images.chevronLeft} style={styles.chevron} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  slot: {width: 45, height: 45, alignItems: 'center', justifyContent: 'center'},
  pressed: {opacity: 0.5},
  chevron: {width: 20, height: 20, resizeMode: 'contain'},
});
