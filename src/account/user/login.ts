/** What follows when the server has accepted a sign-in. */
import {setPreviousUser} from '@/core/app/operations';
import {setLoggingEnabled, setTokenExpired} from '@/core/app/setters';
import {logFailure, Logger} from '@/core/logger';
import {openSelectedNotice} from '@/core/notices/operations';
import {logUserAnalytics} from '@/core/push/helpers';
import {RequestQueue, type RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import type {LoginResponse} from '@/core/requests/users';
import {navigate, operations} from '@/core/runtime';
import {encryptedRemove, encryptedSet, storeGet, storeRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {formatTime, readTime} from '@/core/time';
import {bundleIdentifier} from '@/platform/device';
import {codeLeft} from '@/scenariomodel/code/leading';
import {setEmrPatient} from '@/scenariomodel/emr/operations';
import {loadEmrPatientLatestScenario} from '@/scenariomodel/events/loading';
import {resetEventListFilters} from '@/scenariomodel/events/setters';
import {syncLists, updateListsAtSignIn} from '@/scenariomodel/events/sync';
import {loadScenario} from '@/scenariomodel/scenario/load';

import {getDBQueries} from '../database/operations';
import {KeychainCredentials} from '../keychainCredentials';
import {featuresIn} from '../token';
import {mayChangeUser} from '../unsavedWarning';
import {hasPin} from '../userInfo';
import {loadFeaturesFromAsync, storedList} from './features';
import {changeHospital, changePerson, isOtherHospital} from './change';
import {inBackground} from './inBackground';
import {loadUserInfo} from './loadUserInfo';
import {endSession} from './leftSessions';
import {setUserLoggedIn} from './session';
import * as setters from './setters';

export type SignInResult = RequestResult<LoginResponse>;

interface LoginOptions {
  /** The account stands among those to choose from at the next sign-in. */
  rememberMe?: boolean;
  /** Leaves the user on the present screen. */
  stayHere?: boolean;
  /** The sign-in belongs to a code that was started before it. */
  insideCode?: boolean;
}

/** An answer without a readable token throws, and changes nothing. */
export function login(
  email: string,
  result: SignInResult,
  {rememberMe = false, stayHere = false, insideCode = false}: LoginOptions = {},
): Operation {
  return (dispatch, getState) => {
    const answer = result.data!;
    const features = featuresIn(answer.Token);
    const isOtherUser = email !== getState().app.previousUser;
    const isSignedOut = !getState().user.CurrentUser; // otherwise the phone was only locked

    if (isOtherUser) endSession(RequestQueue.getFormerToken());
    const hasMoved = isOtherHospital(answer, getState().user.Entity);
    if (isOtherUser || hasMoved) {
      dispatch(isOtherUser ? changePerson(answer) : changeHospital());
      // kept at once: a restart before the server has told more must not bring back what was before
      const {user_id, first_name, last_name, title, entity_id = 0} = answer;
      const entity = getState().user.Entity ?? {entity_id};
      dispatch(setters.setUserInfo(user_id, first_name, last_name, String(entity_id), title, entity));
    }
    if (features.length) dispatch(setters.setFeatureAdminData(features));
    if (answer.DebriefSections?.length) dispatch(keepDebriefSections(answer.DebriefSections));
    dispatch(resetEventListFilters());
    dispatch(identify(email, answer));
    logUserAnalytics(email, answer.entity_id);
    void dispatch(setEmrPatientFromSSO(result));
    inBackground(dispatch(updateListsAtSignIn({isOtherUser, isSignedOut, insideCode})));
    void operations().updateTargetEntity(answer.entity_id);
    if (!isOtherUser) {
      inBackground(dispatch(loadLastEntityFacilities()));
      inBackground(dispatch(loadLastEntityTransFacilities()));
    }

    dispatch(setVersionExpirationDate(answer.version_and_expiration));
    inBackground(dispatch(loadFeaturesFromAsync()));
    if (answer.emr_connection) dispatch(setters.setEmrConnection(true));
    keepSignInCode(email, answer);
    dispatch(setLoggingEnabled(false));
    void dispatch(loadUserInfo({rememberQuickLogin: rememberMe}));
    dispatch(setPreviousUser(email));
    dispatch(keepPin(answer));
    if (!stayHere) dispatch(showFirstScreen(answer));
  };
}

/** From here on requests carry this user's id, and entries this user's name. */
function identify(email: string, answer: LoginResponse): Operation {
  return (dispatch) => {
    dispatch(setters.setUserId(answer.user_id));
    dispatch(setters.setUserName(answer.first_name, answer.last_name, answer.title));
    dispatch(setTokenExpired(false));
    dispatch(setters.setAgreedToEula(answer.eula_complete === true));
    dispatch(setters.setCurrentUser(email));
    dispatch(setters.setUserRoles(answer.roles ?? []));
    dispatch(setters.setUserOrganization(String(answer.entity_id ?? '')));
    dispatch(setUserLoggedIn(true));
  };
}

function keepDebriefSections(sections: unknown[]): Operation {
  return (dispatch, getState) => {
    getDBQueries(getState().indexedDB, 'ENTITY_QUESTIONS')
      .insert({questions: JSON.stringify(sections)})
      .catch((error) => logFailure('Could not store the debrief sections', error));
    dispatch(setters.setDebriefConfigured(true));
  };
}

/** With it a finger or a face can sign in next time. */
export function keepSignInCode(email: string, {nonce}: LoginResponse): void {
  if (!nonce) {
    Logger.logError('No nonce in response. This should not happen');
    return;
  }
  KeychainCredentials.setInternetCredentials(bundleIdentifier(), email, nonce).catch((error) =>
    logFailure('Could not save credentials', error),
  );
}

function keepPin(answer: LoginResponse): Operation {
  return (dispatch) => {
    dispatch(setters.setFirstPinSetup(hasPin(answer)));
    inBackground(
      hasPin(answer)
        ? encryptedSet(StorageKeys.USER_PIN, String(answer.pin))
        : encryptedRemove(StorageKeys.USER_PIN),
    );
  };
}

/** Whoever has left a code gets back to it first: the PIN and the terms wait for the next sign-in. */
function showFirstScreen(answer: LoginResponse): Operation {
  return (dispatch, getState) => {
    if (codeLeft(getState(), new Date())) dispatch(loginNav());
    else if (!hasPin(answer)) navigate('SetAuthentication');
    else if (answer.eula_complete) dispatch(loginNav());
    else navigate('Eula');
  };
}

/**
 * To the event of a notification that was tapped before the sign-in, or to the code that the user led when the app was
 * closed, else to "Start a New Event". The phone's copy shows at once: whoever resumes the code asks the server.
 */
export function loginNav(): Operation {
  return (dispatch, getState) => {
    if (dispatch(openSelectedNotice())) return;
    const code = codeLeft(getState(), new Date());
    if (code) dispatch(loadScenario(code));
    else navigate('PathwayEntry');
  };
}

/**
 * What a sign-in screen does with a good answer. One that comes after the screen was left signs the user in all the
 * same, but moves nobody and stops no code.
 */
export function applySignIn(
  email: string,
  result: SignInResult,
  {rememberMe, isShown}: {rememberMe: boolean; isShown: boolean},
): Operation {
  return (dispatch, getState) => {
    if (isShown) {
      void mayChangeUser(email, true);
      dispatch(login(email, result, {rememberMe}));
      return;
    }
    dispatch(login(email, result, {rememberMe, stayHere: true, insideCode: getState().app.cbQuickLaunched}));
    RequestQueue.unpause(); // RRT CODE has paused it until somebody signs in
  };
}

/** The same user again, after the session has ended. The queue has the new token; all else stays as it is. */
export function tokenExpiredLogin(email: string, result: SignInResult): Operation {
  return (dispatch) => {
    dispatch(setTokenExpired(false));
    dispatch(syncLists(true)); // what was refused with the old token still counts as unsent
    keepSignInCode(email, result.data!);
    dispatch(setLoggingEnabled(false));
  };
}

const loadLast =
  (key: string, type: 'SET_ENTITY_FACILITIES' | 'SET_ENTITY_TRANS_FACILITIES') =>
  (): Operation<Promise<void>> =>
  async (dispatch) => {
    const stored = await storeGet(key);
    if (stored !== null) dispatch({type, payload: storedList(stored)});
  };

export const loadLastEntityFacilities = loadLast(StorageKeys.ENTITY_FACILITIES, 'SET_ENTITY_FACILITIES');
export const loadLastEntityTransFacilities = loadLast(
  StorageKeys.ENTITY_TRANS_FACILITIES,
  'SET_ENTITY_TRANS_FACILITIES',
);

/** Until when this version of the app may be used. Nothing reads it yet. */
export function setVersionExpirationDate(
  versions: readonly {expiration_date?: string}[] | null | undefined,
): Operation {
  return () => {
    inBackground(storeRemove(StorageKeys.EXPIRATION_DATE));
    const date = readTime(versions?.[0]?.expiration_date);
    if (date) inBackground(storeSet(StorageKeys.EXPIRATION_DATE, formatTime(date, 'MM/DD/YYYY', 'UTC')));
  };
}

/** A hospital's own sign-in page can name the patient whose record was open there. */
export function setEmrPatientFromSSO({data}: SignInResult): Operation<Promise<void>> {
  return async (dispatch) => {
    if (!data?.patient_id) return;
    try {
      const patient = await ScenarioApi.getEmrPatient(data.patient_id).promise;
      if (!patient.ok) {
        logFailure('Could not get the patient of the sign-in', patient);
        return;
      }
      dispatch(setEmrPatient(patient.data ?? null));
      void dispatch(loadEmrPatientLatestScenario());
    } catch (failure) {
      logFailure('Could not get the patient of the sign-in', failure);
    }
  };
}
