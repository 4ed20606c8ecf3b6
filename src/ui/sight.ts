import {createContext, useContext, useLayoutEffect, useRef, type RefObject} from 'react';
import type {ScrollView, View} from 'react-native';

/** A scrolling page, and a mark at the top of its content. */
interface Scrolling {
  scroll: RefObject<ScrollView | null>;
  top: RefObject<View | null>;
}

/** The scrolling page around a component. */
export const ScrollingPage = createContext<Scrolling | null>(null);

/** Scrolls only as far as needed. If the view is higher than the page, its top is shown. */
export function bringIntoSight({scroll, top}: Scrolling, view: View | null, animated: boolean): void {
  const [area, start, shown] = [areaOf(scroll.current), top.current, view].map((one) =>
    one?.getBoundingClientRect?.(),
  );
  if (!area || !start || !shown) return;
  const missing = Math.min(shown.bottom - area.bottom, shown.top - area.top);
  if (missing > 0 || shown.top < area.top) {
    scroll.current?.scrollTo({y: area.top - start.top + missing, animated});
  }
}

/** In a browser, the scrolling part is an element of its own. */
const areaOf = (scroll: ScrollView | null) =>
  (scroll?.getNativeScrollRef?.() ?? scroll) as View | null | undefined;

/** For content that opens under the finger. It is scrolled into view as soon as it appears. */
export function useComesIntoSight(): RefObject<View | null> {
  const page = useContext(ScrollingPage);
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    if (page) bringIntoSight(page, view.current, false);
  }, [page]);
  return view;
}
