import type {ReactNode} from 'react';

import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {QUESTION_WIDTH} from '@/questiontypes/controls/questionWidth';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface CodeActionButtonProps {
  text: string;
  onPress: () => unknown;
  /** Red is what the team must do, blue what it may already be doing; what else it can do has only a border. */
  kind?: 'red' | 'blue' | 'outlined';
  icon?: ReactNode;
  disabled?: boolean;
}

/** The wide buttons at the lower edge of a code's screens, where the thumb is. */
export function CodeActionButton({text, onPress, kind = 'red', icon, disabled}: CodeActionButtonProps) {
  return (
    <Touchable
      aria-label={text}
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, styles[kind], disabled && styles.disabled]}
    >
      {icon}
      <Text style={[styles.text, kind === 'outlined' && !disabled && styles.outlinedText]}>{text}</Text>
    </Touchable>
  );
}

/** For a patient who has a pulse. The screen asks back and starts the compressions. */
export const LostPulseButton = ({onPress, text = 'Lost Pulse'}: {onPress: () => unknown; text?: string}) => (
  <CodeActionButton
    text={text}
    onPress={onPress}
    icon={<Icon name="alert-circle" size={25} color={Colors.white} />}
  />
);

export const InterventionsButton = ({disabled}: {disabled?: boolean}) => (
  <CodeActionButton
    kind="outlined"
    text="Interventions"
    disabled={disabled}
    onPress={() => navigate('Interventions')}
  />
);

const styles = createStyles({
  button: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    minHeight: 60,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space.s,
    paddingHorizontal: Space.s,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: 'transparent',
  },
  red: {backgroundColor: Colors.redBackground},
  blue: {backgroundColor: Colors.lightBlue},
  outlined: {backgroundColor: Colors.white, borderColor: Colors.lightBlue},
  disabled: {opacity: 1, backgroundColor: Colors.dividersLight, borderColor: Colors.dividersLight},
  text: {...Type.onBlue, flexShrink: 1, textAlign: 'center', color: Colors.white},
  outlinedText: {color: Colors.lightBlue},
});
