import {testIdOf, type QuestionView} from '../contract';
import {GroupButton} from '../controls/GroupButton';

/** Opens a group of vitals. The screen knows whether anything in the group was answered. */
export const CbExpandableButtonQuestion: QuestionView<'cbExpandableButton'> = ({
  question,
  currentValue,
  onButtonPress,
}) => (
  <GroupButton
    text={question.text ?? ''}
    isAnswered={currentValue}
    count={question.count}
    showsArrow={question.showNavArrow}
    testID={testIdOf(question)}
    onPress={() => onButtonPress()}
  />
);
