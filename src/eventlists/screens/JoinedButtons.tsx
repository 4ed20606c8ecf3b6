/*
 * Draws a few options as one joined row that behaves as a radio group. It keeps no state: a press
 * hands the value to the caller, and the marking moves only when the caller passes a new selected
 * value.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface JoinedButtonsProps {
  /** Of the group. */
  label: string;
  /**
   * The value is also the key of the button, so no two options may share one.
   */
  options: readonly {value: number; text: string; testID?: string}[];
  /**
   * A value that none of the options has leaves all of them unmarked.
   */
  selected: number;
  /**
   * Called for the button already chosen as well; what it returns is ignored.
   */
  onChange: (value: number) => unknown;
  /** The ground of the chosen one. */
  colour: string;
  disabled?: boolean;
}

/** One choice out of a few, side by side. */
export const JoinedButtons = ({label, options, selected, onChange, colour, disabled}: JoinedButtonsProps) => (
  <View role="radiogroup" aria-label={label} style={styles.row}>
    {options.map(({value, text, testID}) => {
      const isSelected = value === selected;
      return (
        <Touchable
          key={value}
          role="radio"
          aria-checked={isSelected}
          aria-label={text}
          testID={testID}
          disabled={disabled}
          reach="none"
          onPress={() => onChange(value)}
          style={[styles.button, isSelected && {backgroundColor: colour}]}
        >
          <Text style={[styles.text, {color: isSelected ? Colors.white : colour}]}>{text}</Text>
        </Touchable>
      );
    })}
  </View>
);

/**
 * The row cuts off what sticks out, which gives the square buttons at both ends its rounded
 * corners.
 */
const styles = createStyles({
  row: {
    flexDirection: 'row',
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.dividersLight,
    overflow: 'hidden',
  },
  button: {
    flex: 1,
    minHeight: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.lightGrey,
  },
  text: {...Type.note, fontWeight: '700', textAlign: 'center'},
});
