import {setter} from '@/core/store';

import type {EventListEntry} from './state';

/** Empties the lists of events and the open event's team at once: both take this action. */
export const clearEventState = () => ({type: 'CLEAR_EVENT_STATE'});
export const resetEventListFilters = () => ({type: 'RESET_EVENT_LIST_FILTERS'});
export const setEventsView = setter<number>('SET_EVENTS_VIEW');
export const setEventsArchivedView = setter<number>('SET_EVENTS_ARCHIVED_VIEW');
export const setActiveStatus = setter<number>('SET_ACTIVE_STATUS');
export const setArchivedStatus = setter<number>('SET_ARCHIVED_STATUS');
export const setActiveOffset = setter<number>('SET_ACTIVE_OFFSET');
export const setArchivedOffset = setter<number>('SET_ARCHIVED_OFFSET');
export const setLastActiveSync = setter<number | string>('SET_LAST_ACTIVE_SYNC');
export const setLastArchiveSync = setter<number | string>('SET_LAST_ARCHIVE_SYNC');
export const setNewScenarioType = setter<number>('SET_EVENTS_NEW_SCENARIO_TYPE');
export const setEmrPatientLatestScenario = setter<EventListEntry | null>('SET_EMR_PATIENT_LATEST_SCENARIO');
export const setCreatingScenario = setter<boolean>('SET_CREATING_SCENARIO');
