/*
 * Turns two answer buttons into a boolean: position 0 is yes. Without a record neither is chosen;
 * any answer but true counts as no.
 */
import type {QuestionView} from '../contract';
import {AnswerButtons} from '../controls/AnswerButtons';

export const BooleanQuestion: QuestionView<'boolean'> = ({
  question,
  answer,
  onButtonPress,
  yesText = 'YES',
  noText = 'NO',
}) => (
  <AnswerButtons
    question={question}
    answers={[yesText, noText]}
    chosen={answer && (answer.answer === true ? 0 : 1)}
    onPress={(position) => onButtonPress(position === 0)}
  />
);
