/*
 * Draws a check box beside its text as one pressable row. The state belongs to the parent:
 * `ticked` comes in, `onPress` goes out, and nothing changes on screen until the parent passes a
 * new `ticked`.
 */
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Icon} from './icons/Icon';
import {Text} from './Text';
import {Colors, Metrics, Space, Type} from './theme';
import {Touchable} from './Touchable';

interface TickRowProps {
  text: string;
  ticked: boolean;
  /**
   * Gets no value, unlike the `onChange` of a switch row, so the caller must work out the new
   * state itself.
   */
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/** A check box with its text. A tap on either changes it. */
export function TickRow({text, ticked, onPress, style}: TickRowProps) {
  return (
    <Touchable
      role="checkbox"
      aria-checked={ticked}
      aria-label={text}
      onPress={onPress}
      style={[styles.row, style]}
    >
      <TickBox ticked={ticked} />
      <Text style={styles.text}>{text}</Text>
    </Touchable>
  );
}

/**
 * Only the drawing: it has no role and takes no press, so whatever surrounds it must report the
 * state, as the row does with `aria-checked`.
 */
export const TickBox = ({ticked}: {ticked: boolean}) => (
  <View style={[styles.box, ticked && styles.ticked]}>
    {ticked && <Icon name="ios-checkmark" size={20} color={Colors.white} />}
  </View>
);

/**
 * The box of 24 less a border of 2 on each side leaves 20, the size of the tick.
 */
const styles = createStyles({
  row: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: Space.s},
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
  text: {...Type.body, flexShrink: 1, color: Colors.navigationBackground},
});
