/*
 * Wraps the toolkit's text input with the app's colours and font scaling, and clears the
 * remembered tap whenever the text changes.
 */
import type {Ref} from 'react';
import {TextInput as ToolkitTextInput, type TextInputProps} from 'react-native';

import {AppConfig} from '@/core/config';

import {forgetTap} from './SecondTap';
import {Colors} from './theme';

export type TextInputHandle = ToolkitTextInput;

/** A text field that ignores the phone's font size. */
export function TextInput(props: TextInputProps & {ref?: Ref<TextInputHandle>}) {
  return (
    <ToolkitTextInput
      placeholderTextColor={Colors.mediumGrey}
      underlineColorAndroid="transparent"
      {...props}
      onChangeText={(text) => {
        // Comes before the caller's handler: a `SecondTap` mounted as a result of the typing would
        // otherwise start from an old tap.
        forgetTap();
        props.onChangeText?.(text);
      }}
      allowFontScaling={AppConfig.allowTextFontScaling}
    />
  );
}
