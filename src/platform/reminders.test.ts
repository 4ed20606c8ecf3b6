/*
 * Plays the browser's reminders through to the push listeners, with the clock moved by hand. The
 * listeners are subscribed once for all tests and write into one list, so later tests empty it
 * first. The last test uses the console's event instead of a reminder.
 */
import {onDataMessage, onPushOpened, onPushReceived} from './push';
import {cancelReminder, scheduleReminder} from './reminders';

const reminder = (id: string) => ({
  id,
  title: id,
  body: 'Select to open event.',
  data: {room: 12},
  channelId: 'c',
});
const heard: string[] = [];
const stops = [
  onPushReceived(({title}) => heard.push(`received ${title}`)),
  onPushOpened(({title, data}) => heard.push(`opened ${title} of room ${data.room}`)),
  onDataMessage(({data}) => heard.push(`silent ${data.type}`)),
];

test('a reminder in the browser falls due like a phone notification, unless it was cancelled or replaced', async () => {
  jest.useFakeTimers();
  const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000);
  await scheduleReminder(reminder('Sepsis'), inMinutes(1));
  await scheduleReminder(reminder('Stroke'), inMinutes(1));
  await scheduleReminder(reminder('Stroke'), inMinutes(3));
  await scheduleReminder(reminder('Heart Attack'), inMinutes(1));
  await cancelReminder('Heart Attack');

  // This makes 61 seconds: the timers look at 30 and 60, and the notice, which stays for 6, can
  // still be tapped.
  jest.advanceTimersByTime(2 * 60_000 - 59_000);
  expect(heard).toEqual(['received Sepsis']);
  expect(window.reminders?.map(({id}) => id)).toEqual(['Stroke']);
  document.querySelector<HTMLElement>('[role="alert"] button')!.click();
  expect(heard).toEqual(['received Sepsis', 'opened Sepsis of room 12']);
  jest.useRealTimers();
});

test('a browser that slept shows what falls due after it, and not what was due meanwhile', async () => {
  jest.useFakeTimers();
  heard.length = 0;
  const minutes = (count: number) => count * 60_000;
  const now = Date.now();
  await scheduleReminder(reminder('Due in its sleep'), new Date(now + minutes(10)));
  await scheduleReminder(reminder('Due after it'), new Date(now + minutes(40)));
  jest.setSystemTime(now + minutes(35)); // its timers stood still
  // The first look comes at 35.5 minutes: one reminder is then 25.5 minutes late, past the limit
  // of 90 seconds, and the other has 4.5 minutes left.
  jest.advanceTimersByTime(minutes(4));
  expect(heard).toEqual([]);
  jest.advanceTimersByTime(minutes(2));
  expect(heard).toEqual(['received Due after it']);
  jest.useRealTimers();
});

test('a message without title and body reaches only those who listen for silent ones, until they stop', () => {
  heard.length = 0;
  const send = () =>
    window.dispatchEvent(new CustomEvent('push-message', {detail: {data: {type: 'EVENT_CHANGE'}}}));
  send();
  // Ends the subscriptions of the whole file, so this test has to stay the last.
  stops.forEach((stop) => stop());
  send();
  expect(heard).toEqual(['silent EVENT_CHANGE']);
});
