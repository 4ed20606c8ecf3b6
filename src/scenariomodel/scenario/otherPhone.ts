/**
 * If a user has several phones, the one on which a code was last resumed leads it. The others return to its document.
 */
import {codeOnDisplay} from '@/core/codeHere';
import {tellOfEvent} from '@/core/eventNews';
import {readEvent, type SocketMessage} from '@/core/live/messages';
import {setHasShownLatest} from '@/core/live/setters';
import {sendSocketUpdate} from '@/core/live/sharing';
import {operations} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {unsentRecord} from '@/scenariomodel/events/records';

import {isResumedSince} from '../code/leading';
import type {Scenario} from '../types';
import {entriesOnlyIn} from './joining';
import {loadScenario} from './load';
import {asFollowed} from './upload';

/** Whether the code that this phone leads was resumed on another phone. `there` is a newer copy of it. */
export const isResumedElsewhere = (there: Pick<Scenario, 'answers'>, state: StoreState): boolean =>
  codeOnDisplay(state) === 'leading' &&
  isResumedSince(there.answers, state.scenario.answers, state.user.UserId);

export function leaveToOtherPhone(event: Scenario): Operation {
  return (dispatch, getState) => {
    tellOfEvent(
      'Resumed on Another Phone',
      'You have resumed this resuscitation on another phone. Switching to read only view.',
    );
    dispatch(loadScenario(event));
    // This is sent even if nobody watches live, because the other phone needs it.
    const isUnsent = unsentRecord(getState(), event.patient_scenario_id) !== undefined;
    if (isUnsent) dispatch(sendSocketUpdate(asFollowed(getState().scenario)));
  };
}

/** Handles what another phone of this user has shown live. */
export function followOwnPhone(message: SocketMessage): Operation {
  return (dispatch, getState) => {
    const {scenario, app} = getState();
    const there = readEvent(message);
    if (entriesOnlyIn(there.answers, [scenario.answers]).length > 0) dispatch(setHasShownLatest(false));
    if (isResumedElsewhere(there, getState())) dispatch(leaveToOtherPhone(scenario));
    else if (!app.disableActiveTab) void dispatch(takeIn(there));
  };
}

const QUESTIONS = 5;
const QUESTION_EVERY = 2000;

/**
 * The other phone went on by itself while it had no network, but this one leads. The next dose and the next shock
 * depend on what was given there. The server gets it a moment after it was shown live, so this asks a few times.
 */
function takeIn({answers}: Pick<Scenario, 'answers'>): Operation<Promise<void>> {
  return async (_, getState) => {
    const {serverId} = getState().scenario;
    const isLacking = () => {
      const {scenario: open} = getState();
      return open.serverId === serverId && entriesOnlyIn(answers, [open.answers]).length > 0;
    };
    for (let left = QUESTIONS; left > 0 && isLacking(); left--) {
      await new Promise((resolve) => setTimeout(resolve, QUESTION_EVERY));
      await operations().askServer(serverId);
    }
  };
}
