/** The active events of each patient of the record system. */
import {logFailure} from '@/core/logger';
import {ScenarioApi} from '@/core/requests/scenarios';
import type {Operation} from '@/core/store';

import {getScenarioWithNotices} from '../events/alerts';
import {activeSorter} from '../events/order';
import type {EventListEntry} from '../events/state';
import {receivedEvent} from '../scenario/received';
import {setAdditionalEvents, setLoadingAdditional, setPatientEvents} from './setters';

/**
 * Key of the group for events without a patient; loadAdditionalActive sends no request for it.
 */
const NO_PATIENT = 'none';

const patientOf = ({scenario}: EventListEntry): string =>
  String(scenario.patient?.emr_patient_id || NO_PATIENT);

/** Groups them anew; with `loadMore` the selected patient's events of the whole hospital follow. */
export function generatePatientEventList(loadMore = true): Operation {
  return (dispatch, getState) => {
    const {user, events, emr} = getState();
    if (!user.EmrConnection) return;
    const groups = new Map<string, EventListEntry[]>();
    for (const entry of events.active) {
      const patientId = patientOf(entry);
      // A new array each time, so the push and the sort below leave events.active as it is.
      groups.set(patientId, [...(groups.get(patientId) ?? []), entry]);
    }
    // The additional events were loaded for one patient, so the first tells whose group they join.
    // They are added only if that patient has a group already.
    const [additional] = emr.additionalEvents;
    const shared = additional && groups.get(patientOf(additional));
    if (shared) {
      // A user's own event can be among the loaded ones too; the entry from events.active is kept.
      const known = new Set(shared.map((entry) => entry.patient_scenario_id));
      shared.push(...emr.additionalEvents.filter((entry) => !known.has(entry.patient_scenario_id)));
    }
    groups.forEach((entries) => entries.sort(activeSorter));
    const payload = {myPatients: [...groups.keys()], patientEvents: Object.fromEntries(groups)};
    dispatch({type: 'SET_PATIENT_AND_EVENTS', payload});
    if (loadMore) dispatch(loadAdditionalActive());
  };
}

/** Those that colleagues have begun for the selected patient. */
export function loadAdditionalActive(): Operation {
  return (dispatch, getState) => {
    const patientId = getState().emr.selectedPatientId;
    if (patientId === '' || patientId === NO_PATIENT) return;
    // Another patient may be selected while the request is under way. The late answer then changes
    // neither the lists nor the loading flag, which belong to the new selection.
    const isSelected = () => getState().emr.selectedPatientId === patientId;
    dispatch(setLoadingAdditional(true));
    ScenarioApi.getActiveEmrPatientEntityScenarios(patientId).promise.then(
      ({data}) => {
        if (!isSelected()) return;
        dispatch(setLoadingAdditional(false));
        if (!Array.isArray(data?.new_scenarios)) return;
        // receivedEvent gives null for what it can't use, and those are left out.
        const received = data.new_scenarios.map(receivedEvent).filter((event) => event !== null);
        const entries = getScenarioWithNotices(received as EventListEntry[]).sort(activeSorter);
        // Kept apart as well, because the next grouping builds patientEvents from events.active
        // again and takes these from here.
        dispatch(setAdditionalEvents(entries));
        dispatch(setPatientEvents({...getState().emr.patientEvents, [patientId]: entries}));
      },
      (failure) => {
        // The failure is logged in either case, but only the current selection may end the
        // loading.
        if (isSelected()) dispatch(setLoadingAdditional(false));
        logFailure('Failed loading additional events', failure);
      },
    );
  };
}
