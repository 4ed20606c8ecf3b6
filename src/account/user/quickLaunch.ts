/** What the phone knows of the account and its hospital before the server has answered, and RRT CODE, which needs it. */
import {logFailure} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {CareScenarioIds, FeatureNames} from '@/scenariomodel/constants';
import {cbQuickLaunch} from '@/scenariomodel/scenario/lifecycle';

import {loadFeaturesFromAsync} from './features';
import {setPALSMetadata} from './setters';

/** What a code may offer while nobody is signed in: the hospital notes it within its dose table. */
function quickLaunchFeatures(storedTable: string): string[] {
  const features: string[] = [];
  if (!storedTable.includes('quick_launch_adult_only')) features.push(FeatureNames.FEATURE_PALS_AND_ADULT);
  if (storedTable.includes('no_phi')) features.push(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER);
  return features;
}

/** Puts the dose table of the last sign-in in force. Gives its text, or nothing when the hospital has none. */
function restoreDoseTable(): Operation<Promise<string | undefined>> {
  return async (dispatch, getState) => {
    try {
      const stored = await storeGet(StorageKeys.PALS_METADATA);
      dispatch(setPALSMetadata(stored));
      return stored && getState().user.PALSMetadata?.bands ? stored : undefined;
    } catch (error) {
      logFailure('unable to set pals metadata on quick launch', error);
      return undefined;
    }
  };
}

/**
 * Features and dose table of the last sign-in. Without them a child would be dosed as an adult, and nobody asked.
 * What the table says of codes before sign-in holds for those, and wherever no features are known. It isn't stored:
 * the account's own features come back with the next sign-in.
 */
export function restoreHospital(beforeSignIn: boolean): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const table = await dispatch(restoreDoseTable());
    if (!beforeSignIn || !table) {
      await dispatch(loadFeaturesFromAsync()).catch((error) =>
        logFailure('Could not load the features of the account', error),
      );
    }
    const features = table ? quickLaunchFeatures(table) : [];
    if (features.length && (beforeSignIn || !getState().user.FeatureAccess.length)) {
      dispatch({type: 'SET_FEATURE_ACCESS', payload: features});
    }
  };
}

let isStarting = false;

/** RRT CODE: starts a code and opens its first screen. A second press while the first is at work does nothing. */
export function startQuickCode(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    if (isStarting) return;
    isStarting = true;
    try {
      await dispatch(restoreHospital(true));
      const {UserId} = getState().user;
      dispatch(cbQuickLaunch({typeId: CareScenarioIds.CODEBLUEID, ownerId: UserId}));
      // a slow sign-in may have come through meanwhile; nobody else would set the queue sending again
      if (getState().user.UserLoggedIn) RequestQueue.unpause();
    } finally {
      isStarting = false;
    }
  };
}
