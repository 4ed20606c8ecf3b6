import type {QuestionView} from '../contract';
import {DropDownSelect} from '../controls/DropDownSelect';

/** One option out of a list. Its user makes the answer of the position. */
export const DropDownSelectModal: QuestionView<'dropDownSelectModal'> = ({
  question,
  title,
  answer,
  onButtonPress,
}) => (
  <DropDownSelect question={question} title={title} chosen={answer?.selectedIndex} onChoose={onButtonPress} />
);
