import type {ReactNode, Ref} from 'react';

import {TextField} from './TextField';
import type {TextInputHandle} from './TextInput';

export interface FieldProps {
  value: string;
  onChange?: (text: string) => void;
  /** Runs when the user presses the keyboard's "next" or "done". */
  onSubmit?: () => unknown;
  returnKey?: 'next' | 'go' | 'done';
}

interface PasswordFieldProps extends Partial<FieldProps> {
  ref?: Ref<TextInputHandle>;
  placeholder?: string;
  /** For a new password: the phone suggests one, and doesn't fill in the old one. */
  isNew?: boolean;
  autoFocus?: boolean;
  left?: ReactNode;
  /** A control at the end of the field. */
  right?: ReactNode;
}

export function PasswordField({
  value,
  onChange,
  onSubmit,
  returnKey = 'go',
  placeholder = 'Password',
  isNew = false,
  ...more
}: PasswordFieldProps) {
  return (
    <TextField
      {...more}
      placeholder={placeholder}
      value={value}
      onChangeText={onChange}
      onSubmitEditing={() => void onSubmit?.()}
      submitBehavior={returnKey === 'next' ? 'submit' : 'blurAndSubmit'}
      returnKeyType={returnKey}
      secureTextEntry
      autoComplete={isNew ? 'new-password' : 'current-password'}
      autoCapitalize="none"
      autoCorrect={false}
    />
  );
}
