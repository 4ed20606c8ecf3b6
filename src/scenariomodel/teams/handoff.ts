/** The owner of a running code hands it to somebody who has asked for it, at a moment that is safe. */
import {isRunningCode, leadsCode} from '@/core/codeHere';
import {acceptHandoff, rejectHandoff} from '@/core/live/handoff';
import {SocketMessageTypes} from '@/core/live/messages';
import {sendEventMessage} from '@/core/live/sending';
import {
  setHandoffAskedOf,
  setHandoffInitiated,
  setHandoffInProcess,
  setIsPriorOwner,
} from '@/core/live/setters';
import {Logger} from '@/core/logger';
import {ownsEvent} from '@/core/owner';
import {present} from '@/core/present';
import type {Operation, StoreState} from '@/core/store';

import {drugSecondsLeft} from '../code/clocks';
import {FeatureNames} from '../constants';
import {CodeBlueModes, DRUGS, Questions, ScenarioKeys} from '../keys';
import type {Scenario} from '../types';
import {answerOf, isTotalTimeEnded, modeOf} from '../utils';

const SECOND = 1000;

/**
 * What a handoff of the open event is to this phone. Tab, screens, dialogs and messages all go by this: a reason against
 * a handoff is added here.
 *
 * | none | no code runs, or this user may not take one over                            |
 * | ask  | a colleague leads the code: this user may ask for it, and get it            |
 * | give | this user may give the code to whoever has asked for it                     |
 * | wait | the same, but not now: requests stay unseen, and an accepted one isn't sent |
 */
export type HandoffHere = 'none' | 'ask' | 'give' | 'wait';

export function handoffHere(state: StoreState): HandoffHere {
  const {scenario, socket, user} = state;
  if (!isRunningCode(scenario)) return 'none';
  if (!ownsEvent(state)) {
    const mayAsk = user.UserLoggedIn && user.FeatureAccess.includes(FeatureNames.FEATURE_HANDOFF);
    return mayAsk ? 'ask' : 'none';
  }
  if (!socket.handoffEnabled) return 'wait';
  if (leadsCode(state) && isPulseChecked(scenario)) return 'wait';
  return 'give';
}

/** From the check of the pulse, or its loss after ROSC, until compressions go on. Whoever checks also enters it. */
function isPulseChecked(code: Scenario): boolean {
  const {CHECK_PULSE, DISABLE_COMPRESSION_PAGE} = ScenarioKeys;
  if (modeOf(code) !== CodeBlueModes.MODE_CB) return false;
  if (isTotalTimeEnded(answerOf(code.answers, Questions.TIME_PULSELESS))) return false;
  return Boolean(code.custom[CHECK_PULSE] || code.custom[DISABLE_COMPRESSION_PAGE]);
}

const REPEAT_MS = 10_000;
let repeating: ReturnType<typeof setTimeout> | undefined;

/** The request is repeated until there is an answer, so only the last one waits for a connection. */
export function requestHandoff(): Operation {
  return (dispatch, getState) => {
    if (handoffHere(getState()) !== 'ask') return;
    const {scenario, user} = getState();
    const message = {type: SocketMessageTypes.REQUEST_HANDOFF, from: user.UserId, to: scenario.ownerId};
    dispatch(sendEventMessage(message, `handoff by ${scenario.ownerId}`));
    dispatch(setHandoffAskedOf(scenario.ownerId));
    dispatch(setIsPriorOwner(false));
    dispatch(setHandoffInitiated(true));
    clearTimeout(repeating);
    repeating = setTimeout(() => getState().socket.handoffInitiated && dispatch(requestHandoff()), REPEAT_MS);
  };
}

/**
 * Milliseconds to wait, so that a drug that is about to be due is announced on one phone, and the code is not on its
 * way at that moment.
 */
export function determineSafeTransferTimeInMillis(
  code: Pick<Scenario, 'steps' | 'answers'>,
  now: Date,
): number {
  return DRUGS.map((drug) => drugSecondsLeft(code, drug, now))
    .filter((left) => left > 0)
    .reduce((delay, left) => {
      if (delay > 0 && left > 4 && left < 9) return 10_000;
      return left < 4 ? 5000 : delay;
    }, 0);
}

/** Whether this user has asked for the open event, and may get it now. */
export const isHandoffRequested = (state: StoreState, userId: number): boolean =>
  state.socket.open && state.socket.handoffRequesters.includes(userId) && handoffHere(state) === 'give';

/** Whether this user is connected to the open event. */
export const isSocketUser = ({socket}: StoreState, userId: number): boolean =>
  socket.open && socket.socketUsers.includes(userId);

/**
 * An acceptance waits for its moment, or for the answer of whoever gets the code. Until then nobody else gets it. Who
 * has lost the connection can't answer, and doesn't keep the others waiting.
 */
export function isHandoffOnItsWay(state: StoreState): boolean {
  const {handoffInProcess, handoffAcceptedFor: next, handoffAskedAgain} = state.socket;
  const isAwaited = !handoffAskedAgain && isHandoffRequested(state, next) && isSocketUser(state, next);
  return handoffInProcess || isAwaited;
}

/** The acceptance that waits for its moment. */
let waiting: {requester: number; timer: ReturnType<typeof setTimeout>} | undefined;

export function doAcceptHandoff(requester: number): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const delay = determineSafeTransferTimeInMillis(scenario, present());
    Logger.logDebug(`returned safeTime:${delay}`);
    clearTimeout(waiting?.timer);
    dispatch(setHandoffInProcess(true));
    const accept = delay ? acceptLater : finishAcceptHandoff;
    dispatch(accept(requester, scenario.patient_scenario_id, delay));
  };
}

function acceptLater(requester: number, localId: string, delay: number): Operation {
  return (dispatch) => {
    const finish = () => dispatch(finishAcceptHandoff(requester, localId));
    waiting = {requester, timer: setTimeout(finish, delay)};
  };
}

/** Much may have changed during the wait: the code goes out only to somebody who still expects it. */
function finishAcceptHandoff(requester: number, localId: string): Operation {
  return (dispatch, getState) => {
    const state = getState();
    if (!state.socket.handoffInProcess) return;
    const isOpen = state.scenario.patient_scenario_id === localId;
    const isExpected = state.socket.handoffRequesters.includes(requester) && isSocketUser(state, requester);
    const here = isOpen && isExpected ? handoffHere(state) : 'none';
    if (here === 'wait') return dispatch(acceptLater(requester, localId, SECOND));
    dispatch(setHandoffInProcess(false));
    if (here === 'give') dispatch(acceptHandoff(requester));
  };
}

/** Also takes back an acceptance that waits; that of another colleague holds. */
export function doRejectHandoff(requester: number): Operation {
  return (dispatch) => {
    if (waiting?.requester === requester) {
      clearTimeout(waiting.timer);
      dispatch(setHandoffInProcess(false));
    }
    dispatch(rejectHandoff(requester));
  };
}
