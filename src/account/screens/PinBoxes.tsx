import {Pressable, StyleSheet} from 'react-native';

import {platformKind} from '@/platform/device';
import {Text} from '@/ui/Text';
import {Colors} from '@/ui/theme';

import {PIN_LENGTH} from '../pin';

interface PinBoxesProps {
  /** How many digits are there; which ones is never shown. */
  filled: number;
  label: string;
  onPress?: () => void;
}

export function PinBoxes({filled, label, onPress}: PinBoxesProps) {
  return (
    <Pressable
      role={onPress ? 'button' : 'img'}
      aria-label={`${label}, ${filled} of ${PIN_LENGTH} digits`}
      disabled={!onPress}
      onPress={onPress}
      style={styles.row}
    >
      {Array.from({length: PIN_LENGTH}, (_, place) => (
        <Text key={place} style={[styles.box, place < filled && styles.filled]}>
          {place < filled ? '●' : ''}
        </Text>
      ))}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    width: '100%',
    maxWidth: 340,
    alignSelf: 'center',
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
