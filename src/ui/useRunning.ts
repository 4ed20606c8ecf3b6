import {useCallback, useSyncExternalStore} from 'react';
import {useStore} from 'react-redux';

import {eachSecond} from '@/core/eachSecond';
import {present} from '@/core/present';
import type {StoreState} from '@/core/store';

/** Runs `look` after each change of the state, and each second. The returned function stops this. */
export function eachChange(store: {subscribe(look: () => void): () => void}, look: () => void): () => void {
  const ends = [store.subscribe(look), eachSecond(look)];
  return () => ends.forEach((end) => end());
}

/** Reads a value that depends on the state and the time in the open event. The component is redrawn only when the value changes. */
export function useRunning<T extends string | number | boolean | undefined>(
  read: (state: StoreState, now: Date) => T,
): T {
  const store = useStore<StoreState>();
  const subscribe = useCallback((look: () => void) => eachChange(store, look), [store]);
  const value = () => read(store.getState(), present());
  return useSyncExternalStore(subscribe, value, value);
}
