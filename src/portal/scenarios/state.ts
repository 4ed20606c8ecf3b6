import {field, sliceFields, type StateOf} from '@/core/store';

/** The list of care-scenario definitions, and what was last chosen: a definition, or the title of a screen. */
const fields = {
  current: field(null as unknown, 'SET_CURRENT_SCENARIO'),
};

export type PortalScenarioState = StateOf<typeof fields>;

export const {reducer} = sliceFields(fields);
