import {useState} from 'react';
import type {TextInputProps} from 'react-native';

type Handlers = Required<Pick<TextInputProps, 'onFocus' | 'onBlur'>>;

/** Whether a field is in use, and the handlers that notice it. They also call those that the field was given. */
export function useFocused({onFocus, onBlur}: Partial<Handlers>): [isFocused: boolean, handlers: Handlers] {
  const [isFocused, setFocused] = useState(false);
  const handlers: Handlers = {
    onFocus(event) {
      setFocused(true);
      onFocus?.(event);
    },
    onBlur(event) {
      setFocused(false);
      onBlur?.(event);
    },
  };
  return [isFocused, handlers];
}
