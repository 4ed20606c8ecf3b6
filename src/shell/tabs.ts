/**
 * The tabs of a browser are one phone: when somebody signs out or another user signs in, all other tabs start anew. What
 * they have not sent stays on the phone for its user. Only a tab that leads a code goes on for the one who leads it.
 */
import {endSession} from '@/account/user/leftSessions';
import {finishNow} from '@/core/afterFrame';
import {hasUnsavedEvents} from '@/core/app/unsaved';
import {codeOnDisplay, leadsCode} from '@/core/codeHere';
import {keepsCodeRunning} from '@/core/codeTitles';
import {getCurrentScene} from '@/core/navigation';
import {RequestQueue} from '@/core/queue';
import {dispatch, getState} from '@/core/runtime';
import {leaveStorageToOthers, storeKeys} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {AppStore, StoreState} from '@/core/store';
import {onStoredInOtherTab, remembersSignIn, setLeadsCode, startAnew} from '@/platform/tabs';
import {hearOfRecord} from '@/scenariomodel/events/records';
import {hearOfOutbox, type Waiting} from '@/scenariomodel/outbox';
import type {KeptEntry} from '@/scenariomodel/unfinished';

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
      await new Promise((resolve) => setTimeout(resolve, SECOND));
    }
    endSession(RequestQueue.getToken());
  }
  await restart();
}

async function restart(): Promise<void> {
  finishNow();
  await storeKeys(); // waits for earlier writes
  startAnew();
}

/** The end of a code that was left alone has this long to arrive. */
const ENDING_MS = 5 * SECOND;

/** The hospital's own sign-in page would let in whoever comes next. It forgets its user when the app starts anew. */
async function forgetSignIn(): Promise<void> {
  await storeKeys(); // the sign-out itself goes on meanwhile
  const isLocked = () => getCurrentScene() === 'NewPinLogin';
  for (
    let waited = 0;
    waited < ENDING_MS && isLocked() && hasUnsavedEvents(getState().events);
    waited += SECOND
  )
    await new Promise((resolve) => setTimeout(resolve, SECOND));
  if (!isInUse(getState())) await restart();
}

export function followOtherTabs(store: AppStore): void {
  let wasSignedIn = false;
  store.subscribe(() => {
    const {UserLoggedIn} = store.getState().user;
    if (wasSignedIn && !UserLoggedIn && remembersSignIn()) void forgetSignIn();
    wasSignedIn = UserLoggedIn;
    setLeadsCode(goesOn(store.getState()));
  });
  onStoredInOtherTab((key, text) => {
    const {PREVIOUS_USER, USER_TOKEN, OUTBOX, UNFINISHED_ENTRIES, EVENT_RECORD} = StorageKeys;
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
    else if (key.startsWith(EVENT_RECORD)) dispatch(hearOfRecord(key, text));
  });
}
