import type {Scenario} from '../types';

/** A timer that runs rewrites these every second: that is no entry of anybody's. */
const TICKING = new Set(['display', 'running']);

const entered = (value: unknown) =>
  JSON.stringify(value, (name, inner) => (TICKING.has(name) ? undefined : inner));

const isUnchanged = (then: unknown, now: unknown): boolean => then === now || entered(then) === entered(now);

/**
 * Joins what was entered on this phone since a moment with somebody else's latest copy. What this phone has not
 * touched since then comes from the other copy.
 */
export function mergeSince(
  then: Record<string, unknown>,
  now: Record<string, unknown>,
  latest: Record<string, unknown>,
): Record<string, unknown> {
  const enteredHere = Object.entries(now).filter(([key, value]) => !isUnchanged(then[key], value));
  return {...now, ...latest, ...Object.fromEntries(enteredHere)};
}

/** The event with somebody else's latest entries. What this phone has changed since a moment stays. */
export function withLatest(then: Scenario, now: Scenario, latest: Scenario): Scenario {
  const {initials, room, facility, patient} = isUnchanged(then.patient, now.patient) ? latest : now;
  const isSameEnd = isUnchanged(then.endCodeDispostion, now.endCodeDispostion);
  return {
    ...now,
    answers: mergeSince(then.answers, now.answers, latest.answers),
    custom: mergeSince(then.custom, now.custom, latest.custom),
    ...{initials, room, facility, patient},
    endCodeDispostion: (isSameEnd ? latest : now).endCodeDispostion ?? {},
    transferHistory: latest.transferHistory,
  };
}
