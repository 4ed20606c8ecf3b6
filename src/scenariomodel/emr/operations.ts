/** The record system's patients, as the merged table takes their operations. */
export {setFullPatient} from './fullPatient';
export {generatePatientEventList, loadAdditionalActive} from './patientEvents';
export {codeNameAlphaSort, forgetPatients, getPatientList} from './patientList';
export {followPatient, getEmrPatient} from './reload';
export * from './setters';
export {syncPage, syncQuestion} from './sync';
