import type {ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Icon} from './icons/Icon';
import {Text} from './Text';
import {Colors, Space, Type} from './theme';

interface LabelledProps {
  label?: string;
  /** The field can't be changed. */
  locked?: boolean;
  children: ReactNode;
}

/** A field of a form, with its label above it. */
export const Labelled = ({label, locked, children}: LabelledProps) => (
  <View>
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      {locked && <Icon name="lock-closed" size={14} color={Colors.mediumGrey} />}
    </View>
    {children}
  </View>
);

const styles = createStyles({
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.xs},
  label: {...Type.note, color: Colors.mediumGrey},
});
