import {setRuntime} from '@/core/runtime';

let events = 0;

/**
 * Opens an event for views that run without the app, on the page of samples and in tests. Typed texts are kept by
 * event.
 */
export function openSampleEvent(): void {
  const state = {scenario: {patient_scenario_id: `sample-${++events}`}, user: {UserId: 0}};
  setRuntime({store: {getState: () => state}} as never);
}
