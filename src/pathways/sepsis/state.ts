import {tableReducer} from '@/core/store';

/** The clocks of a sepsis event. Filled by the sepsis pathway. */
export interface SepsisTimerState {
  TimeZero?: number;
  TimeArrival?: number;
  [field: string]: unknown;
}

const start: SepsisTimerState = {};

export const reducer = tableReducer(start, {
  // These start the clocks once the pathway brings them.
  START_TIMEZERO_TIMER: (state, _time: string) => state,
  START_SEPSIS_ARRIVAL_TIMER: (state, _time: string) => state,
});
