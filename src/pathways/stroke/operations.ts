import {setter, type Action} from '@/core/store';

// The clocks take these when the stroke pathway brings their reducer.

/** Quietly: nobody is notified, for a clock that only follows somebody else's answer. */
export const startNormalTimer = (time: string, quiet = false): Action<string> => (
  void quiet,
  {type: 'START_NORMAL_TIMER', payload: time}
);
export const startArrivalTimer = setter<string>('START_ARRIVAL_TIMER');
