import {recordsOf} from '@/core/fromOutside';
import {logFailure} from '@/core/logger';
import {ExternalPatientApi} from '@/core/requests/externalPatients';
import type {Operation, StoreState} from '@/core/store';

import {FeatureNames} from '../constants';
import {setEmrPatientList, setListStatus, setStatusMessage} from './setters';
import type {EmrSearchHit} from './types';

const FIRST_PAUSE_MS = 1000;
/** A thousand phones would keep a server busy that has trouble already. */
const LONGEST_PAUSE_MS = 60_000;
const FAILED =
  'Error loading patient list from EMR. Trying again. Make sure you have a strong internet connection.';

let retrying: ReturnType<typeof setTimeout> | undefined;
let pause = FIRST_PAUSE_MS;
/** For whom a request is under way: one at a time is enough. */
let asking: string | undefined;

const askerOf = ({user}: StoreState): string => [user.UserId, user.Entity?.entity_id].join(' of ');

/** Order of patients by last name. */
export const codeNameAlphaSort = (
  {lastname: one = ''}: EmrSearchHit,
  {lastname: other = ''}: EmrSearchHit,
): number => (one < other ? -1 : one > other ? 1 : 0);

/** The user has gone: whoever comes next sees none of these patients. */
export function forgetPatients(): Operation {
  return (dispatch) => {
    clearTimeout(retrying);
    pause = FIRST_PAUSE_MS;
    ExternalPatientApi.forgetToken();
    dispatch({type: 'CLEAR_EMR_STATE'});
  };
}

/**
 * Loads the patients to choose from, for accounts that may see them all. It tries again until it has them, and leaves
 * the former ones until then.
 */
export function getPatientList(): Operation {
  return (dispatch, getState) => {
    const {app, user} = getState();
    const {FeatureAccess: features} = user;
    if (features && !features.includes(FeatureNames.FEATURE_EMR_SHOW_ALL_PATIENTS)) return;
    clearTimeout(retrying);
    if (!user.UserLoggedIn) return;
    dispatch(setListStatus('LOADING'));
    if (!user.EmrConnection) return;
    const retryAfter = (milliseconds: number) => {
      clearTimeout(retrying);
      retrying = setTimeout(() => dispatch(getPatientList()), milliseconds);
    };
    if (!app.connected || !app.token) return retryAfter(FIRST_PAUSE_MS);

    const asker = askerOf(getState());
    if (asking === asker) return;
    asking = asker;
    ExternalPatientApi.configure(app.token);
    void ExternalPatientApi.getPatientList().then((result) => {
      if (asking === asker) asking = undefined;
      // Somebody else may have signed in by now: these are not that user's patients.
      if (!getState().user.UserLoggedIn || askerOf(getState()) !== asker) return;
      if (result.ok) {
        pause = FIRST_PAUSE_MS;
        dispatch(setEmrPatientList(recordsOf<EmrSearchHit>(result.data).sort(codeNameAlphaSort)));
        dispatch(setListStatus('SUCCESS'));
        dispatch(setStatusMessage(''));
      } else {
        logFailure('Could not get patient list. Result not OK', result);
        dispatch(setListStatus('ERROR'));
        dispatch(setStatusMessage(FAILED));
        retryAfter(pause);
        pause = Math.min(2 * pause, LONGEST_PAUSE_MS);
      }
    });
  };
}
