import {into, tableReducer} from '@/core/store';

/** What the hospital's record system knows of the open event's patient. Filled by the patient screens. */
export interface EmrState {
  fullPatient: Record<string, any> | null;
  emrPatient: Record<string, any> | null;
  loadingPatient: boolean;
  selectedPatientId: string | number;
  [field: string]: unknown;
}

const start: EmrState = {fullPatient: null, emrPatient: null, loadingPatient: false, selectedPatientId: ''};

export const reducer = tableReducer(start, {
  SET_FULL_PATIENT: into<EmrState>('fullPatient'),
  SET_EMR_PATIENT: into<EmrState>('emrPatient'),
  SET_LOADING_PATIENT: into<EmrState>('loadingPatient'),
  SET_SELECTED_PATIENT_ID: into<EmrState>('selectedPatientId'),
});
