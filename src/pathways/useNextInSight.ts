import {useEffect, useRef} from 'react';
import type {ScrollView, View} from 'react-native';

import {bringIntoSight} from '@/ui/sight';

/**
 * Scrolls the next question into sight after an answer, and no further than needed, so that what is under the finger
 * stays there if it can. A screen opens at its top, where the cautions are. The text names the next question and its
 * form, since some questions grow when they are answered.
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
