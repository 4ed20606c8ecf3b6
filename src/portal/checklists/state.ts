import {tableReducer} from '@/core/store';

/** The facility's sepsis checklists. Filled by the facility portal. */
export interface ChecklistsState {
  [field: string]: unknown;
}

const start: ChecklistsState = {};

export const reducer = tableReducer(start, {});
