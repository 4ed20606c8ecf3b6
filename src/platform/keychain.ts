import * as SecureStore from 'expo-secure-store';

export interface KeychainEntry {
  user: string;
  password: string;
}

const readableHere = {keychainAccessible: SecureStore.WHEN_UNLOCKED_THIS_DEVICE_ONLY};

/** Keeps one entry for a server; a later one takes its place. */
export function keychainSet(server: string, entry: KeychainEntry): Promise<void> {
  return SecureStore.setItemAsync(server, JSON.stringify(entry), readableHere);
}

export async function keychainGet(server: string): Promise<KeychainEntry | null> {
  const text = await SecureStore.getItemAsync(server, readableHere);
  return text ? (JSON.parse(text) as KeychainEntry) : null;
}
