import type {EmrLab, EmrMedOrder, EmrVital} from '@/questiontypes/operations/emr';

import type {Scenario} from '../types';

export type {EmrLab, EmrMedOrder, EmrVital};

/** A patient as the record system's search and its list of patients give them. */
export interface EmrSearchHit {
  firstname?: string;
  lastname?: string;
  /** In the record system's own form. */
  dob?: string;
  sex?: string;
  patient_id?: string | number;
  stay_id?: string | number;
  visit_id?: string | number;
  emr_id?: string | number;
  admitdate?: string;
  /** The first one is the number that the ward knows the patient by. */
  external_ids?: readonly {id?: string | number}[];
  /** The first one is where the patient is now. */
  locations?: readonly {roomname?: string}[];
}

/** The whole record of one patient, as far as the app reads it. */
export interface EmrPatient {
  patient_id?: string | number;
  vitals?: readonly EmrVital[];
  /** Orders and results. */
  labs?: readonly EmrLab[];
  iv_med_orders?: readonly EmrMedOrder[];
  /** Kilograms, of a child. */
  pals_weight?: number | string | null;
  /** The patient for whom the app has asked, as events name them. */
  askedFor?: string;
  [field: string]: unknown;
}

/** Whether a record is this patient's. One that was loaded without naming a patient is the open event's. */
export const isRecordOf = ({askedFor}: EmrPatient, patient: Scenario['patient']): boolean =>
  askedFor === undefined || askedFor === String(patient?.emr_patient_id ?? '');
