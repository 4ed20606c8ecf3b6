import {useSyncExternalStore} from 'react';

const listeners = new Set<() => void>();
let timer: ReturnType<typeof setInterval> | undefined;

/** One beat for all clocks of a list, as long as any is on display. */
function eachSecond(listener: () => void): () => void {
  listeners.add(listener);
  timer ??= setInterval(() => listeners.forEach((tell) => tell()), 1000);
  return () => {
    listeners.delete(listener);
    if (listeners.size) return;
    clearInterval(timer);
    timer = undefined;
  };
}

/** A text that follows from the present time. Whoever shows it is drawn anew only when it changes. */
export const useClockText = (read: () => string): string => useSyncExternalStore(eachSecond, read, read);
