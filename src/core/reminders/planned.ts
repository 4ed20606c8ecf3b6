import {readTime} from '@/core/time';
import type {NoticeSlot} from '@/core/storageKeys';
import type {Scenario} from '@/scenariomodel/types';

import {pathways, type Patient, type Slot} from './slots';

const MINUTE = 60_000;

export interface PlannedReminder {
  slot: NoticeSlot;
  at: Date;
  title: string;
  body: string;
}

export type Reminded = Pick<Scenario, 'typeId' | 'answers' | 'custom' | 'initials' | 'room'> &
  Partial<Pick<Scenario, 'status'>>;

const pathwayOf = ({typeId}: Pick<Scenario, 'typeId'>) =>
  pathways.find(({careTypes}) => careTypes.includes(typeId));

/** Every slot that events of this kind can have. */
export const slotsOf = (event: Pick<Scenario, 'typeId'>): NoticeSlot[] =>
  pathwayOf(event)?.slots.map(({slot}) => slot) ?? [];

/** The reminders that an event needs from now on: none once it is over. */
export function plannedReminders(event: Reminded, now: Date): PlannedReminder[] {
  if (event.status && event.status !== 'active') return [];
  const answers = event.answers ?? {};
  const pathway = pathwayOf(event);
  if (!pathway?.isDue({answers, custom: event.custom ?? {}})) return [];
  return pathway.slots
    .filter(({isDue}) => !isDue || isDue(answers))
    .flatMap((slot) => planned(slot, pathway.start(answers), event, now) ?? []);
}

/** Whether two copies of an event remind of the same. */
export const remindsAlike = (one: Reminded, other: Reminded): boolean => textOf(one) === textOf(other);

const textOf = (event: Reminded) => JSON.stringify(plannedReminders(event, new Date(0)));

/** One reminder, unless its start is no time or its own time has passed. */
export function planned(
  {slot, minutes, title, body}: Slot,
  start: unknown,
  {initials, room}: Partial<Patient>,
  now: Date,
): PlannedReminder | undefined {
  const startTime = readTime(start);
  if (!startTime) return undefined;
  const at = new Date(startTime.getTime() + minutes * MINUTE);
  return at > now ? {slot, at, title, body: body({initials: initials ?? '', room: room ?? ''})} : undefined;
}
