/*
 * Shows a reading from the medical record beside a YES/NO choice. Both views format their reading
 * into lines and hand them to YesNoRow, which derives the mark and the chosen button from the
 * answer. The blood pressure view adds a list of earlier readings, whose choice goes to
 * onDropdown, apart from the answer. Neither view keeps state, so what is shown changes only with
 * the inputs.
 */
import type {QuestionProps, QuestionView} from '../contract';
import {ChoiceBar} from '../controls/ChoiceBar';
import {EarlierReadings} from '../controls/EarlierReadings';
import {EmrRow} from '../controls/EmrRow';
import {bloodPressure, emrMark, isHypotensive, type EmrVital} from '../operations';

/** Whether a reading meets a criterion. */
export const BooleanEMRQuestion: QuestionView<'booleanEMR'> = ({vital, ...props}) => {
  const {lab, vital: kinds, units} = props.question;
  // A question that names neither a laboratory value nor a vital sign has nothing to look up, so
  // it draws nothing, not even the buttons.
  if (!lab && !kinds) return null;
  // Filtering drops missing units, so the reading has no trailing space. Without a reading the
  // list still has one entry, undefined.
  return <YesNoRow {...props} values={[vital && [vital.reading, units].filter(Boolean).join(' ')]} />;
};

/** The same for a blood pressure. Another reading than the newest can be chosen. */
export const BooleanEMRCalcQuestion: QuestionView<'booleanEMRCalc'> = ({
  vital,
  vitals,
  onDropdown,
  ...props
}) => {
  const {question} = props;
  return (
    <>
      <YesNoRow {...props} values={vital ? bloodPressureLines(vital) : ['', '']} />
      <EarlierReadings
        question={question}
        readings={vitals}
        chosen={vital}
        placeholder="No Value Selected"
        timeOf={({read_at}) => read_at}
        linesOf={bloodPressureLines}
        isWorrying={({reading}) => isHypotensive(question, reading)}
        isChosen={({read_at}) => read_at === vital?.read_at}
        onChoose={onDropdown}
      />
    </>
  );
};

/** The second line names the mean pressure. Without the name it would be read as the diastolic one. */
function bloodPressureLines({reading}: Partial<EmrVital>): string[] {
  const {systolic, map} = bloodPressure(reading);
  return [`SBP: ${systolic ?? ''}`, `MAP: ${map ?? ''}`];
}

interface YesNoRowProps extends QuestionProps<'booleanEMR'> {
  values: readonly (string | number | null | undefined)[];
}

/**
 * The answer is a record, not a boolean. No record selects neither button, while a record holding
 * false selects NO. Testing only answer.answer would show an unanswered question as NO.
 */
const YesNoRow = ({question, answer, values, onButtonPress}: YesNoRowProps) => (
  <EmrRow
    question={question}
    mark={emrMark(question, answer)}
    description={question.description}
    values={values}
  >
    <ChoiceBar
      question={question}
      texts={['YES', 'NO']}
      chosen={answer ? (answer.answer ? 0 : 1) : null}
      onChoose={(position) => onButtonPress(position === 0)}
    />
  </EmrRow>
);
