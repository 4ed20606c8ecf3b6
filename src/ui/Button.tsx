import type {ReactNode} from 'react';
import {Pressable, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';

import {Text} from './Text';
import {Colors, Metrics} from './theme';

export interface ButtonProps {
  text: string;
  onPress: () => unknown;
  /** Primary is the one thing to do on a screen; go starts something, danger ends or deletes. */
  kind?: 'primary' | 'go' | 'danger' | 'outline' | 'quiet';
  /** Stands before the text. */
  icon?: ReactNode;
  disabled?: boolean;
  /** Laid over the button: place and size, seldom colour. */
  style?: StyleProp<ViewStyle>;
  /** Said by a screen reader in place of the text. */
  accessibilityLabel?: string;
  /** Without one it is made from the text: "Save Note" gives savenoteButton. */
  testID?: string;
}

export const buttonId = (text: string): string => `${text.replace(/\s/g, '').toLowerCase()}Button`;

export function Button({
  text,
  onPress,
  kind = 'primary',
  icon,
  disabled = false,
  style,
  accessibilityLabel = text,
  testID = buttonId(text),
}: ButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{disabled}}
      disabled={disabled}
      testID={testID}
      // the press itself is not handed on: navigation targets take their inputs as first argument
      onPress={() => onPress()}
      style={({pressed}) => [
        styles.button,
        looks[kind],
        disabled && (kind === 'quiet' || kind === 'outline' ? styles.faded : styles.disabled),
        pressed && styles.pressed,
        style,
      ]}
    >
      {icon}
      <Text style={[styles.text, labels[kind]]}>{text}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 54,
    minWidth: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: 'transparent',
  },
  text: {
    flexShrink: 1,
    fontSize: Metrics.isWide ? 20 : 19, // white on light blue is read by its size
    fontWeight: '700',
    textAlign: 'center',
  },
  pressed: {opacity: 0.7},
  disabled: {backgroundColor: Colors.lightBlueDisabled},
  faded: {opacity: 0.4},
});

const looks = StyleSheet.create({
  primary: {backgroundColor: Colors.lightBlueBackground},
  go: {backgroundColor: Colors.greenBackground},
  danger: {backgroundColor: Colors.redBackground},
  outline: {backgroundColor: Colors.white, borderColor: Colors.lightBlueBackground},
  quiet: {backgroundColor: 'transparent'},
});

const labels = StyleSheet.create({
  primary: {color: Colors.white},
  go: {color: Colors.black},
  danger: {color: Colors.white},
  outline: {color: Colors.blueBase},
  quiet: {color: Colors.blueBase, fontSize: Metrics.isWide ? 20 : 17, fontWeight: '600'},
});
