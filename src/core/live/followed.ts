/**
 * How many live updates this phone has shown. An answer of the server that was asked for before one of them may be
 * older than it.
 */
let updates = 0;

export const countFollowed = (): void => void updates++;

export const followedUpdates = (): number => updates;
