import type {EventsState} from '@/scenariomodel/events/state';

/** Whether an event on this phone waits to be sent: another user who signs in would lose it. */
export const hasUnsavedEvents = (events: Pick<EventsState, 'active' | 'archived'>): boolean =>
  [...events.active, ...events.archived].some((event) => event.pending);
