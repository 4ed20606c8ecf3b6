import {useState, type ReactNode, type Ref} from 'react';
import {View, type StyleProp, type TextInputProps, type TextStyle, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {TextInput, type TextInputHandle} from './TextInput';
import {Colors, Space, Type} from './theme';

export interface TextFieldProps extends Omit<TextInputProps, 'style'> {
  ref?: Ref<TextInputHandle>;
  /** Said by a screen reader; without one, the placeholder is. */
  label?: string;
  /** Says what the field is for, before what is typed. */
  left?: ReactNode;
  /** A control at the right end of the field. */
  right?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Of what is typed, where it is larger than other fields. */
  textStyle?: StyleProp<TextStyle>;
}

/** A framed line of text to fill in. */
export function TextField({label, left, right, style, textStyle, editable = true, ...input}: TextFieldProps) {
  const [focused, setFocused] = useState(false);
  return (
    <View style={[styles.frame, focused && styles.focused, !editable && styles.fixed, style]}>
      {left}
      <TextInput
        aria-label={label ?? input.placeholder}
        {...input}
        editable={editable}
        onFocus={(event) => {
          setFocused(true);
          input.onFocus?.(event);
        }}
        onBlur={(event) => {
          setFocused(false);
          input.onBlur?.(event);
        }}
        style={[styles.input, input.multiline && styles.lines, textStyle]}
      />
      {right}
    </View>
  );
}

const styles = createStyles({
  frame: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'stretch',
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.dividersLight,
    backgroundColor: Colors.white,
  },
  focused: {borderColor: Colors.lightBlueBackground},
  fixed: {backgroundColor: Colors.lightGrey},
  input: {
    flex: 1,
    minWidth: 0,
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
    fontSize: Type.body.fontSize,
    color: Colors.navigationBackground,
    // the frame shows the focus; a browser ignores the width while it may choose the style
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  lines: {paddingVertical: Space.m, textAlignVertical: 'top'},
});
