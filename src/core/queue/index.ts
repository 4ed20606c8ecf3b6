/** The app's one line to its server, joined to the store. */
import {setBadConnection, setConnected} from '@/core/app/setters';
import {startHandoffSocket} from '@/core/live/connection';
import {socketResubscribe} from '@/core/live/sharing';
import {dispatch, getState, operations} from '@/core/runtime';
import {SocketClient} from '@/core/socket';

import {phoneClock} from './clock';
import {createMachine} from './machine';
import {send} from './transport';

export {isNoSuchEvent, isNotOwner, isPassing, isSessionOver, isShutOut, mayStillSucceed} from './failures';
export {NOT_SENT, OTHER_USER, OUTDATED} from './item';
export type * from './types';

/** In whose name something goes out now; 0 before anybody has signed in. */
export function authorNow(): number {
  const {app, user} = getState();
  // What a locked phone still sends is its user's, but for a code that somebody has started there.
  const isLocked = app.token !== '' && !app.cbQuickLaunched;
  return user.UserLoggedIn || isLocked ? Number(user.UserId) : 0;
}

const machine = createMachine(send, phoneClock, {
  signedInUser: authorNow,
  tokenCame(token) {
    operations().setAPIToken(token);
    dispatch(startHandoffSocket());
  },
  tokenEnded: () => dispatch({type: 'SET_API_TOKEN', payload: ''}),
  keyMapChanged: (map, gained) => operations().learnServerIds(map, gained),
  badConnection(bad) {
    if (bad || getState().app.badConnection) dispatch(setBadConnection(bad));
  },
  ownerChanged: (request) => operations().handleOwnerChange(request),
  serverAnswers: () => dispatch(setConnected(true)),
  sendAgain() {
    if (getState().user.UserLoggedIn) operations().syncLists(true);
  },
});

export const RequestQueue = {
  ...machine,
  /** Follows the app's `connected`, once the store has it. */
  setConnected(connected: boolean): void {
    const cameBack = machine.setConnected(connected);
    if (connected && getState().user.UserLoggedIn) {
      SocketClient.startTimer();
      if (cameBack) SocketClient.sockRenew();
    }
    if (cameBack) dispatch(socketResubscribe());
  },
};
