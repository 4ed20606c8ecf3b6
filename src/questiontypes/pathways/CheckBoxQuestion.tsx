import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {testIdOf, type QuestionView} from '../contract';
import {CheckBoxRow} from '../controls/CheckBoxRow';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** "None of these are present". It ends a list of criteria, and is shown in capitals. */
const NONE_OF_THESE = 2162;

/** A finding or a task, ticked or not. */
export const CheckBoxQuestion: QuestionView<'checkBox'> = ({question, answer, onButtonPress, disable}) => (
  <View style={styles.question}>
    <CheckBoxRow
      checkText={question.id === NONE_OF_THESE ? question.text!.toUpperCase() : question.text!}
      checkState={!!answer}
      checkFunction={() => onButtonPress(!answer)}
      disable={disable}
      testID={testIdOf(question, 0)}
    />
  </View>
);

const styles = createStyles({question: {width: '100%', maxWidth: QUESTION_WIDTH}});
