import {useState} from 'react';

import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';

import {useOnEntry} from './useOnEntry';
import {useVisit} from './useVisit';

/** Whether the account may hear its codes, and set how. Asked once for each visit. */
export function useAudioAvailable(): boolean {
  const [isAvailable, setAvailable] = useState(false);
  const {whileShown} = useVisit();
  useOnEntry(async () =>
    setAvailable((await whileShown(storeGet(StorageKeys.SET_AUDIO_AVAILABLE))) === 'true'),
  );
  return isAvailable;
}
