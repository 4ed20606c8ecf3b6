import type {QuestionView} from '../contract';
import {DropDownSelect} from '../controls/DropDownSelect';

/** One choice from a list. It reports the position, and the screen makes the answer. */
export const DropDownSelectModal: QuestionView<'dropDownSelectModal'> = ({
  question,
  title,
  answer,
  onButtonPress,
}) => (
  <DropDownSelect question={question} title={title} chosen={answer?.selectedIndex} onChoose={onButtonPress} />
);
