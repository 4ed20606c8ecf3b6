/** What happens when certain screens are entered. Three of them need a signed-in user. */
import {signOut} from '@/account/user/logout';
import {setDocumentLastPage, setInviteLastPage, setLastActivePage} from '@/core/app/setters';
import {canReopen} from '@/core/navigation';
import {RequestQueue} from '@/core/queue';
import {dispatch, getState, navigate} from '@/core/runtime';
import {CareTypeIds} from '@/core/storageKeys';
import {hasHospital} from '@/scenariomodel/teams/people';

import type {Move} from './navigator';
import type {OpenRoute, RouteKey} from './routes';

/**
 * Whoever is asked for a name is nobody until the sign-in, whichever way led there. An earlier one that still waits for
 * its answer would make this person somebody else.
 */
const leaveUser = () => {
  RequestQueue.cancelSignIns();
  if (getState().user.UserLoggedIn) void dispatch(signOut());
};

const hooks: Partial<Record<RouteKey, (move: Move) => void>> = {
  EventsMain: (move) => {
    if (!getState().user.UserLoggedIn) signInFirst('EventsMain', move);
  },
  DocumentView: ({inputs}) => {
    if (inputs.lastPage) dispatch(setDocumentLastPage(inputs.lastPage));
  },
  NewLogin: leaveUser,
  SsoLogin: leaveUser,
  Invite: (move) => enterTeam('Invite', move),
  TeamUser: (move) => enterTeam('TeamUser', move),
};

export function enterRoute(move: Move): void {
  const hook = Object.hasOwn(hooks, move.to) ? hooks[move.to] : undefined;
  if (!hook) return;
  if (move.inputs.lastActivePage) dispatch(setLastActivePage(move.inputs.lastActivePage));
  hook(move);
}

function enterTeam(page: OpenRoute, move: Move): void {
  const {lastPage} = move.inputs;
  if (lastPage) dispatch(setInviteLastPage(lastPage));
  const state = getState();
  if (!state.user.UserLoggedIn) return signInFirst(page, move);
  if (!hasHospital(state) && state.scenario.typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID)
    navigate('DocumentView', {lastPage});
}

/** Who was given no way back returns to where the move came from. */
function signInFirst(goToPage: OpenRoute, {from, inputs}: Move): void {
  const lastPage = inputs.lastPage ?? (canReopen(from) ? from : 'DocumentView');
  navigate('NewLoginQuickLaunchCB', {lastPage, goToPage});
}
