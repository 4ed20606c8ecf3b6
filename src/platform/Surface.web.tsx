import {useLayoutEffect, useRef} from 'react';
import {View, type ViewStyle} from 'react-native';

import type {SurfaceProps} from './surfaceProps';

/**
 * A screen or something that lies over it. While covered it is out of reach of Tab, Enter, the pointer and screen
 * readers; then the focus comes back to where it was.
 */
export function Surface({covered, title, style, children}: SurfaceProps) {
  const view = useRef<View>(null);
  const lastFocus = useRef<Element>(null);

  useLayoutEffect(() => {
    const surface = view.current as unknown as HTMLElement;
    const inside = surface.contains(document.activeElement);
    if (covered) lastFocus.current = inside ? document.activeElement : null;
    surface.toggleAttribute('inert', covered); // takes the focus away, so it is read before
    surface.ariaHidden = covered ? 'true' : null; // for readers that don't know the other one
    if (covered || inside) return;
    const before = lastFocus.current?.isConnected ? (lastFocus.current as HTMLElement) : undefined;
    // an answer may have led to another screen
    const target = before ?? surface.querySelector('main') ?? surface;
    target.focus({preventScroll: true});
  }, [covered]);

  const isLayer = title !== undefined;
  return (
    <View
      ref={view}
      role={isLayer ? 'dialog' : undefined}
      aria-modal={isLayer || undefined}
      aria-label={title}
      tabIndex={isLayer ? -1 : undefined}
      style={[style, noOutline]}
    >
      {children}
    </View>
  );
}

// the toolkit's types know no 'none'
const noOutline = {outlineStyle: 'none'} as unknown as ViewStyle;
