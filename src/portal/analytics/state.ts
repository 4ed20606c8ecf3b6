import {tableReducer} from '@/core/store';

/** The facility's reports. Filled by the facility portal. */
export interface AnalyticsState {
  [field: string]: unknown;
}

const start: AnalyticsState = {};

export const reducer = tableReducer(start, {});
