/** Fetches events from the server: to open one, to follow the open one, and to keep reminders right. */
import {answerInTime, canAskServer} from '@/core/answerInTime';
import {setEventSeenAt, setHideFooter, setLoadingEventGuid} from '@/core/app/setters';
import {tellOfEvent} from '@/core/eventNews';
import {isOwnedBy} from '@/core/owner';
import {logFailure, Logger} from '@/core/logger';
import {isNoSuchEvent, isPassing, isShutOut, RequestQueue, type RequestResult} from '@/core/queue';
import {failedToLoadEvent} from '@/core/push/operations';
import {archivedNews, careTypeName, reactivatedNews} from '@/core/push/texts';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, navigate, operations} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {hasServerId, hear, updateEventListStatus} from '@/scenariomodel/events/lists';
import {recordOf} from '@/scenariomodel/events/records';
import {randomUuid} from '@/platform/random';

import {CareScenarioIds} from '../constants';
import type {Scenario} from '../types';
import {setScenarioNotifications} from './answering';
import {eventIsGone} from './deleted';
import {loadScenario, setScenario} from './load';
import {receivedEvent, type ServerEvent} from './received';
import {mayBeLacking} from './record';
import {settle, tellShutOut} from './settle';
import {askedOnce} from './underWay';

/** Gives 'none' if the server has not decided: the fault may have passed at the next try. */
async function askForEvent(
  serverId: number,
  ask: typeof ScenarioApi.getScenario,
): Promise<ServerEvent | null | undefined | 'none'> {
  const failed = (failure: RequestResult) => {
    logFailure(`Could not get scenario from server: ${serverId}`, failure);
    const localId = RequestQueue.addServerKey(serverId);
    if (isNoSuchEvent(failure)) dispatch(eventIsGone(localId));
    if (isShutOut(failure)) dispatch(tellShutOut(localId));
    if (failure.problem === 'CANCEL_ERROR') return undefined;
    return isPassing(failure) ? 'none' : null;
  };
  try {
    const result = await ask(serverId).promise;
    return result.data ? receivedEvent(result.data) : failed(result);
  } catch (failure) {
    return failed(failure as RequestResult);
  }
}

/**
 * Fetches an event. Gives null if there is no such event or no answer, and logs the reason. Gives undefined if the
 * question was withdrawn because the user has signed out.
 */
export async function fetchEvent(
  serverId: number,
  ask = ScenarioApi.getScenario,
): Promise<ServerEvent | null | undefined> {
  const received = await askForEvent(serverId, ask);
  return received === 'none' ? null : received;
}

/** Fetches an event, and waits for the answer as long as it takes, even past the next sign-in. */
export const awaitEvent = (serverId: number): ReturnType<typeof fetchEvent> =>
  fetchEvent(serverId, ScenarioApi.awaitScenario);

/** Sets the reminders of an active event, and removes those of any other. */
const refreshReminders =
  (event: Scenario): Operation =>
  (dispatch) => {
    if (event.status === 'active') dispatch(setScenarioNotifications(event));
    else LocalNoticeScheduler.removeCancelScenarioNotices(event.serverId);
  };

/** By then, whoever has tapped an event wants to see what the phone has. */
const LONGEST_WAIT_S = 10;

/**
 * Opens an event by the server's id. If the server can't be asked, fails or is slow, the copy in the phone's lists is
 * opened. A user without access sees nothing. With `checkAccess`, the server must confirm the access.
 */
export function getScenario(serverId: number | string, {checkAccess = false} = {}): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const id = Number(serverId);
    const load = randomUuid();
    dispatch(setLoadingEventGuid(load));
    navigate('LoadingView');
    dispatch(setHideFooter(false));
    if (!canAskServer()) return void dispatch(openFromEvents(id));

    // without a copy there is nothing else to show
    const longest = entryOf(id, getState()) ? LONGEST_WAIT_S : Infinity;
    const received = await answerInTime(askForEvent(id, ScenarioApi.getScenario), longest);
    // If the user has opened or started another event meanwhile, that one stays.
    if (received === undefined || getState().app.loadingEventGuid !== load) return;
    // the session may have ended with this very question
    if (received === 'none' || (!received && !canAskServer())) return void dispatch(openFromEvents(id));
    if (!received) return void dispatch(failedToLoadEvent());
    const {UserId} = getState().user;
    const isOwner = isOwnedBy(received.scenario, UserId);
    const {user_has_access: access} = received;
    if (checkAccess ? access !== true : access === false && !isOwner) {
      Logger.logError(`User does not have access to open event id: ${id}`);
      return void dispatch(failedToLoadEvent('You no longer have access to open this event.'));
    }
    dispatch(openReceived(received));
  };
}

const openReceived =
  (received: ServerEvent): Operation =>
  (dispatch) => {
    const event = dispatch(settle(received));
    dispatch(refreshReminders(event));
    dispatch(loadScenario(event));
  };

const entryOf = (serverId: number | string, {events}: StoreState) =>
  [...events.active, ...events.archived].find(hasServerId(serverId));

/** Opens an event from the phone's lists, while the server can't be asked. */
export function openFromEvents(serverId: number | string): Operation {
  return (dispatch, getState) => {
    const entry = entryOf(serverId, getState());
    if (entry) dispatch(loadScenario(entry.scenario));
    else dispatch(failedToLoadEvent());
  };
}

/** Runs for a push message about an event that may not be open. */
export function updateScenarioFromNotification(serverId: number): Operation<Promise<void>> {
  return async (dispatch) => {
    const received = await fetchEvent(serverId);
    if (received?.user_has_access) dispatch(refreshReminders(received.scenario));
  };
}

/** The server may count only the present owner and the team, but whoever led an event goes on watching it. */
const wasOwner = ({user}: StoreState, {transferHistory}: Scenario): boolean =>
  transferHistory.some(({source_user_id: id}) => Number(id) === Number(user.UserId));

/** Fetches what somebody else has documented in the open event, for a user who watches. */
export function updateScenarioAnswers(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {scenario: asked, app} = getState();
    if (!asked.serverId) return;
    // The name includes the owner and the load. So a question that was lost with the session, or is outdated by a new
    // owner, doesn't block the next one.
    const question = ['refresh', asked.serverId, asked.ownerId, app.loadingEventGuid].join();
    const received = await askedOnce(question, () => fetchEvent(asked.serverId));
    // Anything entered here or shown live meanwhile is newer, and so is a takeover.
    if (received && getState().scenario === asked) await dispatch(showReceived(received));
  };
}

/** Shows the server's copy of the open event to a user who watches. */
export function showReceived(received: ServerEvent): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const now = getState().scenario;
    if (received.user_has_access === false && !wasOwner(getState(), received.scenario))
      return dispatch(tellShutOut(now.patient_scenario_id));

    const {status, ownerId: owner} = received.scenario;
    const isCode = now.typeId === CareScenarioIds.CODEBLUEID;
    // the message that the event was ended has not arrived
    if (!isCode && now.status === 'active' && status && status !== 'active')
      return operations().followEnd(now.serverId, archivedNews(now.typeId));
    // nor the one that it goes on again
    if (!isCode && now.status !== 'active' && status === 'active') {
      const {title, message} = reactivatedNews(careTypeName(now.typeId));
      tellOfEvent(title, message);
      dispatch(openReceived(received));
      return dispatch(updateEventListStatus(now.serverId, 'active'));
    }
    const {answers, custom, initials, room, facility, patient, transferHistory} = received.scenario;
    // in a code, a new owner is heard live before the server knows
    const ownerId = isCode ? now.ownerId : owner;
    const entered = {answers, custom, ownerId, initials, room, facility, patient, transferHistory};
    dispatch(setScenario({...now, ...entered}));
    // so the event looks the same when it is opened again without a network
    const record = recordOf(getState(), now.patient_scenario_id);
    if (!record || !mayBeLacking(record))
      dispatch(hear(now.patient_scenario_id, {is: 'shown', event: getState().scenario, at: Date.now()}));
    dispatch(setEventSeenAt(utcText(new Date())));
    dispatch(restartClocks());
  };
}

/** Continues the timers of a code from its answers. The clocks of a pathway need no restart. */
export function restartClocks(): Operation {
  return (_, getState) => {
    const {scenario, app} = getState();
    // a phone that only reads sends nothing
    if (scenario.typeId === CareScenarioIds.CODEBLUEID) operations().startCBTimers(app.disableActiveTab);
  };
}
