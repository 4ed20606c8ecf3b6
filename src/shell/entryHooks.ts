/** What happens when certain screens are opened. Three of them need a signed-in user. */
import {signOut} from '@/account/user/logout';
import {setDocumentLastPage, setInviteLastPage, setLastActivePage} from '@/core/app/setters';
import {canReopen} from '@/core/navigation';
import {RequestQueue} from '@/core/queue';
import {dispatch, getState, navigate} from '@/core/runtime';
import {CareTypeIds} from '@/core/storageKeys';
import {leaveQuickCode} from '@/scenariomodel/events/sync';
import {hasHospital} from '@/scenariomodel/teams/people';

import {checkStoredSignIn} from './boot/loader';
import type {Move} from './navigator';
import type {OpenRoute, RouteKey} from './routes';

/**
 * A code that nobody has signed in for stays behind the lock. An earlier sign-in may still wait for its answer, and must
 * not sign in the next person as somebody else.
 */
const beginAnew = () => {
  const {app, user} = getState();
  if (app.cbQuickLaunched && !user.UserLoggedIn) dispatch(leaveQuickCode());
  RequestQueue.cancelSignIns();
};

/** Signs out whoever reaches a sign-in screen. */
const leaveUser = () => {
  beginAnew();
  if (getState().user.UserLoggedIn) void dispatch(signOut());
};

const hooks: Partial<Record<RouteKey, (move: Move) => void>> = {
  EventsMain: (move) => {
    if (!getState().user.UserLoggedIn) signInFirst('EventsMain', move);
  },
  DocumentView: ({inputs}) => {
    if (inputs.lastPage) dispatch(setDocumentLastPage(inputs.lastPage));
  },
  NewWelcome: leaveUser,
  NewPinLogin: () => {
    beginAnew();
    if (getState().app.tokenExpired) void checkStoredSignIn();
  },
  NewLogin: leaveUser,
  SsoLogin: leaveUser,
  NewLoginQuickLaunchCB: () => RequestQueue.cancelSignIns(), // the code goes to whoever signs in now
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

/** If there is no way back, the user returns to the screen that they came from. */
function signInFirst(goToPage: OpenRoute, {from, inputs}: Move): void {
  const lastPage = inputs.lastPage ?? (canReopen(from) ? from : 'DocumentView');
  navigate('NewLoginQuickLaunchCB', {lastPage, goToPage});
}
