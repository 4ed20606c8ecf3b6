/** Pages of the same address share one store, so the app marks what is its own. */
export const STORAGE_PREFIX = 'morvane.';

export const LONGEST_ROW = Infinity;
