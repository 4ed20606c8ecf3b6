/*
 * Shows one order as a line that works as a single check box. Any stored answer counts as ticked,
 * and a press reports the opposite of what is shown. The tick itself is drawn from the answer that
 * comes back, not from state kept here.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf, type QuestionView} from '../contract';
import {CheckCircle} from '../controls/CheckCircle';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** A line in a list of orders. A press marks it as ordered or given, and another press removes the mark. */
export const LabOrderQuestion: QuestionView<'LabOrder'> = ({question, answer, onButtonPress}) => {
  const {text = '', warningText, description} = question;
  // The label joins the texts that exist, so a screen reader gets the warning along with the name,
  // without stray commas for missing parts. The double negations below turn an empty text into
  // false, because React Native doesn't accept a bare string outside a Text.
  return (
    <Touchable
      role="checkbox"
      aria-checked={!!answer}
      aria-label={[text, warningText, description].filter(Boolean).join(', ')}
      testID={testIdOf(question, 0)}
      onPress={() => onButtonPress(!answer)}
      reach="none"
      style={styles.line}
    >
      <View style={styles.texts}>
        <Text style={styles.text}>{text}</Text>
        {!!warningText && <Text style={styles.warning}>{warningText}</Text>}
        {!!description && <Text style={styles.description}>{description}</Text>}
      </View>
      <CheckCircle checked={!!answer} opaqueImage imageSize={30} />
    </Touchable>
  );
};

const styles = createStyles({
  line: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingVertical: Space.s,
  },
  texts: {flex: 1},
  text: {...Type.heading, fontWeight: '300', color: Colors.navigationBackground},
  warning: {...Type.body, color: Colors.redBackground},
  description: {...Type.note, color: Colors.mediumGrey},
});
