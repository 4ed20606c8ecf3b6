/*
 * Shows a count between a plus and a minus button. An unanswered question counts as zero, and a
 * press hands 1 or -1 to counterStep through pressed.
 */
import {testIdOf, type QuestionView} from '../contract';
import {DoseStepper} from '../controls/DoseStepper';
import {pressed} from '../controls/pressed';
import {counterStep} from '../operations';

/** Fluids and blood products, counted one by one. */
export const InterCounterQuestion: QuestionView<'interCounter'> = (props) => {
  const step = pressed(counterStep, props);
  return (
    <DoseStepper
      textName={props.question.text ?? ''}
      testID={testIdOf(props.question)}
      doseCount={props.answer?.value ?? 0}
      plusFunc={() => step(1)}
      minusFunc={() => step(-1)}
    />
  );
};
