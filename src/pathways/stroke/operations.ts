import {setter} from '@/core/store';

const startClock = setter('START_NORMAL_TIMER');

/** Quietly: nobody is notified, for a clock that only follows somebody else's answer. */
export const startNormalTimer = (time: string, quiet = false) => (void quiet, startClock(time));
export const startArrivalTimer = setter('START_ARRIVAL_TIMER');
