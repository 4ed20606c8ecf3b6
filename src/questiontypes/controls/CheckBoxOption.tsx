/*
 * Draws a pressable option whose border, background, text colour and check circle all follow
 * `checkState`, which the parent keeps and changes in `checkFunction`. Styles are layered in
 * arrays where later entries win, so the checked colour replaces the one from the base text
 * styles.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {CheckCircle} from './CheckCircle';
import {OptionFrame} from './OptionFrame';
import {QUESTION_WIDTH} from './questionWidth';

interface CheckBoxOptionProps {
  /**
   * The default applies only if this is undefined. An empty string stays empty, and the label then
   * consists of the description alone.
   */
  checkText?: string;
  /** A line under the text. */
  description?: string;
  /**
   * Gets no position, so the parent has to bind the option in the function it passes. It also runs
   * for an option that is already checked.
   */
  checkFunction: () => void;
  checkState?: boolean;
  /**
   * Blocks the press without changing a style here. `dimmed` is the opposite: it fades the texts
   * but leaves the option pressable.
   */
  disable?: boolean;
  /** Use `radio` if only one option can be chosen. */
  role?: 'checkbox' | 'radio';
  /** For choices in the greatest hurry. */
  large?: boolean;
  /** Another option is chosen instead. */
  dimmed?: boolean;
  testID: string;
}

/** An option in a code, with its check mark. */
export const CheckBoxOption = ({
  checkText = 'default checkbox',
  description,
  checkFunction,
  checkState = false,
  disable,
  role = 'checkbox',
  large,
  dimmed,
  testID,
}: CheckBoxOptionProps) => (
  <Touchable
    role={role}
    aria-checked={checkState}
    aria-label={[checkText, description].filter(Boolean).join(', ')}
    testID={testID}
    disabled={disable}
    onPress={checkFunction}
    style={[styles.row, large && styles.largeRow, checkState && styles.checkedRow]}
  >
    <CheckCircle checked={checkState} imageSize={30} opaqueImage />
    <View style={[styles.texts, dimmed && styles.dimmed]}>
      <Text style={[styles.text, large && styles.largeText, checkState && styles.checkedText]}>
        {checkText}
      </Text>
      {!!description && (
        <Text style={[styles.description, checkState && styles.checkedText]}>{description}</Text>
      )}
    </View>
  </Touchable>
);

/**
 * Read at load: a window height of 640 gives large rows at least 56 high, 641 gives 68.
 */
const {windowHeight} = Metrics;

const styles = createStyles({
  row: {...OptionFrame, width: '100%', maxWidth: QUESTION_WIDTH, borderRadius: 8, borderWidth: 2},
  largeRow: {minHeight: windowHeight < 641 ? 56 : 68},
  checkedRow: {borderColor: Colors.lightBlue, backgroundColor: Colors.selectedInterventionButton},
  texts: {flexShrink: 1},
  text: {...Type.body, fontSize: 18, fontWeight: '600', color: Colors.navyBlue},
  description: {...Type.note, color: Colors.mediumGrey},
  largeText: Type.title,
  dimmed: {opacity: 0.5},
  checkedText: {color: Colors.lightBlue},
});
