import type {Ref} from 'react';
import {Text as ToolkitText, type TextProps} from 'react-native';

import {AppConfig} from '@/core/config';

/** A text that ignores the phone's font size: a dose or a timer must never be cut off. */
export function Text(props: TextProps & {ref?: Ref<ToolkitText>}) {
  return <ToolkitText {...props} allowFontScaling={AppConfig.allowTextFontScaling} />;
}
