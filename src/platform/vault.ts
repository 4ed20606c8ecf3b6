/**
 * What this phone stores can be read on this phone alone: under a key that is made here and lies in its keychain.
 * The phone itself does the work, beside the app's own: a long event takes no time from whoever presses something.
 */
import {AESEncryptionKey, AESSealedData, aesDecryptAsync, aesEncryptAsync} from 'expo-crypto';
import * as SecureStore from 'expo-secure-store';

export const SEALS = true;

const NAME = 'storage-key';
/** Also behind the lock: a push message may start the app there. */
const readableHere = {keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY};

/** Stands before a sealed text. No text of the app begins with it. */
const SEALED = '\u0002';

export const isSealed = (stored: string): boolean => stored.startsWith(SEALED);

let key: Promise<AESEncryptionKey | null> | undefined;
/** What was sealed before this run is lost: the phone has another key, or none. */
let isKeyLost = false;

/** Fails, and is tried again, as long as nobody has unlocked the phone since it was switched on. */
function ownKey(): Promise<AESEncryptionKey | null> {
  key ??= readKey().catch((error: unknown) => {
    key = undefined;
    throw error;
  });
  return key;
}

async function readKey(): Promise<AESEncryptionKey | null> {
  const known = await SecureStore.getItemAsync(NAME, readableHere);
  if (known) return AESEncryptionKey.import(known, 'base64');
  isKeyLost = true;
  const made = await AESEncryptionKey.generate();
  try {
    await SecureStore.setItemAsync(NAME, await made.encoded('base64'), readableHere);
    return made;
  } catch {
    return null; // some Android phones have a keychain that doesn't work: entries matter more
  }
}

export async function seal(text: string): Promise<string> {
  const ownKeyHere = await ownKey();
  if (!ownKeyHere) return text;
  const sealed = await aesEncryptAsync(new TextEncoder().encode(text), ownKeyHere);
  return SEALED + (await sealed.combined('base64'));
}

/** Null for what no key will ever open again. Texts of an older version are readable as they are. */
export async function unseal(stored: string): Promise<string | null> {
  if (!isSealed(stored)) return stored;
  const ownKeyHere = await ownKey();
  try {
    if (!ownKeyHere) throw new Error('This phone has no key');
    const sealed = AESSealedData.fromCombined(stored.slice(SEALED.length));
    return new TextDecoder().decode(await aesDecryptAsync(sealed, ownKeyHere));
  } catch (error) {
    if (isKeyLost) return null;
    throw error;
  }
}
