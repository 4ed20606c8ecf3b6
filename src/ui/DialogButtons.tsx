import {View} from 'react-native';

import type {DialogButton} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';

import {Button} from './Button';
import {Icon} from './icons/Icon';
import {Colors, Space} from './theme';

const SHORT = 10;
const KINDS = {proposed: 'primary', cancel: 'quiet', destructive: 'danger'} as const;
const CHOICE_KINDS = {option: 'quiet', cancel: 'link', destructive: 'danger'} as const;

interface DialogButtonsProps {
  buttons: readonly DialogButton[];
  /** All buttons look the same: none of them is the one to press. */
  isChoice?: boolean;
}

/**
 * Two short answers are side by side; all others are one below the other. The way out is always on the left or at the
 * bottom.
 */
export function DialogButtons({buttons, isChoice = false}: DialogButtonsProps) {
  const sideBySide = buttons.length === 2 && buttons.every(({text}) => text.length <= SHORT);
  const isWayOut = ({style}: DialogButton) => Number(style === 'cancel');
  const inOrder = [...buttons].sort((one, other) =>
    sideBySide ? isWayOut(other) - isWayOut(one) : isWayOut(one) - isWayOut(other),
  );
  return (
    <View style={[styles.buttons, sideBySide && styles.row]}>
      {inOrder.map(({text, style, isPresent, onPress}, index) => (
        <Button
          key={index}
          text={text}
          icon={isPresent && <Icon name="ios-checkmark" size={24} color={Colors.blueBase} />}
          accessibilityLabel={isPresent ? `${text}, chosen` : text}
          kind={isChoice ? CHOICE_KINDS[style ?? 'option'] : KINDS[style ?? 'proposed']}
          onPress={() => onPress?.()}
          style={[styles.button, sideBySide && styles.half]}
        />
      ))}
    </View>
  );
}

const styles = createStyles({
  buttons: {gap: Space.m},
  row: {flexDirection: 'row'},
  button: {minHeight: 60},
  half: {flex: 1, paddingHorizontal: Space.xs},
});
