/** Asks the server who the user is and what the hospital works with. */
import {setCBQuickLaunched} from '@/core/app/setters';
import {recordsOf} from '@/core/fromOutside';
import {logFailure} from '@/core/logger';
import {showsNoEvent} from '@/core/navigation';
import {RequestQueue, type RequestResult} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {navigate, operations} from '@/core/runtime';
import {encryptedRemove, storeRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {getPatientList} from '@/scenariomodel/emr/operations';
import {hospitalChanged} from '@/scenariomodel/scenario/hospital';
import {usableProtocol, type HospitalPathway} from '@/scenariomodel/pathwayProtocols';
import type {ProtocolDefinition} from '@/scenariomodel/types';

import {countPins} from '../newPin';
import {emailOf} from '../savedSignIns';
import {phoneOptions, withPhoneOptions, type Communication} from '../strokeContacts';
import {changesOf, doseTableOf, hasPin, type UserInfoResponse} from '../userInfo';
import {changeHospital, isHospital, isOtherHospital} from './change';
import {setPALSMetadata} from './doses';
import {loadFeatures} from './features';
import {inBackground} from './inBackground';
import {keepTokenFresh} from './session';
import * as setters from './setters';
import type {UserState} from './state';

interface UserInfoOptions {
  /** The account stands among those to choose from at the next sign-in. */
  rememberQuickLogin?: boolean;
  /**
   * Users who have not accepted the terms of use are asked now. If an event is on display by then, they are asked next
   * time.
   */
  navigateToTerms?: boolean;
}

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;

/** Counts the sign-ins: what one has asked for is not for the next. */
let asked = 0;

/** Part of every sign-in. Asks until there is an answer, or the user has gone. */
export function loadUserInfo(options: UserInfoOptions = {}): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const question = ++asked;
    dispatch(setters.setFailedPinAttempts(0));
    dispatch(keepTokenFresh());
    // whoever has signed out meanwhile, or is locked out, gets it with the next sign-in
    const isWaiting = () => question === asked && getState().user.UserLoggedIn;

    let answer = UserApi.info().promise;
    for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
      const pins = countPins();
      const info = await answer.then(readInfo, readInfo);
      if (!isWaiting()) return;
      const {UserId} = getState().user; // 0 on a phone that could not read it
      if (info && (!UserId || Number(info.user_id) === Number(UserId)))
        return void dispatch(applyUserInfo(pins === countPins() ? info : {...info, pin: 1}, options));
      do {
        await new Promise((resolve) => setTimeout(resolve, pause));
        if (!isWaiting()) return;
      } while (!getState().app.connected || !RequestQueue.getToken());
      answer = UserApi.infoAgain();
    }
  };
}

/**
 * A proxy's page may look like a good answer. Without an id in it, nothing on the phone would be this user's any more.
 */
function readInfo(result: RequestResult<UserInfoResponse>): UserInfoResponse | undefined {
  const info = result.data;
  if (result.ok && info?.user_id) return {...info, entity: isHospital(info.entity) ? info.entity : null};
  logFailure('Could not load the user information', result);
  return undefined;
}

function applyUserInfo(
  info: UserInfoResponse,
  {rememberQuickLogin, navigateToTerms}: UserInfoOptions,
): Operation {
  return (dispatch, getState) => {
    const {entity} = info;
    if (isOtherHospital(entity, getState().user.Entity)) {
      dispatch(changeHospital());
      void operations().updateTargetEntity(entity!.entity_id);
    }
    const before = getState().user;
    for (const [setter, ...given] of changesOf(info)) {
      dispatch((setters[setter] as (...args: unknown[]) => Operation)(...given));
    }
    const doses = doseTableOf(info);
    if (doses) dispatch(setPALSMetadata(doses));
    dispatch(dropUnusable());
    dispatch(loadFeatures(info));
    if (info.emr_connection) dispatch(getPatientList()); // only some may see it
    dispatch(updateContacts(before));
    dispatch(hospitalChanged());
    if (rememberQuickLogin || getState().app.quickLogins.some((saved) => emailOf(saved) === info.email)) {
      dispatch(setters.updateUserQuickLogins(info.email, info.first_name, info.last_name, info.title));
    }
    if (!hasPin(info)) inBackground(encryptedRemove(StorageKeys.USER_PIN));
    if (navigateToTerms && info.eula === false && showsNoEvent()) navigate('Eula');
    dispatch(setCBQuickLaunched(false));
    dispatch(setters.setUserInfoLoaded(true));
  };
}

/** An older app has kept protocols as they came. */
function dropUnusable(): Operation {
  return (dispatch, getState) => {
    const {SepsisMetadata, StrokeMetadata} = getState().user;
    const isUnusable = (pathway: HospitalPathway, protocol: Partial<ProtocolDefinition> | null) =>
      protocol?.steps && !usableProtocol(pathway, protocol);
    if (isUnusable(CareScenarioIds.SEPSISID, SepsisMetadata)) dispatch(setters.setSepsisMetadata(null));
    if (isUnusable(CareScenarioIds.STROKEID, StrokeMetadata)) dispatch(setters.setStrokeMetadata(null));
  };
}

/** Contacts that have gone stand nowhere any more, nor in a protocol that the server has not sent anew. */
function updateContacts(before: UserState): Operation {
  return (dispatch, getState) => {
    const {Entity, StrokeMetadata} = getState().user;
    const contacts = recordsOf<Communication>(Entity?.communications);
    const hasOld = StrokeMetadata === before.StrokeMetadata && before.Entity?.communications?.length;
    if (contacts.length || hasOld) dispatch(setStrokePhoneNumbers(contacts, StrokeMetadata));
    if (!contacts.length) inBackground(storeRemove(StorageKeys.PHONE_NUMBERS));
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
