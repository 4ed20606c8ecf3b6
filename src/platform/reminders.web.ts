import {deliverPush} from './push.web';
import type {NotificationChannel, Reminder} from './reminders';

interface ScheduledReminder extends Reminder {
  at: Date;
}

declare global {
  interface Window {
    /** The reminders that are still to come, for somebody at the console while the app is developed. */
    reminders?: readonly ScheduledReminder[];
  }
}

const timers = new Map<string, ReturnType<typeof setTimeout>>();
const NOTICE_MILLISECONDS = 6000;
/** While a browser sleeps its timers stand still, so the time is looked at again and again. */
const LOOK_EVERY = 30_000;
/** Every reminder says how much time is left. Later than this it would be wrong. */
const LATEST = 90_000;

let waiting: readonly ScheduledReminder[] = [];

if (__DEV__) Object.defineProperty(window, 'reminders', {get: () => waiting, configurable: true});

export async function createNotificationChannel(_channel: NotificationChannel): Promise<void> {}

export async function scheduleReminder(reminder: Reminder, at: Date): Promise<void> {
  forget(reminder.id);
  waiting = [...waiting, {...reminder, at}];
  awaitTime(reminder, at);
}

function awaitTime(reminder: Reminder, at: Date): void {
  const left = at.getTime() - Date.now();
  if (left > 0) {
    const look = () => awaitTime(reminder, at);
    timers.set(reminder.id, setTimeout(look, Math.min(left, LOOK_EVERY)));
    return;
  }
  forget(reminder.id);
  if (left < -LATEST) return;
  send(reminder);
  showNotice(reminder);
}

export async function cancelReminder(id: string): Promise<void> {
  forget(id);
}

/** What was shown goes by itself. */
export async function dismissShown(): Promise<void> {}

export async function setBadge(_count: number): Promise<void> {}

function forget(id: string): void {
  clearTimeout(timers.get(id));
  timers.delete(id);
  waiting = waiting.filter((reminder) => reminder.id !== id);
}

/** As on a phone, the app hears of a reminder as of any other notification. */
function send({title, body, data}: Reminder, opened = false): void {
  deliverPush({title, body, data, opened});
}

/** Stands for the phone's own notification: above the page, gone after a while, a tap opens it. */
function showNotice(reminder: Reminder): void {
  const notice = document.createElement('div');
  notice.setAttribute('role', 'alert');
  notice.style.cssText = 'position:fixed;top:12px;left:12px;right:12px;z-index:10000';
  const button = document.createElement('button');
  button.style.cssText =
    'width:100%;padding:16px;border:0;border-radius:12px;' +
    'background:#1c2b33;color:#fff;font:16px/1.4 sans-serif;text-align:left;box-shadow:0 4px 16px #0006';
  const title = document.createElement('strong');
  title.textContent = reminder.title;
  const body = document.createElement('div');
  body.textContent = reminder.body;
  button.append(title, body);
  notice.append(button);
  button.onclick = () => {
    notice.remove();
    send(reminder, true);
  };
  document.body.append(notice);
  setTimeout(() => notice.remove(), NOTICE_MILLISECONDS);
}
