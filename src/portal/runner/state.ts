import {tableReducer} from '@/core/store';

/** The runner of a care-scenario definition. Filled by the facility portal. */
export interface ActiveCareScenarioState {
  [field: string]: unknown;
}

const start: ActiveCareScenarioState = {};

export const reducer = tableReducer(start, {});
