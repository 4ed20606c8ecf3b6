import {into, tableReducer} from '@/core/store';

/** What the hospital's record system knows of the open event's patient. Filled by the patient screens. */
export interface EmrState {
  fullPatient: Record<string, any> | null;
  emrPatient: Record<string, any> | null;
  loadingPatient: boolean;
  selectedPatientId: string | number;
  /** The latest event of the patient whom the record system has signed in was looked up. */
  openEmrPatientScenario: boolean;
  [field: string]: unknown;
}

const start: EmrState = {
  fullPatient: null,
  emrPatient: null,
  loadingPatient: false,
  selectedPatientId: '',
  openEmrPatientScenario: false,
};

export const reducer = tableReducer(start, {
  SET_FULL_PATIENT: into('fullPatient'),
  SET_EMR_PATIENT: into('emrPatient'),
  SET_LOADING_PATIENT: into('loadingPatient'),
  SET_SELECTED_PATIENT_ID: into('selectedPatientId'),
  SET_OPEN_EMR_PATIENT_SCENARIO: into('openEmrPatientScenario'),
});
