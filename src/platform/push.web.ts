import type {PushMessage} from './push';

/**
 * A browser gets no push messages. A test, or a person at the console, sends one to the page:
 * `window.dispatchEvent(new CustomEvent('push-message', {detail: {title, body, data}}))`.
 * With `opened: true` in the detail its notification was tapped.
 */
type SentMessage = PushMessage & {opened?: boolean};

declare global {
  interface Window {
    /** The message whose notification "started" the page. */
    launchMessage?: PushMessage;
    /** The address for push messages that this page pretends to have. */
    pushToken?: string;
  }
}

type Listener = (message: PushMessage) => void;

export async function askPushPermission(): Promise<boolean> {
  return true;
}

export async function hasPushPermission(): Promise<boolean> {
  return true;
}

export async function pushToken(): Promise<string> {
  return window.pushToken ?? '';
}

export function onPushToken(_listener: (token: string) => void): () => void {
  return () => undefined;
}

export async function launchMessage(): Promise<PushMessage | null> {
  const message = window.launchMessage;
  if (!message) return null;
  delete window.launchMessage;
  return {...message, data: {title: message.title, body: message.body, ...message.data, opened_from_tray: 1}};
}

export function onPushReceived(listener: Listener): () => void {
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
  const handler = (event: Event) => listener((event as CustomEvent<SentMessage>).detail);
  window.addEventListener('push-message', handler);
  return () => window.removeEventListener('push-message', handler);
}

function isSilent(message: SentMessage): boolean {
  return !message.title && !message.body;
}

function plain({id, title, body, data}: SentMessage): PushMessage {
  return {id, title, body, data: data ?? {}};
}
