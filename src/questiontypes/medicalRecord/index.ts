import type {MedicalRecordForms} from '@/scenariomodel/answerForms';

import type {Views} from '../contract';

/** The views of sepsis fed from the medical record. Take out `Partial` once all are there. */
export const medicalRecordViews: Partial<Views<MedicalRecordForms>> = {};
