import {Logger} from '@/core/logger';
import {storeClear, storeRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {appVersion} from '@/platform/device';

/**
 * After an update the stored sign-in ends. On a phone without a version nothing can be the app's: the storage starts
 * empty. That clears events which were never sent, so it may follow only when the key is known to be absent.
 */
export async function checkLastVersion(stored?: string): Promise<void> {
  const running = appVersion();
  if (stored === undefined) await storeClear();
  else {
    Logger.logDebug(`Last Version opened: ${stored}`);
    if (stored === running) return;
    await storeRemove(StorageKeys.USER_TOKEN);
  }
  await keepVersion(running);
}

const TRY_AGAIN_MS = 10_000;

/** On a full phone again and again: the next start would take the phone for a new one, and clear what was entered. */
function keepVersion(running: string): Promise<void> {
  return storeSet(StorageKeys.LAST_VERSION_USED, running).catch(
    () => void setTimeout(keepVersion, TRY_AGAIN_MS, running),
  );
}
