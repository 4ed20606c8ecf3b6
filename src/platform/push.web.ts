/*
 * Passes messages around inside the page, behind the same functions that the phone's push code
 * offers. A message goes to one shared set of listeners, and each subscription filters it there: a
 * tapped one counts as opened, another as silent or received, depending on its texts. Permission
 * is simply granted, and there is no token.
 */
import type {PushMessage} from './push';

/** With `opened` its notification was tapped. */
type SentMessage = PushMessage & {opened?: boolean};

type Listener = (message: PushMessage) => void;

const listeners = new Set<(message: SentMessage) => void>();

/** A browser gets no push messages, but the page's own reminders. */
export const deliverPush = (message: SentMessage): void => listeners.forEach((listener) => listener(message));

/**
 * While the app is developed, somebody at the console sends one:
 * `window.dispatchEvent(new CustomEvent('push-message', {detail: {title, body, data}}))`.
 */
if (__DEV__)
  window.addEventListener('push-message', (event) => deliverPush((event as CustomEvent<SentMessage>).detail));

export async function askPushPermission(): Promise<boolean> {
  return true;
}

export async function hasPushPermission(): Promise<boolean> {
  return true;
}

export async function pushToken(): Promise<string> {
  return '';
}

export function onPushToken(_listener: (token: string) => void): () => void {
  return () => undefined;
}

export async function launchMessage(): Promise<PushMessage | null> {
  return null;
}

export function onPushReceived(listener: Listener): () => void {
  // A reminder that is tapped is sent twice, first without the mark and then with it; only the
  // first counts as received.
  return onSent((message) => !message.opened && !isSilent(message) && listener(plain(message)));
}

export function onPushOpened(listener: Listener): () => void {
  return onSent((message) => message.opened && listener(plain(message)));
}

export function onDataMessage(listener: Listener): () => void {
  return onSent((message) => !message.opened && isSilent(message) && listener(plain(message)));
}

export function startBackgroundMessages(): void {}

function onSent(listener: (message: SentMessage) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function isSilent(message: SentMessage): boolean {
  return !message.title && !message.body;
}

/**
 * Takes the mark off, and gives listeners an empty object where a message from the console brings
 * no data.
 */
function plain({id, title, body, data}: SentMessage): PushMessage {
  return {id, title, body, data: data ?? {}};
}
