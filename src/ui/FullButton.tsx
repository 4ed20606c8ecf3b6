import type {StyleProp, ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Button} from './Button';
import {Colors} from './theme';

interface FullButtonProps {
  text: string;
  onPress: () => unknown;
  /** Added to the plain style. */
  styles?: StyleProp<ViewStyle>;
  /** Uses the plain style. */
  isInfo?: boolean;
  isGray?: boolean;
  isDarkGray?: boolean;
  /** Runs after `onPress`. */
  callBackFunction?: () => unknown;
}

/** The full-width button that closes most screens and forms. */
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
