import {useEffect, useRef} from 'react';
import type {ScrollView, View} from 'react-native';

import {bringIntoSight} from '@/ui/sight';

/**
 * Brings the next question into sight after an answer, by no more than is missing: what stands under the finger stays
 * there wherever it can. Opening a screen shows its top, where the cautions are. The text says which question is next,
 * and in which form, since some grow with their answer.
 */
export function useNextInSight(nextForm: string) {
  const scroll = useRef<ScrollView>(null);
  /** At the very top of the content. */
  const top = useRef<View>(null);
  const next = useRef<View>(null);
  const seen = useRef(nextForm);
  const isShown = useRef(false);
  // what the medical record answers as the screen opens moves nothing
  useEffect(() => {
    const timer = setTimeout(() => (isShown.current = true));
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    if (seen.current === nextForm) return;
    seen.current = nextForm;
    if (isShown.current) bringIntoSight({scroll, top}, next.current, true);
  }, [nextForm]);
  return {scroll, top, next};
}
