import {isRecord} from '@/core/fromOutside';
import {ownsEvent} from '@/core/owner';
import {operations} from '@/core/runtime';
import {setter, type Operation} from '@/core/store';
import {listOf} from '@/questiontypes/operations/options';

import {takeChildWeight} from './childWeight';
import {isRecordOf, roomOf, type EmrPatient} from './types';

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
    if (record) dispatch(followToRoom(record));
  };
}

/** The patient of an event may be moved while it goes on. A room that somebody has typed stays. */
const followToRoom =
  (record: EmrPatient): Operation =>
  (_, getState) => {
    const {patient_scenario_id: localId, status, initials, facility, patient} = getState().scenario;
    const room = roomOf(record);
    if (!room || !patient || patient.room !== patient.emr_room || patient.room === room) return;
    if (status === 'active' && ownsEvent(getState()) && isRecordOf(record, patient))
      operations().updateScenarioPatient(localId, initials, room, facility, {
        ...patient,
        room,
        emr_room: room,
      });
  };
