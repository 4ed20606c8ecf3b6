/** Who may change the open event, and how that changes hands. */
import {setLoadingEventGuid} from '@/core/app/setters';
import {logFailure, Logger} from '@/core/logger';
import {senderName} from '@/core/push/texts';
import {isOwnedBy} from '@/core/owner';
import {isSessionOver, OUTDATED, type Queued, type RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {readTime, utcText} from '@/core/time';
import {randomUuid} from '@/platform/random';
import {followPatient} from '@/scenariomodel/emr/operations';
import {updateEventLists, updateEventScenario} from '@/scenariomodel/events/lists';
import {enteredEvent, forgetServerCopy, holdBack, letGo, recordOf} from '@/scenariomodel/events/records';

import {setOwnershipRequest} from '../teams/setters';
import type {OwnershipRequest} from '../teams/state';
import type {Scenario, TransferHistoryEntry} from '../types';
import {isSame} from './joining';
import {loadScenario} from './load';
import {askServer} from './owner';
import {awaitEvent} from './refresh';
import type {Takeover} from './record';
import {setOwnerId, setTransferHistory} from './setters';
import {patientWords, unsavedText} from './settle';
import {askedOnce} from './underWay';
import {updateServer} from './upload';

/** Asks another user by push message to take the open event over. The team's page says what became of it. */
export function requestTransferOwnership(userId: number): Operation {
  return (dispatch, getState) => {
    const {scenario, user, teams} = getState();
    const localId = scenario.patient_scenario_id;
    const request: OwnershipRequest = {
      event: localId,
      name: teams.selectedUser.fullName ?? '',
      state: 'waits',
    };
    dispatch(setOwnershipRequest(request));
    const settle = (state: OwnershipRequest['state']) => {
      // another one may have taken its place
      if (getState().teams.ownershipRequest === request) dispatch(setOwnershipRequest({...request, state}));
    };
    UserApi.sendNotificationByUserId(
      userId,
      'Event Transfer Request',
      `${senderName(user)} has requested you take ownership of a ${patientWords(scenario)}. Select to open event.`,
      'EVENT_TRANSFER',
      localId,
    ).promise.then(
      () => settle('sent'),
      (failure) => {
        if (!isSessionOver(failure)) settle('failed'); // it goes out with the next sign-in
        logFailure(`Could not request user id ${userId} to take ownership of event ${localId}`, failure);
      },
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
    // loading the event must not send it
    dispatch(beginTakeover({...before, ownerId: user.UserId}, ownerBefore));
    const request = ScenarioApi.takeOwnership(before.patient_scenario_id);
    dispatch(setLoadingEventGuid(randomUuid())); // an answer from before the take-over comes too late
    dispatch(setOwnerId(user.UserId));
    if (app.history) {
      dispatch(loadScenario(getState().scenario));
      dispatch(updateEventLists());
    } else dispatch(followPatient());
    // What the loading has added was entered by nobody.
    const takeover = dispatch(beginTakeover({...getState().scenario, steps: []}, ownerBefore));
    void askedOnce(requestOf(takeover), () => dispatch(followTakeover(takeover, request, notify)));
  };
}

/** Until the server has answered, nothing of the event is uploaded: an older copy would wipe the owner's latest entries. */
function beginTakeover(event: Scenario, ownerBefore: number): Operation<Takeover> {
  return (dispatch) => {
    const takeover: Takeover = {is: 'taken over', event, ownerBefore};
    dispatch(holdBack(event, takeover));
    return takeover;
  };
}

const requestOf = ({event}: Takeover): string => `take ${event.patient_scenario_id}`;

/** Asks again, when the app ended before the server had answered. */
export const repeatTakeover =
  (takeover: Takeover): Operation =>
  (dispatch) =>
    void askedOnce(requestOf(takeover), () => dispatch(takeLate(takeover, true)));

const LATE_MS = 60_000;

/**
 * The press could not go out for a while. Where a colleague has taken the event since, that holds, unless something was
 * entered here: the server saves it only for its owner.
 */
function takeLate(takeover: Takeover, notify: boolean): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {event} = takeover;
    const {patient_scenario_id: localId, serverId} = event;
    const received = await awaitEvent(serverId);
    if (received === undefined) return; // the user has left, and asks again at the next sign-in

    if (recordOf(getState(), localId)?.phase !== takeover) return; // the event is gone
    const here = enteredEvent(getState(), localId);
    const there = received?.scenario;
    if (there && isTakenSince(takeover, there) && !(here && unsavedText(event, here, there))) {
      dispatch(letGo(localId));
      return dispatch(askServer(serverId));
    }
    return dispatch(followTakeover(takeover, ScenarioApi.takeOwnership(localId), notify));
  };
}

const isTakenSince = ({event, ownerBefore}: Takeover, there: Scenario): boolean =>
  !isOwnedBy(there, event.ownerId) &&
  !(isOwnedBy(there, ownerBefore) && isSame(there.transferHistory, event.transferHistory));

function followTakeover(
  takeover: Takeover,
  request: Queued<TakeAnswer>,
  notify: boolean,
): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {event, ownerBefore} = takeover;
    const {patient_scenario_id: localId, serverId} = event;
    const askedAt = Date.now();
    request.isOutdated = () => Date.now() - askedAt > LATE_MS;
    try {
      const {data} = await request.promise;
      const previous = data ?? {}; // a server that has nothing to say of them may send null
      dispatch(completeTakeover(takeover, previous));
      if (notify) tellPreviousOwner(previous.user_id ?? ownerBefore);
    } catch (reason) {
      const failure = reason as RequestResult;
      if (failure.data === OUTDATED) return dispatch(takeLate(takeover, notify));
      logFailure(`Could not take ownership of scenario: ${localId}`, failure);
      if (failure.problem === 'CANCEL_ERROR') return; // the user has left, and asks again at the next sign-in
      dispatch(letGo(localId));
      void dispatch(askServer(serverId, {title: 'Could not take ownership of this event.', message: ''}));
    }

    function tellPreviousOwner(userId: number): void {
      if (!userId) return;
      UserApi.sendNotificationByUserId(
        userId,
        'Event Transferred',
        `${senderName(getState().user)} has taken ownership of a ${patientWords(event)}. Select to open event.`,
        'EVENT_TAKEN',
        localId,
      );
    }
  };
}

/** This phone's copy may be older than the previous owner's last entries: it goes up only together with them. */
function completeTakeover({event, ownerBefore}: Takeover, data: TakeAnswer): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId} = event;
    dispatch(letGo(localId));
    dispatch(forgetServerCopy(localId));
    const {scenario: open, user} = getState();
    const isOpen = open.patient_scenario_id === localId;
    const now = enteredEvent(getState(), localId);
    if (!isOpen)
      Logger.logWarning(`Another event was opened before the take-over of ${localId} was complete`);
    if (!now) return operations().syncLists(true); // nothing was entered, but a message may have waited

    const entry: TransferHistoryEntry = {
      source_user_id: data.user_id ?? ownerBefore,
      source_user_name: data.user_name,
      target_user_id: user.UserId,
      target_user_name: `${user.FirstName} ${user.LastName} ${user.Title || ''}`,
      time: utcText(readTime(data.timestamp) ?? new Date()),
    };
    const taken = {...now, transferHistory: [...now.transferHistory, entry]};
    if (isOpen) {
      dispatch(setTransferHistory(taken.transferHistory));
      dispatch(updateServer());
    } else {
      dispatch(updateEventScenario(taken));
      operations().syncLists(true);
    }
  };
}

/** The owner until now has handed the open event over, and let go of it: without the server nobody could document. */
export function claimOpenEvent(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const takeover = dispatch(beginTakeover({...scenario, ownerId: user.UserId}, scenario.ownerId));
    const request = ScenarioApi.takeOwnership(scenario.patient_scenario_id);
    void askedOnce(requestOf(takeover), () => dispatch(followTakeover(takeover, request, false)));
  };
}
