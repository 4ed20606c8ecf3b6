import {field, sliceFields, type StateOf} from '@/core/store';

/** A user as the server lists them: members with `user_name`, everybody else with the parts of their name. */
export interface TeamMember {
  user_id: number;
  /** First name, last name and perhaps the role; null for somebody without a name. */
  user_name?: string | null;
  first_name?: string;
  last_name?: string;
  title?: string;
  email: string;
  /** 0 or missing: the signed-in user's own hospital. */
  entity_id?: number;
  entity_name?: string;
}

export interface SelectedTeamUser {
  id: number;
  fullName: string;
  role: string;
  email: string;
  facility: string;
}

export interface FacilityFilterEntry {
  name: string;
  id: number;
}

/** What became of the last request to take an event over. */
export interface OwnershipRequest {
  /** By its local id. */
  event: string;
  name: string;
  state: 'waits' | 'sent' | 'failed';
}

/** The open event's team, and who could join it. */
const fields = {
  entityUsers: field([] as TeamMember[], 'SET_ENTITY_USERS_LIST'),
  loadingEntityUsers: field(false, 'SET_LOADING_USERS'),
  /** Of other hospitals. */
  externalEntityUsers: field([] as TeamMember[], 'SET_EXTERNAL_ENTITY_LIST'),
  loadingExternalUsers: field(false, 'SET_LOADING_EXTERNAL_USERS'),
  members: field([] as TeamMember[], 'SET_MEMBERS_LIST'),
  loadingMembers: field(false, 'SET_LOADING_MEMBERS'),
  /** The event whose members these are, by its local id. */
  membersOf: field('', 'SET_MEMBERS_OF'),
  /** Who was found by name. */
  filtered: field([] as TeamMember[], 'SET_FILTERED_LIST'),
  facilityFilterList: field([] as FacilityFilterEntry[], 'SET_FACILITY_FILTER_LIST'),
  /** 0 for all. */
  facilityFilterId: field(0, 'SET_FACILITY_FILTER_ID'),
  facilityFilterName: field('', 'SET_FACILITY_FILTER_NAME'),
  selectedUser: field({} as Partial<SelectedTeamUser>, 'SET_SELECTED_USER'),
  ownershipRequest: field(null as OwnershipRequest | null, 'SET_OWNERSHIP_REQUEST'),
};

type TeamsState = StateOf<typeof fields>;

/** At sign-out, and when somebody else signs in, nothing stays of the last user's colleagues. */
export const {reducer} = sliceFields(
  fields,
  {
    SET_FACILITY_FILTER: (state: TeamsState, {id, name}: FacilityFilterEntry) => ({
      ...state,
      facilityFilterId: id,
      facilityFilterName: name,
    }),
  },
  ['CLEAR_TEAMS_STATE', 'CLEAR_EVENT_STATE'],
);
