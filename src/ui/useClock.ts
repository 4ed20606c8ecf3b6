import {useSyncExternalStore} from 'react';

import {eachSecond} from '@/core/eachSecond';

/** Reads a value that depends on the time. The component is redrawn only when the value changes: it is compared by `===`. */
export const useClock = <T>(read: () => T): T => useSyncExternalStore(eachSecond, read, read);
