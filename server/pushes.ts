import type {Account} from './accounts';
import {timeNow} from './clock';
import type {Data, PushMessage, StoredEvent} from './data';

interface PushFields {
  type: string;
  title?: string;
  body?: string;
}

/** Stores a push message for the event's team, or for the named people. The sender never gets it. */
export function sendPush(
  data: Data,
  from: Account,
  event: StoredEvent,
  {type, title, body}: PushFields,
  to: Iterable<number> = event.members,
): void {
  data.pushes.push({
    number: data.pushes.length + 1,
    time: timeNow(),
    from: from.user_id,
    to: [...to].filter((id) => id !== from.user_id),
    message: {title, body, data: {type, patient_scenario_id: String(event.patient_scenario_id)}},
  });
}

/** The push messages for a person so far, oldest first. */
export function pushesFor(data: Data, userId: number): PushMessage[] {
  return data.pushes.filter((push) => push.to.includes(userId)).map((push) => push.message);
}
