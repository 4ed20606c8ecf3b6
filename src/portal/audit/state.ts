import {field, sliceFields} from '@/core/store';

/** The hospital's events as the last audit query gave them. */
export const {reducer} = sliceFields({
  scenarios: field([] as unknown, 'SET_AUDIT_SCENARIOS'),
});
