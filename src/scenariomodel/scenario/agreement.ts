/** When this phone and the server last agreed on an event, and whether that is too long ago. */
import {RequestQueue} from '@/core/queue';

const MINUTE = 60_000;

const isWithin = (minutes: number, time = 0): boolean => Math.abs(Date.now() - time) < minutes * MINUTE;

/** When the phone last saw the server's copy of an event. */
const seen = new Map<string, number>();

export const sawServerCopy = (localId: string): void => void seen.set(localId, Date.now());

/** Whether somebody may have changed the event since. What this phone has then goes up only together with that. */
export const mayBeOutdated = (localId: string): boolean =>
  RequestQueue.getServerIdFromKmap(localId) > 0 && !isWithin(1, seen.get(localId));

/**
 * When the server last accepted an upload. Another phone of the same user may still replace it: for a minute that one
 * relies on its older copy, and its upload may be on its way for another.
 */
const sent = new Map<string, number>();

export const noteUpload = (localId: string): void => void sent.set(localId, Date.now());

export function mayBeReplaced(localId: string): boolean {
  if (!sent.has(localId)) noteUpload(localId); // before a restart
  return isWithin(2, sent.get(localId));
}

/** Events that the server is being asked for. */
const asking = new Set<string>();

/** One question at a time for each event: nothing when one is under way. */
export async function askedOnce<Answer>(
  localId: string,
  ask: () => Promise<Answer>,
): Promise<Answer | undefined> {
  if (asking.has(localId)) return undefined;
  asking.add(localId);
  try {
    return await ask();
  } finally {
    asking.delete(localId);
  }
}

/** After a sign-in, or a takeover: somebody may have gone on with an event elsewhere. */
export function forgetServerCopies(localId?: string): void {
  if (localId) return void seen.delete(localId);
  seen.clear();
  asking.clear(); // the answers may have gone with the session
}
