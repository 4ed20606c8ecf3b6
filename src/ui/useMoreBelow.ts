import {useRef, useState} from 'react';
import type {ScrollViewProps} from 'react-native';

/** If less than this is hidden, nothing readable is missing. */
const NOTHING = 12;

/** Tells whether a scrolling part has more content below the visible part. The scrolling part needs the handlers. */
export function useMoreBelow() {
  const [isMore, setMore] = useState(false);
  const sizes = useRef({whole: 0, inSight: 0, above: 0});
  const measure = (change: Partial<typeof sizes.current>) => {
    const {whole, inSight, above} = Object.assign(sizes.current, change);
    setMore(whole - above - inSight > NOTHING);
  };
  const handlers: ScrollViewProps = {
    scrollEventThrottle: 100,
    onLayout: ({nativeEvent}) => measure({inSight: nativeEvent.layout.height}),
    onContentSizeChange: (_, whole) => measure({whole}),
    onScroll: ({nativeEvent}) => measure({above: nativeEvent.contentOffset.y}),
  };
  return {isMore, handlers};
}
