import {StyleSheet} from 'react-native';

import {Text} from '@/ui/Text';
import {TextField, type TextFieldProps} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';

/** A number to type in large digits. Its unit stands in the same frame, so that the two are read as one. */
export const ValueField = ({unit, ...field}: TextFieldProps & {unit?: string}) => (
  <TextField
    {...field}
    textStyle={styles.value}
    right={unit ? <Text style={styles.unit}>{unit}</Text> : undefined}
  />
);

const styles = StyleSheet.create({
  value: {...Type.heading, fontVariant: ['tabular-nums']},
  unit: {...Type.heading, alignSelf: 'center', paddingRight: Space.m, color: Colors.navyBlue},
});
