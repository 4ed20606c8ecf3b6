import {useState, type ReactNode, type Ref} from 'react';
import {View, type StyleProp, type TextInputProps, type TextStyle, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Text} from './Text';
import {TextInput, type TextInputHandle} from './TextInput';
import {Colors, Space, Type} from './theme';

export interface TextFieldProps extends Omit<TextInputProps, 'style'> {
  ref?: Ref<TextInputHandle>;
  /** What a screen reader says. The default is the placeholder. */
  label?: string;
  /** Appears before the typed text, and says what the field is for. */
  left?: ReactNode;
  /** A control at the right end of the field. */
  right?: ReactNode;
  /** Why the text isn't taken. It stands below the field once that is left: "0" may become "0.5". */
  fault?: string;
  style?: StyleProp<ViewStyle>;
  /** The style of the typed text, if it is larger than in other fields. */
  textStyle?: StyleProp<TextStyle>;
}

/** A framed line of text to fill in. */
export function TextField({
  label,
  left,
  right,
  fault,
  style,
  textStyle,
  editable = true,
  ...input
}: TextFieldProps) {
  const [focused, setFocused] = useState(false);
  return (
    <>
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
      {!!fault && !focused && (
        <Text aria-live="polite" style={styles.fault}>
          {fault}
        </Text>
      )}
    </>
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
    // The frame shows the focus. Browsers ignore the width of an outline unless its style is set.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  lines: {paddingVertical: Space.m, textAlignVertical: 'top'},
  fault: {...Type.note, color: Colors.redBackground},
});
