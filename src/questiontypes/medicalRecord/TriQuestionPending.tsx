/*
 * Offers three choices beside a laboratory value, with earlier results to pick from below. Both
 * views delegate to LabChoice and differ in what is chosen before an answer exists and in how they
 * recognise the current result. A choice goes to onButtonPress and a picked result to onDropdown,
 * so the two stay separate.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {testIdOf, type InputsOf, type QuestionProps, type QuestionView} from '../contract';
import {EarlierReadings} from '../controls/EarlierReadings';
import {EmrRow} from '../controls/EmrRow';
import {RadioList} from '../controls/RadioList';
import {emrMark, isLabInBounds, type EmrLab} from '../operations';

/** Yes, pending or no, depending on a laboratory result. It is pending until a user or a result decides. */
export const TriQuestionPending: QuestionView<'triQuestionPending'> = (props) => (
  <LabChoice
    {...props}
    chosen={props.answer?.answer ?? PENDING}
    description={props.question.description}
    isChosen={({LabDate}) => LabDate === props.vital?.LabDate}
  />
);

/** A lactate value in one of three ranges. */
export const TriQuestionLac: QuestionView<'triQuestionLac'> = (props) => (
  <LabChoice
    {...props}
    chosen={props.answer?.answer}
    isChosen={({LabID, Value, LabDate}) =>
      LabID === props.vital?.LabID && Value === props.vital.Value && LabDate === props.vital.LabDate
    }
  />
);

/**
 * A position in the texts of LabChoice: 0 is yes, 1 is pending and 2 is no. It is only a display
 * default, and nothing is reported until a press. The default must use ??, because || would turn a
 * stored 0, yes, into pending.
 */
const PENDING = 1;

type LabChoiceProps = QuestionProps<'triQuestionPending' | 'triQuestionLac'> &
  InputsOf<'triQuestionPending'> & {
    /**
     * Undefined leaves all three choices open, as for a lactate question without an answer.
     */
    chosen: number | undefined;
    /**
     * The lactate view doesn't pass one, so its row has no description even if the question does.
     */
    description?: string;
    /**
     * Marks the current result in the list. Pending compares only the date, while lactate also
     * needs the same ID and value, which tells apart results that share a date.
     */
    isChosen: (lab: EmrLab) => boolean;
  };

function LabChoice({
  question,
  answer,
  vital,
  vitals,
  chosen,
  description,
  isChosen,
  onButtonPress,
  onDropdown,
}: LabChoiceProps) {
  // These defaults replace only undefined. A text that is null or empty in the question is used as
  // it is.
  const {yesText = 'YES', pendingText = 'PENDING', noText = 'NO', units} = question;
  return (
    <>
      <EmrRow
        question={question}
        mark={emrMark(question, answer)}
        description={description}
        values={[vital && [vital.Value, units].filter(Boolean).join(' ')]}
      >
        <View style={styles.choices}>
          <RadioList
            question={question}
            testID={testIdOf(question, 'choices')}
            texts={[yesText, pendingText, noText]}
            chosen={chosen}
            onChoose={onButtonPress}
          />
        </View>
      </EmrRow>
      <EarlierReadings
        question={question}
        readings={vitals}
        chosen={vital}
        placeholder="No Lab Selected"
        timeOf={({LabDate}) => LabDate}
        linesOf={({Value}) => [Value]}
        isWorrying={({Value}) => !isLabInBounds(question, Value)}
        isChosen={isChosen}
        onChoose={onDropdown}
      />
    </>
  );
}

const styles = createStyles({choices: {width: 120}});
