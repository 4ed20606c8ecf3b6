/** Thin layer over the phone's notifications and the analytics service. */
import {logFailure} from '@/core/logger';
import {recordEvent, recordScreen, recordUserProperty} from '@/platform/analytics';
import {platformKind} from '@/platform/device';
import * as phone from '@/platform/reminders';

import {eventIdOf, isAboutAccount, type LaunchData} from './messages';

/** Every notification that the app shows, also those of push messages, goes to this Android channel. */
export const NOTIFICATION_CHANNEL: phone.NotificationChannel = {
  id: 'morvane_health',
  name: 'Morvane Health',
  description: 'Notifies when Morvane Health has a notification',
};

export function create(
  id: string,
  title: string,
  body: string,
  data: Record<string, unknown>,
): phone.Reminder {
  return {id, title, body, data, channelId: NOTIFICATION_CHANNEL.id};
}

export function scheduleNotification(notification: phone.Reminder, {fireDate}: {fireDate: number}): void {
  phone
    .scheduleReminder(notification, new Date(fireDate))
    .catch((error) => logFailure('Could not schedule a reminder', error));
}

export function cancelNotification(id: string): void {
  phone.cancelReminder(id).catch((error) => logFailure('Could not cancel a reminder', error));
}

export function dismissNotifications(): void {
  phone.dismissShown().catch((error) => logFailure('Could not remove the shown notifications', error));
}

/** The number on the app's icon; Android keeps its own. */
export function setBadge(count: number): void {
  if (platformKind() !== 'ios') return;
  phone.setBadge(count).catch((error) => logFailure('Could not set the badge', error));
}

/**
 * Takes the notification that started the app: it goes into the list, and its event opens after sign-in. Both get
 * the same record, by which the list finds the entry again.
 */
export function initialNotice(
  launch: LaunchData | null | undefined,
  setNoticeScenarioInfo: (notice: LaunchData) => unknown,
  setInitialNotice: (notice: LaunchData) => unknown,
): void {
  if (!launch) return;
  const eventId = eventIdOf(launch.patient_scenario_id);
  const notice = {...launch, patient_scenario_id: eventId};
  const opens = Boolean(Number(launch.opened_from_tray)) && !isAboutAccount(launch);
  const stillMember = Boolean(launch.type) && !['EVENT_REMOVE', 'EVENT_DELETE'].includes(launch.type!);
  if (eventId && (opens || stillMember)) setNoticeScenarioInfo(notice);
  setInitialNotice(notice);
}

export function logUserAnalytics(email?: string, entityId?: number | string): void {
  if (entityId != null) recordUserProperty('organization', String(entityId));
  if (email) recordUserProperty('email', email);
}

export const logScreenAnalytics = (screen: string): void => recordScreen(screen);

export function logEventLaunchAnalytics(display: unknown, type: unknown): void {
  recordEvent('scenario_launch', {morvane_event_display: display, morvane_event_type: type});
}
