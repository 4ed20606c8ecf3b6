import {setRuntime} from '@/core/runtime';

let events = 0;

/** Opens an event for views that run without the app, on the page of samples and in tests. They keep typed texts. */
export function openSampleEvent(): void {
  const scenario = {patient_scenario_id: `sample-${++events}`};
  let state = {scenario, user: {UserId: 0}, app: {unfinished: []}};
  const dispatch = (given: {payload: []} | (() => void)) => {
    if (typeof given === 'object') state = {...state, app: {unfinished: given.payload}};
  };
  setRuntime({store: {getState: () => state, dispatch}} as never);
}
