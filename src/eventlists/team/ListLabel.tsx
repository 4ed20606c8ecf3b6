import {StyleSheet} from 'react-native';

import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

/** Over one of the lists of people. */
export const ListLabel = ({text}: {text: string}) => (
  <Text accessibilityRole="header" style={styles.label}>
    {text}
  </Text>
);

const styles = StyleSheet.create({
  label: {
    ...Type.note,
    paddingTop: Space.l,
    paddingBottom: Space.xs,
    fontWeight: '700',
    color: Colors.mediumGrey,
  },
});
