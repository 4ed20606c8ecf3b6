import type {QuestionView} from '../contract';
import {AnswerButtons} from '../controls/AnswerButtons';

/** Yes, no, or not known yet. */
export const TriQuestion: QuestionView<'triQuestion'> = ({
  question,
  answer,
  onButtonPress,
  questionContent = '',
  yesText = 'YES',
  pendingText = 'PENDING',
  noText = 'NO',
}) => (
  <AnswerButtons
    question={question}
    text={question.text || questionContent}
    answers={[question.yesText || yesText, question.pendingText || pendingText, question.noText || noText]}
    chosen={answer?.answer}
    onPress={onButtonPress}
  />
);
