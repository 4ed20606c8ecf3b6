import {field, sliceFields, type StateOf} from '@/core/store';

/** The run of a care-scenario definition: the page on display and those before it. */
const fields = {
  page: field('', 'SET_SCENARIO_PAGE'),
  pageHistory: field([] as string[]),
};

export type ActiveCareScenarioState = StateOf<typeof fields>;

export const {reducer} = sliceFields(fields, {
  CLEAR_PAGE_HX: (state: ActiveCareScenarioState) => ({...state, pageHistory: []}),
});
