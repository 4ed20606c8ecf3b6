/** A timer that runs rewrites these every second: that is no entry of anybody's. */
const TICKING = new Set(['display', 'running']);

const entered = (value: unknown) =>
  JSON.stringify(value, (name, inner) => (TICKING.has(name) ? undefined : inner));

export const isUnchanged = (then: unknown, now: unknown): boolean =>
  then === now || entered(then) === entered(now);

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
