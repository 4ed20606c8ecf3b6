import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Button, type ButtonProps} from '@/ui/Button';
import {Space} from '@/ui/theme';

interface FormButtonsProps extends ButtonProps {
  /** Absent while nothing can be cancelled any more. */
  onCancel?: () => unknown;
}

/** At the end of a form: what sends it, and beside that the way out. */
export const FormButtons = ({onCancel, ...main}: FormButtonsProps) => (
  <View style={styles.row}>
    <Button {...main} style={[styles.narrow, styles.main]} />
    <Button
      kind="quiet"
      text="CANCEL"
      disabled={!onCancel}
      onPress={() => onCancel?.()}
      style={styles.narrow}
    />
  </View>
);

const styles = createStyles({
  row: {flexDirection: 'row', gap: Space.m, paddingTop: Space.s},
  main: {flex: 1},
  narrow: {paddingHorizontal: Space.s},
});
