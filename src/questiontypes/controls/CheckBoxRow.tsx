import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {CheckCircle} from './CheckCircle';
import {OptionFrame} from './OptionFrame';
import {QUESTION_WIDTH} from './questionWidth';
import {wrapping} from './wrapping';

export interface CheckBoxRowProps {
  checkText: string;
  checkState?: boolean;
  /** Without this, the row only shows its state. */
  checkFunction?: () => void;
  /** A line under the text. */
  description?: string;
  /** A line under the text, shown as a warning. */
  checkWarning?: string;
  /** A score, shown in the circle instead of the check mark. */
  imageOverride?: string;
  disable?: boolean;
  /** Use `radio` if only one option can be chosen. */
  role?: 'radio' | 'checkbox';
  testID?: string;
}

/** An option of a list. The whole row can be pressed, and its circle shows whether it is chosen. */
export function CheckBoxRow({
  checkText,
  checkState = false,
  checkFunction,
  description,
  checkWarning,
  imageOverride,
  disable = false,
  role = 'checkbox',
  testID,
}: CheckBoxRowProps) {
  return (
    <Touchable
      role={role}
      aria-checked={checkState}
      aria-label={[checkText, imageOverride, description, checkWarning].filter(Boolean).join(', ')}
      testID={testID}
      disabled={disable || !checkFunction}
      onPress={() => checkFunction?.()}
      reach="none"
      style={[styles.row, checkState && styles.checked, !checkFunction && styles.shown]}
    >
      <View style={styles.texts}>
        <Text style={[styles.text, checkState && styles.checkedText]}>{wrapping(checkText)}</Text>
        {!!description && <Text style={styles.description}>{description}</Text>}
        {!!checkWarning && <Text style={styles.warning}>{checkWarning}</Text>}
      </View>
      <CheckCircle text={imageOverride} checked={checkState} opaqueImage />
    </Touchable>
  );
}

const styles = createStyles({
  row: {...OptionFrame, width: '100%', maxWidth: QUESTION_WIDTH},
  checked: {borderColor: Colors.navigationBackground},
  shown: {opacity: 1},
  texts: {flex: 1},
  text: {...Type.body, color: Colors.navigationBackground},
  checkedText: {color: Colors.lightBlueBackground},
  description: {...Type.note, color: Colors.mediumGrey},
  warning: {...Type.note, fontWeight: '500', color: Colors.redBackground},
});
