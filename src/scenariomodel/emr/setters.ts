import {setter} from '@/core/store';

export const setFullPatient = setter('SET_FULL_PATIENT');
export const setEmrPatient = setter('SET_EMR_PATIENT');
export const setLoadingPatient = setter('SET_LOADING_PATIENT');
export const setSelectedPatientId = setter('SET_SELECTED_PATIENT_ID');
export const setOpenEmrPatientScenario = setter('SET_OPEN_EMR_PATIENT_SCENARIO');
