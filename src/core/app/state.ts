import {tableReducer} from '@/core/store';

/** What belongs to the app as a whole rather than to a user or an event. */
export interface AppState {
  [field: string]: unknown;
}

const start: AppState = {};

export const reducer = tableReducer(start, {});
