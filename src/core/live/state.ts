import {tableReducer} from '@/core/store';

/** The live-event socket and the state of a handoff. */
export interface SocketState {
  [field: string]: unknown;
}

const start: SocketState = {};

export const reducer = tableReducer(start, {});
