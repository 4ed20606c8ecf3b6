import type {KeyMapEntry, Queued, QueuedRequest, RequestResult} from './types';

export type * from './types';

/** The app's one line to its server: requests go out in order, one at a time, and survive a bad network. */
export interface RequestQueueOperations {
  createQueue(baseUrl: string, testing?: boolean, token?: string): void;
  /** With priority the request goes to the front, behind the last sign-out, and a paused queue sends again. */
  add<Data = any, LocalIds extends string = never>(
    request: QueuedRequest,
    priority?: boolean,
    retry?: boolean,
  ): Queued<Data, LocalIds>;
  /** Marks the end of a user's requests; with `clear`, waiting requests are dropped first. */
  logout(clear?: boolean): void;
  pause(): void;
  unpause(): void;
  /** With priority exactly when the queue is paused. */
  resume(request: QueuedRequest): Queued;
  /** GET "/ping" beside the queue. Always resolves. */
  ping(): Promise<RequestResult>;
  /** 0 when the map has no such local id. */
  getServerIdFromKmap(localId: string): number;
  /** The local id of a record that came from the server; a new one when the map has none. */
  addServerKey(serverId: number | string): string;
  setKmap(map: KeyMapEntry[]): void;
  getKmap(): KeyMapEntry[];
  setToken(token: string): void;
  getToken(): string;
  setTokenExpired(callback: (expired: boolean) => void): void;
  setConnected(connected: boolean): void;
  /** Drops sign-in requests that still wait; their callers see "CANCEL_ERROR". */
  cancelSignIns(): void;
}

const later = (): never => {
  throw new Error('The request queue follows.');
};

export const RequestQueue: RequestQueueOperations = {
  createQueue: later,
  add: later,
  logout: later,
  pause: later,
  unpause: later,
  resume: later,
  ping: later,
  getServerIdFromKmap: later,
  addServerKey: later,
  setKmap: later,
  getKmap: later,
  setToken: later,
  getToken: later,
  setTokenExpired: later,
  setConnected: later,
  cancelSignIns: later,
};
