/*
 * Makes the actions that write the emr slice. Each type string must match the one given to a field
 * in state.ts letter for letter, since the reducer finds the field by it.
 */
import {setter} from '@/core/store';

export const setEmrPatientList = setter('SET_EMR_PATIENT_LIST');
export const setListStatus = setter('SET_LIST_STATUS');
export const setStatusMessage = setter('SET_STATUS_MESSAGE');
export const setUnsavedPatient = setter('SET_UNSAVED_PATIENT');
export const setUnsavedWeight = setter('SET_UNSAVED_WEIGHT');
export const setUnsavedOf = setter('SET_UNSAVED_OF');
export const setNewPatientFlag = setter('SET_NEW_PATIENT_FLAG');
/**
 * Carries no payload: the reducer itself restores the empty patient, weight and owner together,
 * and leaves `newPatient` as it is.
 */
export const resetUnsavedPatient = () => ({type: 'RESET_UNSAVED_PATIENT'}) as const;
export const setEmrPatient = setter('SET_EMR_PATIENT');
export const setOpenEmrPatientScenario = setter('SET_OPEN_EMR_PATIENT_SCENARIO');
export const setLoadingPatient = setter('SET_LOADING_PATIENT');
export const setPatientEvents = setter('SET_PATIENT_EVENTS');
export const setSelectedPatientId = setter('SET_SELECTED_PATIENT_ID');
export const setLoadingAdditional = setter('SET_LOADING_ADDITIONAL');
export const setAdditionalEvents = setter('SET_ADDITIONAL_EVENTS');
