import {StyleSheet, View} from 'react-native';

import {Space} from '@/ui/theme';

import type {QuestionView} from '../contract';
import {PickedTimeField} from '../controls/PickedTimeField';
import {BooleanQuestion} from './BooleanQuestion';

/** Yes or no, and after a yes the time. */
export const BoolSelectTimeQuestion: QuestionView<'boolSelectTime'> = ({question, answer, onButtonPress}) => (
  <View style={styles.question}>
    <BooleanQuestion question={question} answer={answer} onButtonPress={onButtonPress} />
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

const styles = StyleSheet.create({question: {width: '100%', gap: Space.s}});
