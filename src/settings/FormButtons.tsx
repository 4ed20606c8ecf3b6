import {StyleSheet, View} from 'react-native';

import {Button, type ButtonProps} from '@/ui/Button';
import {Space} from '@/ui/theme';

/** At the end of a form: what sends it, and beside that the way out. */
export const FormButtons = ({onCancel, ...main}: ButtonProps & {onCancel: () => unknown}) => (
  <View style={styles.row}>
    <Button {...main} style={[styles.narrow, styles.main]} />
    <Button kind="quiet" text="CANCEL" onPress={onCancel} style={styles.narrow} />
  </View>
);

const styles = StyleSheet.create({
  row: {flexDirection: 'row', gap: Space.m, paddingTop: Space.s},
  main: {flex: 1},
  narrow: {paddingHorizontal: Space.s},
});
