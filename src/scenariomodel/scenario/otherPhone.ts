/** Of one user's phones the one on which a code was last resumed leads it. Any other returns to its document. */
import {codeOnDisplay} from '@/core/codeHere';
import {tellOfEvent} from '@/core/eventNews';
import {readEvent, type SocketMessage} from '@/core/live/messages';
import {setHasShownLatest} from '@/core/live/setters';
import {sendSocketUpdate} from '@/core/live/sharing';
import {operations} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {forgetServerCopy, unsentRecord} from '@/scenariomodel/events/records';

import {isResumedSince} from '../code/leading';
import type {Scenario} from '../types';
import {entriesOnlyIn} from './joining';
import {loadScenario} from './load';
import {asFollowed} from './upload';

/** Whether the open code, which this phone leads, was resumed on another one: `there` is a newer copy of it. */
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
    // Also where nobody watches live: that phone has to hear of it.
    const isUnsent = unsentRecord(getState(), event.patient_scenario_id) !== undefined;
    if (isUnsent) dispatch(sendSocketUpdate(asFollowed(getState().scenario)));
  };
}

/** What another phone of this user has shown live. */
export function followOwnPhone(message: SocketMessage): Operation {
  return (dispatch, getState) => {
    const {scenario, app} = getState();
    const there = readEvent(message);
    if (entriesOnlyIn(there.answers, [scenario.answers]).length > 0) dispatch(setHasShownLatest(false));
    if (isResumedElsewhere(there, getState())) {
      dispatch(forgetServerCopy(scenario.patient_scenario_id)); // what is unsent here goes up together with that phone's entries
      dispatch(leaveToOtherPhone(scenario));
    } else if (!app.disableActiveTab) void dispatch(takeIn(there));
  };
}

const QUESTIONS = 5;
const QUESTION_EVERY = 2000;

/**
 * Without a network that phone has gone on by itself, and this one leads: the next dose and the next shock depend on
 * what was given there. The server has it a moment after it was shown.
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
