/** The lists of the team screen, from the server. */
import {recordsOf} from '@/core/fromOutside';
import {logFailure} from '@/core/logger';
import type {Queued, RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import type {Operation} from '@/core/store';

import {facilityChoices, partsOfName, sortedBy} from './people';
import * as setters from './setters';
import type {TeamMember} from './state';

/**
 * Starts three requests that don't wait for each other. Each goes through `load` with its own
 * loading mark, so one that fails or is slow leaves the other two lists alone.
 */
export function loadTeams(): Operation {
  return (dispatch) => {
    dispatch(loadMembers());
    dispatch(loadEntityUsers());
    dispatch(loadExternaUsers());
  };
}

export function loadMembers(): Operation {
  return (dispatch, getState) => {
    const localId = getState().scenario.patient_scenario_id;
    // Only a change of event empties the list; loading the same event again keeps its members on
    // show until the answer comes. The id is set before the request starts, because the answer is
    // checked against it.
    if (getState().teams.membersOf !== localId) {
      dispatch(setters.setMembersList([])); // another event's
      dispatch({type: 'SET_MEMBERS_OF', payload: localId});
    }
    dispatch(
      load(ScenarioApi.getScenarioUsers(localId), setters.setLoadingMembers, (members) => {
        // If another event's members were asked for meanwhile, `membersOf` has changed, and this
        // late answer would put the wrong team under that event.
        if (getState().teams.membersOf !== localId) return;
        dispatch(setters.setMembersList(sortedBy(members, ({user_name}) => user_name ?? '')));
      }),
    );
  };
}

export function loadEntityUsers(): Operation {
  return (dispatch) =>
    dispatch(
      load(UserApi.getEntityUsers(), setters.setLoadingUsers, (users) => {
        // Compared as one joined text, such as "AnnLeeRN" for Ann, Lee and RN; a missing part adds
        // nothing.
        const sorted = sortedBy(users, partsOfName);
        dispatch(setters.setEntityUserList(sorted));
        // Replaces the result of an earlier search with the whole own hospital, until
        // `handleSearch` runs again.
        dispatch(setters.setFilteredList(sorted));
      }),
    );
}

export function loadExternaUsers(): Operation {
  return (dispatch, getState) =>
    dispatch(
      load(UserApi.getExternalEntityUsers(), setters.setLoadingExternalUsers, (users) => {
        dispatch(setters.setExternalEntityList(users));
        // Built from the same answer as the list, so the choices name just the own hospital and
        // those that occur among these people.
        dispatch(setters.setFacilityFilterList(facilityChoices(getState().user.Entity, users)));
      }),
    );
}

/** Whatever becomes of the request, the mark goes; after a failure the list stays as it was. */
function load(
  request: Queued<unknown>,
  setLoading:
    | typeof setters.setLoadingMembers
    | typeof setters.setLoadingUsers
    | typeof setters.setLoadingExternalUsers,
  keep: (people: TeamMember[]) => void,
): Operation {
  return (dispatch, getState) => {
    // Kept from the start of the request, to be compared with whoever is signed in when the answer
    // comes.
    const userId = getState().user.UserId;
    dispatch(setLoading(true));
    request.promise
      .then(
        ({data}) => {
          const {UserId, UserLoggedIn} = getState().user;
          // Somebody else may have signed in by now: these are not that user's colleagues.
          if (UserLoggedIn && UserId === userId) keep(recordsOf<TeamMember>(data));
        },
        (failure: RequestResult) => logFailure('Could not load the people of a team', failure),
      )
      .finally(() => dispatch(setLoading(false)));
  };
}
