/** Which reminder on the phone belongs to which event and slot, so that it can be cancelled again. */
import {Logger} from '@/core/logger';
import {cancelNotification, create, dismissNotifications, scheduleNotification} from '@/core/push/helpers';
import {storeSet} from '@/core/storage';
import {StorageKeys, type NoticeSlot} from '@/core/storageKeys';
import {randomUuid} from '@/platform/random';

import {planned, plannedReminders, slotsOf, type PlannedReminder, type Reminded} from './planned';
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

/** What the reminders scheduled since the start say, and when, by their ids. */
const standing = new Map<string, string>();

/** Puts an event's slots in place of the recorded ones, and cancels what is no longer among them. */
function change(eventId: EventId, ids: NoticeMap[string]): void {
  const [before, after] = [idsOf(eventId), ids].map((slots) => Object.values(slots));
  const gone = before!.filter((id) => !after!.includes(id));
  if (gone.length === 0 && after!.length === before!.length) return;
  for (const id of gone) {
    standing.delete(id);
    cancelNotification(id);
  }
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

/** A phone that saves power shows a reminder up to this much after its time. */
const SHOWN_LATE = 15 * 60_000;

/**
 * Plans the reminders that an event's answers ask for now. The lists of events call this every minute, so reminders
 * that are already right stay untouched, even one that the phone is about to show.
 */
function replaceReminders(eventId: EventId, event: Reminded): void {
  const now = Date.now();
  const ids = idsOf(eventId);
  const slots = slotsOf(event);
  const others = Object.entries(ids).filter(([slot]) => !slots.includes(slot as NoticeSlot));
  const current = plannedReminders(event, new Date(now - SHOWN_LATE)).flatMap((reminder) => {
    const {slot, at} = reminder;
    const id = ids[slot];
    if (id !== undefined && standing.get(id) === JSON.stringify(reminder)) return [[slot, id]];
    return at.getTime() > now ? [[slot, schedule(eventId, reminder)]] : [];
  });
  change(eventId, Object.fromEntries([...others, ...current]));
}

function schedule(eventId: EventId, reminder: PlannedReminder): string {
  const {title, body, at} = reminder;
  const id = randomUuid();
  standing.set(id, JSON.stringify(reminder));
  scheduleNotification(create(id, title, body, {type: 'EVENT_ALERT', patient_scenario_id: eventId}), {
    fireDate: at.getTime(),
  });
  return id;
}

/** The phone is somebody else's now: also what it has shown already names patients. */
function clearAllNotifications(): void {
  Object.values(map)
    .flatMap((ids) => Object.values(ids))
    .forEach(cancelNotification);
  dismissNotifications();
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
