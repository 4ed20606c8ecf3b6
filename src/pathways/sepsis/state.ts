import {tableReducer} from '@/core/store';

/** The clocks of a sepsis event. Filled by the sepsis pathway. */
export interface SepsisTimerState {
  TimeZero?: number;
  TimeArrival?: number;
  [field: string]: unknown;
}

const start: SepsisTimerState = {};

export const reducer = tableReducer(start, {});
