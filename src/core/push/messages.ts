/** Push messages as they come from outside. Everything that they bring is checked here. */
import * as z from 'zod/mini';

/** Their types; the server and other phones send these texts. */
export const NotificationTypes = {
  EVENT_ADD: 'EVENT_ADD',
  EVENT_REMOVE: 'EVENT_REMOVE',
  EVENT_REACTIVE: 'EVENT_REACTIVE',
  EVENT_CHANGE: 'EVENT_CHANGE',
  EVENT_ALERT: 'EVENT_ALERT',
  EVENT_ARCHIVE: 'EVENT_ARCHIVE',
  EVENT_DELETE: 'EVENT_DELETE',
  EVENT_ADD_TRANSFER: 'EVENT_ADD_TRANSFER',
  EVENT_TRANSFER: 'EVENT_TRANSFER',
  EVENT_TAKEN: 'EVENT_TAKEN',
  ANNOUNCEMENT: 'ANNOUNCEMENT',
  GETTING_STARTED: 'GETTING_STARTED',
  VERIFY_REMINDER: 'VERIFY_REMINDER',
  STATISTIC: 'STATISTIC',
  NEW_ARTICLE: 'NEW_ARTICLE',
  NEW_CASE_REVIEW: 'NEW_CASE_REVIEW',
  NEW_TUTORIAL: 'NEW_TUTORIAL',
  NEW_VIDEO: 'NEW_VIDEO',
  OTHER: 'OTHER',
} as const;

export type NotificationType = keyof typeof NotificationTypes;

/** The server's id of an event, from a text or a number: a whole number above 0, or no event. */
export function eventIdOf(value: unknown): number | undefined {
  const id = /^\d+$/.test(String(value)) ? Number(value) : 0;
  return id > 0 && Number.isSafeInteger(id) ? id : undefined;
}

const text = z.catch(z.optional(z.string()), undefined);

const pushMessage = z.object({
  /** The push service's own; a repeated message has the same. */
  id: text,
  title: text,
  body: text,
  data: z.catch(
    z.object({type: text, patient_scenario_id: z.pipe(z.optional(z.unknown()), z.transform(eventIdOf))}),
    {
      type: undefined,
      patient_scenario_id: undefined,
    },
  ),
});

export type CheckedMessage = z.infer<typeof pushMessage>;

/** Nothing for what is no message at all. */
export const readPushMessage = (message: unknown): CheckedMessage | undefined =>
  pushMessage.safeParse(message).data;

/** The data of the notification that started the app, with the platform's own fields. */
export interface LaunchData {
  title?: string;
  type?: string;
  patient_scenario_id?: unknown;
  /** Not 0 when the person tapped it. */
  opened_from_tray?: unknown;
  aps?: {alert?: {title?: string; body?: string}};
  fcm?: {title?: string; body?: string};
  [field: string]: unknown;
}

/** It asks to confirm the account, and is about no event. */
export const isAboutAccount = ({title, aps, fcm}: LaunchData): boolean =>
  [title, aps?.alert?.title, fcm?.title].includes('Verify Account');
