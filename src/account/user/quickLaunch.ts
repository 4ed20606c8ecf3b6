/** What the account may do before the server has answered, and RRT CODE, which needs to know it. */
import {logFailure} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import type {Operation} from '@/core/store';
import {CareScenarioIds, FeatureNames} from '@/scenariomodel/constants';
import {cbQuickLaunch} from '@/scenariomodel/scenario/lifecycle';

import {loadFeaturesFromAsync} from './features';

/** What a code may offer while nobody is signed in: the hospital notes it within its dose table. */
function quickLaunchFeatures(table: string): string[] {
  const features: string[] = [];
  if (!table.includes('quick_launch_adult_only')) features.push(FeatureNames.FEATURE_PALS_AND_ADULT);
  if (table.includes('no_phi')) features.push(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER);
  return features;
}

/**
 * Restores the features of the last sign-in. Without them a child would be dosed as an adult, and nobody would be
 * asked. What the hospital's table says about codes before sign-in holds for those codes, and wherever no features are
 * known. It isn't stored: the next sign-in brings the account's own features.
 */
export function restoreFeatures(beforeSignIn: boolean): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const table = getState().user.PALSMetadata;
    if (!beforeSignIn || !table?.bands) {
      await dispatch(loadFeaturesFromAsync()).catch((error) =>
        logFailure('Could not load the features of the account', error),
      );
    }
    const features = table?.bands ? quickLaunchFeatures(JSON.stringify(table)) : [];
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
      await dispatch(restoreFeatures(true));
      const {UserId} = getState().user;
      dispatch(cbQuickLaunch({typeId: CareScenarioIds.CODEBLUEID, ownerId: UserId}));
      // a slow sign-in may have come through meanwhile; nobody else would set the queue sending again
      if (getState().user.UserLoggedIn) RequestQueue.unpause();
    } finally {
      isStarting = false;
    }
  };
}
