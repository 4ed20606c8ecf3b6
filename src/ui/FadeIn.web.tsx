import type {ComponentProps} from 'react';
import {View, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import type {FadeIn as PhoneFadeIn} from './FadeIn';

/** In a browser, CSS fades the content in. So the first screen doesn't load the code for animations. */
export function FadeIn({children, delay = 200, duration = 300, style}: ComponentProps<typeof PhoneFadeIn>) {
  const timing = {animationDelay: `${delay}ms`, animationDuration: `${duration}ms`} as ViewStyle;
  return <View style={[style, styles.fading, timing]}>{children}</View>;
}

// the toolkit's types only know the styles of phones
const styles = createStyles({
  fading: {
    animationKeyframes: {from: {opacity: 0}, to: {opacity: 1}},
    animationFillMode: 'both',
  } as ViewStyle,
});
