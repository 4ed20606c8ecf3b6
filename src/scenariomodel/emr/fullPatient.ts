import {isRecord} from '@/core/fromOutside';
import {operations} from '@/core/runtime';
import {setter, type Operation, type StoreState} from '@/core/store';
import {isPALSCB} from '@/protocols';
import {listOf} from '@/questiontypes/operations/options';

import {CareScenarioIds} from '../constants';
import {PALS_WEIGHT_QUESTION_NUMBER, ScenarioKeys} from '../keys';
import {updateCustom} from '../scenario/answering';
import {answerOf} from '../utils';
import type {EmrPatient} from './types';

const storePatient = setter('SET_FULL_PATIENT');

const LISTS = ['vitals', 'labs', 'iv_med_orders'] as const;

/** The record system may leave out lists, or have gaps in them. */
function checkedPatient(given: unknown): EmrPatient | null {
  if (!isRecord(given)) return null;
  const lists = LISTS.map((name) => [name, listOf(given[name]).filter(isRecord)]);
  return {...given, ...Object.fromEntries(lists)};
}

/** Takes the whole record of the open event's patient, and a child's weight from it. Null forgets the record. */
export function setFullPatient(given: unknown): Operation {
  return (dispatch, getState) => {
    const patient = checkedPatient(given);
    const weight = patient && weightToTake(patient, getState());
    if (weight) {
      const stored = answerOf(getState().scenario.answers, PALS_WEIGHT_QUESTION_NUMBER);
      dispatch(updateCustom(ScenarioKeys.PALS_WEIGHT_FROM_RECORD, weight));
      operations().enterWeight({...stored, answer: weight, estimatedWeight: false});
    }
    dispatch(storePatient(patient));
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
function weightToTake({pals_weight}: EmrPatient, {scenario}: StoreState): string | null {
  const {typeId, answers, custom} = scenario;
  if (typeId !== CareScenarioIds.CODEBLUEID || !isPALSCB(answers) || !pals_weight) return null;
  const stored = answerOf(answers, PALS_WEIGHT_QUESTION_NUMBER);
  const isMeasured = stored?.answer && stored.estimatedWeight === false;
  if (isMeasured && stored.answer !== custom[ScenarioKeys.PALS_WEIGHT_FROM_RECORD]) return null;
  const weight = childWeightText(Number(pals_weight));
  return weight === stored?.answer && isMeasured ? null : weight;
}
