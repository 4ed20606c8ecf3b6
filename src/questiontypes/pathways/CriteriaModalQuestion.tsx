/*
 * Lets somebody tick criteria in a list and shows the resulting verdict on the closed question.
 * Two exported views share one implementation and differ in whether additional criteria may be
 * asked for. A press goes through criteriaAfterPress, and the verdict is then read from the stored
 * answer rather than worked out here.
 */
import {useState} from 'react';

import {createStyles} from '@/platform/sizes';
import type {QuestionOption} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import type {QuestionProps, QuestionView} from '../contract';
import {CheckBoxList} from '../controls/CheckBoxList';
import {pressed} from '../controls/pressed';
import {TickList} from '../controls/TickList';
import {criteriaAfterPress} from '../operations';

/** A list of criteria to tick. It shows whether they are met. */
export const CriteriaModalQuestion: QuestionView<'criteriaModal'> = (props) => (
  <Criteria {...props} showAdditional={false} />
);

/** The same with additional criteria. While they apply, they come first. */
export const CriteriaAdditionalModalQuestion: QuestionView<'criteriaAdditionalModal'> = (props) => (
  <Criteria {...props} />
);

type CriteriaProps = QuestionProps<'criteriaModal' | 'criteriaAdditionalModal'> & {showAdditional: boolean};

function Criteria(props: CriteriaProps) {
  const {question, answer} = props;
  // Without a record there is no verdict. A record whose answer is false still gives a text,
  // NoMeetText.
  const verdict = answer && (answer.answer ? question.MeetText : question.NoMeetText);
  return (
    <TickList question={question} text={verdict} placeholder="Not Completed">
      <CriteriaList {...props} />
    </TickList>
  );
}

function CriteriaList({showAdditional, ...props}: CriteriaProps) {
  const {question, answer} = props;
  // Main and additional criteria share one list of chosen positions, and the additional ones are
  // numbered after the main ones. With 4 main options, position 3 is the last main one and
  // position 4 the first additional one. The check below and the "from" of the additional list
  // must both use this count.
  const mainCount = question.options?.length ?? 0;
  // What is chosen counts, even if it is no longer asked for. So it can be seen and taken back.
  const [hasChosen] = useState(() => answer?.selectedIndexes?.some((position) => position >= mainCount));
  // Both lists get the same chosen positions and the same press rule, so a press in either one
  // changes the same answer.
  const list = {
    question,
    chosen: answer?.selectedIndexes,
    onPress: pressed(criteriaAfterPress, props),
    more: ({description}: QuestionOption) => ({description}),
  };
  return (
    <>
      {(showAdditional || hasChosen) && (
        <>
          <Text style={styles.group}>{question.AdditionalOptionsHeader}</Text>
          <CheckBoxList {...list} options={question.AdditionalOptions} from={mainCount} />
          <Text style={styles.group}>{question.OptionsHeader}</Text>
        </>
      )}
      <CheckBoxList {...list} />
    </>
  );
}

const styles = createStyles({
  group: {
    ...Type.body,
    width: '100%',
    marginVertical: Space.s,
    padding: Space.m,
    fontWeight: '600',
    color: Colors.navigationBackground,
    backgroundColor: Colors.cycleDark,
  },
});
