/*
 * Asks yes or no and collects reasons for a no in a modal list. One callback carries both:
 * onButtonPress gets true for a yes, and a list of option positions for a no. The reasons live in
 * the answer's selectedIndexes, which feeds the check boxes in the list and the labels under the
 * buttons, so both follow the stored record.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {CheckBoxList} from '../controls/CheckBoxList';
import {ModalList} from '../controls/ModalList';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {listOf, toggled} from '../operations';
import {BooleanQuestion} from './BooleanQuestion';

/** Yes or no. A no opens a list of reasons, and the chosen ones are shown below. */
export const BooleanWithModalQuestion: QuestionView<'booleanWithModal'> = ({
  question,
  answer,
  onButtonPress,
  yesText = 'YES',
  noText = 'NO',
}) => {
  // Positions in question.options, not ids. The labels and the check boxes both compare against
  // them.
  const reasons = listOf(answer?.selectedIndexes);
  return (
    <ModalList
      title={question.text}
      opener={(open) => (
        <View style={styles.question}>
          <BooleanQuestion
            question={question}
            answer={answer}
            yesText={question.yesText ?? yesText}
            noText={question.noText ?? noText}
            onButtonPress={(yes) => {
              // A yes sends true, a no sends an empty list, which is truthy and so isn't the same
              // as false. Pressing no again therefore starts with no reasons, even if some were
              // ticked before. The no is reported before the list opens, so it doesn't depend on a
              // reason being ticked.
              onButtonPress(yes || []);
              if (!yes) open();
            }}
          />
          <View style={styles.reasons}>
            {question.options?.map(
              (option, position) =>
                reasons.includes(position) && (
                  <Text key={position} style={styles.reason}>
                    {option?.text}
                  </Text>
                ),
            )}
          </View>
        </View>
      )}
    >
      {() => (
        <CheckBoxList
          question={question}
          chosen={reasons}
          onPress={(position) => onButtonPress(toggled(reasons, position))}
          // yes and no use the ids of the first positions
          more={(option) => ({testID: testIdOf(question, `reason-${question.options?.indexOf(option)}`)})}
        />
      )}
    </ModalList>
  );
};

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s},
  reasons: {flexDirection: 'row', flexWrap: 'wrap', gap: Space.s},
  reason: {
    ...Type.onBlue,
    paddingHorizontal: Space.m,
    paddingVertical: Space.xs,
    borderRadius: 14,
    overflow: 'hidden',
    color: Colors.white,
    backgroundColor: Colors.lightBlue,
  },
});
