import {useState} from 'react';

import {TextField, type TextFieldProps} from '@/ui/TextField';

interface KeptTextProps extends Omit<TextFieldProps, 'value'> {
  /** What is stored at first. */
  start?: string;
  onChangeText: (text: string) => void;
}

/** A note or a name that is stored as it is typed. */
export function KeptText({start = '', onChangeText, ...field}: KeptTextProps) {
  const [text, setText] = useState(start);
  return (
    <TextField
      autoCorrect={false}
      autoComplete="off"
      autoCapitalize="none"
      returnKeyType="next"
      maxLength={100}
      {...field}
      value={text}
      onChangeText={(typed) => {
        setText(typed);
        onChangeText(typed);
      }}
    />
  );
}
