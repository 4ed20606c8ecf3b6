import {field, into, sliceFields} from '@/core/store';

import type {ListedDefinition} from '../definition/types';

/** For the hospital's portal: the procedures that the server lists, and the procedure or screen chosen last. */
const fields = {
  /** Milliseconds since 1970. */
  lastUpdate: field(0, 'SET_SCENARIO_LASTUPDATE'),
  isRefreshing: field(false, 'SET_SCENARIO_REFRESH'),
  scenarios: field([] as ListedDefinition[], 'SET_SCENARIO_LIST'),
  current: field(null as string | ListedDefinition | null, 'SET_CURRENT_DEFINITION'),
};

export const {reducer} = sliceFields(fields, {SET_CURRENT_SCENARIO: into('current')});
