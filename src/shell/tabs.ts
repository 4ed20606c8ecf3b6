/**
 * The tabs of a browser are one phone: when somebody signs out or another user signs in, all other tabs start anew. What
 * they have not sent stays on the phone for its user. Only a tab that leads a code goes on for the one who leads it.
 */
import {endSession} from '@/account/user/leftSessions';
import {hasUnsavedEvents} from '@/core/app/unsaved';
import {codeOnDisplay, leadsCode} from '@/core/codeHere';
import {keepsCodeRunning} from '@/core/codeTitles';
import {RequestQueue, type KeyMapEntry} from '@/core/queue';
import {restart} from '@/core/restart';
import {dispatch, getState} from '@/core/runtime';
import {serverAnswers} from '@/core/serverAnswers';
import {leaveStorageToOthers} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {AppStore, StoreState} from '@/core/store';
import {onStoredInOtherTab, openTabs, setLeadsCode, whenClosed} from '@/platform/tabs';
import {leaveToOtherTab, goOnForClosedTab} from '@/scenariomodel/events/sync';
import {hearOfOutbox, type Waiting} from '@/scenariomodel/outbox';
import type {KeptEntry} from '@/scenariomodel/unfinished';

import {showLock} from './background';
import {records} from './boot/readers';

const SECOND = 1000;
/** Once a code is over, its last entries have this long to arrive. */
const SENDING_MS = 30 * SECOND;

/** The screens after a code ask for its outcome, its patient and its staff. They lead to its document. */
const endsCode = (state: StoreState) =>
  codeOnDisplay(state) === 'over' && state.user.CurrentScenario !== 'Document View';

/** Behind a sign-in screen nobody leads anything. */
const isInUse = ({user}: StoreState) => user.UserLoggedIn || keepsCodeRunning(user.CurrentScenario);

const goesOn = (state: StoreState) => isInUse(state) && (leadsCode(state) || endsCode(state));

let isLeaving = false;

async function leave(): Promise<void> {
  if (isLeaving) return;
  isLeaving = true;
  leaveStorageToOthers();
  if (goesOn(getState())) {
    for (let over = 0; over < SENDING_MS && isInUse(getState()); over += SECOND) {
      if (goesOn(getState())) over = 0;
      else if (!hasUnsavedEvents(getState().events)) break;
      await pause();
    }
    endSession(RequestQueue.getToken());
  }
  if (!(await answersSoon())) {
    showLock(); // without a network the browser would show a page of its own, with no way into a code
    do await pause();
    while (goesOn(getState()) || !(await serverAnswers()) || goesOn(getState()));
  }
  await restart();
}

/** So long the last user's screen may stay while the server is asked. */
const answersSoon = () => Promise.race([serverAnswers(), pause().then(() => false)]);

const pause = () => new Promise((resolve) => setTimeout(resolve, SECOND));

export function followOtherTabs(store: AppStore): void {
  const goOnAfter = (tab: string) => whenClosed(tab, () => void dispatch(goOnForClosedTab()));
  void openTabs().then((tabs) => tabs.forEach(goOnAfter));
  let isIn = false;
  store.subscribe(() => {
    const state = store.getState();
    setLeadsCode(goesOn(state));
    if (isIn === state.user.UserLoggedIn) return;
    isIn = !isIn;
    if (!isIn) void dispatch(goOnForClosedTab()); // a code without a sign-in was left to the next one
  });
  onStoredInOtherTab((key, text) => {
    const {PREVIOUS_USER, USER_TOKEN, OUTBOX, UNFINISHED_ENTRIES, EVENT_RECORD, KEY_MAP} = StorageKeys;
    // wrong PINs count together, and a sign-in in one tab forgets them in all
    if (key === StorageKeys.FAILED_PIN_ATTEMPTS)
      dispatch({type: 'SET_FAILED_PIN_ATTEMPTS', payload: Number(text)});
    const isSignOut = key === USER_TOKEN && text === null;
    const isOtherUser = key === PREVIOUS_USER && text !== getState().app.previousUser;
    if (isSignOut || isOtherUser) void leave();
    // what a later write of this tab must not undo
    else if (key === OUTBOX) dispatch(hearOfOutbox(records<Waiting>(text ?? '') ?? []));
    else if (key === UNFINISHED_ENTRIES)
      dispatch({type: 'SET_UNFINISHED', payload: records<KeptEntry>(text ?? '') ?? []});
    else if (key === KEY_MAP)
      records<KeyMapEntry>(text ?? '')?.forEach((pair) =>
        RequestQueue.addServerKey(pair.serverID, pair.localID),
      );
    else if (key.startsWith(EVENT_RECORD)) {
      const [name, tab] = key.slice(EVENT_RECORD.length).split(/(?=@)/);
      if (tab) goOnAfter(tab);
      if (text === null) dispatch(leaveToOtherTab(name!));
    }
  });
}
