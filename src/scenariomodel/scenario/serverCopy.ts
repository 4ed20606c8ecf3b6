/** What the server had of an event when this phone last saw it, and how long ago that was. */
import {RequestQueue} from '@/core/queue';
import type {EventListEntry} from '@/scenariomodel/events/state';

import type {Scenario} from '../types';
import type {Before} from './merge';

const MINUTE = 60_000;
const seen = new Map<string, number>();
const asking = new Set<string>();

export const sawServerCopy = (localId: string): void => void seen.set(localId, Date.now());

/**
 * The server's copy from which this phone's has grown. The lists may hold a newer one: what is missing here in
 * comparison with that was not taken out by anybody.
 */
const bases = new Map<string, Before>();

export const worksFrom = (event: Scenario): void => void bases.set(event.patient_scenario_id, event);

/** After a sign-in, or a takeover: somebody may have gone on with an event elsewhere. */
export function forgetServerCopies(localId?: string): void {
  if (localId) return void seen.delete(localId);
  seen.clear();
  asking.clear(); // the answers may have gone with the session
}

/** Whether somebody may have changed the event since. What this phone has then goes up only together with that. */
export const mayBeOutdated = (localId: string): boolean =>
  RequestQueue.getServerIdFromKmap(localId) > 0 &&
  !(Math.abs(Date.now() - (seen.get(localId) ?? 0)) < MINUTE);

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

const PARTS = [
  'status',
  'initials',
  'room',
  'facility',
  'patient',
  'endCodeDispostion',
  'transferHistory',
  'isDebriefFinalized',
  'preChargeDefib',
] as const;

function oldOnes(then: Record<string, unknown> = {}, now: Record<string, unknown> = {}) {
  const changed = Object.keys({...then, ...now}).filter((name) => then[name] !== now[name]);
  return Object.fromEntries(changed.map((name) => [name, then[name] ?? null]));
}

/** The old values of whatever this phone has changed since: all that has to be kept of the server's copy. */
export function oldValues(then: Before, now: Scenario): Before {
  const parts = PARTS.filter((name) => then[name] !== now[name]).map((name) => [name, then[name] ?? null]);
  return {
    ...Object.fromEntries(parts),
    answers: oldOnes(then.answers, now.answers),
    custom: oldOnes(then.custom, now.custom),
  };
}

/** The same for an entry of the lists, which keeps it across a restart. Nothing when the server never had the event. */
export function baseOf({scenario, pending, before}: EventListEntry): Before {
  if (!pending) return bases.get(scenario.patient_scenario_id) ?? {};
  if (!before) return {};
  return {
    ...scenario,
    ...before,
    answers: {...scenario.answers, ...before.answers},
    custom: {...scenario.custom, ...before.custom},
  };
}
