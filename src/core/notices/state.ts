import {tableReducer} from '@/core/store';

/** The in-app list of notifications. */
export interface NoticeState {
  [field: string]: unknown;
}

const start: NoticeState = {};

export const reducer = tableReducer(start, {});
