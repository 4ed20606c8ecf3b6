import {createContext, useContext, useLayoutEffect, useRef, type RefObject} from 'react';
import type {ScrollView, View} from 'react-native';

/** A page that scrolls, and a mark at the very top of its content. */
interface Scrolling {
  scroll: RefObject<ScrollView | null>;
  top: RefObject<View | null>;
}

/** The page that a component stands in. */
export const ScrollingPage = createContext<Scrolling | null>(null);

/** Scrolls by no more than is missing. Of something higher than the page, the beginning is shown. */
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

/** In a browser the scrolling part is its own element. */
const areaOf = (scroll: ScrollView | null) =>
  (scroll?.getNativeScrollRef?.() ?? scroll) as View | null | undefined;

/** For what opens under the finger: it is in sight as soon as it is there. */
export function useComesIntoSight(): RefObject<View | null> {
  const page = useContext(ScrollingPage);
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    if (page) bringIntoSight(page, view.current, false);
  }, [page]);
  return view;
}
