import {Pressable, StyleSheet, type StyleProp, type ViewStyle} from 'react-native';

import {buttonId} from './Button';
import {Text} from './Text';
import {Colors, Metrics} from './theme';

interface FullButtonProps {
  text: string;
  onPress: () => unknown;
  /** Laid over the plain form. */
  styles?: StyleProp<ViewStyle>;
  /** Looks like the plain form. */
  isInfo?: boolean;
  isGray?: boolean;
  isDarkGray?: boolean;
  /** Runs after `onPress`. */
  callBackFunction?: () => unknown;
}

/** The button that closes most screens and forms, as wide as its place. */
export function FullButton({
  text,
  onPress,
  styles: own,
  isGray,
  isDarkGray,
  callBackFunction,
}: FullButtonProps) {
  const grey = isGray || isDarkGray;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={text}
      testID={buttonId(text)}
      onPress={() => {
        onPress();
        callBackFunction?.();
      }}
      style={({pressed}) => [
        grey ? styles.grey : styles.plain,
        isDarkGray && !isGray && styles.dark,
        pressed && styles.pressed,
        !grey && own,
      ]}
    >
      <Text style={[styles.label, grey ? styles.greyLabel : styles.plainLabel]}>
        {grey ? text : text.toUpperCase()}
      </Text>
    </Pressable>
  );
}

const {isWide, windowWidth} = Metrics;
const fontSize = isWide ? 20 : windowWidth < 360 ? 14 : 16;

const styles = StyleSheet.create({
  plain: {
    backgroundColor: Colors.lightBlueBackground,
    borderBottomWidth: 1,
    borderBottomColor: Colors.lightBlueBackground,
  },
  grey: {
    flex: 1,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.mediumGrey,
    backgroundColor: Colors.mediumGrey,
  },
  dark: {backgroundColor: Colors.darkGrey},
  pressed: {opacity: 0.7},
  label: {marginTop: 18, textAlign: 'center', color: Colors.background, fontSize},
  plainLabel: {marginBottom: 17.5, fontWeight: isWide ? '400' : '200'},
  greyLabel: {marginBottom: 18, fontWeight: isWide ? '600' : '300'},
});
