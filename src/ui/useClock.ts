import {useSyncExternalStore} from 'react';

import {eachSecond} from '@/core/eachSecond';

/** What follows from the present time. Whoever shows it is drawn anew only when it changes. */
export const useClock = <T extends string | number | boolean>(read: () => T): T =>
  useSyncExternalStore(eachSecond, read, read);
