/** Who may change the open event, and how another user becomes its owner. */
import {setLoadingEventGuid} from '@/core/app/setters';
import {logFailure, Logger} from '@/core/logger';
import {senderName} from '@/core/push/texts';
import {isOwnedBy} from '@/core/owner';
import type {Queued, RequestResult} from '@/core/queue';
import {ScenarioApi, type PreviousOwner} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {readTime, utcText} from '@/core/time';
import {randomUuid} from '@/platform/random';
import {followPatient} from '@/scenariomodel/emr/operations';
import {updateEventLists, updateEventScenario} from '@/scenariomodel/events/lists';
import {enteredEvent, holdBack, letGo, recordOf} from '@/scenariomodel/events/records';

import {setOwnershipRequest} from '../teams/setters';
import type {OwnershipRequest} from '../teams/state';
import type {Scenario, TransferHistoryEntry} from '../types';
import {isSame} from './joining';
import {loadScenario} from './load';
import {askServer} from './owner';
import {receivedEvent} from './received';
import type {Takeover} from './record';
import {setOwnerId, setTransferHistory} from './setters';
import {patientWords, unsavedText} from './settle';
import {askedOnce} from './underWay';
import {updateServer} from './upload';

/** Asks another user by push message to take over the open event. The team's page shows the result. */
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
      // a newer request may have replaced this one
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
        settle('failed');
        logFailure(`Could not request user id ${userId} to take ownership of event ${localId}`, failure);
      },
    );
  };
}

/** Makes the user the owner: on this phone at once, and for everybody else once the server agrees. */
export function takeOwnership(notify = true): Operation {
  return (dispatch, getState) => {
    const {scenario: before, user, app} = getState();
    const ownerBefore = before.ownerId;
    // set before the event is loaded, so that loading doesn't upload it
    const asked = dispatch(beginTakeover({...before, ownerId: user.UserId}, ownerBefore));
    const request = dispatch(askForEvent(asked));
    dispatch(setLoadingEventGuid(randomUuid())); // ignores an answer that was asked for before the takeover
    dispatch(setOwnerId(user.UserId));
    if (app.history) {
      dispatch(loadScenario(getState().scenario));
      dispatch(updateEventLists());
    } else dispatch(followPatient());
    // The copy is taken after loading, because nobody has entered what loading adds.
    const takeover = dispatch(beginTakeover({...getState().scenario, steps: []}, ownerBefore));
    void askedOnce(requestOf(takeover), () => dispatch(followTakeover(takeover, request, notify)));
  };
}

/**
 * Stops uploads of the event until the server has answered: an older copy would overwrite the owner's latest entries.
 */
function beginTakeover(event: Scenario, ownerBefore: number): Operation<Takeover> {
  return (dispatch) => {
    const takeover: Takeover = {is: 'taken over', event, ownerBefore};
    dispatch(holdBack(event, takeover));
    return takeover;
  };
}

const requestOf = ({event}: Takeover): string => `take ${event.patient_scenario_id}`;

const LATE_MS = 60_000;

/**
 * If the request goes out late, a colleague may have taken the event since. Then the colleague keeps it, and the answer
 * has no status. But if something was entered here, this user takes it: the server saves entries only for the owner.
 */
function askForEvent(asked: Takeover, askedAt = Date.now()): Operation<Queued<PreviousOwner | null>> {
  return (_, getState) => {
    const {patient_scenario_id: localId} = asked.event;
    const isKept = (row: unknown) => {
      const there = receivedEvent(row)?.scenario;
      if (!there || !isTakenSince(asked, there)) return false;
      const [phase, here] = [recordOf(getState(), localId)?.phase, enteredEvent(getState(), localId)];
      const isWorkedOn = phase?.is === 'taken over' && here && here.status !== 'deleted';
      return !(isWorkedOn && unsavedText(phase.event, here, there));
    };
    return ScenarioApi.takeOwnership(localId, isKept, () => Date.now() - askedAt > LATE_MS);
  };
}

const isTakenSince = ({event, ownerBefore}: Takeover, there: Scenario): boolean =>
  !isOwnedBy(there, event.ownerId) &&
  !(isOwnedBy(there, ownerBefore) && isSame(there.transferHistory, event.transferHistory));

/** Repeats a takeover if the app was closed before the server had answered. */
export const repeatTakeover =
  (takeover: Takeover): Operation =>
  (dispatch) =>
    void askedOnce(requestOf(takeover), () =>
      dispatch(followTakeover(takeover, dispatch(askForEvent(takeover, 0)), true)),
    );

function followTakeover(
  takeover: Takeover,
  request: Queued<PreviousOwner | null>,
  notify: boolean,
): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {event, ownerBefore} = takeover;
    const {patient_scenario_id: localId, serverId} = event;
    try {
      const {status, data} = await request.promise;
      if (!status) {
        dispatch(letGo(localId));
        return dispatch(askServer(serverId));
      }
      // The server may know nothing of the previous owner. If its first answer was lost, it names this user.
      const previous = data && data.user_id !== event.ownerId ? data : {};
      dispatch(completeTakeover(takeover, previous));
      if (notify) tellPreviousOwner(previous.user_id ?? ownerBefore);
    } catch (reason) {
      const failure = reason as RequestResult;
      logFailure(`Could not take ownership of scenario: ${localId}`, failure);
      if (failure.problem === 'CANCEL_ERROR') return; // the user has signed out, and the next sign-in asks again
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

/**
 * Finishes a takeover. This phone's copy may lack the previous owner's last entries, so the two are joined before
 * anything is uploaded.
 */
function completeTakeover({event, ownerBefore}: Takeover, data: PreviousOwner): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId} = event;
    dispatch(letGo(localId));
    const {scenario: open, user} = getState();
    const isOpen = open.patient_scenario_id === localId;
    const now = enteredEvent(getState(), localId);
    if (!isOpen)
      Logger.logWarning(`Another event was opened before the take-over of ${localId} was complete`);
    if (!now) return operations().syncLists(true); // nothing was entered, but a message may wait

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

/**
 * Takes over the open event after its owner has handed it over and stopped leading it. It doesn't wait for the server:
 * otherwise nobody could document.
 */
export function claimOpenEvent(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const takeover = dispatch(beginTakeover({...scenario, ownerId: user.UserId}, scenario.ownerId));
    const request = dispatch(askForEvent(takeover));
    void askedOnce(requestOf(takeover), () => dispatch(followTakeover(takeover, request, false)));
  };
}
