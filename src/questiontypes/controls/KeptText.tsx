import {TextField, type TextFieldProps} from '@/ui/TextField';

import {useTypedEntry} from './useTypedEntry';

interface KeptTextProps extends Omit<TextFieldProps, 'value' | 'onChangeText'> {
  label: string;
  /** Names the text among all that are typed for an event. */
  place: string;
  /** What is stored at first. */
  start?: string;
  onEnter: (text: string, time: Date) => void;
}

/** A note or a name, which is stored when its field is left. */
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
