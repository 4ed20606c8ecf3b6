import {testIdOf, type QuestionView} from '../contract';
import {CheckBoxOption} from '../controls/CheckBoxOption';

/** A laboratory test, a procedure or a possible cause, ticked when done. */
export const InterCheckboxQuestion: QuestionView<'interCheckbox'> = ({question, answer, onButtonPress}) => (
  <CheckBoxOption
    checkText={question.text}
    description={question.description}
    testID={testIdOf(question)}
    checkState={!!answer}
    checkFunction={() => onButtonPress(!answer)}
  />
);
