/*
 * Shows an order's status as coloured text, with a time below or beside it when there is one.
 * orderStatus derives all three parts from the question and the reading, and its mark picks the
 * colour. The view takes no answer and reports nothing.
 */
import {View} from 'react-native';

import {formatTime} from '@/core/time';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {EMR_TIME} from '../controls/EarlierReadings';
import {EmrStyles} from '../controls/EmrRow';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {wrapping} from '../controls/wrapping';
import {orderStatus, type OrderStatus} from '../operations';

/** The state of an order from the laboratory or the pharmacy. It can't be changed here. */
export const EmrLabQuestion: QuestionView<'emrLab'> = ({question, vital}) => {
  // The mark must be a key of colors. That table is typed by OrderStatus, so a new mark without a
  // colour fails type checking. The time can be missing, and then its line is left out.
  const {text, mark, time} = orderStatus(question, vital);
  return (
    <View testID={testIdOf(question)} style={styles.row}>
      <View style={EmrStyles.texts}>
        <View style={EmrStyles.question}>
          <Text style={styles.text}>{wrapping(question.text)}</Text>
        </View>
        <View style={[EmrStyles.values, styles.status]}>
          <Text style={[styles.statusText, {color: colors[mark]}]}>{text}</Text>
          {!!time && <Text style={styles.time}>{formatTime(time, EMR_TIME)}</Text>}
        </View>
      </View>
    </View>
  );
};

/** The colours of the states, dark enough for text. */
const colors: Record<OrderStatus['mark'], string> = {
  grey: Colors.mediumGrey,
  red: Colors.redBackground,
  green: '#277300',
  ordered: Colors.dividersDark,
};

/**
 * The wide or narrow layout is picked once, when this module loads. On narrow screens the status
 * and its time share a line, aligned by their baselines, and wrap if they don't fit.
 */
const styles = createStyles({
  row: {
    maxWidth: QUESTION_WIDTH,
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
  },
  text: {...Type.body, color: Colors.deepGrey},
  status: Metrics.isWide
    ? {}
    : {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: Space.s},
  statusText: {...Type.body, fontWeight: '700'},
  time: {...Type.note, fontVariant: ['tabular-nums'], color: Colors.deepGrey},
});
