/** A request on its way through the queue: how it joins, and what it still needs when its turn comes. */
import {generateLocalIDs, withServerIds} from './keyMap';
import type {KeyMapEntry, NewRequest, Queued, QueuedRequest, RequestResult} from './types';

/** The data of a request that was given up before it went out. */
export const OUTDATED = 'outdated';
/** The same for one that would have had to wait. */
export const NOT_SENT = 'not sent';
/** The data of a sign-in that was meant for somebody else. */
export const OTHER_USER = 'other user';

export interface Item {
  request: Queued;
  resolve(result: RequestResult): void;
  reject(result: RequestResult): void;
  /** A newer request says all that this one does. */
  superseded: boolean;
  priority: boolean;
  /** Whose request it is; 0 for one of a code that was started before sign-in. */
  userId: number;
  /** Tries that ended without any known reason. */
  oddFailures: number;
  /** Waits for a fault to pass. */
  resting: boolean;
  /** The event that it is about, as the phone names it. */
  event: unknown;
  cancel: AbortController;
}

export function newItem(
  request: NewRequest,
  {priority, retry, userId}: {priority: boolean; retry: boolean; userId: number},
): Item {
  let settle!: Pick<Item, 'resolve' | 'reject'>;
  const promise = new Promise<RequestResult>((resolve, reject) => {
    settle = {resolve, reject};
  });
  promise.catch(() => undefined); // a caller may not care
  return {
    ...settle,
    request: {...request, ...generateLocalIDs(request), retry, promise},
    superseded: false,
    priority: priority && request.bearer === undefined,
    userId,
    oddFailures: 0,
    resting: false,
    event: request.payload?.patient_scenario_id,
    cancel: new AbortController(),
  };
}

/** The payload as it goes out now, with the server's ids. */
export function payloadOf(
  request: Partial<QueuedRequest>,
  map: readonly KeyMapEntry[],
): QueuedRequest['payload'] {
  const {prepare, payload, localValues} = request;
  const whole = prepare ? {...prepare(), ...payload} : payload;
  return localValues ? withServerIds(map, whole, localValues) : whole;
}
