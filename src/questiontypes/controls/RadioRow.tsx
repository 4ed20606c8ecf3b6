import {StyleSheet, View} from 'react-native';

import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface RadioRowProps {
  text: string;
  selected: boolean;
  onPress: () => void;
  testID: string;
}

/** One option out of a list: the chosen one is filled, and so is its dot. */
export function RadioRow({text, selected, onPress, testID}: RadioRowProps) {
  return (
    <Touchable
      role="radio"
      aria-checked={selected}
      aria-label={text}
      testID={testID}
      onPress={onPress}
      style={[styles.row, selected && styles.chosen]}
    >
      <RadioDot selected={selected} />
      <Text style={styles.text}>{text}</Text>
    </Touchable>
  );
}

export const RadioDot = ({selected}: {selected: boolean}) => (
  <View style={[styles.ring, selected && styles.selectedRing]}>
    {selected && <View style={styles.dot} />}
  </View>
);

const styles = StyleSheet.create({
  row: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: '#E9E9E9',
    backgroundColor: Colors.white,
  },
  chosen: {borderColor: '#CAE5EB', backgroundColor: '#F2FCFF'},
  ring: {
    width: 14,
    height: 14,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 7,
    borderWidth: 2,
    borderColor: Colors.navyBlue,
  },
  selectedRing: {borderColor: Colors.lightBlueBackground},
  dot: {width: 7, height: 7, borderRadius: 3.5, backgroundColor: Colors.lightBlueBackground},
  text: {...Type.note, flexShrink: 1, color: Colors.navyBlue},
});
