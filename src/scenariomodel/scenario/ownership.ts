/** Who may change the open event, and how that changes hands. */
import {logFailure, Logger} from '@/core/logger';
import {navByPageName, navEventsMain, navPatientInfo, navPatientSearch} from '@/core/navigation';
import type {QueuedRequest, RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {dispatch as send, getState as state, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {readTime, utcText} from '@/core/time';
import {showDialog, type DialogButton} from '@/platform/dialogs';
import type {UserState} from '@/account/user/state';
import type {RouteKey, SceneInputs} from '@/shell/routes';

import type {Scenario, TransferHistoryEntry} from '../types';
import {careIdToString} from '../utils';
import {setEndCodeDispostion, setPatientInfo} from './answering';
import {isPatientInfoPresent, isUserOwner} from './checks';
import {loadScenario} from './load';
import {isUnchanged, mergeSince} from './merge';
import {fetchEvent, getScenario, restartClocks} from './refresh';
import {setAnswers, setCustom, setOwnerId, setTransferHistory} from './setters';
import {beginTakeover, endTakeover} from './takeover';
import {updateServer} from './upload';

const displayName = ({FirstName, LastName, Title}: UserState): string =>
  [FirstName, LastName, Title].filter(Boolean).join(' ').trim();

/** "… a Sepsis patient in room 12. Select to open event." */
function patientWords({typeId, patient}: Scenario): string {
  const room = patient?.room ? ` in room ${patient.room}` : '';
  return `${careIdToString(typeId)} patient${room}. Select to open event.`;
}

/** Asks another user by push message to take the open event over. */
export function requestTransferOwnership(userId: number): Operation {
  return (_, getState) => {
    const {scenario, user} = getState();
    const localId = scenario.patient_scenario_id;
    UserApi.sendNotificationByUserId(
      userId,
      'Event Transfer Request',
      `${displayName(user)} has requested you take ownership of a ${patientWords(scenario)}`,
      'EVENT_TRANSFER',
      localId,
    ).promise.catch((failure) =>
      logFailure(`Could not request user id ${userId} to take ownership of event ${localId}`, failure),
    );
  };
}

/** What the server says of the owner until now. */
interface TakeAnswer {
  user_id?: number;
  user_name?: string;
  timestamp?: string;
}

/** Makes the user the owner: on this phone at once, for everybody once the server agrees. */
export function takeOwnership(notify = true): Operation {
  return (dispatch, getState) => {
    const {scenario: before, user, app} = getState();
    const localId = before.patient_scenario_id;

    beginTakeover(localId);
    const {promise} = ScenarioApi.takeOwnership(localId);
    dispatch(setOwnerId(user.UserId));
    if (app.history) {
      dispatch(loadScenario(getState().scenario));
      operations().updateEventLists();
    }
    const atTake = getState().scenario;

    promise
      .then(async (result) => {
        if (!result.ok) return refused(result);
        const previous: TakeAnswer = result.data ?? {};
        await dispatch(completeTakeover(atTake, before.ownerId, previous));
        if (notify) tellPreviousOwner(previous.user_id ?? before.ownerId);
      }, refused)
      .finally(() => endTakeover(localId));

    function refused(failure: RequestResult): void {
      endTakeover(localId);
      logFailure(`Could not take ownership of scenario: ${localId}`, failure);
      if (getState().scenario.patient_scenario_id !== localId) return;
      dispatch(setOwnerId(before.ownerId));
      operations().updateEventListOwner(before.serverId, before.ownerId);
      showDialog('Could not take ownership of this event.');
      void dispatch(getScenario(before.serverId));
    }

    function tellPreviousOwner(userId: number): void {
      if (!userId) return;
      UserApi.sendNotificationByUserId(
        userId,
        'Event Transferred',
        `${displayName(user)} has taken ownership of a ${patientWords(before)}`,
        'EVENT_TAKEN',
        localId,
      );
    }
  };
}

/**
 * This phone's copy is older than the previous owner's last entries, so those come first. Only then does the event
 * go up again.
 */
function completeTakeover(atTake: Scenario, ownerBefore: number, data: TakeAnswer): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const localId = atTake.patient_scenario_id;
    const latest = atTake.serverId ? await fetchEvent(atTake.serverId) : null;
    endTakeover(localId);
    const {scenario, user} = getState();
    if (scenario.patient_scenario_id !== localId) {
      Logger.logWarning(`Another event was opened before the take-over of ${localId} was complete`);
      return;
    }

    if (latest) dispatch(takeOver(atTake, latest.scenario));
    const entry: TransferHistoryEntry = {
      source_user_id: data.user_id ?? ownerBefore,
      source_user_name: data.user_name,
      target_user_id: user.UserId,
      target_user_name: `${user.FirstName} ${user.LastName} ${user.Title || ''}`,
      time: utcText(readTime(data.timestamp) ?? new Date()),
    };
    const history = latest?.scenario.transferHistory ?? scenario.transferHistory;
    dispatch(setTransferHistory([...history, entry]));
    dispatch(updateServer());
  };
}

/** Brings the previous owner's last entries into the open event. What this phone has changed since stays. */
function takeOver(atTake: Scenario, latest: Scenario): Operation {
  return (dispatch, getState) => {
    const now = getState().scenario;
    dispatch(setAnswers(mergeSince(atTake.answers, now.answers, latest.answers)));
    dispatch(setCustom(mergeSince(atTake.custom, now.custom, latest.custom)));
    if (isUnchanged(atTake.patient, now.patient))
      dispatch(setPatientInfo(latest.initials, latest.room, latest.facility, latest.patient, false));
    if (isUnchanged(atTake.endCodeDispostion, now.endCodeDispostion))
      dispatch(setEndCodeDispostion(latest.endCodeDispostion ?? {}, false));
    dispatch(restartClocks());
  };
}

/** Asks for the patient's details first when they are missing, then goes on. */
export function checkPatientAndNavigate(
  goTo: RouteKey | ((inputs?: SceneInputs) => unknown),
  required = false,
): Operation {
  return (dispatch, getState) => {
    if (!dispatch(isPatientInfoPresent()) && dispatch(isUserOwner())) {
      const ask = getState().user.EmrConnection ? navPatientSearch : navPatientInfo;
      return ask({patientInfoRequired: required, goToPage: goTo});
    }
    if (typeof goTo === 'function') goTo();
    else navByPageName(goTo);
  };
}

/** Shows a question of the app. */
export const alert = (
  title: string,
  message?: string,
  buttons?: DialogButton[],
  options?: {cancelable?: boolean},
): void => showDialog(title, message, buttons, {dismissable: options?.cancelable ?? false});

export function confirmObserverLeaveCB(): void {
  showDialog('Confirm Resuscitation Exit', 'Do you wish to exit observation mode for this patient?', [
    {text: 'OK', onPress: observerLeaveCB},
    {text: 'Cancel', style: 'cancel'},
  ]);
}

export function observerLeaveCB(): void {
  if (state().socket.handoffInitiated) operations().cancelHandoff();
  navEventsMain();
}

/** Somebody else owns the open event now: from here on this user watches. */
export function handleOwnerChange(request: Pick<QueuedRequest, 'payload'>, show = true): void {
  const serverId = Number(request.payload?.patient_scenario_id);
  const {scenario, user} = state();
  const isOwnOpenEvent = serverId === scenario.serverId && Number(scenario.ownerId) === Number(user.UserId);
  if (!serverId || !isOwnOpenEvent || !show) return;

  showDialog(
    'Event Ownership Changed',
    'Someone has taken ownership of this event. Switching to read only view.',
  );
  send(setOwnerId(0));
  operations().updateEventListOwner(serverId, 0);
  void send(getScenario(serverId));
}
