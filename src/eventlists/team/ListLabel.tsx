/*
 * Draws a heading over a list, marked as a group title by the props of asGroupTitle, with an
 * optional line in normal type beneath it; without a note, the heading stands alone.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {asGroupTitle} from '@/ui/headings';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

/** Over one of the lists of people. */
export const ListLabel = ({text, note}: {text: string; note?: string}) => (
  <View style={styles.block}>
    <Text {...asGroupTitle} style={styles.label}>
      {text}
    </Text>
    {note && <Text style={styles.note}>{note}</Text>}
  </View>
);

const styles = createStyles({
  block: {paddingTop: Space.l, paddingBottom: Space.xs},
  label: {...Type.note, fontWeight: '700', color: Colors.mediumGrey},
  note: {...Type.body, color: Colors.navigationBackground},
});
