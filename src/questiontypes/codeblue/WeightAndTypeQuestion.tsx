/*
 * The weight and its type are edited as one unfinished value, and nothing reaches onButtonPress
 * until "Continue" is pressed. Two checks run on the typed text: enteredPALSWeight gives the
 * weight that enables the button, and weightFault gives the message that replaces the title.
 */
import {View} from 'react-native';

import {hideKeyboard} from '@/platform/keyboard';
import {createStyles} from '@/platform/sizes';
import {enteredPALSWeight, weightFault} from '@/protocols';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {ChoiceBar} from '../controls/ChoiceBar';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {useUnfinished} from '../controls/useUnfinished';

/** A child's weight, from which all doses are calculated. Nothing is stored before "Continue". */
export const WeightAndTypeQuestion: QuestionView<'weightAndType'> = ({
  question,
  answer,
  inFocus = false,
  estimated = false,
  onButtonPress,
}) => {
  const stored = answer?.answer ?? '';
  // The stored answer and the given type are where editing starts. The last function describes the
  // entry, for example as the question's text with "12 kg", and gives an empty text while nothing
  // is typed.
  const {value, change, finish} = useUnfinished(
    testIdOf(question),
    {typed: stored, estimatedWeight: estimated},
    ({typed}) => (typed ? `${question.text}: ${typed} kg` : ''),
  );
  const {typed, estimatedWeight} = value;
  const weight = enteredPALSWeight(typed);
  // parseFloat gives NaN for an empty field or a lone point, and 0 for "0" or "0.", so no message
  // interrupts these beginnings. The button stays tied to weight, not to this message.
  const fault = parseFloat(typed) ? weightFault(typed) : ''; // "0" may become "0.5"
  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <Text aria-live="polite" style={[styles.title, !!fault && styles.fault]}>
        {fault || 'Enter weight and type'}
      </Text>
      <TextField
        label="Weight in kg"
        testID={testIdOf(question, 'weight')}
        value={typed}
        onChangeText={(text) => change({...value, typed: text})}
        placeholder="_____"
        inputMode="decimal"
        returnKeyType="done"
        maxLength={4}
        autoFocus={inFocus}
        textStyle={styles.weight}
        right={<Text style={styles.unit}>kg</Text>}
      />
      <ChoiceBar
        question={question}
        label="Type of weight"
        texts={['Estimated', 'Actual']}
        chosen={estimatedWeight ? 0 : 1}
        onChoose={(position) => {
          // The spread keeps the typed weight, which is part of the same value and would be lost
          // without it.
          change({...value, estimatedWeight: position === 0});
          hideKeyboard(); // number pads have no key to close them, and may cover "Continue"
        }}
      />
      <Button
        text="Continue"
        testID={testIdOf(question, 'continue')}
        disabled={!weight}
        onPress={() => {
          // This also tells TypeScript that weight isn't empty in the report below.
          if (!weight) return;
          finish();
          // An untouched weight is reported exactly as it was stored, even if enteredPALSWeight
          // would write it differently. Changing "Estimated" to "Actual" therefore leaves the
          // weight as it is.
          onButtonPress({answer: typed === stored ? stored : weight, estimatedWeight});
        }}
      />
    </View>
  );
};

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, alignSelf: 'center', gap: Space.m},
  title: {...Type.heading, textAlign: 'center', color: Colors.navigationBackground},
  fault: {color: Colors.redBackground},
  weight: {...Type.display, textAlign: 'center'},
  unit: {...Type.title, alignSelf: 'center', paddingRight: Space.l, color: Colors.navigationBackground},
});
