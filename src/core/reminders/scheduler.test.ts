/*
 * Checks that the recorded ids and the reminders on the phone stay in step when slots are
 * scheduled, replaced, removed or planned anew. The phone's functions are mocked, and the ids are
 * random, so `ids` reads them back from the calls in the order of scheduling. The scheduler keeps
 * its map from one test to the next, which is why the map and the recorded calls are emptied
 * before each.
 */
import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import * as phone from '@/platform/reminders';

import {LocalNoticeScheduler} from './scheduler';

jest.mock('@/platform/reminders', () => ({
  scheduleReminder: jest.fn(async () => undefined),
  cancelReminder: jest.fn(async () => undefined),
  dismissShown: jest.fn(async () => undefined),
}));

const scheduled = jest.mocked(phone.scheduleReminder);
const cancelled = jest.mocked(phone.cancelReminder);
const ids = () => scheduled.mock.calls.map(([{id}]) => id);
/**
 * Starts now, so that the slot's time lies ahead; otherwise nothing would be scheduled.
 */
const remind = (eventId: number | string, slot: 'STROKE_NORMAL_NOTICE' | 'STROKE_FOUR_HOUR_NOTICE') =>
  LocalNoticeScheduler.createNotification(slot, eventId, new Date(), 'A Bra', '12');

beforeEach(() => {
  LocalNoticeScheduler.setMap({});
  jest.clearAllMocks();
});

test('a slot scheduled twice leaves one reminder on the phone', () => {
  remind(42, 'STROKE_NORMAL_NOTICE');
  remind(42, 'STROKE_NORMAL_NOTICE');
  const [first, second] = ids();
  expect(cancelled.mock.calls).toEqual([[first]]);
  expect(LocalNoticeScheduler.getNoticeMap()).toEqual({42: {STROKE_NORMAL_NOTICE: second}});
  expect(scheduled.mock.calls[1]![0]).toMatchObject({
    channelId: 'morvane_health',
    data: {type: 'EVENT_ALERT', patient_scenario_id: 42},
  });
});

test("an event's reminders go whatever form its id has, and those of others stay", async () => {
  const localId = '0b0f5a44-6b0c-4a5e-9d0a-1d2c3b4a5f60';
  [42, 43, localId].forEach((event) => remind(event, 'STROKE_NORMAL_NOTICE'));
  // As a key of the map, the text '42' is the same as the number 42.
  LocalNoticeScheduler.removeCancelScenarioNotices('42');
  LocalNoticeScheduler.removeCancelScenarioNotices(localId);
  const [first, second, third] = ids();
  expect(cancelled.mock.calls).toEqual([[first], [third]]);
  const stored = JSON.parse((await storeGet(StorageKeys.LOCAL_NOTICE_MAP))!);
  // An event whose reminders are gone keeps an empty entry.
  expect(stored).toEqual({42: {}, 43: {STROKE_NORMAL_NOTICE: second}, [localId]: {}});
});

test('a reminder whose time has passed is not scheduled; another user starts with none', () => {
  LocalNoticeScheduler.createNotification('HEART_ATTACK_30_MINUTE', 42, '2024-03-05T16:00:00Z');
  expect(scheduled).not.toHaveBeenCalled();
  remind(42, 'STROKE_NORMAL_NOTICE');
  remind(43, 'STROKE_FOUR_HOUR_NOTICE');
  LocalNoticeScheduler.clearAllNotifications();
  expect(cancelled.mock.calls.flat()).toEqual(ids());
  expect(phone.dismissShown).toHaveBeenCalled();
  remind(44, 'STROKE_NORMAL_NOTICE');
  expect(Object.keys(LocalNoticeScheduler.getNoticeMap())).toEqual(['44']);
});

test('planning anew leaves what stands, also while the phone is late to show it, and takes back what was done', () => {
  const MINUTE = 60_000;
  // The stroke below began at 13:32, so its reminders are due 150 and 240 minutes later, at 16:02
  // and 17:32. The last of the ten plans runs at 16:09, within the 15 minutes for which a reminder
  // past its time still counts as right.
  jest.useFakeTimers({now: new Date('2024-03-05T16:00:00Z')});
  const stroke = {
    typeId: 2,
    answers: {5104: {SelectionText: '2024-03-05T13:32:00Z'}, stepOneOutcome: {id: 8}},
    custom: {},
    initials: 'AB',
    room: '12',
  };
  const plan = (event: object = {}) => LocalNoticeScheduler.replaceReminders(42, {...stroke, ...event});
  for (let minute = 0; minute < 10; minute++) {
    plan();
    jest.advanceTimersByTime(MINUTE); // the first is due after two of them
  }
  expect([scheduled.mock.calls.length, cancelled.mock.calls.length]).toEqual([2, 0]);

  // It is 16:10 by now: the first can't be scheduled again and is cancelled without a successor,
  // while the second is replaced.
  plan({room: '14'}); // the first was for the room that the patient has left
  const [first, second] = ids();
  expect(cancelled.mock.calls.flat()).toEqual([first, second]);
  expect(scheduled.mock.calls.slice(2).map(([{body}]) => body)).toEqual([expect.stringContaining('room 14')]);
  // With nothing due any more, the replacement goes too: three scheduled, three cancelled.
  plan({custom: {tpaOrdered: true}});
  expect(cancelled.mock.calls.flat()).toEqual(ids());
  jest.useRealTimers();
});
