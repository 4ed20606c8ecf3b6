import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf} from '../contract';
import {AnswerButton} from './AnswerButton';
import {QUESTION_WIDTH} from './questionWidth';

interface AnswerButtonsProps {
  question: QuestionDefinition;
  /** The default is the question's text. */
  text?: string;
  answers: readonly string[];
  /** The position of the chosen answer. */
  chosen: unknown;
  onPress: (position: number) => void;
}

/** A question with two or three answers in a row. Pressing another answer changes it, but it can't be cleared. */
export const AnswerButtons = ({
  question,
  text = question.text,
  answers,
  chosen,
  onPress,
}: AnswerButtonsProps) => (
  <View role="radiogroup" aria-label={text} testID={testIdOf(question)} style={styles.question}>
    <Text style={styles.text}>{text}</Text>
    <View style={styles.buttons}>
      {answers.map((answer, position) => (
        <AnswerButton
          key={position}
          text={answer}
          testID={testIdOf(question, position)}
          isActive={chosen === position}
          onPress={() => onPress(position)}
        />
      ))}
    </View>
  </View>
);

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.xs},
  text: {...Type.body, color: Colors.mediumGrey},
  buttons: {flexDirection: 'row', gap: Space.s},
});
