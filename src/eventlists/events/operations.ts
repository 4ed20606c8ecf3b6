/**
 * Exports nothing; the empty export keeps the file a module.
 */
export {};
