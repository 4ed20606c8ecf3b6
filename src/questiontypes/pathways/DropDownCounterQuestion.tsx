/*
 * Offers one choice from scored options and shows the score of the chosen one. The choice is
 * stored as a position, and the score is looked up from the options at each render.
 */
import {SubTitleText} from '@/ui/titles';

import type {QuestionView} from '../contract';
import {DropDownSelect} from '../controls/DropDownSelect';
import {ScoredBox} from '../controls/ScoredBox';
import {optionAt} from '../operations';

/** One choice from options with scores. The score is shown. */
export const DropDownCounterQuestion: QuestionView<'dropDownCounter'> = ({
  question,
  answer,
  onButtonPress,
}) => {
  // No chosen option gives a null score, while a chosen option without a score counts as 0.
  const option = optionAt(question.options, answer?.selectedIndex);
  return (
    <ScoredBox question={question} score={option ? (option.score ?? 0) : null}>
      <DropDownSelect
        question={question}
        chosen={answer?.selectedIndex}
        heading={question.description && <SubTitleText text={question.description} isBold />}
        more={({score}) => ({imageOverride: String(score ?? 0)})}
        onChoose={onButtonPress}
      />
    </ScoredBox>
  );
};
