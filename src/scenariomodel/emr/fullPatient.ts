import {isRecord} from '@/core/fromOutside';
import {operations} from '@/core/runtime';
import {setter, type Operation} from '@/core/store';
import {isPALSCB} from '@/protocols';
import {listOf} from '@/questiontypes/operations/options';

import {CareScenarioIds} from '../constants';
import {PALS_WEIGHT_QUESTION_NUMBER} from '../keys';
import type {Scenario} from '../types';
import {answerOf} from '../utils';
import {isRecordOf, type EmrPatient} from './types';

const storePatient = setter('SET_FULL_PATIENT');

const LISTS = ['vitals', 'labs', 'iv_med_orders'] as const;

/** The record system may leave out lists, or have gaps in them. */
function checkedPatient(given: unknown): EmrPatient | null {
  if (!isRecord(given)) return null;
  const lists = LISTS.map((name) => [name, listOf(given[name]).filter(isRecord)]);
  return {...given, ...Object.fromEntries(lists)};
}

/**
 * Takes the whole record of a patient, that of the open event unless another one is named. Null forgets the record. It
 * counts only for that patient: an event that turns out to be another one's loses it.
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

/** From the record, once it is that of the code's patient. */
export function takeChildWeight(record: EmrPatient | null): Operation {
  return (_, getState) => {
    const {scenario} = getState();
    const weight = record && weightToTake(record, scenario);
    if (!weight) return;
    const history = answerOf(scenario.answers, PALS_WEIGHT_QUESTION_NUMBER)?.history;
    operations().enterWeight({history, answer: weight, estimatedWeight: false, fromRecord: true});
  };
}

const LIGHTEST_KG = 0.5;
const ADULT_KG = 36;
const WHOLE_FROM_KG = 10;

/** Whole kilograms; below ten of them every gram counts. */
function childWeightText(kilograms: number): string | null {
  const rounded = kilograms < WHOLE_FROM_KG ? Math.round(kilograms * 100) / 100 : Math.round(kilograms);
  return kilograms >= LIGHTEST_KG && rounded < ADULT_KG ? String(rounded) : null;
}

/** Never in place of a weight that somebody has measured in the meantime. */
function weightToTake(record: EmrPatient, {typeId, answers, patient}: Scenario): string | null {
  const {pals_weight} = record;
  if (typeId !== CareScenarioIds.CODEBLUEID || !isPALSCB(answers) || !pals_weight) return null;
  if (!isRecordOf(record, patient)) return null;
  const stored = answerOf(answers, PALS_WEIGHT_QUESTION_NUMBER);
  const isMeasured = stored?.answer && stored.estimatedWeight === false;
  if (isMeasured && !stored.fromRecord) return null;
  const weight = childWeightText(Number(pals_weight));
  return weight === stored?.answer && isMeasured ? null : weight;
}
