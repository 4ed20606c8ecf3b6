/*
 * Shows a warning box under a yes/no question. The box follows the stored warning field, not the
 * press itself; answerWithWarning copies the answer there, so a no takes the box away.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';

import type {QuestionView} from '../contract';
import {WarningBox} from '../controls/WarningBox';
import {BooleanQuestion} from './BooleanQuestion';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** Yes or no. A yes shows a warning. */
export const BooleanWithWarnQuestion: QuestionView<'booleanWithWarn'> = (props) => (
  <View style={styles.question}>
    <BooleanQuestion {...props} />
    {props.answer?.warning && <WarningBox text={props.question.warningText} />}
  </View>
);

const styles = createStyles({question: {width: '100%', maxWidth: QUESTION_WIDTH}});
