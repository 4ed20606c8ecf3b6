import {field, into, sliceFields} from '@/core/store';

import type {ListedDefinition} from '../definition/types';

/** The definitions that the server lists, and what was last chosen: one of them to run, or the title of a screen. */
const fields = {
  /** Milliseconds since 1970. */
  lastUpdate: field(0, 'SET_SCENARIO_LASTUPDATE'),
  isRefreshing: field(false, 'SET_SCENARIO_REFRESH'),
  scenarios: field([] as ListedDefinition[], 'SET_SCENARIO_LIST'),
  current: field(null as string | ListedDefinition | null, 'SET_CURRENT_DEFINITION'),
};

export const {reducer} = sliceFields(fields, {SET_CURRENT_SCENARIO: into('current')});
