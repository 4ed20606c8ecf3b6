/** What the account may do before the server has answered, and RRT CODE, which needs to know it. */
import {logFailure} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import type {Operation} from '@/core/store';
import {formatTime} from '@/core/time';
import {showDialog} from '@/platform/dialogs';
import {codeLeft, lastEntry} from '@/scenariomodel/code/leading';
import {CareScenarioIds, FeatureNames} from '@/scenariomodel/constants';
import {dropSlips} from '@/scenariomodel/events/sync';
import {cbQuickLaunch, resumeQuickCode} from '@/scenariomodel/scenario/lifecycle';
import type {Scenario} from '@/scenariomodel/types';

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

/** RRT CODE. The team of a code that was begun like that and left may be back, so the app asks. */
export function startQuickCode(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    dispatch(dropSlips());
    const left = codeLeft(getState(), new Date());
    if (!left) return dispatch(openQuickCode());
    const {patient_scenario_id: open} = getState().scenario;
    const isOutdated = () => getState().user.UserLoggedIn || getState().scenario.patient_scenario_id !== open;
    showDialog(
      'Continue Resuscitation?',
      `A resuscitation was begun here without a sign-in. Its last entry was at ${formatTime(lastEntry(left), 'HH:mm')}.`,
      [
        {text: 'New Patient', onPress: () => dispatch(openQuickCode())},
        {text: 'Continue', onPress: () => dispatch(openQuickCode(left))},
      ],
      {isOutdated},
    );
  };
}

/** Opens a new code, or one that was left. A second press while the first is at work does nothing. */
function openQuickCode(left?: Scenario): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    if (isStarting) return;
    isStarting = true;
    try {
      await dispatch(restoreFeatures(true));
      const {UserId} = getState().user;
      const begin = () => cbQuickLaunch({typeId: CareScenarioIds.CODEBLUEID, ownerId: UserId});
      dispatch(left ? resumeQuickCode(left) : begin());
      // a slow sign-in may have come through meanwhile; nobody else would set the queue sending again
      if (getState().user.UserLoggedIn) RequestQueue.unpause();
    } finally {
      isStarting = false;
    }
  };
}
