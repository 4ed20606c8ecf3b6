/** The messages that phones exchange about a running event. Everything from outside is checked here. */
import * as z from 'zod/mini';

import {checkedAnswers} from '@/core/fromOutside';
import {present} from '@/core/present';
import type {Scenario} from '@/scenariomodel/types';

export const SocketMessageTypes = {
  EVENT_SUBSCRIBE: 'SUBSCRIBE',
  EVENT_UNSUBSCRIBE: 'UNSUBSCRIBE',
  EVENT_UPDATE: 'EVENT_UPDATE',
  EVENT_COMPLETE: 'EVENT_COMPLETE',
  EVENT_USERS_CHANGE: 'EVENT_USERS_CHANGE',
  REQUEST_HANDOFF: 'REQUEST_HANDOFF',
  ACCEPT_HANDOFF: 'ACCEPT_HANDOFF',
  REJECT_HANDOFF: 'REJECT_HANDOFF',
  CANCEL_HANDOFF: 'CANCEL_HANDOFF',
  HANDOFF_COMPLETE: 'HANDOFF_COMPLETE',
  HANDOFF_ERROR: 'HANDOFF_ERROR',
  PING: 'PING',
  PONG: 'PONG',
} as const;

const id = z.catch(z.optional(z.coerce.number().check(z.int())), undefined);

const socketMessage = z.object({
  type: z.string(),
  /** The server's id of the event. */
  patient_scenario_id: id,
  from: id,
  to: id,
  /** An event record as JSON text. */
  data: z.catch(z.optional(z.string()), undefined),
  /** Who is connected to the event. */
  id_list: z.catch(z.optional(z.array(z.coerce.number())), undefined),
});

export type SocketMessage = z.infer<typeof socketMessage>;

/** The event as its owner sends it: without the protocol's steps, which every phone has. */
export type SentEvent = Omit<Scenario, 'steps'>;

/** As it is shown live. `sentAt` is by the owner's clock, in milliseconds since 1970. */
export type ShownEvent = SentEvent & {sentAt?: number};

/** The time stands under its sender: an older version that takes the code over keeps it, and sends it on for ever. */
export const eventText = (event: SentEvent, sender: number): string =>
  JSON.stringify({...event, sentAt: {[sender]: present().getTime()}});

const sentEvent = z.looseObject({
  answers: z.pipe(
    z.record(z.string(), z.unknown()),
    z.transform((answers: Record<string, unknown>) => checkedAnswers(answers)),
  ),
  custom: z.record(z.string(), z.unknown()),
  sentAt: z.catch(z.optional(z.record(z.string(), z.number())), undefined),
});

/** Throws when the text is no message. */
export const readMessage = (text: unknown): SocketMessage => socketMessage.parse(JSON.parse(String(text)));

/** Throws when the message brings no event. */
export function readEvent({data, from = 0}: SocketMessage): ShownEvent {
  const event = sentEvent.parse(JSON.parse(data ?? ''));
  return {...event, sentAt: event.sentAt?.[from]} as unknown as ShownEvent;
}
