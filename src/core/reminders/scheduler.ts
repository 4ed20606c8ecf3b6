/** Which reminder on the phone belongs to which event and slot, so that it can be cancelled again. */
import {Logger} from '@/core/logger';
import {cancelNotification, create, scheduleNotification} from '@/core/push/helpers';
import {storeSet} from '@/core/storage';
import {StorageKeys, type NoticeSlot} from '@/core/storageKeys';
import {randomUuid} from '@/platform/random';

import {planned, type PlannedReminder} from './planned';
import {pathways} from './slots';

/** Notification ids by slot, by event id: the server's, or the local one while there is no other. */
export type NoticeMap = Record<string, Partial<Record<NoticeSlot, string>>>;

type EventId = string | number;

let map: NoticeMap = {};

function setMap(stored: NoticeMap | null | undefined): void {
  map = stored && typeof stored === 'object' ? stored : {};
}

const getNoticeMap = (): NoticeMap => map;

function saveNoticeMap(changed: NoticeMap): void {
  storeSet(StorageKeys.LOCAL_NOTICE_MAP, JSON.stringify(changed)).catch(() =>
    Logger.logDebug('Could not store the reminders'),
  );
}

const idsOf = (eventId: EventId) => (Object.hasOwn(map, eventId) ? map[eventId]! : {});

/** Puts an event's slots in place of the recorded ones, and cancels what is no longer among them. */
function change(eventId: EventId, ids: NoticeMap[string]): void {
  const kept = Object.values(ids);
  const gone = Object.values(idsOf(eventId)).filter((id) => !kept.includes(id));
  if (gone.length === 0 && kept.length === 0) return;
  gone.forEach(cancelNotification);
  map = {...map, [eventId]: ids};
  saveNoticeMap(map);
}

function addNoticeId(eventId: EventId, slot: NoticeSlot, notificationId: string): void {
  change(eventId, {...idsOf(eventId), [slot]: notificationId});
}

function removeCancelNoticeId(eventId: EventId, slot: NoticeSlot): void {
  const {[slot]: _cancelled, ...others} = idsOf(eventId);
  change(eventId, others);
}

function removeCancelScenarioNotices(eventId: EventId): void {
  change(eventId, {});
}

/** Schedules one slot's reminder, if its time lies ahead. */
function createNotification(
  slot: NoticeSlot,
  eventId: EventId,
  start: unknown,
  initials?: string,
  room?: string,
): void {
  const row = pathways.flatMap(({slots}) => slots).find((one) => one.slot === slot);
  const reminder = row && planned(row, start, {initials, room}, new Date());
  if (reminder) addNoticeId(eventId, slot, schedule(eventId, reminder));
}

/** Makes the reminders of these slots what they ought to be now. */
function replaceReminders(eventId: EventId, slots: NoticeSlot[], reminders: PlannedReminder[]): void {
  const others = Object.entries(idsOf(eventId)).filter(([slot]) => !slots.includes(slot as NoticeSlot));
  const scheduled = reminders.map((reminder) => [reminder.slot, schedule(eventId, reminder)]);
  change(eventId, Object.fromEntries([...others, ...scheduled]));
}

function schedule(eventId: EventId, {title, body, at}: PlannedReminder): string {
  const id = randomUuid();
  scheduleNotification(create(id, title, body, {type: 'EVENT_ALERT', patient_scenario_id: eventId}), {
    fireDate: at.getTime(),
  });
  return id;
}

function clearAllNotifications(): void {
  Object.values(map)
    .flatMap((ids) => Object.values(ids))
    .forEach(cancelNotification);
  map = {};
  saveNoticeMap(map);
}

export const LocalNoticeScheduler = {
  setMap,
  getNoticeMap,
  saveNoticeMap,
  addNoticeId,
  removeCancelNoticeId,
  removeCancelScenarioNotices,
  createNotification,
  replaceReminders,
  clearAllNotifications,
};
