/** Changes of the user's record. What must outlive a restart is written to the phone as well. */
import {AppConfig, isLarkspurUser} from '@/core/config';
import {checkedProtocol} from '@/core/fromOutside';
import {storeRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {setter, type Action, type ActionType, type Operation, type Payload} from '@/core/store';

import {withSignIn} from '../savedSignIns';
import {inBackground} from './inBackground';
import type {UserEntity} from './state';

/**
 * Carries no payload; the reducer answers it with the start values. It leaves what the phone has
 * kept where it is.
 */
export const resetUserState = () => ({type: 'RESET_USER_STATE'}) as const;
/**
 * Setters made straight from `setter` change the store and write nothing to the phone here, unlike
 * those made with `kept` below.
 */
export const setUserId = setter('SET_USER_ID');
export const setUserOrganization = setter('SET_USER_ORGANIZATION');
export const setUserRoles = setter('SET_USER_ROLES');
export const setAgreedToEula = setter('SET_AGREED_TO_EULA');
export const setFirstPinSetup = setter('SET_FIRST_PIN_SETUP');
export const setTouchIdLaunchAtLogin = setter('SET_TOUCH_ID_LAUNCH_AT_LOGIN');
export const setUnverifiedEntityUser = setter('SET_UNVERIFIED_ENTITY_USER');
export const setNotifyUnverifiedEntityUser = setter('SET_NOTIFY_UNVERIFIED_ENTITY_USER');
export const setEmrSendingScenarioIds = setter('SET_EMR_SENDING_SCENARIO_IDS');
export const setCurrentScenario = setter('SET_CURRENT_SCENARIO');
export const setUserInfoLoaded = setter('SET_USER_INFO_LOADED');
export const setDebriefConfigured = setter('SET_DEBRIEF_CONFIGURED');
export const setRefreshCBDocument = setter('SET_REFRESH_CB_DOCUMENT');

/** One hospital's users answer a few questions differently. */
export function setCurrentUser(email: string): Operation {
  return (dispatch) => {
    // Set before the dispatch, so that whoever reacts to the new user already finds the flag that
    // belongs to this address. It lives outside the store, so `resetUserState` doesn't touch it.
    AppConfig.larkspurUser = isLarkspurUser(email);
    dispatch({type: 'SET_CURRENT_USER', payload: email});
  };
}

export const setUserName = (firstName: string, lastName: string, title: string): Action<'SET_USER_NAME'> => ({
  type: 'SET_USER_NAME',
  payload: {firstName, lastName, title},
});

/** A field that is kept on the phone as JSON. */
const kept =
  <Type extends ActionType>(key: keyof typeof StorageKeys, type: Type) =>
  (payload: Payload<Type>): Operation =>
  (dispatch) => {
    // The payload becomes text first, so a record that contains itself throws with the store
    // unchanged. The write isn't awaited: the store may have the value before the phone does.
    inBackground(storeSet(StorageKeys[key], JSON.stringify(payload)));
    dispatch(setter(type)(payload));
  };

type Fields = Record<string, any>;
type Metadata = Fields | null;

type MetadataAction = 'SET_SEPSIS_METADATA' | 'SET_STROKE_METADATA' | 'SET_HEARTATTACK_METADATA';

/** Takes the record or its JSON text; text that isn't JSON throws before anything changes. */
const keptMetadata = (
  key: keyof typeof StorageKeys,
  type: MetadataAction,
  check = (given: Fields): Fields => given,
) => {
  const keep = kept(key, type);
  // Parsing happens when the setter is called, not when its operation runs, so the error reaches
  // the caller of the setter.
  return (metadata: Metadata | string): Operation => {
    const given = typeof metadata === 'string' ? (JSON.parse(metadata) as Metadata) : metadata;
    // Null skips the check and is kept: the text 'null' parses to null, which goes to the store
    // and, as 'null', to the phone. An empty text is not JSON and throws one line above.
    return keep(given && check(given));
  };
};

export const setSepsisMetadata = keptMetadata('SEPSIS_METADATA', 'SET_SEPSIS_METADATA', checkedProtocol);
export const setStrokeMetadata = keptMetadata('STROKE_METADATA', 'SET_STROKE_METADATA', checkedProtocol);
export const setHeartAttackMetadata = keptMetadata('HEARTATTACK_METADATA', 'SET_HEARTATTACK_METADATA');
/** Both only for `doses.ts`, which knows what may be kept. */
export const keepPALSMetadata = kept('PALS_METADATA', 'SET_PALS_METADATA');
export const keepCodeDoses = kept('CODE_DOSES', 'SET_CODE_DOSES');
export const setFeatureAdminData = kept('FEATURE_ACCESS', 'SET_FEATURE_ACCESS');
export const setFacilityNames = kept('FACILITY_NAMES', 'SET_FACILITY_NAMES');
export const setEntityFacilities = kept('ENTITY_FACILITIES', 'SET_ENTITY_FACILITIES');
export const setEntityTransFacilities = kept('ENTITY_TRANS_FACILITIES', 'SET_ENTITY_TRANS_FACILITIES');
export const setEmrConnection = setter('SET_EMR_CONNECTION');
/**
 * `submitPin` and `pinLogin` decide by this count whether the PIN is locked. Held in memory alone,
 * it would be lost with a restart, and the wrong tries with it.
 */
export const setFailedPinAttempts = kept('FAILED_PIN_ATTEMPTS', 'SET_FAILED_PIN_ATTEMPTS');
export const setTouchIdAvailable = kept('TOUCH_ID_AVAILABLE', 'SET_TOUCH_ID_AVAILABLE');
export const setTouchIdEnabled = setter('SET_TOUCH_ID_ENABLED');

export function clearTouchIdEnabled(): Operation {
  return (dispatch) => {
    dispatch({type: 'SET_TOUCH_ID_ENABLED', payload: false});
    inBackground(storeRemove(StorageKeys.TOUCH_ID_ENABLED));
  };
}

export function setDefaultSenderEmail(address: string): Operation {
  return (dispatch) => {
    // Written as plain text, not as JSON like the fields of `kept`, so whoever reads this key must
    // not parse it.
    inBackground(storeSet(StorageKeys.DEFAULT_SENDER_EMAIL, address));
    dispatch({type: 'SET_DEFAULT_SENDER_EMAIL', payload: address});
  };
}

/** Without an entity, the known one stays. */
export function setUserInfo(
  userId: number,
  first: string,
  last: string,
  organization: string,
  title: string,
  entity?: UserEntity | null,
): Operation {
  return (dispatch, getState) => {
    // The same object goes to the phone and to the store, so both hold the same entity. Since null
    // falls back too, this setter can't clear a known entity; `resetUserState` does.
    const info = {userId, first, last, organization, title, entity: entity ?? getState().user.Entity};
    inBackground(storeSet(StorageKeys.USER_INFO, JSON.stringify(info)));
    dispatch({type: 'SET_USER_INFO', payload: info});
  };
}

/** Keeps the saved sign-in of this person up to date, or adds it. */
export function updateUserQuickLogins(
  email: string,
  firstName: string,
  lastName: string,
  title: string,
): Operation {
  return (dispatch, getState) => {
    const {quickLogins} = getState().app;
    const updated = withSignIn(quickLogins, {email, firstName, lastName, title});
    // Compared by identity: when `withSignIn` hands back the very list it was given, nothing is
    // dispatched. A change there that copies the list regardless would dispatch at each call.
    if (updated !== quickLogins) dispatch({type: 'SET_QUICK_LOGINS', payload: updated});
  };
}
