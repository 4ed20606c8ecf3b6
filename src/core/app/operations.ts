import {RequestQueue, type KeyMapEntry} from '@/core/queue';
import {operations} from '@/core/runtime';
import {encryptedSet, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';

import {setBackButtonTarget, setTokenValid} from './setters';
import type {NavigationHistory} from './state';

export * from './setters';

/** Nobody waits for this write: the state holds the value even if the phone can't store it. */
const inBackground = (write: Promise<void>) => void write.catch(() => undefined);

export function setKeymap(map: KeyMapEntry[]): Operation {
  return (dispatch) => {
    RequestQueue.setKmap(map);
    dispatch({type: 'SET_KEYMAP', payload: map});
  };
}

/**
 * The server has given ids to records made on this phone. The open event and the lists take theirs from here, since
 * the caller who created the event may have been told of a failure before the request went through.
 */
export function learnServerIds(map: KeyMapEntry[], gained: readonly KeyMapEntry[]): Operation {
  return (dispatch, getState) => {
    dispatch(setKeymap(map));
    const {patient_scenario_id: localId, serverId} = getState().scenario;
    const open = serverId ? undefined : gained.find(({localID}) => localID === localId);
    if (open) dispatch({type: 'SET_SERVER_ID', payload: open.serverID});
    operations().nameEvents(gained);
  };
}

export function setAPIToken(token: string): Operation {
  return (dispatch) => {
    RequestQueue.setToken(token);
    inBackground(encryptedSet(StorageKeys.USER_TOKEN, token));
    dispatch({type: 'SET_API_TOKEN', payload: token});
    dispatch(setTokenValid(true));
  };
}

export function setPreviousUser(email: string): Operation {
  return (dispatch) => {
    inBackground(storeSet(StorageKeys.PREVIOUS_USER, email));
    dispatch({type: 'SET_PREVIOUS_USER', payload: email});
  };
}

export function resetHistory(): Operation {
  return (dispatch) => {
    const location = {pathname: '/', state: undefined};
    const history: NavigationHistory = {entries: [location], location};
    dispatch({type: 'SET_HISTORY', payload: history});
    dispatch(setBackButtonTarget(undefined));
  };
}
