/** The open event's team, as the merged table takes its operations. */
import {navigate} from '@/core/runtime';
import type {Operation} from '@/core/store';

import {foundPeople, selectedUserOf} from './people';
import {setFilteredList} from './setters';
import type {TeamMember} from './state';

export {doAcceptHandoff, doRejectHandoff, requestHandoff} from './handoff';
export {loadEntityUsers, loadExternaUsers, loadMembers, loadTeams} from './loading';
export * from './setters';

export function handleSearch(text: string): Operation {
  return (dispatch, getState) => {
    const {teams, user} = getState();
    // Starts from both full lists, not from the last result, so a shorter text brings people back.
    // The result isn't sorted again: colleagues stay ahead of external people.
    const people = [...teams.entityUsers, ...teams.externalEntityUsers];
    dispatch(setFilteredList(foundPeople(people, text, teams.facilityFilterId, user.Entity)));
  };
}

export function setSelectedUser(person: TeamMember, opens = false): Operation {
  return (dispatch, getState) => {
    // Set before the page opens, which shows this person. A `user_name` of three words is split:
    // "Ann Lee Nurse" becomes Ann Lee with the role Nurse.
    dispatch({type: 'SET_SELECTED_USER', payload: selectedUserOf(person, getState().user.Entity)});
    if (opens) navigate('TeamUser');
  };
}

/**
 * `handleSearch` applies the filter when it runs; an id of 0 lets every hospital through.
 */
export const setFacilityFilter = (id: number, name: string) =>
  ({type: 'SET_FACILITY_FILTER', payload: {id, name}}) as const;
