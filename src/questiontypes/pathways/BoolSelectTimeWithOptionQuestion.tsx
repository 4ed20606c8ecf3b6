import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Space} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {DropDownSelect} from '../controls/DropDownSelect';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {WarningBox} from '../controls/WarningBox';
import {BoolSelectTimeQuestion} from './BoolSelectTimeQuestion';

/** Yes or no, with a time for a yes and a reason for a no. */
export const BoolSelectTimeWithOptionQuestion: QuestionView<'boolSelectTimeWithOption'> = ({
  question,
  answer,
  onButtonPress,
  showWarning,
}) => {
  const isNo = answer?.answer === false;
  return (
    <View style={styles.question}>
      <BoolSelectTimeQuestion question={question} answer={answer} onButtonPress={onButtonPress} />
      {isNo && (
        <DropDownSelect
          question={question}
          title={question.SecondaryQuestionText}
          chosen={answer.selectedIndex}
          // yes and no use the ids of the first positions
          more={(_, position) => ({testID: testIdOf(question, `reason-${position}`)})}
          onChoose={onButtonPress}
        />
      )}
      {answer && (isNo || showWarning) && <WarningBox text={question.warningText} />}
    </View>
  );
};

const styles = createStyles({question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s}});
