import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {Space} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {RadioRow} from '../controls/RadioRow';
import {earlierValue, optionAt} from '../operations';

/** One choice about the time before the app was in use. It is stored when its editor saves. */
export const RadioMultiChoiceQuestion: QuestionView<'radioMultiChoice'> = ({
  question,
  answer,
  edited,
  onButtonPress,
}) => {
  const [chosen, setChosen] = useState(edited?.value);
  const choose = (position: number) => {
    setChosen(position);
    onButtonPress(earlierValue(question, answer, position, new Date()));
  };
  return (
    <View role="radiogroup" aria-label={question.text} testID={testIdOf(question)} style={styles.options}>
      {question.options?.map((_, position) => (
        <RadioRow
          key={position}
          text={optionAt(question.options, position)?.text ?? ''}
          testID={testIdOf(question, position)}
          selected={chosen === position}
          onPress={() => choose(position)}
        />
      ))}
    </View>
  );
};

const styles = StyleSheet.create({options: {width: '100%', maxWidth: 450, gap: Space.s}});
