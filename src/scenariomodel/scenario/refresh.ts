/** Events from the server: to open one, to follow the open one, and to keep reminders right. */
import {setEventSeenAt, setHideFooter, setLoadingEventGuid} from '@/core/app/setters';
import {isOwnedBy} from '@/core/owner';
import {logFailure, Logger} from '@/core/logger';
import {isNoSuchEvent, isShutOut, RequestQueue, type RequestResult} from '@/core/queue';
import {failedToLoadEvent} from '@/core/push/operations';
import {archivedNews} from '@/core/push/texts';
import {LocalNoticeScheduler, remindsAlike} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, getState, navigate, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {utcText} from '@/core/time';
import {hasServerId, hear} from '@/scenariomodel/events/lists';
import {recordOf} from '@/scenariomodel/events/records';
import {randomUuid} from '@/platform/random';

import {CareScenarioIds} from '../constants';
import type {Scenario} from '../types';
import {setScenarioNotifications} from './answering';
import {eventIsGone} from './deleted';
import {loadScenario, setScenario} from './load';
import {receivedEvent, type ServerEvent} from './received';
import {mayBeLacking, withReplaced} from './record';
import {settle, tellShutOut} from './settle';
import {askedOnce} from './underWay';

/**
 * Null when there is no such event, or no answer; the reason is logged. Undefined when the question was withdrawn,
 * because its user has left.
 */
export async function fetchEvent(
  serverId: number,
  ask = ScenarioApi.getScenario,
): Promise<ServerEvent | null | undefined> {
  const failed = (failure: RequestResult) => {
    logFailure(`Could not get scenario from server: ${serverId}`, failure);
    const localId = RequestQueue.addServerKey(serverId);
    if (isNoSuchEvent(failure)) dispatch(eventIsGone(localId));
    if (isShutOut(failure)) dispatch(tellShutOut(localId));
    return failure.problem === 'CANCEL_ERROR' ? undefined : null;
  };
  try {
    const result = await ask(serverId).promise;
    return result.data ? receivedEvent(result.data) : failed(result);
  } catch (failure) {
    return failed(failure as RequestResult);
  }
}

/** The same for as long as it takes, if need be until after the next sign-in. */
export async function awaitEvent(serverId: number): ReturnType<typeof fetchEvent> {
  const received = await fetchEvent(serverId, ScenarioApi.awaitScenario);
  const isUnanswered = received === null && getState().app.tokenExpired;
  return isUnanswered ? fetchEvent(serverId, ScenarioApi.awaitScenario) : received;
}

/** Only running events remind anybody. */
const refreshReminders =
  (event: Scenario): Operation =>
  (dispatch) => {
    if (event.status === 'active') dispatch(setScenarioNotifications(event));
    else LocalNoticeScheduler.removeCancelScenarioNotices(event.serverId);
  };

/**
 * Opens an event by the server's id, from the phone's lists while the server can't be asked. Whoever the server
 * shuts out sees nothing; `checkAccess` also refuses when it doesn't say.
 */
export function getScenario(serverId: number | string, {checkAccess = false} = {}): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const id = Number(serverId);
    const load = randomUuid();
    dispatch(setLoadingEventGuid(load));
    navigate('LoadingView');
    dispatch(setHideFooter(false));
    const {connected, tokenExpired} = getState().app;
    if (!connected || tokenExpired) return void dispatch(openFromEvents(id));

    const received = await fetchEvent(id);
    // Whoever has opened or started another event meanwhile goes on with that one.
    if (received === undefined || getState().app.loadingEventGuid !== load) return;
    if (!received) return void dispatch(failedToLoadEvent());
    const {UserId} = getState().user;
    const isOwner = isOwnedBy(received.scenario, UserId);
    const {user_has_access: access} = received;
    if (checkAccess ? access !== true : access === false && !isOwner) {
      Logger.logError(`User does not have access to open event id: ${id}`);
      return void dispatch(failedToLoadEvent('You no longer have access to open this event.'));
    }
    const event = dispatch(settle(received));
    dispatch(refreshReminders(event));
    dispatch(loadScenario(event));
  };
}

/** Opens an event from the phone's copy, while the server can't be asked. */
export function openFromEvents(serverId: number | string): Operation {
  return (dispatch, getState) => {
    const {active, archived} = getState().events;
    const entry = [...active, ...archived].find(hasServerId(serverId));
    if (entry) dispatch(loadScenario(entry.scenario));
    else dispatch(failedToLoadEvent());
  };
}

/** For a push message about an event that may not be open. */
export function updateScenarioFromNotification(serverId: number): Operation<Promise<void>> {
  return async (dispatch) => {
    const received = await fetchEvent(serverId);
    if (received?.user_has_access) dispatch(refreshReminders(received.scenario));
  };
}

/** What somebody else documents in the open event, for whoever watches. */
export function updateScenarioAnswers(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {scenario: asked, app} = getState();
    if (!asked.serverId) return;
    // An answer that is lost with the session, or outdated by a new owner, stops no other question.
    const question = ['refresh', asked.serverId, asked.ownerId, app.loadingEventGuid].join();
    const received = await askedOnce(question, () => fetchEvent(asked.serverId));
    const now = getState().scenario;
    // What was entered here or shown live meanwhile, and whoever has taken the event over, know better.
    if (!received || now !== asked) return;

    const {status, ownerId: owner} = received.scenario;
    const isCode = now.typeId === CareScenarioIds.CODEBLUEID;
    // the message that it was ended has not come
    if (!isCode && now.status === 'active' && status && status !== 'active')
      return operations().followEnd(now.serverId, archivedNews(now.typeId));
    // Where the owner reads a code that another phone runs, that one may have replaced what was written here.
    const isOwn = isOwnedBy(received.scenario, getState().user.UserId);
    const record = recordOf(getState(), now.patient_scenario_id);
    const whole = isOwn ? withReplaced(record, received.scenario) : received.scenario;
    const {answers, custom, initials, room, facility, patient, transferHistory} = whole;
    // who leads a code is heard live, and before the server knows
    const ownerId = isCode ? now.ownerId : owner;
    const entered = {answers, custom, ownerId, initials, room, facility, patient, transferHistory};
    dispatch(setScenario({...now, ...entered}));
    // whoever opens the event again without a network finds what was on display
    if (!record || !mayBeLacking(record))
      dispatch(hear(now.patient_scenario_id, {is: 'shown', event: getState().scenario, at: Date.now()}));
    dispatch(setEventSeenAt(utcText()));
    dispatch(restartClocks());
    if (!remindsAlike(getState().scenario, now)) dispatch(setScenarioNotifications());
  };
}

/** The timers of a code go on from its answers. The clocks of a pathway do so by themselves. */
export function restartClocks(): Operation {
  return (_, getState) => {
    const {scenario, app} = getState();
    if (scenario.typeId === CareScenarioIds.CODEBLUEID) operations().startCBTimers(app.disableActiveTab); // who only reads sends nothing
  };
}
