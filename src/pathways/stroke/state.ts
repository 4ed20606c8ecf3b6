import {tableReducer} from '@/core/store';

/** The clocks of a stroke event. Filled by the stroke pathway. */
export interface StrokeTimerState {
  LastNormal?: string | 0;
  TimeArrival?: string | 0;
  [field: string]: unknown;
}

const start: StrokeTimerState = {};

export const reducer = tableReducer(start, {
  // These start the clocks once the pathway brings them.
  START_NORMAL_TIMER: (state, _time: string) => state,
  START_ARRIVAL_TIMER: (state, _time: string) => state,
});
