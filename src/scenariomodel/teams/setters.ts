/*
 * Builds one setter for each listed action type of the teams state. Each string has to match the
 * type that a field or an action in `state.ts` is declared with, or the dispatched value changes
 * nothing there.
 */
import {setter} from '@/core/store';

export const setEntityUserList = setter('SET_ENTITY_USERS_LIST');
export const setLoadingUsers = setter('SET_LOADING_USERS');
export const setExternalEntityList = setter('SET_EXTERNAL_ENTITY_LIST');
export const setLoadingExternalUsers = setter('SET_LOADING_EXTERNAL_USERS');
export const setMembersList = setter('SET_MEMBERS_LIST');
export const setLoadingMembers = setter('SET_LOADING_MEMBERS');
export const setFilteredList = setter('SET_FILTERED_LIST');
export const setFacilityFilterList = setter('SET_FACILITY_FILTER_LIST');
export const setFacilityFilterId = setter('SET_FACILITY_FILTER_ID');
export const setFacilityFilterName = setter('SET_FACILITY_FILTER_NAME');
export const setOwnershipRequest = setter('SET_OWNERSHIP_REQUEST');
