/**
 * For versions of the app that debrief a team: sign-in hands over the hospital's questions for that. Nothing here reads
 * them, so this database keeps nothing.
 */

export interface StoreDefinition {
  name: string;
  config?: Record<string, unknown>;
  schema?: {name: string; keypath: string; options?: Record<string, unknown>}[];
}

export interface StoreQueries {
  insert(record: Record<string, unknown>): Promise<void>;
  clear(): Promise<void>;
}

/** A new database, or one of an older version, gets these stores and their indexes. */
export async function openDatabase(
  _name: string,
  _version: number,
  _stores: readonly StoreDefinition[],
): Promise<unknown> {
  return null;
}

export function queriesFor(_db: unknown, _store: string): StoreQueries {
  return {insert: async () => undefined, clear: async () => undefined};
}
