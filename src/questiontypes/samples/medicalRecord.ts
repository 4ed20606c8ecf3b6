/*
 * Holds the samples of questions that show values from a medical record, with made-up vitals and
 * laboratory results. Inputs in a list stand in the order empty, answered, longest. `withReadings`
 * makes such a list for the types that offer several values, while the others get a single `vital`
 * or none.
 */
import type {MedicalRecordForms} from '@/scenariomodel/answerForms';

import type {Samples} from './samples';

/**
 * The position becomes the last digit of the hour, so the four readings run from 10:35 to 13:35.
 * More than ten would give an invalid time.
 */
const readings = ['88/60', '118/50', '128/110', '110/40'].map((reading, hour) => ({
  vitals_type_id: 5,
  reading,
  read_at: `2024-12-17T1${hour}:35:00Z`,
}));
/**
 * Only the reading differs; the type id and the time are still those of the first blood pressure.
 */
const temperature = {...readings[0]!, reading: '101.3'};
const labs = ['13.1', '8.0', '4.2', '1.5'].map((Value, hour) => ({
  LabID: hour,
  Value,
  LabDate: `2024-12-17T1${hour}:35:00Z`,
}));
/**
 * One object carries both a laboratory result and the fields of something administered.
 */
const given = {
  ...labs[0]!,
  created_date: '2024-12-17T15:35:00Z',
  administered: true,
  administered_on: '2024-12-17T15:35:00Z',
};

/**
 * The first set has values to pick from but none picked; the other two have `vital`. With
 * `readings[2]` that is 128/110. Left out, `more` adds nothing. `as const` keeps the result a list
 * of exactly three, as the type of `inputs` asks.
 */
function withReadings<Reading, More>(vitals: readonly Reading[], vital?: Reading, more?: More) {
  const empty = {vitals, onDropdown: () => undefined, ...(more as More)};
  return [empty, {...empty, vital}, {...empty, vital}] as const;
}

const lactateBands = {yesText: '< 2', pendingText: '2-3.9', noText: '>= 4', highRange: 2};

export const medicalRecordSamples: Samples<MedicalRecordForms> = {
  booleanEMR: {
    questions: [
      {text: 'Temperature', units: 'F', vital: [1]},
      {text: 'Respiration Rate', units: 'BPM', vital: [3], description: 'Spontaneous breaths only'},
    ],
    answered: true,
    inputs: [{}, {vital: temperature}, {vital: temperature}],
  },
  booleanEMRCalc: {
    questions: [
      {text: 'SBP <= 90', lowRange: 0, highRange: 90.0000000001, calcLow: 0, calcHigh: 65.0000000001},
      {text: 'Persistent hypotension: SBP <= 90', description: 'or MAP <= 65', highRange: 90},
    ],
    answered: false,
    inputs: withReadings(readings, readings[2]),
  },
  triQuestionPending: {
    questions: [
      {text: 'WBC', description: '4000 < WBC > 12000', lowRange: 4, highRange: 12, units: 'Count'},
      {text: 'White blood cells', description: '4000 < WBC > 12000', units: 'Count'},
    ],
    answered: 0,
    inputs: withReadings(labs, labs[0]),
  },
  triQuestionLac: {
    questions: [
      {...lactateBands, text: 'Lactate level >= 2'},
      {...lactateBands, text: 'Remeasure lactate if initial was elevated'},
    ],
    answered: 1,
    inputs: withReadings(labs, labs[3], {description: '*Optional - Initial was not elevated'}),
  },
  emrLab: {
    questions: [
      {text: 'Obtain blood cultures', name: 'ObtainCultures', order: [7]},
      {text: 'Epinephrine/Vasopressin/Phenylephrine are second line', med: [12]},
    ],
    answered: true,
    inputs: [{}, {vital: given}, {vital: given}],
  },
  emrLabResult: {
    questions: [
      {text: 'INR > 1.5 not on anticoagulation', lab: [4]},
      {text: 'Urine Output <0.5/kg/h for >2h despite fluid'},
    ],
    answered: true,
    inputs: [{}, {vital: labs[0]}, {vital: labs[0]}],
  },
};
