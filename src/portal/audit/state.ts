import {field, sliceFields} from '@/core/store';

/** For the hospital's portal: the events that the last audit query gave. */
export const {reducer} = sliceFields({
  scenarios: field([] as unknown, 'SET_AUDIT_SCENARIOS'),
});
