/** Pairs of a record's id on this phone and its id on the server. Where an id has several pairs, the last counts. */
import {Logger} from '@/core/logger';
import {randomUuid} from '@/platform/random';

import type {KeyMapEntry, QueuedRequest} from './types';

export function getServerID(map: readonly KeyMapEntry[], localID: unknown): number {
  const found = map.findLast((entry) => entry.localID === localID);
  if (!found) Logger.logDebug(`Failed to find localID ${localID}`);
  return found?.serverID ?? 0;
}

export function getLocalID(map: readonly KeyMapEntry[], serverID: number): string {
  const found = map.findLast((entry) => entry.serverID === serverID);
  if (!found) Logger.logDebug(`Failed to find serverID ${serverID}`);
  return found?.localID ?? '';
}

/** Gives the request a local id for everything that its answer will bring a server id for, if it has none. */
export function generateLocalIDs(request: QueuedRequest): Record<string, string> {
  return Object.fromEntries(
    (request.waitFor ?? []).map((name) => [name, request.localIds?.[name] ?? randomUuid()]),
  );
}

/** The request that creates this record: its answer will bring the server id. */
export const isCreating = (request: QueuedRequest, localId: string): boolean =>
  (request.waitFor ?? []).some((name) => (request as unknown as Record<string, unknown>)[name] === localId);

/** The pairs that an answer brings. */
export function newPairs(request: QueuedRequest, data: unknown): KeyMapEntry[] {
  if (!data || typeof data !== 'object') return [];
  const localIds = request as unknown as Record<string, string>;
  return (request.waitFor ?? [])
    .filter((name) => Object.hasOwn(data, name))
    .map((name) => ({localID: localIds[name]!, serverID: Number((data as Record<string, unknown>)[name])}))
    .filter(({serverID}) => serverID > 0);
}

/** The payload as the server knows it. An id that the server has not given yet becomes 0. */
export function withServerIds(
  map: readonly KeyMapEntry[],
  payload: QueuedRequest['payload'],
  localValues: readonly string[],
): QueuedRequest['payload'] {
  const named = localValues.filter((name) => payload && Object.hasOwn(payload, name));
  return {...payload, ...Object.fromEntries(named.map((name) => [name, getServerID(map, payload![name])]))};
}

/** The pairs that this phone knows. `changed` hears of the whole map, and of the pairs that an answer has brought. */
export function createKeyMap(changed: (map: KeyMapEntry[], gained: readonly KeyMapEntry[]) => void) {
  let map: KeyMapEntry[] = [];
  return {
    all: () => map,
    serverIdOf: (localId: string): number => getServerID(map, localId),
    replace(pairs: KeyMapEntry[]): void {
      map = pairs;
    },
    learnFrom(request: QueuedRequest, answer: unknown): void {
      const gained = newPairs(request, answer);
      if (gained.length) map = [...map, ...gained];
      changed(map, gained);
    },
    /** Gives the local id of a record that came from the server. `other` is one that it was stored with: it counts too. */
    localIdOf(serverId: number | string, other?: string): string {
      const serverID = Number(serverId);
      const known = getLocalID(map, serverID);
      const isNew = other !== undefined && !getServerID(map, other);
      if (known && !isNew) return known;
      const pair = {localID: isNew ? other : randomUuid(), serverID};
      map = known ? [pair, ...map] : [...map, pair];
      changed(map, []); // no record on this phone waits for it
      return known || pair.localID;
    },
    /** The server has this record no more: it can be created anew. */
    forget(localId: string): void {
      map = map.filter(({localID}) => localID !== localId);
      changed(map, []);
    },
  };
}
