/*
 * Offers one choice from a list and shows a warning if the chosen option asks for it. The option
 * is looked up from the stored position, so the warning changes with the answer. A press on the
 * chosen row reports -1, which is no position in a list: with 2 chosen, pressing 2 sends -1, and
 * pressing 3 sends 3.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';

import type {QuestionView} from '../contract';
import {DropDownSelect} from '../controls/DropDownSelect';
import {WarningBox} from '../controls/WarningBox';
import {optionAt} from '../operations';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** One choice from a list, with its warning. A second press clears it. */
export const DropdownSingleSelectWithWarnQuestion: QuestionView<'dropdownSingleSelectWithWarn'> = ({
  question,
  answer,
  onButtonPress,
}) => {
  const chosen = answer?.selectedIndex;
  const option = optionAt(question.options, chosen);
  return (
    <View style={styles.question}>
      <DropDownSelect
        question={question}
        chosen={chosen}
        onChoose={(position) => onButtonPress(position === chosen ? -1 : position)}
      />
      {option?.showWarning && <WarningBox text={option.warningText} />}
    </View>
  );
};

const styles = createStyles({question: {width: '100%', maxWidth: QUESTION_WIDTH}});
