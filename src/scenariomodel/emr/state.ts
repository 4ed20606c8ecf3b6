import {field, sliceFields, type StateOf} from '@/core/store';
import type {EventListEntry} from '@/scenariomodel/events/state';

import {emptyPatient} from '../scenario/state';
import type {Scenario, ScenarioPatient} from '../types';
import {isRecordOf, type EmrPatient, type EmrSearchHit} from './types';

/** How far the list of patients, or a search for one, is. */
type PatientListStatus = 'EMPTY' | 'LOADING' | 'SUCCESS' | 'ERROR';

/** `dob` may hold a date that is still being typed. */
const unsavedPatient: Partial<ScenarioPatient> = {...emptyPatient, dob: '', emr_admit_date: null};

const fields = {
  /** The patients to choose from, where the account may see them all. */
  patientList: field([] as EmrSearchHit[], 'SET_EMR_PATIENT_LIST'),
  listStatus: field('EMPTY' as PatientListStatus, 'SET_LIST_STATUS'),
  statusMessage: field('', 'SET_STATUS_MESSAGE'),
  /** The patient as the form has it before "Save". */
  unsavedPatient: field(unsavedPatient, 'SET_UNSAVED_PATIENT'),
  /** Somebody has begun to edit it. */
  newPatient: field(false, 'SET_NEW_PATIENT_FLAG'),
  /** A child's, before it is stored. */
  unsavedWeight: field(null as {text: string; isEstimated: boolean} | null, 'SET_UNSAVED_WEIGHT'),
  /** The event and the patient to whom that belongs. */
  unsavedOf: field('', 'SET_UNSAVED_OF'),
  /** The whole record of the open event's patient. */
  fullPatient: field(null as EmrPatient | null, 'SET_FULL_PATIENT'),
  /** The patient whose record was open where the user signed in. */
  emrPatient: field(null as EmrPatient | null, 'SET_EMR_PATIENT'),
  /** That patient's latest event was looked up. */
  openEmrPatientScenario: field(false, 'SET_OPEN_EMR_PATIENT_SCENARIO'),
  loadingPatient: field(false, 'SET_LOADING_PATIENT'),
  /** Ids of the patients with events under way, 'none' for events without one. */
  myPatients: field([] as string[]),
  patientEvents: field({} as {readonly [patientId: string]: EventListEntry[]}, 'SET_PATIENT_EVENTS'),
  selectedPatientId: field('' as string | number, 'SET_SELECTED_PATIENT_ID'),
  loadingAdditional: field(false, 'SET_LOADING_ADDITIONAL'),
  /** The selected patient's events of the whole hospital. */
  additionalEvents: field([] as EventListEntry[], 'SET_ADDITIONAL_EVENTS'),
};

type EmrState = StateOf<typeof fields>;

/** A record counts only for its own patient, wherever the event comes from. */
const forPatient = (state: EmrState, {patient}: Pick<Scenario, 'patient'>): EmrState =>
  state.fullPatient && !isRecordOf(state.fullPatient, patient) ? {...state, fullPatient: null} : state;

/** At sign-out, and when somebody else signs in, nothing stays of the last user's patients. */
export const {reducer} = sliceFields(
  fields,
  {
    SET_SCENARIO: forPatient,
    SET_PATIENT_INFO: forPatient,
    RESET_SCENARIO_PATIENT: (state: EmrState) => forPatient(state, {patient: null}),
    RESET_UNSAVED_PATIENT: (state: EmrState) => ({
      ...state,
      unsavedPatient,
      unsavedWeight: null,
      unsavedOf: '',
    }),
    SET_PATIENT_AND_EVENTS: (
      state: EmrState,
      {myPatients, patientEvents}: Pick<EmrState, 'myPatients' | 'patientEvents'>,
    ) => ({...state, myPatients, patientEvents}),
  },
  ['CLEAR_EMR_STATE'],
);
