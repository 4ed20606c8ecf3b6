/*
 * Draws a framed box with a name and a circle that counts the chosen options. A count above 0
 * turns on the active colours, the number and the check together. The box only reports the press:
 * the list and its choices belong to the caller.
 */
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {CheckCircle} from './CheckCircle';
import {OptionFrame} from './OptionFrame';
import {QUESTION_WIDTH} from './questionWidth';

interface SelectionCountBoxProps {
  /** Shown in capitals. */
  text: string;
  numberSelected?: number;
  onPress: () => void;
  testID: string;
}

/** Opens a list, and shows how many of its options are chosen. */
export function SelectionCountBox({text, numberSelected = 0, onPress, testID}: SelectionCountBoxProps) {
  // At 0 the circle stays empty instead of showing "0", but the label for screen readers still
  // says it, as in "Drugs: 0".
  const isActive = numberSelected > 0;
  return (
    <Touchable
      aria-label={`${text}: ${numberSelected}`}
      testID={testID}
      onPress={onPress}
      reach="none"
      style={[styles.box, isActive && styles.active]}
    >
      <Text style={[styles.text, isActive && styles.activeText]}>{text.toUpperCase()}</Text>
      <CheckCircle text={isActive ? String(numberSelected) : undefined} checked={isActive} size={25} />
    </Touchable>
  );
}

/**
 * `OptionFrame` is spread first, so the smaller vertical padding after it wins.
 */
const styles = createStyles({
  box: {...OptionFrame, width: '100%', maxWidth: QUESTION_WIDTH, paddingVertical: Space.xs},
  active: {borderColor: Colors.navigationBackground},
  text: {
    flex: 1,
    fontSize: Metrics.windowWidth < 321 ? 12 : 14,
    fontWeight: '600',
    color: Colors.navigationBackground,
  },
  activeText: {color: Colors.lightBlueBackground},
});
