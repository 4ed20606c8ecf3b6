import {useEffect, type ReactNode} from 'react';
import type {StyleProp, TextStyle, ViewStyle} from 'react-native';

import {present} from '@/core/present';
import {formatTime} from '@/core/time';
import {askForTime, closeOutdated} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';

import {Text} from './Text';
import {Colors, Space, Type} from './theme';
import {Touchable} from './Touchable';
import {useVisit} from './useVisit';

interface DateTimeFieldProps {
  value: Date | null;
  /** How the time is shown, for instance "MM/DD/YYYY HH:mm". */
  format: string;
  placeholder: string;
  onChange: (time: Date) => void;
  /** What the time refers to. A screen reader says it, and it appears above the picker. */
  label?: string;
  /** Appears at the right end. */
  icon?: ReactNode;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  testID?: string;
}

/** Shows a date and time. A press opens the picker, which offers times to the minute, up to the moment of the press. */
export function DateTimeField({
  value,
  format,
  placeholder,
  onChange,
  label = '',
  icon,
  disabled,
  style,
  textStyle,
  testID = 'dateTimeField',
}: DateTimeFieldProps) {
  const text = value ? formatTime(value, format) : placeholder;
  const {isShown, whileShown} = useVisit();
  const ask = async () => {
    const time = await whileShown(askForTime(label, value, () => !isShown(), present()));
    if (time) onChange(time);
  };
  // the picker closes with its field, because another patient's event may open under it
  useEffect(() => closeOutdated, []);
  return (
    <Touchable
      aria-label={label ? `${label} ${text}` : text}
      testID={testID}
      disabled={disabled}
      onPress={ask}
      style={[styles.field, style]}
    >
      <Text style={[styles.text, !value && styles.placeholder, textStyle]}>{text}</Text>
      {icon}
    </Touchable>
  );
}

const styles = createStyles({
  field: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: Space.s,
    paddingHorizontal: Space.m,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.blueBase,
    backgroundColor: Colors.white,
  },
  text: {...Type.body, flexShrink: 1, color: Colors.black},
  placeholder: {color: Colors.mediumGrey},
});
