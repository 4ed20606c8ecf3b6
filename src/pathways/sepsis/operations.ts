import {setter, type Action} from '@/core/store';

// The clocks take these when the sepsis pathway brings their reducer.

/** Quietly: no reminder is cancelled and nobody is notified, for a clock that only follows somebody else's answer. */
export const startTimeZeroTimer = (time: string, quiet = false): Action<string> => (
  void quiet,
  {type: 'START_TIMEZERO_TIMER', payload: time}
);
export const startSepsisArrivalTimer = setter<string>('START_SEPSIS_ARRIVAL_TIMER');
