import {useSyncExternalStore} from 'react';

import {eachSecond} from '@/core/eachSecond';

/** Reads a value that depends on the time. The component is redrawn only when the value changes. */
export const useClock = <T extends string | number | boolean>(read: () => T): T =>
  useSyncExternalStore(eachSecond, read, read);
