import {tableReducer} from '@/core/store';

/** The list of care-scenario definitions. Filled by the facility portal. */
export interface PortalScenarioState {
  [field: string]: unknown;
}

const start: PortalScenarioState = {};

export const reducer = tableReducer(start, {});
