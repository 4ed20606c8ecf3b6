import {useLayoutEffect} from 'react';
import {View} from 'react-native';

import {hideKeyboard} from './keyboard';
import type {SurfaceProps} from './surfaceProps';

/** A screen or something that lies over it. While covered, no finger, key or screen reader finds what is in it. */
export function Surface({covered, title, style, children}: SurfaceProps) {
  useLayoutEffect(() => {
    if (covered) hideKeyboard(); // before a field of the new layer asks for it
  }, [covered]);
  return (
    <View
      role={title === undefined ? undefined : 'dialog'}
      aria-label={title}
      aria-hidden={covered}
      accessibilityViewIsModal={title !== undefined && !covered}
      pointerEvents={covered ? 'none' : 'auto'}
      style={style}
    >
      {children}
    </View>
  );
}
