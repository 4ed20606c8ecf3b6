import {Pressable, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {Icon} from './icons/Icon';
import {Text} from './Text';
import {Colors, Metrics} from './theme';

interface TickRowProps {
  text: string;
  ticked: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/** A check box with its text; a tap on either turns it. */
export function TickRow({text, ticked, onPress, style}: TickRowProps) {
  return (
    <Pressable
      role="checkbox"
      aria-checked={ticked}
      aria-label={text}
      onPress={() => onPress()}
      style={({pressed}) => [styles.row, pressed && styles.pressed, style]}
    >
      <View style={[styles.box, ticked && styles.ticked]}>
        {ticked && <Icon name="ios-checkmark" size={20} color={Colors.white} />}
      </View>
      <Text style={styles.text}>{text}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: 10},
  pressed: {opacity: 0.7},
  box: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.mediumGrey,
    backgroundColor: Colors.white,
  },
  ticked: {borderColor: Colors.lightBlueBackground, backgroundColor: Colors.lightBlueBackground},
  text: {flexShrink: 1, fontSize: 17, color: Colors.navigationBackground},
});
