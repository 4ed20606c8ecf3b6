/*
 * Draws one radio option as a framed row, with a dot that can also be used alone. `selected` comes
 * from the caller and no choice is kept here, so a press changes nothing until the caller renders
 * again with a new value. `large` enlarges the dot and the text.
 */
import {View} from 'react-native';

import {createStyles, enlarged} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {OptionFrame} from './OptionFrame';

interface RadioRowProps {
  text: string;
  selected: boolean;
  onPress: () => void;
  /** For choices in a hurry. */
  large?: boolean;
  testID: string;
}

/** An option of a list. The chosen one is filled, and so is its dot. */
export function RadioRow({text, selected, onPress, large, testID}: RadioRowProps) {
  return (
    <Touchable
      role="radio"
      aria-checked={selected}
      aria-label={text}
      testID={testID}
      onPress={onPress}
      style={[styles.row, selected && styles.chosen]}
    >
      <RadioDot selected={selected} size={large ? 18 : undefined} />
      <Text style={[styles.text, large && styles.largeText, large && selected && styles.chosenText]}>
        {text}
      </Text>
    </Touchable>
  );
}

/**
 * Draws a ring, and inside it a dot of half its size only while selected. It takes no presses and
 * has no role: the row around it brings both.
 */
export function RadioDot({selected, size: drawnSize = 14}: {selected: boolean; size?: number}) {
  const size = enlarged(drawnSize);
  return (
    <View style={[styles.ring, {width: size, height: size}, selected && styles.selectedRing]}>
      {selected && <View style={[styles.dot, {width: size / 2, height: size / 2}]} />}
    </View>
  );
}

/**
 * The frame is spread first, so that the row's own height and border colour replace those of
 * `OptionFrame`. The radius of 9 is half of the large size of 18, and 4.5 is half of its dot.
 */
const styles = createStyles({
  row: {...OptionFrame, minHeight: Metrics.touchTarget, borderColor: '#E9E9E9'},
  chosen: {borderColor: '#CAE5EB', backgroundColor: '#F2FCFF'},
  ring: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 2,
    borderColor: Colors.navyBlue,
  },
  selectedRing: {borderColor: Colors.lightBlueBackground},
  dot: {borderRadius: 4.5, backgroundColor: Colors.lightBlueBackground},
  text: {...Type.note, flexShrink: 1, color: Colors.navyBlue},
  largeText: Type.body,
  chosenText: {fontWeight: '500', color: Colors.lightBlue},
});
