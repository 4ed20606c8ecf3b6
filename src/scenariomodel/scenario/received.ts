import * as z from 'zod/mini';

import {checkedAnswers, isRecord} from '@/core/fromOutside';
import {Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {listOf} from '@/questiontypes/operations/options';

import type {Scenario} from '../types';

/** An event as the server sends it, alone or in a list. In lists the record is a JSON text. */
const row = z.looseObject({
  patient_scenario_id: z.coerce.number().check(z.int(), z.positive()),
  scenario: z.pipe(
    z.transform((record) => (typeof record === 'string' ? JSON.parse(record) : record)),
    z.looseObject({}),
  ),
  status: z.nullish(z.string()),
  owner_id: z.nullish(z.coerce.number()),
  user_has_access: z.nullish(z.boolean()),
});

export type ServerEvent = Omit<z.infer<typeof row>, 'scenario'> & {scenario: Scenario};

function readRow(given: unknown): z.infer<typeof row> | undefined {
  try {
    return row.safeParse(given).data;
  } catch {
    return undefined; // a record that is no JSON
  }
}

/** Whether the server has created this event for the one with this local id. */
export const isCreatedAs = (localId: string, given: unknown): boolean =>
  readRow(given)?.scenario.createdAs === localId;

/**
 * Turns the server's event into the phone's. The record gets its local id, and the status and owner that the server
 * names beside it. Gives null if it is no event.
 */
export function receivedEvent(given: unknown): ServerEvent | null {
  const event = readRow(given);
  if (!event) {
    Logger.logError('Skipped an event from the server that can not be read');
    return null;
  }
  const record = event.scenario as Partial<Scenario>;
  const scenario = {
    ...record,
    answers: checkedAnswers(record.answers),
    custom: isRecord(record.custom) ? record.custom : {},
    transferHistory: listOf(record.transferHistory),
    serverId: event.patient_scenario_id,
    patient_scenario_id: RequestQueue.addServerKey(event.patient_scenario_id),
    status: event.status ?? '',
    ownerId: event.owner_id ?? 0,
  } as Scenario;
  return {...event, scenario};
}
