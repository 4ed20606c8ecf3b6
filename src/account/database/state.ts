import {tableReducer} from '@/core/store';

/** Handle of the local object database. */
export interface IndexedDbState {
  db: unknown;
  name: string | null;
  version: number | null;
}

const start: IndexedDbState = Object.freeze({db: null, name: null, version: null});

export const reducer = tableReducer(start, {
  SET_INDEXED_DB: (state, opened: Partial<IndexedDbState>) => ({...state, ...opened}),
  RESET_INDEXED_DB: () => start,
});
