import {useLayoutEffect, useRef, type ComponentProps, type RefObject} from 'react';
import {View} from 'react-native';
import {Circle} from 'react-native-svg';

import {eachSecond} from '@/core/eachSecond';

import type * as Phone from './clocks';
import {Text} from './Text';

/**
 * In a browser, a clock writes itself into the page. To redraw it, the toolkit would go through the whole screen, every
 * second of a code.
 */
function useWriting<Drawn = HTMLElement>(write: (drawn: Drawn) => void): RefObject<any> {
  const element = useRef<Drawn>(null);
  useLayoutEffect(() => {
    const draw = () => write(element.current!);
    draw();
    return eachSecond(draw);
  });
  return element;
}

export function ClockText({read, ...props}: ComponentProps<typeof Phone.ClockText>) {
  const text = useWriting((element) => (element.textContent = read()));
  return <Text {...props} ref={text} />;
}

export function ClockView({changes, read, ...props}: ComponentProps<typeof Phone.ClockView>) {
  const view = useWriting(({style}) => (style[changes] = read()));
  return <View {...props} ref={view} />;
}

export function ClockArc({read, ...props}: ComponentProps<typeof Phone.ClockArc>) {
  const arc = useWriting<{elementRef: RefObject<SVGElement>}>(({elementRef}) =>
    elementRef.current.setAttribute('stroke-dashoffset', `${read()}`),
  );
  return <Circle {...props} ref={arc} />;
}
