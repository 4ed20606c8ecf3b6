/*
 * Lists the options as checkboxes that can be ticked independently. The answer holds a list of
 * entries whose value is the position of an option, so reordering the options would change what a
 * stored answer means.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Space} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {CheckBoxOption} from '../controls/CheckBoxOption';
import {CodeTitle} from '../controls/CodeTitle';
import {pressed} from '../controls/pressed';
import {listOf, toggledChoice} from '../operations';

/** Several choices of a code. */
export const MultiChoiceMultiCBQuestion: QuestionView<'multiChoiceMultiCB'> = (props) => {
  const {question, answer} = props;
  // Gets the position of the pressed option. The ticks are read from the answer, so a box changes
  // only once the new answer arrives.
  const toggle = pressed(toggledChoice, props);
  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <CodeTitle text={question.text} />
      {question.options?.map((option, position) => (
        <CheckBoxOption
          key={position}
          checkText={option?.text}
          testID={testIdOf(question, position)}
          checkState={listOf(answer?.answer).some((entry) => entry.value === position)}
          disable={option?.disabled}
          checkFunction={() => toggle(position)}
        />
      ))}
    </View>
  );
};

const styles = createStyles({question: {width: '100%', alignItems: 'center', gap: Space.s}});
