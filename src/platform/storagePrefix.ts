/** On a phone the store belongs to this app alone, so names stay as they are. */
export const STORAGE_PREFIX = '';
