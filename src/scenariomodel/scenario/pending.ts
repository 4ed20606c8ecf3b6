import type {StoreState} from '@/core/store';
import type {EventListEntry} from '@/scenariomodel/events/state';

export const listedEntry = ({events}: StoreState, localId: string): EventListEntry | undefined =>
  [...events.active, ...events.archived].find(({scenario}) => scenario.patient_scenario_id === localId);

/**
 * The list's entry of an event while it holds something that the server has not accepted. The lists keep such
 * entries also across a restart.
 */
export const pendingEntry = ({events}: StoreState, localId: string): EventListEntry | undefined =>
  [...events.active, ...events.archived].find(
    ({pending, scenario}) => pending && scenario.patient_scenario_id === localId,
  );
