import {tableReducer} from '@/core/store';

/** The editor of care-scenario definitions. Filled by the facility portal. */
export interface CareScenarioEditorState {
  [field: string]: unknown;
}

const start: CareScenarioEditorState = {};

export const reducer = tableReducer(start, {});
