/**
 * Counts the live updates that this phone has shown. An answer that was asked for before one of them may be older than
 * it.
 */
let updates = 0;

export const countFollowed = (): void => void updates++;

export const followedUpdates = (): number => updates;
