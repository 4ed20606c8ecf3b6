/** What happens when the user leaves the app and when they come back. */
import {setUserLoggedIn} from '@/account/user/session';
import {stopCodeBlueWhenTimeout} from '@/codeblue/flow/unattended';
import {finishNow} from '@/core/afterFrame';
import {
  setBackgroundTimestamp,
  setConnected,
  setEventWhenLeft,
  setLoadingEventGuid,
  setUnsavedWarning,
} from '@/core/app/setters';
import {hasUnsavedEvents} from '@/core/app/unsaved';
import {isRunningCode} from '@/core/codeHere';
import {cancelHandoff} from '@/core/live/handoff';
import {logFailure, Logger} from '@/core/logger';
import {setShowNoticeTray} from '@/core/notices/operations';
import {isOwnedBy} from '@/core/owner';
import {notifyAllScenarioUsers} from '@/core/push/operations';
import {getCurrentScene} from '@/core/navigation';
import {restart} from '@/core/restart';
import {dispatch, getState, navigate} from '@/core/runtime';
import {serverAnswers} from '@/core/serverAnswers';
import type {StoreState} from '@/core/store';
import type {AppStateName} from '@/platform/appState';
import {isConnected} from '@/platform/network';
import {remembersSignIn} from '@/platform/tabs';
import {recordsOf} from '@/scenariomodel/events/records';
import {askServer} from '@/scenariomodel/scenario/owner';

import {locksOnReturn} from './lock';

export function handleAppStateChange(state: AppStateName): void {
  if (state === 'active') onReturn();
  else onLeaving();
}

function onLeaving(): void {
  finishNow(); // the app may not come back
  const {socket} = getState();
  Logger.logDebug('App state detected to be inactive or background.... ');
  dispatch(setBackgroundTimestamp(Date.now()));
  dispatch(setEventWhenLeft(getState().scenario));
  if (socket.handoffInitiated) {
    Logger.logDebug('Cancelling handoff when going to background... ');
    dispatch(cancelHandoff());
  }
}

function onReturn(): void {
  void updateConnected();
  const leftAt = getState().app.backgroundTimestamp;
  Logger.logDebug(`background timestamp is ${leftAt ? new Date(leftAt).toISOString() : 'none'}`);
  if (locksOnReturn(leftAt, Date.now())) lock();
  else lookAtEvents();
  dispatch(setBackgroundTimestamp(undefined)); // this absence must not count for the next user
}

/** By a user, or for a code that was started without a sign-in. */
const isInUse = ({user, app}: StoreState): boolean => user.UserLoggedIn || app.cbQuickLaunched;

async function updateConnected(): Promise<void> {
  try {
    dispatch(setConnected((await isConnected()) as boolean));
  } catch (error) {
    logFailure('Could not read the network state', error); // the flag keeps its value
  }
}

function lock(): void {
  const {user, app} = getState();
  const end = user.UserLoggedIn && hasRunningCode(getState()) ? endCode() : Promise.resolve();
  void end.catch((error) => logFailure('Could not end the code that was left', error)).then(forgetSignIn);
  if (user.UserLoggedIn) showLock();
  // Its team may have no password, so the code doesn't end. RRT CODE leads back to it.
  else if (app.cbQuickLaunched) navigate(app.quickLaunchedFrom);
  else askAnew();
}

/** Forgets what was typed or given for a sign-in: a screen begins anew when it is opened from another one. */
function askAnew(): void {
  const shown = (['NewWelcome', 'NewLogin', 'SsoLogin'] as const).find((key) => key === getCurrentScene());
  if (!shown) return;
  navigate('NewPinLogin');
  navigate(shown);
}

/**
 * In a browser the hospital's own sign-in page would let in the next user as the last one, until the app starts anew. It
 * does so as soon as that disturbs nobody: a code would lose its clocks.
 */
async function forgetSignIn(): Promise<void> {
  if (!remembersSignIn()) return;
  while (isInUse(getState()) || !(await serverAnswers()) || isInUse(getState()))
    await new Promise((resolve) => setTimeout(resolve, 1000));
  await restart();
}

export function showLock(): void {
  dispatch(setLoadingEventGuid('')); // nothing that still loads opens behind the lock
  dispatch(setShowNoticeTray(false));
  dispatch(setUnsavedWarning(hasUnsavedEvents(getState().events)));
  dispatch(setUserLoggedIn(false));
  navigate('NewPinLogin');
}

/**
 * Ends the code that this phone was running, and tells the team unless it goes on elsewhere. Two kinds of code must not
 * be ended here: one that is over but still open, and one that this phone only follows.
 */
async function endCode(): Promise<void> {
  Logger.logDebug('Ending code because of background timeout.');
  const {user, scenario} = getState();
  const isOver = await dispatch(stopCodeBlueWhenTimeout(true));
  if (!isOver || getState().user.UserId !== user.UserId) return; // the message would go out in another user's name
  dispatch(
    notifyAllScenarioUsers(
      'Resuscitation Event Completed',
      'Resuscitation event is completed.',
      'EVENT_ARCHIVE',
      scenario.patient_scenario_id,
    ),
  );
}

/** A user who has taken a code over owns it, but may only read it here at first. That counts too. */
const hasRunningCode = ({scenario, user}: StoreState): boolean =>
  isRunningCode(scenario) && isOwnedBy(scenario, user.UserId);

const LOOK_EVERY_MS = 60_000;

/**
 * Looks at what the server has of the user's events: of the open one, and of those whose last upload may have been
 * replaced. Another phone of the user may have entered something, or a colleague may have taken the event over while the
 * message got lost.
 */
function lookAtEvents(): void {
  const state = getState();
  const {scenario: open, user} = state;
  if (!user.UserLoggedIn) return;
  const sent = recordsOf(state, user.UserId).filter((record) => record.sent);
  const events = [open, ...sent.map(({own}) => own)].filter((event) => isOwnedBy(event, user.UserId));
  for (const serverId of new Set(events.map((event) => event.serverId))) void dispatch(askServer(serverId));
}

export const watchOverEvents = (): void => void setInterval(lookAtEvents, LOOK_EVERY_MS);
