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

function Criteria({showAdditional, ...props}: CriteriaProps) {
  const {question, answer} = props;
  const verdict = answer && (answer.answer ? question.MeetText : question.NoMeetText);
  const list = {
    question,
    chosen: answer?.selectedIndexes,
    onPress: pressed(criteriaAfterPress, props),
    more: ({description}: QuestionOption) => ({description}),
  };
  return (
    <TickList question={question} text={verdict} placeholder="Not Completed">
      {showAdditional && (
        <>
          <Text style={styles.group}>{question.AdditionalOptionsHeader}</Text>
          <CheckBoxList {...list} options={question.AdditionalOptions} from={question.options?.length ?? 0} />
          <Text style={styles.group}>{question.OptionsHeader}</Text>
        </>
      )}
      <CheckBoxList {...list} />
    </TickList>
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
