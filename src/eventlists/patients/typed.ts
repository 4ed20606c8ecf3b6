/**
 * Keeps what was typed into the patient's form and isn't saved yet. Leaving the form in the usual ways drops it. Users
 * who are called away, because a drug is due, find it there again, unless the patient was named meanwhile.
 */
import {dispatch, getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {
  resetUnsavedPatient,
  setNewPatientFlag,
  setUnsavedOf,
  setUnsavedPatient,
  setUnsavedWeight,
} from '@/scenariomodel/emr/operations';
import type {ScenarioPatient} from '@/scenariomodel/types';

const whose = ({scenario: {patient_scenario_id: localId, patient}}: StoreState): string =>
  [localId, patient?.emr_patient_id, patient?.first_name, patient?.last_name, patient?.dob].join('|');

const isOfOpenEvent = (state: StoreState) => state.emr.unsavedOf === whose(state);

export const typedPatient = (state: StoreState): Partial<ScenarioPatient> | null =>
  state.emr.newPatient && isOfOpenEvent(state) ? state.emr.unsavedPatient : null;

export const typedWeight = (state: StoreState) => (isOfOpenEvent(state) ? state.emr.unsavedWeight : null);

export function typePatient(patient: Partial<ScenarioPatient>): void {
  begin();
  dispatch(setUnsavedPatient(patient));
  if (!getState().emr.newPatient) dispatch(setNewPatientFlag(true));
}

export function typeWeight(text: string, isEstimated: boolean): void {
  begin();
  dispatch(setUnsavedWeight({text, isEstimated}));
}

function begin(): void {
  if (isOfOpenEvent(getState())) return;
  forgetTyped();
  dispatch(setUnsavedOf(whose(getState())));
}

export function forgetTyped(): void {
  dispatch(setNewPatientFlag(false));
  dispatch(resetUnsavedPatient());
}
