/*
 * Makes the setters through which the store learns of the chosen patient, their record and its
 * loading.
 */
import {setter} from '@/core/store';

export const setFullPatient = setter<Record<string, any> | null>('SET_FULL_PATIENT');
export const setEmrPatient = setter<Record<string, any> | null>('SET_EMR_PATIENT');
export const setLoadingPatient = setter<boolean>('SET_LOADING_PATIENT');
export const setSelectedPatientId = setter<string>('SET_SELECTED_PATIENT_ID');
