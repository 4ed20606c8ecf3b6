import {useCallback, useSyncExternalStore} from 'react';
import {useStore} from 'react-redux';

import {eachSecond} from '@/core/eachSecond';
import type {StoreState} from '@/core/store';

/** After each change of the state, and each second. Gives what ends it. */
export function eachChange(store: {subscribe(look: () => void): () => void}, look: () => void): () => void {
  const ends = [store.subscribe(look), eachSecond(look)];
  return () => ends.forEach((end) => end());
}

/** What follows from the state and the present time. Whoever shows it is drawn anew only when it changes. */
export function useRunning<T extends string | number | boolean | undefined>(
  read: (state: StoreState, now: Date) => T,
): T {
  const store = useStore<StoreState>();
  const subscribe = useCallback((look: () => void) => eachChange(store, look), [store]);
  const present = () => read(store.getState(), new Date());
  return useSyncExternalStore(subscribe, present, present);
}
