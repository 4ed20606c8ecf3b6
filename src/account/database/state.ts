import {tableReducer} from '@/core/store';

/** Handle of the local object database. */
export interface IndexedDbState {
  [field: string]: unknown;
}

const start: IndexedDbState = {};

export const reducer = tableReducer(start, {});
