import {useLayoutEffect, useRef} from 'react';
import {View, type ViewProps, type ViewStyle} from 'react-native';

/**
 * What a screen is about, between its bars. Tab begins here on a new screen, so that the next step comes before the
 * way back and the end of a code, and also where a press has removed its own button. A field that takes the focus by
 * itself keeps it.
 */
export function Main({style, ...props}: ViewProps) {
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    const main = view.current as unknown as HTMLElement;
    if (document.activeElement === document.body) main.focus({preventScroll: true});
  });
  return <View {...props} ref={view} role="main" tabIndex={-1} style={[style, noOutline]} />;
}

// the toolkit's types know no 'none'
const noOutline = {outlineStyle: 'none'} as unknown as ViewStyle;
