/*
 * Shows a laboratory result with a checkbox. The tick stands for the presence of an answer record,
 * not for a value inside it, so unticking must end with no record: one that holds false would
 * still look ticked. Here a result within the bounds is the worrying one, the reverse of the
 * laboratory questions with three choices, because the bounds describe the sign itself.
 */
import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Colors, Metrics} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf, type QuestionView} from '../contract';
import {EmrRow} from '../controls/EmrRow';
import {emrMark, isLabInBounds} from '../operations';

/** A sign of organ failure. It is ticked while the result shows it. */
export const EmrLabResultQuestion: QuestionView<'emrLabResult'> = ({
  question,
  answer,
  vital,
  onButtonPress,
}) => (
  <EmrRow
    question={question}
    mark={emrMark(question, answer)}
    values={question.lab?.length ? [vital?.Value] : []}
    isWorrying={isLabInBounds(question, vital?.Value)}
  >
    <Touchable
      role="checkbox"
      aria-checked={!!answer}
      aria-label={question.text ?? ''}
      testID={testIdOf(question, 'met')}
      onPress={() => onButtonPress(!answer)}
      reach="none"
      style={styles.box}
    >
      <Icon name={answer ? 'checkbox' : 'square-outline'} size={32} color={Colors.navigationBackground} />
    </Touchable>
  </EmrRow>
);

const styles = createStyles({
  box: {
    width: Metrics.touchTarget,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
