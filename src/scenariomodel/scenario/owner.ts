/**
 * Finds out who owns an event now. Only the server knows, so every message, refusal or doubt leads to a question to the
 * server. Until it answers, nothing that was entered here is dropped.
 */
import {setEventSeenAt} from '@/core/app/setters';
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
import {utcText} from '@/core/time';
import {followPatient} from '@/scenariomodel/emr/operations';
import {removeEvent, removeUserAccessFromEvent, updateEventScenario} from '@/scenariomodel/events/lists';
import {amendRecord, recordOf, unsentRecord} from '@/scenariomodel/events/records';

import {CareScenarioIds} from '../constants';
import {changeStatus, tellStatus} from '../events/statuses';
import type {Scenario} from '../types';
import {endNews, goingOn, isEndedElsewhere} from './endedElsewhere';
import {isSame} from './joining';
import {loadScenario, setScenario} from './load';
import {acceptedCopy} from './record';
import {isResumedElsewhere, leaveToOtherPhone} from './otherPhone';
import {awaitEvent, fetchEvent, restartClocks, showReceived, updateScenarioAnswers} from './refresh';
import {withProtocol} from './protocol';
import {resetScenario, setOwnerId} from './setters';
import type {ServerEvent} from './received';
import {settle, unsavedText, type UserNews} from './settle';
import {askedOnce} from './underWay';
import {sendRest} from './upload';

/**
 * Asks the server for an event. The user's unsent work is joined with the answer and uploaded. A user who is no longer
 * the owner is told, and watches from now on.
 */
export function askServer(serverId: number, news?: UserNews): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    if (!serverId) return; // it has yet to be created
    const localId = RequestQueue.addServerKey(serverId);
    if (recordOf(getState(), localId)?.phase) return;
    const received = await askedOnce(localId, () => fetchEvent(serverId));
    if (!received || !getState().user.UserLoggedIn) return;
    dispatch(hearServer(received, news));
    dispatch(sendRest(localId));
    if (recordOf(getState(), localId)?.untold) dispatch(tellStatus(localId)); // it may have waited for this answer
  };
}

/** Joins the server's copy of an event with this phone's. The open event goes on with both. */
export function hearServer(received: ServerEvent, news?: UserNews): Operation {
  return (dispatch, getState) => {
    const {scenario: open, user, socket} = getState();
    const {patient_scenario_id: localId} = received.scenario;
    const isOpen = open.patient_scenario_id === localId;
    const isWatching = isOpen && !isOwnedBy(open, user.UserId);
    // The user has handed the code over, but the server hasn't heard from the new owner yet. Until then it accepts what
    // this user had entered.
    const isHandedOver = isWatching && socket.isPriorOwner && isOwnedBy(received.scenario, user.UserId);
    if (isHandedOver && !unsentRecord(getState(), localId)) return;

    const event = dispatch(settle(received, news));
    if (!isOpen || isHandedOver) return;
    const isRegained = isOwnedBy(event, user.UserId) && unsentRecord(getState(), localId) !== undefined;
    if (isWatching && !isRegained) return dispatch(watch(event.ownerId, received));
    dispatch(goOnWith(event, open));
    dispatch(setEventSeenAt(utcText(new Date())));
  };
}

/** Goes on with the open event, as joined from another copy and the one on display. */
export function goOnWith(event: Scenario, open: Scenario): Operation {
  return (dispatch, getState) => {
    const {user} = getState();
    const isUnsent = unsentRecord(getState(), event.patient_scenario_id) !== undefined;
    const isOwn = isOwnedBy(event, user.UserId);
    // If the user has gone home or signed out meanwhile, or is writing, the screen stays.
    if (!user.UserLoggedIn || (!isOwn && (showsNoEvent() || isWriting())))
      return dispatch(setScenario(withProtocol(event, getState())));
    if (!isOwn) return dispatch(loadScenario(event));
    if (isResumedElsewhere(event, getState())) return dispatch(leaveToOtherPhone(event));
    if (isEndedElsewhere(event, getState())) return dispatch(hearOfEnd(event, open, isUnsent));
    if (!isSame(event, open)) {
      dispatch(setScenario(event));
      dispatch(restartClocks());
      operations().goOnFromOther(open);
      dispatch(followPatient());
    }
  };
}

/**
 * Runs when the owner has shown the open event live. If entries of this user from before the handover are missing in
 * it, they stay until the server was asked.
 */
export function keepFollowed(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const record = unsentRecord(getState(), scenario.patient_scenario_id);
    const isLacking =
      record &&
      isOwnedBy(record.own, user.UserId) &&
      unsavedText(acceptedCopy(record), record.own, scenario) !== '';
    if (isLacking) void dispatch(askServer(scenario.serverId));
    else dispatch(updateEventScenario(scenario, false));
  };
}

export function hearOfEnd(event: Scenario, open: Scenario, isUnsent: boolean): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId, typeId} = open;
    const {title, message} = endNews(open);
    if (!recordOf(getState(), localId)?.isEndKnown) tellOfEvent(title, message);
    if (typeId !== CareScenarioIds.CODEBLUEID) return dispatch(loadScenario(event));

    dispatch(amendRecord(localId, {isEndKnown: true}));
    dispatch(setScenario(goingOn(event, open)));
    if (!isUnsent) return; // the server keeps the event as ended until somebody enters something here
    dispatch(updateEventScenario(getState().scenario));
    if (event.status !== 'active') dispatch(changeStatus(localId, 'active', false));
  };
}

/** Runs when the server has refused a change because the event has another owner. */
export function handleOwnerChange({payload}: Pick<QueuedRequest, 'payload'>, show = true): void {
  const serverId = Number(payload?.patient_scenario_id);
  if (serverId && show) void send(askServer(serverId));
}

/** Runs when somebody has ended an event. The message may come late: if the event is active again, nothing happens. */
export function followEnd(serverId: number, news?: UserNews): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const received = await fetchEvent(serverId);
    if (!received || received.scenario.status === 'active') return;
    const event = dispatch(settle(received));
    if (event.status === 'active') return; // the user has taken it up again, and the server doesn't know yet
    const {scenario: open} = getState();
    if (news && open.serverId === serverId && open.status === 'active') {
      tellOfEvent(news.title, news.message);
      dispatch(loadScenario(event));
    }
    dispatch(cancelScenarioLocalNotifications(serverId));
    if (!unsentRecord(getState(), event.patient_scenario_id)) dispatch(removeEvent(serverId));
  };
}

/**
 * Runs when somebody has deleted an event, or removed this user from it. Unsent work stays until the server itself
 * confirms that.
 */
export function leaveEvent(serverId: number): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const isUnsent = () => unsentRecord(getState(), RequestQueue.addServerKey(serverId)) !== undefined;
    if (isUnsent() && ((await fetchEvent(serverId)) || isUnsent())) return;
    dispatch(removeEvent(serverId));
    // otherwise it would go on being refreshed, and remind of a patient who is no longer this user's
    if (getState().scenario.serverId === serverId && showsNoEvent()) dispatch(resetScenario());
  };
}

/**
 * The same for an event that this user leads. Leaving its screens would end a code, and the message may come late. So
 * it counts only if the server no longer has the event.
 */
export function leaveOwnEvent(serverId: number, news?: UserNews): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const received = await awaitEvent(serverId);
    if (received === null || received?.scenario.status === 'deleted') dispatch(leaveDeleted(serverId, news));
  };
}

/** Runs when the server has said that the event is gone. */
export function leaveDeleted(serverId: number, news?: UserNews): Operation {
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
 * Runs when somebody else sends updates of the open event. They count only once the server names another owner. The
 * server may not have heard from the new owner yet, so it is asked a few times.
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

/** What the new owner has shown so far didn't count yet. Joining again makes the owner's phone send it once more. */
function watch(owner: number, received?: ServerEvent): Operation {
  return (dispatch) => {
    dispatch(setOwnerId(owner));
    void dispatch(received ? showReceived(received) : updateScenarioAnswers());
    dispatch(socketResubscribe());
  };
}
