/** What the server had of an event when this phone last saw it. */
import type {EventListEntry} from '@/scenariomodel/events/state';

import type {Scenario} from '../types';
import {mayBeReplaced, noteUpload} from './agreement';
import {isSame} from './joining';
import {merge, type Before} from './merge';

/**
 * The server's copy from which this phone's has grown. The lists may hold a newer one: what is missing here in
 * comparison with that was not taken out by anybody.
 */
const bases = new Map<string, Before>();

export const worksFrom = (event: Scenario): void => void bases.set(event.patient_scenario_id, event);

export const workedFrom = (localId: string): Before => bases.get(localId) ?? {};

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

/** The old values of whatever this phone has changed since. With `withOld` they give the server's copy again. */
export function oldValues(then: Before, now: Scenario): Before {
  const parts = PARTS.filter((name) => then[name] !== now[name]).map((name) => [name, then[name] ?? null]);
  return {
    ...Object.fromEntries(parts),
    answers: oldOnes(then.answers, now.answers),
    custom: oldOnes(then.custom, now.custom),
  };
}

export const withOld = (event: Before, old: Before): Before => ({
  ...event,
  ...old,
  answers: {...event.answers, ...old.answers},
  custom: {...event.custom, ...old.custom},
});

/**
 * The server's copy from which an entry of the lists has grown, also after a restart. Nothing when the server never had
 * the event.
 */
export function baseOf({scenario, pending, before}: EventListEntry): Before {
  if (!pending) return workedFrom(scenario.patient_scenario_id);
  return before ? withOld(scenario, before) : {};
}

/** What the server has accepted from this phone, and what it had sent before that. */
function sentAndSeen(entry: EventListEntry): [sent: Before, seen: Before] {
  const sent = entry.pending ? baseOf(entry) : entry.scenario;
  return [sent, entry.lastSeen ? withOld(sent, entry.lastSeen) : sent];
}

/** For an entry whose event the server has just accepted, as it was `sent`. */
export const lastSeenBefore = (entry: EventListEntry, sent: Scenario): Before | undefined =>
  entry.before && oldValues(sentAndSeen(entry)[1], sent);

/** The same after a look at the server's copy: nothing once what was sent is safe there. */
export function lastSeenAfter(entry: EventListEntry, there: Scenario): Before | undefined {
  const isUnderWay = entry.pending && entry.before !== undefined; // it may have arrived without an answer
  if (isUnderWay) noteUpload(there.patient_scenario_id);
  const isSafe = !(isUnderWay || entry.lastSeen) || !mayBeReplaced(there.patient_scenario_id);
  return isSafe || entry.scenario.ownerId !== there.ownerId
    ? undefined
    : oldValues(sentAndSeen(entry)[1], there);
}

/** The server's copy with what this phone had sent, where another phone of the same user has replaced that. */
export function withReplaced(entry: EventListEntry | undefined, there: Scenario): Scenario {
  // A new owner may have taken out what is missing.
  if (!entry?.lastSeen || !isSame(entry.scenario.transferHistory, there.transferHistory)) return there;
  const [sent, seen] = sentAndSeen(entry);
  if (isSame(sent.answers, there.answers)) return there;
  const event = merge(seen, {...there, ...sent, ownerId: there.ownerId}, there);
  return isSame(event.answers, there.answers) ? there : event;
}
