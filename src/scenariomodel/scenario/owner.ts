/**
 * Who owns an event now. Only the server can say, so messages, refusals and doubts all end in a question to it;
 * until it has answered, nothing that was entered here is given up.
 */
import {tellOfEvent} from '@/core/eventNews';
import {isOwnedBy} from '@/core/owner';
import {socketResubscribe} from '@/core/live/sharing';
import {logFailure} from '@/core/logger';
import {isWriting, showsNoEvent} from '@/core/navigation';
import {cancelScenarioLocalNotifications} from '@/core/notices/operations';
import {RequestQueue, type QueuedRequest} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch as send, navigate, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {followPatient} from '@/scenariomodel/emr/operations';
import {removeEvent, removeUserAccessFromEvent, updateEventScenario} from '@/scenariomodel/events/lists';
import {amendRecord, recordOf, unsentRecord} from '@/scenariomodel/events/records';

import {CareScenarioIds} from '../constants';
import {tellStatus} from '../events/statuses';
import type {Scenario} from '../types';
import {endNews, goingOn, isEndedElsewhere} from './endedElsewhere';
import {isSame} from './joining';
import {loadScenario, setScenario} from './load';
import {isResumedElsewhere, leaveToOtherPhone} from './otherPhone';
import {awaitEvent, fetchEvent, restartClocks, updateScenarioAnswers} from './refresh';
import {withProtocol} from './protocol';
import {setOwnerId} from './setters';
import {settle, unsavedText, type News} from './settle';
import {askedOnce} from './underWay';
import {updateServer} from './upload';

/** The user's unsent work goes up with what the server has; whoever is no longer the owner is told, and watches. */
export function askServer(serverId: number, news?: News): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const localId = RequestQueue.addServerKey(serverId);
    if (recordOf(getState(), localId)?.phase) return;
    const received = await askedOnce(localId, () => fetchEvent(serverId));
    const {scenario: open, user, socket} = getState();
    if (!received || !user.UserLoggedIn) return;
    const isOpen = open.patient_scenario_id === localId;
    const isWatching = isOpen && !isOwnedBy(open, user.UserId);
    // The code was handed over, and the new owner's word to the server is still on its way: until then it takes what
    // this user had entered.
    const isHandedOver = isWatching && socket.isPriorOwner && isOwnedBy(received.scenario, user.UserId);
    if (isHandedOver && !unsentRecord(getState(), localId)) return;

    const event = dispatch(settle(received, news));
    const isUnsent = unsentRecord(getState(), localId) !== undefined;
    if (isOpen && !isHandedOver) dispatch(goOnWith(event, open, isUnsent));
    else if (isUnsent) operations().syncLists(true);
  };
}

/** The open event, as the server and this phone hold it together. */
function goOnWith(event: Scenario, open: Scenario, isUnsent: boolean): Operation {
  return (dispatch, getState) => {
    const {user} = getState();
    const isOwn = isOwnedBy(event, user.UserId);
    const isWatching = !isOwnedBy(open, user.UserId);
    if (isWatching && !(isOwn && isUnsent)) return dispatch(watch(event.ownerId));
    // Who has gone home from it meanwhile stays there, and so does who is writing.
    if (!isOwn && (showsNoEvent() || isWriting()))
      return dispatch(setScenario(withProtocol(event, getState())));
    if (!isOwn) return dispatch(loadScenario(event));
    if (isResumedElsewhere(event, getState())) return dispatch(leaveToOtherPhone(event));
    if (isEndedElsewhere(event, getState())) return dispatch(hearOfEnd(event, open, isUnsent));
    if (!isSame(event, open)) {
      dispatch(setScenario(event));
      dispatch(restartClocks());
      dispatch(followPatient());
    }
    if (isUnsent) dispatch(updateServer());
  };
}

/**
 * The owner has shown the open event. What this user entered before it was handed over, and isn't in it, stays until the
 * server was asked.
 */
export function keepFollowed(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const record = unsentRecord(getState(), scenario.patient_scenario_id);
    const isLacking =
      record &&
      isOwnedBy(record.own, user.UserId) &&
      unsavedText(record.base ?? {}, record.own, scenario) !== '';
    if (isLacking) void dispatch(askServer(scenario.serverId));
    else dispatch(updateEventScenario(scenario, false));
  };
}

export function hearOfEnd(event: Scenario, open: Scenario, isUnsent: boolean): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId, typeId, ownerId: userId} = open;
    const {title, message} = endNews(open);
    if (!recordOf(getState(), localId)?.isEndKnown) tellOfEvent(title, message);
    if (typeId !== CareScenarioIds.CODEBLUEID) return dispatch(loadScenario(event));

    dispatch(amendRecord(localId, {isEndKnown: true}));
    dispatch(setScenario(goingOn(event, open)));
    if (!isUnsent) return; // the server has it as it was ended until somebody enters something here
    dispatch(updateServer());
    if (event.status !== 'active')
      dispatch(tellStatus({localId, status: 'active', typeId, userId, notify: false}));
  };
}

/** The server has refused something of an event, as it has another owner. */
export function handleOwnerChange({payload}: Pick<QueuedRequest, 'payload'>, show = true): void {
  const serverId = Number(payload?.patient_scenario_id);
  if (serverId && show) void send(askServer(serverId));
}

/** Somebody has ended an event, unless a message comes late and it is under way again. */
export function followEnd(serverId: number, news?: News): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const received = await fetchEvent(serverId);
    if (!received || received.scenario.status === 'active') return;
    const event = dispatch(settle(received));
    const isOpen = getState().scenario.serverId === serverId;
    if (news && isOpen) {
      tellOfEvent(news.title, news.message);
      dispatch(loadScenario(event));
    }
    dispatch(cancelScenarioLocalNotifications(serverId));
    if (!unsentRecord(getState(), event.patient_scenario_id)) dispatch(removeEvent(serverId));
  };
}

/** Somebody has removed an event, or its user. Unsent work stays until the server itself has said so. */
export function leaveEvent(serverId: number): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const isUnsent = () => unsentRecord(getState(), RequestQueue.addServerKey(serverId)) !== undefined;
    if (isUnsent() && ((await fetchEvent(serverId)) || isUnsent())) return;
    dispatch(removeEvent(serverId));
  };
}

/**
 * The same of an event that this user leads. The message may come late, and a code ends when its screens are left: it
 * counts only once the server has the event no more.
 */
export function leaveOwnEvent(serverId: number, news?: News): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const received = await awaitEvent(serverId);
    if (received === null || received?.scenario.status === 'deleted') dispatch(leaveDeleted(serverId, news));
  };
}

/** The server has said that the event is gone. */
export function leaveDeleted(serverId: number, news?: News): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    if (news && scenario.serverId === serverId) {
      tellOfEvent(news.title, news.message);
      dispatch(removeUserAccessFromEvent(scenario.patient_scenario_id));
      navigate('EventsMain');
    }
    dispatch(cancelScenarioLocalNotifications(serverId));
    void dispatch(leaveEvent(serverId));
  };
}

const QUESTIONS = 5;
const QUESTION_EVERY = 2000;

/**
 * Somebody else sends updates of the open event. They count once the server names another owner. A new owner's
 * own word to the server may still be on its way, so it is asked a few times.
 */
export function checkOwner(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {patient_scenario_id: localId, serverId, ownerId: known} = getState().scenario;
    const isOpen = () => {
      const {scenario, user} = getState();
      return user.UserLoggedIn && scenario.patient_scenario_id === localId && scenario.ownerId === known;
    };
    const newOwner = await askedOnce(['owner', localId, known].join(), async (isWantedAgain) => {
      for (let left = QUESTIONS; left > 0 && isOpen(); left = isWantedAgain() ? QUESTIONS : left - 1) {
        const {data} = await ScenarioApi.getOwnerId(localId).promise;
        const owner = Number(data?.owner_id);
        if (owner && owner !== Number(known)) return owner;
        await new Promise((resolve) => setTimeout(resolve, QUESTION_EVERY));
      }
      return undefined;
    }).catch((failure) => logFailure('Could not get the owner of the event:', failure));
    if (!newOwner || !isOpen()) return;
    if (isOwnedBy({ownerId: known}, getState().user.UserId)) void dispatch(askServer(serverId));
    else dispatch(watch(newOwner));
  };
}

/** What the new owner has shown until now didn't count yet: whoever joins is shown it once more. */
function watch(owner: number): Operation {
  return (dispatch) => {
    dispatch(setOwnerId(owner));
    void dispatch(updateScenarioAnswers());
    dispatch(socketResubscribe());
  };
}
