/** Code-blue protocols and pediatric doses. */
export {
  calcDosage,
  determinePatientTapeColor,
  hasStandardDoses,
  nextDoseTable,
  pals_calc_map,
  pals_json_bands_master,
  pals_json_map,
  setPALSJSON,
} from './activeTable';
export {CodeBlueProtocolAdult, CodeBlueProtocolPediatric, initialCB} from './definitions';
export {questionOfEntry, readingsOf, stepsWithAllAnswers, withOrigin} from './origin';
export {PALSNumberFormat, wholeDose} from './dosage';
export {getInitialCB, getPALSByClient, getQuickComments, initialPALSCalcs} from './hospitals';
export {type PALSJoules} from './dosage';
export {getAdultJoules, getPALSJoules} from './joules';
export {
  adultDose,
  answerPALSMedTimer,
  earlyEpinephrineText,
  medTimerDose,
  recommendedDose,
  telemetryCalc,
} from './medications';
export {
  getDosingWeight,
  getPALSWeight,
  getPALSWeightOrNull,
  isAdultOnlyMode,
  isPALSAnswered,
  isPALSCB,
  isPALSOnlyMode,
  showsAvailableDevices,
} from './patient';
export type {PALSBand, PALSCalculation, PALSDoseResult, PALSMetadata, TapeBand, Weight} from './types';
export {enteredPALSWeight, palsWeightFlags, weightFault} from './weight';
