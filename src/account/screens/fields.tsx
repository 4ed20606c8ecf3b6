import type {ReactNode, Ref} from 'react';

import {TextField} from '@/ui/TextField';
import type {TextInputHandle} from '@/ui/TextInput';

interface FieldProps {
  value: string;
  onChange?: (text: string) => void;
  /** The key of the keyboard that goes on from here. */
  onSubmit?: () => unknown;
  returnKey?: 'next' | 'go' | 'done';
}

/** Keyboards like to add a blank after a suggested address. */
export function EmailField({
  value,
  onChange,
  onSubmit,
  returnKey = 'next',
  placeholder = 'Email',
}: FieldProps & {placeholder?: string}) {
  return (
    <TextField
      label="Email"
      placeholder={placeholder}
      value={value}
      editable={onChange !== undefined}
      onChangeText={(text) => onChange?.(text.trim())}
      onSubmitEditing={() => void onSubmit?.()}
      submitBehavior={returnKey === 'next' ? 'submit' : 'blurAndSubmit'}
      returnKeyType={returnKey}
      keyboardType="email-address"
      autoComplete="username"
      autoCapitalize="none"
      autoCorrect={false}
    />
  );
}

interface PasswordFieldProps extends FieldProps {
  ref?: Ref<TextInputHandle>;
  autoFocus?: boolean;
  /** A control at the end of the field. */
  right?: ReactNode;
}

export function PasswordField({value, onChange, onSubmit, returnKey = 'go', ...more}: PasswordFieldProps) {
  return (
    <TextField
      {...more}
      placeholder="Password"
      value={value}
      onChangeText={onChange}
      onSubmitEditing={() => void onSubmit?.()}
      returnKeyType={returnKey}
      secureTextEntry
      autoComplete="current-password"
      autoCapitalize="none"
      autoCorrect={false}
    />
  );
}
