import {setter} from '@/core/store';

const startClock = setter('START_TIMEZERO_TIMER');

/** Quietly: no reminder is cancelled and nobody is notified, for a clock that only follows somebody else's answer. */
export const startTimeZeroTimer = (time: string, quiet = false) => (void quiet, startClock(time));
export const startSepsisArrivalTimer = setter('START_SEPSIS_ARRIVAL_TIMER');
