/** The owner of a running code hands it to somebody who has asked for it, at a moment that is safe. */
import {leadsCode} from '@/core/codeHere';
import {acceptHandoff, rejectHandoff} from '@/core/live/handoff';
import {setHandoffInProcess} from '@/core/live/setters';
import {Logger} from '@/core/logger';
import {ownsEvent} from '@/core/owner';
import {present} from '@/core/present';
import type {Operation, StoreState} from '@/core/store';

import {drugSecondsLeft} from '../code/clocks';
import {DRUGS} from '../keys';
import type {Scenario} from '../types';

const SECOND = 1000;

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

/** Whether this user has asked for the open event. */
export const isHandoffRequested = ({socket}: StoreState, userId: number): boolean =>
  socket.open && socket.handoffEnabled && socket.handoffRequesters.includes(userId);

/** Whether this user is connected to the open event. */
export const isSocketUser = ({socket}: StoreState, userId: number): boolean =>
  socket.open && socket.socketUsers.includes(userId);

/**
 * An acceptance waits for its moment, or for the answer of whoever gets the code. Until then nobody else gets it. Who
 * has lost the connection can't answer, and doesn't keep the others waiting.
 */
export function isHandoffOnItsWay(state: StoreState): boolean {
  const {handoffInProcess, handoffAcceptedFor: next} = state.socket;
  return handoffInProcess || (isHandoffRequested(state, next) && isSocketUser(state, next));
}

/** The acceptance that waits for its moment. */
let waiting: {requester: number; timer: ReturnType<typeof setTimeout>} | undefined;

export function doAcceptHandoff(requester: number): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const delay = determineSafeTransferTimeInMillis(scenario, present());
    Logger.logDebug(`returned safeTime:${delay}`);
    clearTimeout(waiting?.timer);
    dispatch(setHandoffInProcess(delay > 0));
    dispatch(delay ? acceptLater(requester, scenario.patient_scenario_id, delay) : acceptHandoff(requester));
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
    const isOpen = state.scenario.patient_scenario_id === localId && ownsEvent(state);
    const isExpected = state.socket.handoffRequesters.includes(requester) && isSocketUser(state, requester);
    const isDue = isOpen && isExpected;
    // A cycle has ended meanwhile. Whoever checks the rhythm also enters it.
    if (isDue && leadsCode(state) && !state.socket.handoffEnabled)
      return dispatch(acceptLater(requester, localId, SECOND));
    dispatch(setHandoffInProcess(false));
    if (isDue) dispatch(acceptHandoff(requester));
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
