/** What team members tell each other by push messages. */
import {resetHistory} from '@/core/app/operations';
import {setHideFooter} from '@/core/app/setters';
import {tellOfEvent} from '@/core/eventNews';
import {askAboutEvent} from '@/core/eventQuestion';
import {Logger, logFailure} from '@/core/logger';
import {getCurrentScene} from '@/core/navigation';
import {setShowNoticeTray} from '@/core/notices/operations';
import type {RequestResult} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {getState, navigate, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {showDialog} from '@/platform/dialogs';
import type {Scenario} from '@/scenariomodel/types';

import {NotificationTypes, type NotificationType} from './messages';
import {careTypeName, inRoom, senderName} from './texts';

export {NotificationTypes};

/**
 * Only the text of the answer counts, not its status. A failure without data becomes 'undefined'
 * here, which doesn't match.
 */
const isDuplicate = (failure: unknown) =>
  String((failure as RequestResult | undefined)?.data).includes('Duplicate entry');

const patientText = ({patient}: Scenario) => `patient${inRoom(patient?.room)}`;

/**
 * A failed push is only logged. The change to the team has been made by then, so the calling
 * operation must not fail because of it.
 */
async function pushToUser(
  userId: number,
  title: string,
  body: string,
  type: NotificationType,
  localId: string,
): Promise<void> {
  try {
    await UserApi.sendNotificationByUserId(userId, title, body, type, localId).promise;
    Logger.logInfo(`Sent notification to ${userId}`);
  } catch (failure) {
    logFailure(`Could not send notification to ${userId}`, failure);
  }
}

/** Says whether the user is still where they were: a late answer takes nobody away from another event. */
function stay(): () => boolean {
  // Both are read at the time of the call, so `stay` has to be called before the request is
  // awaited. With 'local' open then and 'code' open when the answer comes, the result is false.
  const [screen, event] = [getCurrentScene(), getState().scenario.patient_scenario_id];
  return () => getCurrentScene() === screen && getState().scenario.patient_scenario_id === event;
}

/**
 * The compiler can't notice two swapped numbers or two swapped texts, so callers must keep to this
 * order.
 */
type Member = [careTypeId: number, userId: number, email: string, firstName: string, lastName: string];

/** Adds somebody to the open event and tells them. */
export function addUserToScenario(...member: Member): Operation<Promise<void>> {
  const [careTypeId, userId, email, firstName, lastName] = member;
  return async (_dispatch, getState) => {
    // Read before the wait, so that the push names the event that the request was for, even if the
    // user has opened another one meanwhile.
    const {scenario, user} = getState();
    const localId = scenario.patient_scenario_id;
    // The whole request is kept, not just its promise, because its `retryCount` is needed after a
    // failure.
    const request = ScenarioApi.addUserToScenario(localId, email);
    try {
      await request.promise;
    } catch (failure) {
      if (!isDuplicate(failure)) {
        const message = `Could not add ${firstName} ${lastName} to event.`;
        tellOfEvent('Failed to Add User', message, {userId: user.UserId});
        return logFailure(`Could not add ${userId} to event`, failure);
      }
      Logger.logInfo('Duplicate entry. Did not need to add user to event.');
      if (!request.retryCount) return; // otherwise the first try has added them, and its answer got lost
    }
    const kind = careTypeName(careTypeId);
    const added = `${senderName(user)} has added you to a ${kind} ${patientText(scenario)}.`;
    const body = `${added} Select to open event.`;
    await pushToUser(userId, `New ${kind} Event`, body, NotificationTypes.EVENT_ADD, localId);
  };
}

/** Removes somebody, or oneself, from the open event. */
export function removeUserFromScenario(...member: Member): Operation<Promise<void>> {
  const [careTypeId, userId, email, firstName, lastName] = member;
  return async (_dispatch, getState) => {
    const {scenario, user} = getState();
    const localId = scenario.patient_scenario_id;
    const isStillHere = stay();
    try {
      await ScenarioApi.removeUserFromScenario(localId, email).promise;
    } catch (failure) {
      const message = `Could not remove ${firstName} ${lastName} from event.`;
      tellOfEvent('Failed to remove User', message, {userId: user.UserId});
      return logFailure(`Could not remove ${userId} from event`, failure);
    }
    // Whoever leaves gets no push about it. Only a removed colleague does.
    if (email === user.CurrentUser) {
      // The reminders go even if the user has moved on to another event; only the navigation
      // depends on `isStillHere`. An event without a server id is looked up by its local one.
      LocalNoticeScheduler.removeCancelScenarioNotices(scenario.serverId || localId);
      return isStillHere() ? navigate('EventsMain') : undefined;
    }
    const kind = careTypeName(careTypeId);
    const body = `${senderName(user)} has removed you from a ${kind} ${patientText(scenario)}.`;
    await pushToUser(userId, `Removed from ${kind} Event`, body, NotificationTypes.EVENT_REMOVE, localId);
  };
}

/** Lets the user into an event that they couldn't open so far. A colleague may have added them since. */
export function addCurrentUserAndGetScenario(entry: EventListEntry): Operation<Promise<void>> {
  return async (_dispatch, getState) => {
    const {CurrentUser, UserId} = getState().user;
    // In this list entry the field holds the server's id, unlike in the open scenario, where it is
    // the local one.
    const serverId = Number(entry.patient_scenario_id);
    const isStillHere = stay();
    try {
      await ScenarioApi.addUserToScenarioServerId(serverId, CurrentUser).promise;
    } catch (failure) {
      // A duplicate means that the user is in the team already, so the event can be loaded just
      // the same. After any other failure it is not loaded.
      if (!isDuplicate(failure)) {
        showDialog('Failed to Add User', 'Could not add you to event.');
        return logFailure(`Could not add ${UserId} to event`, failure);
      }
      Logger.logInfo('Duplicate entry. Did not need to add user to event to get.');
    }
    if (isStillHere()) await operations().getScenario(serverId);
  };
}

/**
 * A patient id is selected only if the event has one, and as text, whatever type it came in.
 */
export function openScenario(event: Scenario): Operation {
  return (dispatch) => {
    dispatch(resetHistory());
    operations().loadScenario(event);
    const emrPatient = event.patient?.emr_patient_id;
    if (emrPatient) dispatch({type: 'SET_SELECTED_PATIENT_ID', payload: String(emrPatient)});
    dispatch(setShowNoticeTray(false));
    dispatch(setHideFooter(false));
  };
}

/**
 * Nothing is deleted before the user taps OK; Cancel has no action of its own.
 */
export function confirmDeleteScenario(localId: string): Operation {
  return () =>
    askAboutEvent('Confirm Event Removal', 'All data will be deleted. Are you sure you want to continue?', [
      {text: 'OK', onPress: () => operations().deleteScenario(localId)},
      {text: 'Cancel', style: 'cancel'},
    ]);
}

/** It goes out also after a restart, if it still holds by then. */
export const notifyAllScenarioUsers =
  (title: string, body: string, type: string, event: string): Operation =>
  () =>
    void operations().post({is: 'alert', event, title, body, type});

/**
 * With `leave` false the user gets the dialog but stays on the present screen.
 */
export function failedToLoadEvent(message = 'Could not load event', leave = true): Operation {
  return () => {
    showDialog('Failed to load event', message, undefined, {dismissable: true});
    if (leave) navigate('EventsMain');
  };
}
