import type {QuestionView} from '../contract';
import {CheckBoxList} from '../controls/CheckBoxList';
import {DropDownBox} from '../controls/DropDownBox';
import {ListHeading} from '../controls/ListHeading';
import {ModalList} from '../controls/ModalList';
import {pressed} from '../controls/pressed';
import {ScoredBox} from '../controls/ScoredBox';
import {renderAnswerScore, toggledOption} from '../operations';

/** Options that each have a score, and their sum. */
export const MultiSelectDropDownModalQuestion: QuestionView<'MultiSelectDropDownModal'> = (props) => {
  const {question, answer} = props;
  return (
    <ScoredBox question={question} score={renderAnswerScore(question, answer)}>
      <ModalList
        title={question.text}
        opener={(open) => (
          <DropDownBox
            question={question}
            text={answer && question.CompleteText}
            placeholder="Not Completed"
            onPress={open}
          />
        )}
      >
        {() => (
          <>
            <ListHeading question={question} />
            <CheckBoxList
              question={question}
              chosen={answer?.selectedIndexes}
              onPress={pressed(toggledOption, props)}
              more={({score}) => ({imageOverride: String(score ?? 0)})}
            />
          </>
        )}
      </ModalList>
    </ScoredBox>
  );
};
