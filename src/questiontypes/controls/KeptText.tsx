import {TextField, type TextFieldProps} from '@/ui/TextField';

import {useTypedEntry} from './useTypedEntry';

interface KeptTextProps extends Omit<TextFieldProps, 'value' | 'onChangeText'> {
  label: string;
  /** A name for this text, unique within the event. */
  place: string;
  /** The stored text. */
  start?: string;
  onEnter: (text: string, time: Date) => void;
}

/** A field for a note or a name. It is stored when the field is left. */
export function KeptText({place, start = '', onEnter, ...props}: KeptTextProps) {
  const {fieldOf} = useTypedEntry({
    place,
    textOf: ({text}) => `${props.label}: ${text}`,
    start: {text: start},
    enter: (texts, time) => {
      onEnter(texts.text ?? '', time);
      return texts;
    },
  });
  const {fading: _never, ...field} = fieldOf('text');
  return (
    <TextField
      autoCorrect={false}
      autoComplete="off"
      autoCapitalize="none"
      returnKeyType="next"
      maxLength={100}
      {...props}
      {...field}
      onFocus={(event) => {
        field.onFocus();
        props.onFocus?.(event);
      }}
    />
  );
}
