import {isRecord} from '@/core/fromOutside';
import {setter, type Operation} from '@/core/store';
import {listOf} from '@/questiontypes/operations/options';

import {takeChildWeight} from './childWeight';
import type {EmrPatient} from './types';

const storePatient = setter('SET_FULL_PATIENT');

const LISTS = ['vitals', 'labs', 'iv_med_orders'] as const;

/** The record system may leave out lists, or have gaps in them. */
function checkedPatient(given: unknown): EmrPatient | null {
  if (!isRecord(given)) return null;
  const lists = LISTS.map((name) => [name, listOf(given[name]).filter(isRecord)]);
  return {...given, ...Object.fromEntries(lists)};
}

/**
 * Stores the whole record of a patient: of the open event's, unless another one is named. Null forgets it. The record
 * counts only for its own patient, so an event loses it when its patient turns out to be somebody else.
 */
export function setFullPatient(given: unknown, patientId?: string | number | null): Operation {
  return (dispatch, getState) => {
    const patient = checkedPatient(given);
    const askedFor = String(patientId ?? getState().scenario.patient?.emr_patient_id ?? '');
    const record = patient && {...patient, ...(askedFor && {askedFor})};
    dispatch(storePatient(record));
    dispatch(takeChildWeight(record));
  };
}
