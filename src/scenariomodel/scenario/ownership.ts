/** Who may change the open event, and how that changes hands. */
import {setLoadingEventGuid} from '@/core/app/setters';
import {logFailure, Logger} from '@/core/logger';
import type {Queued, QueuedRequest, RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {dispatch, getState, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {readTime, utcText} from '@/core/time';
import {showDialog} from '@/platform/dialogs';
import {randomUuid} from '@/platform/random';
import type {UserState} from '@/account/user/state';
import {updateEventListOwner, updateEventLists, updateEventScenario} from '@/scenariomodel/events/lists';

import type {Scenario, TransferHistoryEntry} from '../types';
import {careIdToString} from '../utils';
import {isOwnedBy} from './checks';
import {loadScenario, setScenario} from './load';
import {merge} from './merge';
import {pendingEntry} from './pending';
import {fetchEvent, getScenario, restartClocks} from './refresh';
import {setOwnerId} from './setters';
import {beginTakeover, endTakeover, type Takeover} from './takeover';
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
    const ownerBefore = before.ownerId;
    beginTakeover({event: before, ownerBefore}); // loading the event must not send it
    const request = ScenarioApi.takeOwnership(before.patient_scenario_id);
    dispatch(setLoadingEventGuid(randomUuid())); // an answer from before the take-over comes too late
    dispatch(setOwnerId(user.UserId));
    if (app.history) {
      dispatch(loadScenario(getState().scenario));
      dispatch(updateEventLists());
    }
    // What the loading has added was entered by nobody.
    const takeover = {event: {...getState().scenario, steps: []}, ownerBefore};
    beginTakeover(takeover);
    dispatch(followTakeover(takeover, request, notify));
  };
}

/** Asks again, when the app ended before the server had answered. */
export function repeatTakeover(takeover: Takeover): Operation {
  return (dispatch) => {
    beginTakeover(takeover);
    const request = ScenarioApi.takeOwnership(takeover.event.patient_scenario_id);
    dispatch(followTakeover(takeover, request, true));
  };
}

function followTakeover(takeover: Takeover, request: Queued<TakeAnswer>, notify: boolean): Operation {
  return (dispatch, getState) => {
    const {event, ownerBefore} = takeover;
    const {patient_scenario_id: localId, serverId} = event;
    request.promise.then(async ({data: previous = {}}) => {
      await dispatch(completeTakeover(takeover, previous));
      if (notify) tellPreviousOwner(previous.user_id ?? ownerBefore);
    }, refused);

    function refused(failure: RequestResult): void {
      endTakeover(localId);
      logFailure(`Could not take ownership of scenario: ${localId}`, failure);
      if (failure.problem === 'CANCEL_ERROR') return; // the user has left, and asks again at the next sign-in
      const isOpen = getState().scenario.patient_scenario_id === localId;
      if (isOpen) dispatch(setOwnerId(ownerBefore));
      dispatch(updateEventListOwner(serverId, ownerBefore));
      if (!isOpen) return;
      showDialog('Could not take ownership of this event.');
      void dispatch(getScenario(serverId));
    }

    function tellPreviousOwner(userId: number): void {
      if (!userId) return;
      UserApi.sendNotificationByUserId(
        userId,
        'Event Transferred',
        `${displayName(getState().user)} has taken ownership of a ${patientWords(event)}`,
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
function completeTakeover(takeover: Takeover, data: TakeAnswer): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {event: atTake, ownerBefore} = takeover;
    const localId = atTake.patient_scenario_id;
    const latest = atTake.serverId ? await fetchEvent(atTake.serverId) : null;
    endTakeover(localId);
    if (latest === undefined) return; // the list has kept the take-over for the user's next sign-in

    const {scenario: open, user} = getState();
    const isOpen = open.patient_scenario_id === localId;
    const now = isOpen ? open : pendingEntry(getState(), localId)?.scenario;
    if (!isOpen)
      Logger.logWarning(`Another event was opened before the take-over of ${localId} was complete`);
    if (!now) return; // nothing was entered until then

    const event = latest ? merge(atTake, now, latest.scenario) : now;
    const entry: TransferHistoryEntry = {
      source_user_id: data.user_id ?? ownerBefore,
      source_user_name: data.user_name,
      target_user_id: user.UserId,
      target_user_name: `${user.FirstName} ${user.LastName} ${user.Title || ''}`,
      time: utcText(readTime(data.timestamp) ?? new Date()),
    };
    const taken = {...event, transferHistory: [...event.transferHistory, entry]};
    if (isOpen) {
      dispatch(setScenario(taken));
      dispatch(restartClocks());
      dispatch(updateServer());
    } else {
      dispatch(updateEventScenario(taken));
      operations().syncLists(true);
    }
  };
}

/** Somebody else owns the open event now: from here on this user watches. */
export function handleOwnerChange(request: Pick<QueuedRequest, 'payload'>, show = true): void {
  const serverId = Number(request.payload?.patient_scenario_id);
  const {scenario, user} = getState();
  const isOwnOpenEvent = serverId === scenario.serverId && isOwnedBy(scenario, user.UserId);
  if (!serverId || !isOwnOpenEvent || !show) return;

  showDialog(
    'Event Ownership Changed',
    'Someone has taken ownership of this event. Switching to read only view.',
  );
  dispatch(setOwnerId(0));
  dispatch(updateEventListOwner(serverId, 0));
  void dispatch(getScenario(serverId));
}
