import * as Notifications from 'expo-notifications';
import * as TaskManager from 'expo-task-manager';
import {AppState, Platform} from 'react-native';

import {onAppStateChange} from './appState';

/** What a message brings: silent ones have no title and body. */
export interface PushMessage {
  /** Of the notification; the same when a message comes twice. */
  id?: string;
  title?: string;
  body?: string;
  data: Record<string, unknown>;
}

type Listener = (message: PushMessage) => void;

// A message for the open app is the app's to show; a reminder shows itself.
Notifications.setNotificationHandler({
  handleNotification: async ({request}) => {
    const show = !isRemote(request);
    return {shouldShowBanner: show, shouldShowList: show, shouldPlaySound: show, shouldSetBadge: false};
  },
});

/** Asks the person, unless they have answered before. */
export async function askPushPermission(): Promise<boolean> {
  return Notifications.requestPermissionsAsync().then(
    (answer) => answer.granted,
    () => false,
  );
}

/** The present answer, without asking. */
export async function hasPushPermission(): Promise<boolean> {
  return (await Notifications.getPermissionsAsync()).granted;
}

/** The address of this phone for push messages, or empty text when it has none. */
export async function pushToken(): Promise<string> {
  return Notifications.getDevicePushTokenAsync().then(
    (token) => String(token.data),
    () => '',
  );
}

export function onPushToken(listener: (token: string) => void): () => void {
  return unsubscribing(Notifications.addPushTokenListener((token) => listener(String(token.data))));
}

/**
 * The message whose notification started the app; given once. A silent message may have started it on an iPhone long
 * before, unseen: then it is the one that first opens it.
 */
export async function launchMessage(): Promise<PushMessage | null> {
  if (!Notifications.getLastNotificationResponse()) await shown();
  const response = Notifications.getLastNotificationResponse();
  if (!response) return null;
  Notifications.clearLastNotificationResponse();
  launchedBy = response.notification.request.identifier;
  const message = messageOf(response.notification.request);
  return {...message, data: {title: message.title, body: message.body, ...message.data, opened_from_tray: 1}};
}
let launchedBy: string | undefined;

const shown = () =>
  new Promise<void>((resolve) => {
    if (AppState.currentState === 'active') return resolve();
    const stop = onAppStateChange((state) => {
      if (state !== 'active') return;
      stop();
      resolve();
    });
  });

/** A notification, push message or reminder, arrives while the app is open. */
export function onPushReceived(listener: Listener): () => void {
  return onReceived((message) => !isSilent(message) && listener(message));
}

/** The person has tapped a notification while the app ran, and the app is back: by then it may have locked itself. */
export function onPushOpened(listener: Listener): () => void {
  return unsubscribing(
    Notifications.addNotificationResponseReceivedListener(({notification: {request}}) => {
      if (request.identifier !== launchedBy) void shown().then(() => listener(messageOf(request)));
    }),
  );
}

/** A message without title and body arrives while the app is open. */
export function onDataMessage(listener: Listener): () => void {
  const stop = onReceived((message) => isSilent(message) && listener(message));
  silentListeners.add(listener);
  return () => {
    stop();
    silentListeners.delete(listener);
  };
}

const silentListeners = new Set<Listener>();
const SILENT_TASK = 'silent-push-message';

/**
 * Call once while the app's code loads. iOS hands silent messages to this task only; in the background
 * nothing is done with them. Android tells the listeners above itself, and would start the whole app for the task.
 */
export function startBackgroundMessages(): void {
  if (Platform.OS !== 'ios') return;
  TaskManager.defineTask<Notifications.NotificationTaskPayload>(SILENT_TASK, async ({data}) => {
    if (AppState.currentState !== 'active' || !('aps' in data) || data.notification) return;
    silentListeners.forEach((listener) => listener({data: data.data}));
  });
  Notifications.registerTaskAsync(SILENT_TASK).catch(() => undefined);
}

function onReceived(listener: Listener): () => void {
  return unsubscribing(
    Notifications.addNotificationReceivedListener(({request}) => listener(messageOf(request))),
  );
}

function unsubscribing(subscription: {remove: () => void}): () => void {
  return () => subscription.remove();
}

function isSilent(message: PushMessage): boolean {
  return !message.title && !message.body;
}

function isRemote({trigger}: Notifications.NotificationRequest): boolean {
  return !!trigger && 'type' in trigger && trigger.type === 'push';
}

function messageOf({identifier, content, trigger}: Notifications.NotificationRequest): PushMessage {
  const sent = (trigger ?? {}) as {
    payload?: Record<string, unknown>; // iOS
    remoteMessage?: {data?: Record<string, unknown>}; // Android
  };
  return {
    id: identifier,
    title: content.title ?? undefined,
    body: content.body ?? undefined,
    data: {...content.data, ...sent.payload, ...sent.remoteMessage?.data},
  };
}
