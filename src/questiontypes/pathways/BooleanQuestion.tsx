import {StyleSheet, View} from 'react-native';

import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {AnswerButton} from '../controls/AnswerButton';

/** Yes or no. An answer is changed by the other button, and never taken back. */
export const BooleanQuestion: QuestionView<'boolean'> = ({
  question,
  answer,
  onButtonPress,
  yesText = 'YES',
  noText = 'NO',
}) => (
  <View role="radiogroup" aria-label={question.text} testID={testIdOf(question)} style={styles.question}>
    <Text style={styles.text}>{question.text}</Text>
    <View style={styles.buttons}>
      <AnswerButton
        text={yesText}
        testID={testIdOf(question, 0)}
        isActive={!!answer && answer.answer === true}
        onPress={() => onButtonPress(true)}
      />
      <AnswerButton
        text={noText}
        testID={testIdOf(question, 1)}
        isActive={!!answer && answer.answer !== true}
        onPress={() => onButtonPress(false)}
      />
    </View>
  </View>
);

const styles = StyleSheet.create({
  question: {width: '100%', maxWidth: 450, gap: Space.xs},
  text: {...Type.body, color: Colors.mediumGrey},
  buttons: {flexDirection: 'row', gap: Space.s},
});
