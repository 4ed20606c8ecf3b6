import * as Notifications from 'expo-notifications';

export interface Reminder {
  id: string;
  title: string;
  body: string;
  data: Record<string, unknown>;
  /** Android channel that it is shown on. */
  channelId: string;
}

export interface NotificationChannel {
  id: string;
  name: string;
  description: string;
}

/** Makes the Android channel for push messages and reminders; iOS has none. */
export async function createNotificationChannel({id, name, description}: NotificationChannel): Promise<void> {
  await Notifications.setNotificationChannelAsync(id, {
    name,
    description,
    importance: Notifications.AndroidImportance.MAX,
  });
}

/** The phone shows the reminder at its time, also with the app closed and without a network. */
export async function scheduleReminder(reminder: Reminder, at: Date): Promise<void> {
  const {id, title, body, data, channelId} = reminder;
  await Notifications.scheduleNotificationAsync({
    identifier: id,
    content: {title, body, data, sound: true},
    trigger: {type: Notifications.SchedulableTriggerInputTypes.DATE, date: at, channelId},
  });
}

/** Harmless for a reminder that was shown already. */
export function cancelReminder(id: string): Promise<void> {
  return Notifications.cancelScheduledNotificationAsync(id);
}

/** The number on the app's icon. */
export async function setBadge(count: number): Promise<void> {
  await Notifications.setBadgeCountAsync(count);
}

/** Removes shown reminders from the lock screen and from the phone's list of notifications. */
export async function dismissShown(): Promise<void> {
  await Notifications.dismissAllNotificationsAsync();
}
