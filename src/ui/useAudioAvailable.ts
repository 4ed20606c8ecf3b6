import {useEffect, useState} from 'react';

import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';

/** Whether the account may use and set the sounds of a code. Checked once, and again when `screen` changes. */
export function useAudioAvailable(screen?: string): boolean {
  const [isAvailable, setAvailable] = useState(false);
  useEffect(() => {
    let isShown = true;
    void storeGet(StorageKeys.SET_AUDIO_AVAILABLE).then(
      (stored) => isShown && setAvailable(stored === 'true'),
    );
    return () => {
      isShown = false;
    };
  }, [screen]);
  return isAvailable;
}
