/*
 * Puts a row with a label, and a padlock if the field is locked, above whatever field it is given.
 */
import type {ReactNode} from 'react';
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Icon} from './icons/Icon';
import {Text} from './Text';
import {Colors, Space, Type} from './theme';

interface LabelledProps {
  label?: string;
  /** The field can't be changed. */
  locked?: boolean;
  style?: StyleProp<ViewStyle>;
  /**
   * `locked` only adds the padlock and isn't passed on, so the field given here must refuse input
   * by itself.
   */
  children: ReactNode;
}

/** A field of a form, with its label above it. */
export const Labelled = ({label, locked, style, children}: LabelledProps) => (
  <View style={style}>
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
