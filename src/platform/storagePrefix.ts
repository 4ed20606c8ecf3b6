import {Platform} from 'react-native';

/** On a phone the store belongs to this app alone, so names stay as they are. */
export const STORAGE_PREFIX = '';

/**
 * In characters. Android writes a row of any length, but can't read one of more than 2 MB: a long list of events
 * would be lost at the next start.
 */
export const LONGEST_ROW = Platform.OS === 'android' ? 500_000 : Infinity;
