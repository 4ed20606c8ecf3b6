import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';
import type {ProtocolDefinition, QuestionDefinition} from '@/scenariomodel/types';

/**
 * An account's sepsis protocol without a medical record: it asks for what the record would answer. It is for trying the
 * app, not for care.
 */

const askedAs: Record<string, string> = {
  booleanEMR: 'boolean',
  booleanEMRCalc: 'boolean',
  triQuestionPending: 'triQuestion',
  triQuestionLac: 'triQuestion',
  emrLab: 'checkBox',
  emrLabResult: 'checkBox',
};

/** Questions with the same line for all. */
const texts: Record<string, string> = {
  Temperature: 'Temperature < 96.8 F or > 100.9 F',
  HeartRate: 'Heart Rate > 90 BPM',
  RespirationRate: 'Respiration Rate > 20 BPM or PaCO2 < 32',
  WBCcount: 'WBC < 4000 or > 12000',
  HypotensionSevere: 'SBP <= 90 or MAP <= 65',
  LactateSevere: 'Lactate level',
};

/** Questions that are only asked without a medical record. Each follows the question of this name. */
const more: Record<string, QuestionDefinition> = {
  LarkspurInitialSepsisId: {
    ...{id: 1112, name: 'ArrivalTimer', type: 'boolSelectTime', text: 'Arrival time?', pageIndex: 0},
    TimerText: 'Arrival Time Not Set',
  },
  DrawSTATLactate: {
    ...{id: 2166, name: 'LacLevelUnavailable', type: 'checkBox', text: 'Lactate level unavailable'},
    pageIndex: 1,
  },
  HypoxemiaSevere: {
    ...{id: 3118, name: 'NonePresentSevere', type: 'checkBox', text: 'None of these are present'},
    pageIndex: 0,
  },
};

function asked(question: QuestionDefinition): QuestionDefinition[] {
  const {vital, lab, order, med, lowRange, highRange, description, ...kept} = question;
  const {name, type, text} = kept;
  const next = more[name];
  return [{...kept, type: askedAs[type] ?? type, text: texts[name] ?? text}, ...(next ? [next] : [])];
}

const {vitals, VITAL_SET_TIME, VITAL_WARNING_MESSAGE, ...custom} = SepsisEmrProtocol.custom;

export const sepsisProtocol: ProtocolDefinition = {
  custom: {...custom, wbcResultsPending: false},
  steps: SepsisEmrProtocol.steps.map((step) => ({...step, questions: step.questions.flatMap(asked)})),
};
