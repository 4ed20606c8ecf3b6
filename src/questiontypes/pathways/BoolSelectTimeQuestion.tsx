/*
 * Asks a yes/no question and, once the answer is yes, for a time. Both controls report through the
 * same onButtonPress: the buttons send a boolean and the time field sends what was picked. A plain
 * yes or no is stored with an empty time by answerWithTime, so a no drops the time.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Space} from '@/ui/theme';

import type {QuestionView} from '../contract';
import {PickedTimeField} from '../controls/PickedTimeField';
import {pickedTimeText} from '../operations';
import {BooleanQuestion} from './BooleanQuestion';

/** Yes or no, with a time for a yes. */
export const BoolSelectTimeQuestion: QuestionView<'boolSelectTime'> = ({question, answer, onButtonPress}) => (
  <View style={styles.question}>
    <BooleanQuestion
      question={question}
      answer={answer}
      // another press on yes would remove the time
      onButtonPress={(isYes) => (isYes && pickedTimeText(answer) ? undefined : onButtonPress(isYes))}
    />
    {answer?.answer && (
      <PickedTimeField
        question={question}
        answer={answer}
        placeholder={question.TimerText ?? ''}
        onPick={onButtonPress}
      />
    )}
  </View>
);

const styles = createStyles({question: {width: '100%', gap: Space.s}});
