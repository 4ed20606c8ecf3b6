import {setter, type Operation, type StoreState} from '@/core/store';

export const setFullPatient = setter('SET_FULL_PATIENT');
export const setEmrPatient = setter('SET_EMR_PATIENT');
export const setLoadingPatient = setter('SET_LOADING_PATIENT');
export const setSelectedPatientId = setter('SET_SELECTED_PATIENT_ID');

/** The readings of the chosen set of vitals. The patient screens fill this in. */
export const getVitals = (state: StoreState): unknown[] => (void state, []);

/** Builds the lists of a hospital's patients with their events anew, with or without a further page. */
export const generatePatientEventList = (loadMore = true): Operation => (void loadMore, () => undefined);

export const setOpenEmrPatientScenario = setter('SET_OPEN_EMR_PATIENT_SCENARIO');

/** Starts to load the hospital's patients. */
export const getPatientList = (): Operation => () => undefined;
