/** What the account may do, as the server names it. */
import {storeGet, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {FeatureNames} from '@/scenariomodel/constants';

import {inBackground} from './inBackground';
import {setFeatureAdminData} from './setters';

/** Also tells the screens of a code whether its prompts may be heard. */
function applyFeatures(features: string[]): Operation {
  return (dispatch) => {
    dispatch(setFeatureAdminData(features));
    const hasAudio = features.includes(FeatureNames.FEATURE_CB_AUDIO);
    inBackground(storeSet(StorageKeys.SET_AUDIO_AVAILABLE, String(hasAudio)));
  };
}

export function loadFeatures(userInfo: {name?: string[] | null}): Operation {
  return (dispatch) => {
    if (Array.isArray(userInfo.name)) dispatch(applyFeatures(userInfo.name));
  };
}

/** Brings back the features of the last sign-in. */
export function loadFeaturesFromAsync(): Operation<Promise<void>> {
  return async (dispatch) => {
    const features = storedList(await storeGet(StorageKeys.FEATURE_ACCESS)) as string[];
    if (features.length) dispatch(applyFeatures(features));
  };
}

/** Empty when nothing is stored, or no list. */
export function storedList(text: string | null): unknown[] {
  try {
    const value: unknown = JSON.parse(text ?? '[]');
    return Array.isArray(value) ? value : [];
  } catch {
    return [];
  }
}
