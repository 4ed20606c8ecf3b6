import {Logger} from '@/core/logger';
import {storeClear, storeInTheEnd, storeRemove} from '@/core/storage';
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
  // A next start without it would take the phone for a new one, and clear what was entered until then.
  void storeInTheEnd(StorageKeys.LAST_VERSION_USED, running);
}
