import {setter} from '@/core/store';

// The clocks take these when the stroke pathway brings their reducer.
export const startNormalTimer = setter<string>('START_NORMAL_TIMER');
export const startArrivalTimer = setter<string>('START_ARRIVAL_TIMER');
