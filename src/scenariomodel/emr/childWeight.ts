/**
 * A child's weight may differ between the medical record and what somebody has entered. All doses rest on it, so it
 * never changes much without asking: the owner of the code says which of the two is right.
 */
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {isPALSCB} from '@/protocols';

import {weightThatCounts} from '../code/weight';
import {CareScenarioIds} from '../constants';
import {PALS_WEIGHT_QUESTION_NUMBER, ScenarioKeys} from '../keys';
import {updateServer} from '../scenario/upload';
import type {Scenario, WeightInRecord} from '../types';
import {answerOf} from '../utils';
import {isRecordOf, type EmrPatient} from './types';

const {PALS_WEIGHT_IN_RECORD} = ScenarioKeys;

type Code = Pick<Scenario, 'answers' | 'custom'>;

const inRecord = ({custom}: Code): WeightInRecord => custom[PALS_WEIGHT_IN_RECORD] ?? {};

const LIGHTEST_KG = 0.5;
const ADULT_KG = 36;
const WHOLE_FROM_KG = 10;

/** Whole kilograms; below ten of them every gram counts. */
function childWeightText(kilograms: number): string | null {
  const rounded = kilograms < WHOLE_FROM_KG ? Math.round(kilograms * 100) / 100 : Math.round(kilograms);
  return kilograms >= LIGHTEST_KG && rounded < ADULT_KG ? String(rounded) : null;
}

function recordedWeight(record: EmrPatient, {typeId, answers, patient}: Scenario): string | null {
  const isChildsCode = typeId === CareScenarioIds.CODEBLUEID && isPALSCB(answers);
  return isChildsCode && isRecordOf(record, patient) ? childWeightText(Number(record.pals_weight)) : null;
}

/** By more than a tenth. */
const isFar = (entered: unknown, recorded: string): boolean =>
  Math.abs(Number(entered) - Number(recorded)) > Number(recorded) / 10;

/** From the record, once it is that of the code's patient: in place of an earlier one, or of an estimate close to it. */
export function takeChildWeight(record: EmrPatient | null): Operation {
  return (_, getState) => {
    const {scenario} = getState();
    const kilograms = record && recordedWeight(record, scenario);
    if (!kilograms) return;
    if (inRecord(scenario).kilograms !== kilograms)
      operations().updateCustom(PALS_WEIGHT_IN_RECORD, {kilograms, isChecked: false});

    // what was struck out isn't read once more
    const stored = answerOf(scenario.answers, PALS_WEIGHT_QUESTION_NUMBER);
    const isMeasured = stored?.estimatedWeight === false;
    const isEntered = stored?.answer && !stored.fromRecord;
    if (isEntered && (isMeasured || isFar(stored.answer, kilograms))) return;
    if (!isMeasured || stored.answer !== kilograms) enterRecorded(kilograms);
  };
}

const enterRecorded = (answer: string) =>
  operations().enterWeight({answer, estimatedWeight: false, fromRecord: true});

/** The weight that the doses rest on, when that is in doubt, and the other one. */
export interface WeightInDoubt {
  dosed: string;
  /** Without one, the first is another patient's. */
  recorded?: string;
}

export function weightInDoubt(code: Code): WeightInDoubt | undefined {
  const stored = weightThatCounts(code.answers);
  if (!stored?.answer || !isPALSCB(code.answers)) return undefined;
  // an estimate in the record's name is what remained when the patient was corrected
  if (stored.fromRecord) return stored.estimatedWeight ? {dosed: stored.answer} : undefined;
  const {kilograms, isChecked} = inRecord(code);
  return kilograms && !isChecked && isFar(stored.answer, kilograms)
    ? {dosed: stored.answer, recorded: kilograms}
    : undefined;
}

/** The answer stays with the event: nobody is asked twice. */
export function chooseWeight(isRecorded: boolean): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const {kilograms} = inRecord(scenario);
    operations().updateCustom(PALS_WEIGHT_IN_RECORD, {kilograms, isChecked: true});
    if (isRecorded && kilograms) enterRecorded(kilograms);
    else dispatch(updateServer());
  };
}
