import {StyleSheet, View} from 'react-native';

import {Colors, Space} from '@/ui/theme';
import {SubTitleText} from '@/ui/titles';

import {testIdOf, type QuestionView} from '../contract';
import {CheckCircle} from '../controls/CheckCircle';
import {DropDownSelect} from '../controls/DropDownSelect';
import {optionAt} from '../operations';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** One choice out of scored options, with its score. */
export const DropDownCounterQuestion: QuestionView<'dropDownCounter'> = ({
  question,
  answer,
  onButtonPress,
}) => {
  const option = optionAt(question.options, answer?.selectedIndex);
  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <View style={styles.choice}>
        <DropDownSelect
          question={question}
          chosen={answer?.selectedIndex}
          heading={question.description && <SubTitleText text={question.description} isBold />}
          more={({score}) => ({imageOverride: String(score ?? 0)})}
          onChoose={onButtonPress}
        />
      </View>
      <CheckCircle text={option ? String(option.score ?? 0) : ''} checked={!!option} size={40} />
    </View>
  );
};

const styles = StyleSheet.create({
  question: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    padding: Space.m,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.dividersLight,
    backgroundColor: Colors.white,
  },
  choice: {flex: 1},
});
