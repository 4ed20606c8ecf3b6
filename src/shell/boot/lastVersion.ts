import {Logger} from '@/core/logger';
import {storeClear, storeInTheEnd, storeRemove} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {appVersion} from '@/platform/device';

/**
 * Ends the stored sign-in after an update. If no version is stored, the phone is new, and its storage is cleared. This
 * also deletes events that were never sent, so it may happen only if the key is known to be absent.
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
