import type {MedicalRecordForms} from '@/scenariomodel/answerForms';

import type {Views} from '../contract';
import {BooleanEMRCalcQuestion, BooleanEMRQuestion} from './BooleanEMRQuestion';
import {EmrLabQuestion} from './EmrLabQuestion';
import {EmrLabResultQuestion} from './EmrLabResultQuestion';
import {TriQuestionLac, TriQuestionPending} from './TriQuestionPending';

/** The views of sepsis fed from the medical record. */
export const medicalRecordViews: Views<MedicalRecordForms> = {
  booleanEMR: BooleanEMRQuestion,
  booleanEMRCalc: BooleanEMRCalcQuestion,
  triQuestionPending: TriQuestionPending,
  triQuestionLac: TriQuestionLac,
  emrLab: EmrLabQuestion,
  emrLabResult: EmrLabResultQuestion,
};
