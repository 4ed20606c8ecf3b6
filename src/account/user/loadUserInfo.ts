/** Asks the server who the user is and what the hospital works with. */
import {setCBQuickLaunched} from '@/core/app/setters';
import {logFailure} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {navigate} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {encryptedRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation, StoreState} from '@/core/store';
import {getInitialCB, isPALSCB} from '@/protocols';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {getPatientList} from '@/scenariomodel/emr/operations';
import type {ProtocolDefinition} from '@/scenariomodel/types';

import {phoneOptions, withPhoneOptions, type Communication} from '../strokeContacts';
import {changesOf, hasPin, type UserInfoResponse} from '../userInfo';
import {loadFeatures} from './features';
import {inBackground} from './inBackground';
import {keepTokenFresh} from './session';
import * as setters from './setters';

interface UserInfoOptions {
  /** The account stands among those to choose from at the next sign-in. */
  rememberQuickLogin?: boolean;
  /** Who has not accepted the terms of use is asked now. */
  navigateToTerms?: boolean;
}

/** Part of every sign-in. Resolves once the answer is applied, or there is none. */
export function loadUserInfo(options: UserInfoOptions = {}): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    dispatch(setters.setFailedPinAttempts(0));
    dispatch(keepTokenFresh());
    try {
      const result = await UserApi.info().promise;
      const info = result.data as UserInfoResponse | undefined;
      // a proxy's page also comes as a good answer; without an id nothing would be this user's any more
      if (!result.ok || !info?.user_id) throw result;
      // whoever has signed out meanwhile, or is locked out, gets it with the next sign-in
      if (getState().user.UserLoggedIn) dispatch(applyUserInfo(info, options));
    } catch (failure) {
      logFailure('Could not load the user information', failure);
    }
  };
}

function applyUserInfo(
  info: UserInfoResponse,
  {rememberQuickLogin, navigateToTerms}: UserInfoOptions,
): Operation {
  return (dispatch, getState) => {
    for (const [setter, ...given] of changesOf(info)) {
      dispatch((setters[setter] as (...args: unknown[]) => Operation)(...given));
    }
    dispatch(loadFeatures(info));
    if (info.emr_connection) dispatch(getPatientList()); // only some may see it
    const contacts = info.entity?.communications as Communication[] | undefined;
    if (contacts?.length) dispatch(setStrokePhoneNumbers(contacts, getState().user.StrokeMetadata));

    if (mayTakeCodeSteps(getState())) {
      const {answers} = getState().scenario;
      dispatch({type: 'SET_STEPS', payload: getInitialCB(getState(), isPALSCB(answers)).steps});
    }
    if (rememberQuickLogin) {
      dispatch(setters.updateUserQuickLogins(info.email, info.first_name, info.last_name, info.title));
    }
    if (!hasPin(info)) inBackground(encryptedRemove(StorageKeys.USER_PIN));
    if (navigateToTerms && info.eula === false && !runsCode(getState())) navigate('Eula');
    dispatch(setCBQuickLaunched(false));
    dispatch(setters.setUserInfoLoaded(true));
  };
}

/** Whom the stroke pathway offers to call: the hospital's contacts, put into its protocol. */
export function setStrokePhoneNumbers(
  communications: readonly Communication[],
  strokeMetadata: Partial<ProtocolDefinition> | string | null,
): Operation {
  return (dispatch) => {
    const options = phoneOptions(communications);
    inBackground(storeSet(StorageKeys.PHONE_NUMBERS, JSON.stringify(options)));
    const protocol = typeof strokeMetadata === 'string' ? JSON.parse(strokeMetadata) : strokeMetadata;
    if (protocol) dispatch(setters.setStrokeMetadata(withPhoneOptions(protocol, options)));
  };
}

const isCode = ({scenario}: StoreState) => scenario.typeId === CareScenarioIds.CODEBLUEID;

/** The hospital's own code may be known only now. Other events keep the questions that they began with. */
const mayTakeCodeSteps = (state: StoreState) => isCode(state) || !state.scenario.patient_scenario_id;

/** Nothing comes between a team and its code. */
const runsCode = (state: StoreState) =>
  isCode(state) && state.scenario.status === 'active' && !ScenarioSelectors.getFinishedCB(state);
