import {logFailure} from '@/core/logger';
import type {Operation} from '@/core/store';

import {openDatabase, queriesFor, type StoreDefinition, type StoreQueries} from './adapter';
import type {IndexedDbState} from './state';

export const getDBQueries = ({db}: IndexedDbState, store: string): StoreQueries => queriesFor(db, store);

export function initDatabase(definition: {
  name: string;
  version: number;
  stores: readonly StoreDefinition[];
}): Operation<Promise<void>> {
  return async (dispatch) => {
    const {name, version, stores} = definition;
    try {
      const db = await openDatabase(name, version, stores);
      dispatch({type: 'SET_INDEXED_DB', payload: {db, name, version}});
    } catch (error) {
      logFailure('IndexedDB error', error);
    }
  };
}

/** Empties one store. */
export function resetDatabase(store: string): Operation<Promise<void>> {
  return (_dispatch, getState) => getDBQueries(getState().indexedDB, store).clear();
}
