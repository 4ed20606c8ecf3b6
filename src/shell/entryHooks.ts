/** What happens when certain screens are entered. Three of them need a signed-in user. */
import {navDocumentView, toRoute} from '@/core/navigation';
import {getState, navigate, operations} from '@/core/runtime';
import {CareTypeIds} from '@/core/storageKeys';

import type {Move} from './navigator';
import type {RouteKey} from './routes';

const hooks: Partial<Record<RouteKey, (move: Move) => void>> = {
  EventsMain: ({from, to, inputs}) => {
    if (!getState().user.UserLoggedIn) signInFirst(to, inputs.lastPage ?? toRoute(from));
  },
  DocumentView: ({inputs}) => {
    if (inputs.lastPage) operations().setDocumentLastPage(inputs.lastPage);
  },
  Invite: enterTeam,
  TeamUser: enterTeam,
};

export function enterRoute(move: Move): void {
  const hook = Object.hasOwn(hooks, move.to) ? hooks[move.to] : undefined;
  if (!hook) return;
  if (move.inputs.lastActivePage) operations().setLastActivePage(move.inputs.lastActivePage);
  hook(move);
}

function enterTeam({to, inputs: {lastPage}}: Move): void {
  if (lastPage) operations().setInviteLastPage(lastPage);
  const {user, scenario} = getState();
  if (!user.UserLoggedIn) return signInFirst(to, lastPage);
  const hasEntity = user.Entity && Object.keys(user.Entity).length > 0;
  // without a hospital there is no team to choose from
  if (!hasEntity && scenario.typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID) navDocumentView({lastPage});
}

function signInFirst(goToPage: RouteKey, lastPage: Move['inputs']['lastPage']): void {
  navigate('NewLoginQuickLaunchCB', {lastPage, goToPage});
}
