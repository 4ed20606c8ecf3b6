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
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, getState, navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import type {AppStateName} from '@/platform/appState';
import {platformKind} from '@/platform/device';
import {isConnected} from '@/platform/network';
import {askServer} from '@/scenariomodel/scenario/owner';
import {getScenario} from '@/scenariomodel/scenario/refresh';

import {locksOnReturn} from './lock';

export function handleAppStateChange(state: AppStateName): void {
  if (state === 'active') onReturn();
  else onLeaving();
}

function onLeaving(): void {
  finishNow(); // the app may not come back
  const {user, socket} = getState();
  // An earlier absence must not count for the next user. It would lock them out as soon as the app is back, and end
  // their code.
  if (!user.UserLoggedIn) return void dispatch(setBackgroundTimestamp(undefined));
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
  const {app, user} = getState();
  const leftAt = app.backgroundTimestamp;
  Logger.logDebug(`background timestamp is ${leftAt ? new Date(leftAt).toISOString() : 'none'}`);
  if (user.UserLoggedIn && locksOnReturn(leftAt, Date.now())) lock();
  else void followIfTaken();
}

async function updateConnected(): Promise<void> {
  try {
    dispatch(setConnected((await isConnected()) as boolean));
  } catch (error) {
    logFailure('Could not read the network state', error); // the flag keeps its value
  }
}

function lock(): void {
  if (hasRunningCode(getState()))
    endCode().catch((error) => logFailure('Could not end the code that was left', error));
  dispatch(setLoadingEventGuid('')); // nothing that still loads opens behind the lock
  dispatch(setShowNoticeTray(false));
  dispatch(setUnsavedWarning(hasUnsavedEvents(getState().events)));
  dispatch(setUserLoggedIn(false));
  navigate('NewPinLogin');
  dispatch(setBackgroundTimestamp(undefined));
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
 * Asks the server every minute whether somebody has taken this phone's code over. The push message and the live message
 * may both be lost.
 */
export function watchOverCode(): void {
  setInterval(() => {
    const state = getState();
    if (state.app.connected && state.scenario.serverId && hasRunningCode(state)) void followIfTaken();
  }, LOOK_EVERY_MS);
}

const ASKED_ON_ANDROID = ['Sepsis', 'Stroke'];

/**
 * Follows the new owner if somebody has taken the open event over unnoticed: the push message may wait for a tap, or be
 * lost. Otherwise the user would go on entering what the server refuses.
 */
async function followIfTaken(): Promise<void> {
  const {user, scenario} = getState();
  const title = user.CurrentScenario;
  const isCode = hasRunningCode(getState());
  const isAsked = isCode || (platformKind() === 'android' && ASKED_ON_ANDROID.includes(title));
  if (!user.UserLoggedIn || !isAsked) return;
  const localId = scenario.patient_scenario_id;
  try {
    const {data} = await ScenarioApi.getOwnerId(localId).promise;
    const now = getState();
    const stillOpen =
      now.user.UserLoggedIn &&
      (isCode || now.user.CurrentScenario === title) &&
      now.scenario.patient_scenario_id === localId;
    if (!stillOpen || !data || data.owner_id === now.scenario.ownerId) return;
    const {serverId} = now.scenario;
    await dispatch(isCode ? askServer(serverId) : getScenario(serverId));
  } catch (error) {
    logFailure(`Could not get ${title} owner Id: ${localId}`, error);
  }
}
