import type {StyleProp, ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Button} from './Button';
import {Colors} from './theme';

interface FullButtonProps {
  text: string;
  onPress: () => unknown;
  /** Laid over the plain form. */
  styles?: StyleProp<ViewStyle>;
  /** Looks like the plain form. */
  isInfo?: boolean;
  isGray?: boolean;
  isDarkGray?: boolean;
  /** Runs after `onPress`. */
  callBackFunction?: () => unknown;
}

/** The button that closes most screens and forms, as wide as its place. */
export function FullButton({
  text,
  onPress,
  styles: own,
  isGray,
  isDarkGray,
  callBackFunction,
}: FullButtonProps) {
  const isGrey = isGray || isDarkGray;
  const press = () => {
    const result = onPress();
    callBackFunction?.();
    return result;
  };
  return (
    <Button
      text={text}
      kind={isGrey ? 'grey' : 'primary'}
      onPress={press}
      style={isGrey ? isDarkGray && !isGray && styles.dark : own}
    />
  );
}

const styles = createStyles({dark: {backgroundColor: Colors.darkGrey}});
