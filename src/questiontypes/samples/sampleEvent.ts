import {setRuntime} from '@/core/runtime';

let events = 0;

/** For views without the app around them, on the page of samples and in tests: what is typed belongs to an event. */
export function openSampleEvent(): void {
  const state = {scenario: {patient_scenario_id: `sample-${++events}`}, user: {UserId: 0}};
  setRuntime({store: {getState: () => state}} as never);
}
