import type {ReactNode} from 'react';

import type {FieldProps} from '@/ui/PasswordField';
import {TextField} from '@/ui/TextField';

export {PasswordField} from '@/ui/PasswordField';

/** Keyboards like to add a blank after a suggested address. */
export function EmailField({
  value,
  onChange,
  onSubmit,
  returnKey = 'next',
  placeholder = 'Email',
  autoFocus,
  left,
}: FieldProps & {placeholder?: string; autoFocus?: boolean; left?: ReactNode}) {
  return (
    <TextField
      label="Email"
      autoFocus={autoFocus}
      left={left}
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
