import {into, tableReducer} from '@/core/store';
import type {EventRecord} from '@/scenariomodel/scenario/record';
import type {Scenario} from '@/scenariomodel/types';

/**
 * A row of a list of events. Rows from the server keep every field that it sends; a row made on the phone has
 * no server id of its own until the next good load replaces it.
 */
export interface EventListEntry {
  /** The event's server id. */
  patient_scenario_id?: number;
  care_scenario_id?: number;
  status: string;
  owner_id: number;
  created_on: string;
  user_has_access?: boolean;
  /** The phone holds changes that the server has not accepted yet. */
  pending?: boolean;
  /** A code blue that was started before sign-in. */
  quickLaunch?: boolean;
  skipNewEventCheck?: boolean;
  displayAlert?: boolean;
  /** When this copy arrived, if that was after the list. */
  seenAt?: string;
  scenario: Scenario;
  [field: string]: unknown;
}

export interface EventsState {
  eventsView: number;
  archivedView: number;
  active: EventListEntry[];
  activeStatus: number;
  activeOffset: number;
  lastActiveSync: number | string;
  archived: EventListEntry[];
  archivedStatus: number;
  archivedOffset: number;
  lastArchiveSync: number | string;
  newScenarioType: number;
  emrPatientLatestScenario: EventListEntry | null;
  isCreatingScenario: boolean;
  /** The records, by the event's local id. */
  records: Readonly<Record<string, EventRecord>>;
  /** Whether a dialog over the stroke screen asks for the patient. */
  patientModalVisible: boolean;
}

const startEventsState: EventsState = {
  eventsView: 0,
  archivedView: 0,
  active: [],
  activeStatus: 0,
  activeOffset: 20,
  lastActiveSync: 0,
  archived: [],
  archivedStatus: 0,
  archivedOffset: 20,
  lastArchiveSync: 0,
  newScenarioType: 0,
  emrPatientLatestScenario: null,
  isCreatingScenario: false,
  records: {},
  patientModalVisible: false,
};

export const reducer = tableReducer(startEventsState, {
  /** Unsent work stays, because it still has to reach the server in its user's name. */
  CLEAR_EVENT_STATE: ({records}) => ({...startEventsState, records}),
  SET_EVENT_RECORDS: into('records'),
  RESET_EVENT_LIST_FILTERS: (state) => ({...state, eventsView: 0, archivedView: 0}),
  SET_EVENTS_VIEW: into('eventsView'),
  SET_EVENTS_ARCHIVED_VIEW: into('archivedView'),
  SET_EVENT_ACTIVE: into('active'),
  SET_EVENT_ARCHIVED: into('archived'),
  SET_ACTIVE_STATUS: into('activeStatus'),
  SET_ARCHIVED_STATUS: into('archivedStatus'),
  SET_ACTIVE_OFFSET: into('activeOffset'),
  SET_ARCHIVED_OFFSET: into('archivedOffset'),
  SET_LAST_ACTIVE_SYNC: into('lastActiveSync'),
  SET_LAST_ARCHIVE_SYNC: into('lastArchiveSync'),
  SET_EVENTS_NEW_SCENARIO_TYPE: into('newScenarioType'),
  SET_EMR_PATIENT_LATEST_SCENARIO: into('emrPatientLatestScenario'),
  SET_CREATING_SCENARIO: into('isCreatingScenario'),
  SET_PATIENT_MODAL_VISIBLE: into('patientModalVisible'),
});
