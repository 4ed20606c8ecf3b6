import {tableReducer} from '@/core/store';

/** The clocks of a heart-attack event. Filled by the heart-attack pathway. */
export interface HeartAttackTimerState {
  Onset?: string | 0;
  TimeArrival?: string | 0;
  [field: string]: unknown;
}

const start: HeartAttackTimerState = {};

export const reducer = tableReducer(start, {});
