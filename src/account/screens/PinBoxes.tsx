/*
 * Draws one box per PIN digit, with a dot in those already entered. The caller passes a count
 * instead of the digits, and may make the whole row pressable, as the new PIN's rows do to open
 * the pad.
 */
import {View} from 'react-native';

import {platformKind} from '@/platform/device';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {PIN_LENGTH} from '../pin';

interface PinBoxesProps {
  /** How many digits are there; which ones is never shown. */
  filled: number;
  /**
   * Starts the spoken name, so two rows on one screen need different labels.
   */
  label: string;
  onPress?: () => void;
}

export function PinBoxes({filled, label, onPress}: PinBoxesProps) {
  // With the label Pin, 2 filled and a length of 4, this reads "Pin, 2 of 4 digits".
  const name = `${label}, ${filled} of ${PIN_LENGTH} digits`;
  // Places count from 0, so 2 filled puts dots in places 0 and 1. The boxes never change order,
  // which makes the place good enough as a key.
  const boxes = Array.from({length: PIN_LENGTH}, (_, place) => (
    <Text key={place} style={[styles.box, place < filled && styles.filled]}>
      {place < filled ? '●' : ''}
    </Text>
  ));
  return onPress ? (
    <Touchable aria-label={name} onPress={onPress} style={styles.row}>
      {boxes}
    </Touchable>
  ) : (
    <View role="img" aria-label={name} style={styles.row}>
      {boxes}
    </View>
  );
}

const styles = createStyles({
  row: {
    width: '100%',
    maxWidth: 340,
    alignSelf: 'center',
    marginBottom: Space.s,
    flexDirection: 'row',
    justifyContent: 'space-evenly',
  },
  box: {
    width: 48,
    height: 48,
    lineHeight: 44,
    textAlign: 'center',
    fontSize: platformKind() === 'ios' ? 25 : 35,
    color: Colors.slateBlue,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.mediumGrey,
    backgroundColor: Colors.white,
  },
  filled: {borderColor: Colors.lightBlueBackground},
});
