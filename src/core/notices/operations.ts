/** The in-app list of notifications, and the reminders that the phone keeps for an event. */
import {codeOnDisplay} from '@/core/codeHere';
import {Logger} from '@/core/logger';
import {setBadge} from '@/core/push/helpers';
import {eventIdOf} from '@/core/push/messages';
import {LocalNoticeScheduler} from '@/core/reminders';
import {operations} from '@/core/runtime';
import {storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {setter, type Operation} from '@/core/store';
import type {EventListEntry} from '@/scenariomodel/events/state';
import type {Scenario} from '@/scenariomodel/types';

import type {UserNotification} from './state';

export const setShowNoticeTray = setter('SET_SHOW_NOTICE_TRAY');
export const setNoticeScenarioInfo = setter('SET_NOTICE_SCENARIO_INFO');
export const setInitialNotice = setter('SET_INITIAL_NOTICE');

/** Opens the event of a notification that was tapped before the app could show it; gives whether there is one. */
export function openSelectedNotice(): Operation<boolean> {
  return (dispatch, getState) => {
    const {selectedNotice} = getState().notice;
    const eventId = eventIdOf(selectedNotice?.patient_scenario_id);
    if (!selectedNotice || !eventId) return false;
    void operations().getScenario(eventId);
    dispatch(setNoticeScenarioInfo(null));
    dispatch(removeUserNotification(selectedNotice));
    return true;
  };
}

interface Texts {
  title?: string;
  body?: string;
}

/** A notification as the app or a platform hands it over: its texts may stand in several places. */
type NoticePayload = Partial<UserNotification> & {
  aps?: {alert?: Texts};
  fcm?: Texts;
  notification?: Texts;
  custom_notification?: Texts;
};

/** Later places win. One without a title or a body is not for the list. */
export function textsOf(payload: NoticePayload): {title: string; body: string} | undefined {
  const {aps, fcm, notification, custom_notification: custom} = payload;
  let texts: Texts = payload;
  if (aps?.alert) texts = aps.alert;
  if (fcm && !(texts.title && texts.body)) texts = fcm;
  if (notification) texts = notification;
  if (custom) texts = custom;
  const {title, body} = texts;
  return title && body ? {title, body} : undefined;
}

export function addUserNotification(payload: NoticePayload): Operation {
  return (dispatch, getState) => {
    const texts = textsOf(payload);
    if (!texts) return;
    dispatch({type: 'ADD_USER_NOTIFICATION', payload: {...payload, ...texts}});
    keep(getState().notice.notifications);
  };
}

export function setUserNotification(notifications: UserNotification[]): Operation {
  return (dispatch) => {
    dispatch({type: 'SET_USER_NOTIFICATION', payload: notifications});
    keep(notifications);
  };
}

/** Two entries may say the same: only the given one goes. */
export function removeUserNotification(notice: object): Operation {
  return (dispatch, getState) => {
    dispatch(setUserNotification(getState().notice.notifications.filter((other) => other !== notice)));
  };
}

function keep(notifications: UserNotification[]): void {
  setBadge(notifications.length);
  storeSet(StorageKeys.USER_NOTIFICATIONS, JSON.stringify(notifications)).catch(() =>
    Logger.logDebug('Could not store the notifications'),
  );
}

/**
 * Opens the event of a notification that was tapped outside the app, on a locked phone after the sign-in. A code that
 * this user runs stays.
 */
export function handleOpenNotification(serverId: unknown): Operation {
  return (dispatch, getState) => {
    const event = eventIdOf(serverId);
    const state = getState();
    if (!event || codeOnDisplay(state) === 'leading') return;
    if (state.user.UserLoggedIn) void operations().getScenario(event, {checkAccess: true});
    else dispatch(setNoticeScenarioInfo({patient_scenario_id: event}));
  };
}

/** Makes the phone's reminders what the event's answers ask for now. */
export function setScenarioLocalNotifications(event: Scenario | EventListEntry): Operation {
  return () => {
    const isEntry = 'scenario' in event;
    const record = isEntry ? event.scenario : event;
    const localId = record.patient_scenario_id;
    const key = (isEntry && event.patient_scenario_id) || record.serverId || localId;
    if (!key) return;
    // Planned before the server had given the event its id: they would come a second time.
    if (key !== localId) LocalNoticeScheduler.removeCancelScenarioNotices(localId);
    LocalNoticeScheduler.replaceReminders(key, record);
  };
}

export function cancelScenarioLocalNotifications(serverId: number): Operation {
  return () => LocalNoticeScheduler.removeCancelScenarioNotices(serverId);
}
