import {setter} from '@/core/store';

// The clocks take these when the sepsis pathway brings their reducer.
export const startTimeZeroTimer = setter<string>('START_TIMEZERO_TIMER');
export const startSepsisArrivalTimer = setter<string>('START_SEPSIS_ARRIVAL_TIMER');
