import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {QUESTION_WIDTH} from '@/questiontypes/controls/questionWidth';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';

/** Heads the questions that the medical record answers: its readings, and the buttons beside them. */
export const RecordColumns = () => (
  <View style={styles.row}>
    <Text style={[styles.heading, styles.result]}>Result</Text>
    <Text style={styles.heading}>Criteria Met?</Text>
  </View>
);

const styles = createStyles({
  row: {maxWidth: QUESTION_WIDTH, flexDirection: 'row', gap: Space.m, paddingBottom: Space.xs},
  heading: {...Type.note, fontWeight: '600', color: Colors.mediumGrey},
  // readings stand behind the dot of their question; where there is room, right before the buttons
  result: {flex: 1, marginLeft: 24, textAlign: Metrics.isWide ? 'right' : 'left'},
});
