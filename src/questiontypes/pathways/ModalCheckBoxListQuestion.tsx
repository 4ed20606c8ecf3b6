/*
 * Draws a question whose options are ticked in a modal list, and repeats the ticked options as
 * labels below the box that opens it. The stored answer drives all of it: `selectedIndexes` holds
 * positions in `question.options`, and no choice is kept here. A press in the list goes through
 * `toggledOption`, so the count, the ticks and the labels change once a new answer comes back in
 * through the props.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionOption} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {CheckBoxList} from '../controls/CheckBoxList';
import {ModalList} from '../controls/ModalList';
import {SelectionCountBox} from '../controls/SelectionCountBox';
import {toggledOption} from '../operations';
import {pressed} from '../controls/pressed';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** A list of findings to tick. Their number and names stay visible. */
export const ModalCheckBoxListQuestion: QuestionView<'modalCheckBoxList'> = (props) => {
  const {question, answer} = props;
  // Positions stand in the order of ticking, for example [1, 0]. Without an answer the list is
  // empty, so the count is 0 and no labels are drawn.
  const chosen = answer?.selectedIndexes ?? [];
  const options: readonly QuestionOption[] = question.options ?? [];
  // The labels walk through the options and not through `chosen`, so the ticks [1, 0] still read
  // as option 0, then option 1.
  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <ModalList
        title={question.text}
        opener={(open) => (
          <SelectionCountBox
            text={question.text ?? ''}
            numberSelected={chosen.length}
            testID={testIdOf(question, 'list')}
            onPress={open}
          />
        )}
      >
        {() => (
          <CheckBoxList
            question={question}
            chosen={chosen}
            onPress={pressed(toggledOption, props)}
            more={({description}) => ({checkWarning: description})}
          />
        )}
      </ModalList>
      {chosen.length > 0 && (
        <View style={styles.labels}>
          {options.map(
            (option, position) =>
              chosen.includes(position) && (
                <Text key={position} style={styles.label}>
                  {option?.text}
                </Text>
              ),
          )}
        </View>
      )}
    </View>
  );
};

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s},
  labels: {flexDirection: 'row', flexWrap: 'wrap', gap: Space.xs},
  label: {
    ...Type.onBlue,
    paddingHorizontal: Space.s,
    paddingVertical: Space.xs,
    borderRadius: 4,
    color: Colors.white,
    backgroundColor: Colors.lightBlueBackground,
  },
});
