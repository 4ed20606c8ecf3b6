import type {KeychainEntry} from './keychain';

/** A browser has no safe place for a sign-in code, so it lasts as long as the page. */
const entries = new Map<string, KeychainEntry>();

export async function keychainSet(server: string, entry: KeychainEntry): Promise<void> {
  entries.set(server, {...entry});
}

export async function keychainGet(server: string): Promise<KeychainEntry | null> {
  return entries.get(server) ?? null;
}
