import {Pressable, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';

import {operations} from '@/core/runtime';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors} from '@/ui/theme';

interface FlashButtonProps {
  text: string;
  onPress: () => unknown;
  style?: StyleProp<ViewStyle>;
}

/** Starts a code at once: beside every sign-in, and found without reading. */
export function FlashButton({text, onPress, style}: FlashButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={text}
      onPress={() => void onPress()}
      style={({pressed}) => [styles.button, pressed && styles.pressed, style]}
    >
      <Icon name="flash" size={24} color={Colors.lightBlueBackground} />
      <Text style={styles.text}>{text}</Text>
    </Pressable>
  );
}

/** A code before anybody has signed in. */
export function RRTCodeButton({style}: {style?: StyleProp<ViewStyle>}) {
  return <FlashButton text="RRT CODE" onPress={() => operations().startQuickCode()} style={style} />;
}

const styles = StyleSheet.create({
  button: {
    minWidth: 116,
    minHeight: 54,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.lightBlueBackground,
    backgroundColor: Colors.white,
  },
  pressed: {backgroundColor: Colors.selectedInterventionButton},
  text: {color: Colors.blueBase, fontSize: 15, fontWeight: '700'},
});
