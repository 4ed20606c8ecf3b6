import {tableReducer} from '@/core/store';

/** The clocks of a stroke event. Filled by the stroke pathway. */
export interface StrokeTimerState {
  LastNormal?: string | 0;
  TimeArrival?: string | 0;
  [field: string]: unknown;
}

const start: StrokeTimerState = {};

export const reducer = tableReducer(start, {});
