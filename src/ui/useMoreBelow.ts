import {useRef, useState} from 'react';
import type {ScrollViewProps} from 'react-native';

/** Less than this much hides nothing that could be read. */
const NOTHING = 12;

/** Whether a scrolling part goes on below what is in sight. It gets the handlers. */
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
