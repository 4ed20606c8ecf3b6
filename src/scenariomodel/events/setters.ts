/*
 * Makes the actions that change the state of the event lists. Those made with a setter name one
 * action type each, whose payload the reducer puts into a single field; the two without a payload
 * leave the new values to the reducer.
 */
import {setter} from '@/core/store';

/** Empties the lists of events and the open event's team at once: both take this action. */
export const clearEventState = () => ({type: 'CLEAR_EVENT_STATE'}) as const;
/**
 * Sets only the two views back to 0; statuses, offsets and the lists themselves stay.
 */
export const resetEventListFilters = () => ({type: 'RESET_EVENT_LIST_FILTERS'}) as const;
export const setEventsView = setter('SET_EVENTS_VIEW');
export const setEventsArchivedView = setter('SET_EVENTS_ARCHIVED_VIEW');
export const setActiveStatus = setter('SET_ACTIVE_STATUS');
export const setArchivedStatus = setter('SET_ARCHIVED_STATUS');
export const setActiveOffset = setter('SET_ACTIVE_OFFSET');
export const setArchivedOffset = setter('SET_ARCHIVED_OFFSET');
export const setLastActiveSync = setter('SET_LAST_ACTIVE_SYNC');
export const setLastArchiveSync = setter('SET_LAST_ARCHIVE_SYNC');
export const setNewScenarioType = setter('SET_EVENTS_NEW_SCENARIO_TYPE');
export const setEmrPatientLatestScenario = setter('SET_EMR_PATIENT_LATEST_SCENARIO');
export const setCreatingScenario = setter('SET_CREATING_SCENARIO');
export const setPatientModalVisible = setter('SET_PATIENT_MODAL_VISIBLE');
