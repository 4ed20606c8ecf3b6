import {tableReducer} from '@/core/store';

/** The open event's team. Filled by the team screens. */
export interface TeamsState {
  [field: string]: unknown;
}

const start: TeamsState = {};

export const reducer = tableReducer(start, {
  CLEAR_TEAMS_STATE: () => start,
  CLEAR_EVENT_STATE: () => start,
});
