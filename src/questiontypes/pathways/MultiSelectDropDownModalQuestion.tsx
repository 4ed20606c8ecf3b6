/*
 * Draws a multiple choice with the score of the stored answer beside it, while the list inside
 * reports its ticks through `toggledOption`. The complete text is handed on as soon as an answer
 * exists, even one without ticks. Each option shows its score in place of an image, 0 if it has
 * none.
 */
import type {QuestionView} from '../contract';
import {CheckBoxList} from '../controls/CheckBoxList';
import {pressed} from '../controls/pressed';
import {ScoredBox} from '../controls/ScoredBox';
import {TickList} from '../controls/TickList';
import {renderAnswerScore, toggledOption} from '../operations';

/** A list of options with scores, and the sum of the chosen ones. */
export const MultiSelectDropDownModalQuestion: QuestionView<'MultiSelectDropDownModal'> = (props) => {
  const {question, answer} = props;
  return (
    <ScoredBox question={question} score={renderAnswerScore(question, answer)}>
      <TickList question={question} text={answer && question.CompleteText} placeholder="Not Completed">
        <CheckBoxList
          question={question}
          chosen={answer?.selectedIndexes}
          onPress={pressed(toggledOption, props)}
          more={({score}) => ({imageOverride: String(score ?? 0)})}
        />
      </TickList>
    </ScoredBox>
  );
};
