/** Lets this phone lead a code that others have led, or still add to: a colleague, or another phone of the user. */
import {setDisableActiveTab} from '@/core/app/setters';
import {leadsCode} from '@/core/codeHere';
import type {ShownEvent} from '@/core/live/messages';
import {setHandedOver} from '@/core/live/setters';
import {getCurrentScene} from '@/core/navigation';
import {followClock} from '@/core/present';
import type {Operation} from '@/core/store';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {goingOn, isEndedElsewhere} from '@/scenariomodel/scenario/endedElsewhere';
import {isSame} from '@/scenariomodel/scenario/joining';
import {setScenario} from '@/scenariomodel/scenario/load';
import {merge} from '@/scenariomodel/scenario/merge';
import {hearOfEnd} from '@/scenariomodel/scenario/owner';
import {withProtocol} from '@/scenariomodel/scenario/protocol';
import {restartClocks} from '@/scenariomodel/scenario/refresh';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {Scenario} from '@/scenariomodel/types';

import {checkTimerRestart} from '../timers/operations';
import {showMode, showRhythmCheck} from './presentScreen';

const {CB_MODE, CHECK_PULSE, ONLY_COMPRESSIONS} = ScenarioKeys;

/** Runs when this user accepts a handoff, and takes the code over. */
export function completeHandoff({sentAt, ...event}: ShownEvent): Operation {
  return (dispatch, getState) => {
    dispatch(followClock(sentAt));
    dispatch(setHandedOver(event));
    const {patient_scenario_id} = getState().scenario;
    dispatch(lead({...event, patient_scenario_id}));
  };
}

/** Makes this phone lead the code from where it was left. Its clocks continue from their stored starts. */
export function lead(event: Omit<Scenario, 'steps'>): Operation {
  return (dispatch, getState) => {
    const state = getState();
    dispatch(setScenario(withProtocol({...event, ownerId: state.user.UserId}, state)));
    dispatch(setDisableActiveTab(false));

    dispatch(checkTimerRestart());
    const {scenario} = getState();
    showMode(scenario);
    dispatch(updateServer());
  };
}

/** Another phone has gone on with the code that this one leads. `before` is the code as it was here until now. */
export function goOnFromOther(before: Scenario): Operation {
  return (_, getState) => {
    const {scenario} = getState();
    const stageOf = ({custom}: Scenario) => [custom[CHECK_PULSE], custom[ONLY_COMPRESSIONS]].map(Boolean);
    const isInCourse = ['MainCompressionCB', 'RhythmAndShockCB', 'AedCB'].includes(getCurrentScene());
    if (!leadsCode(getState()) || !isInCourse || isSame(stageOf(scenario), stageOf(before))) return;
    showMode(scenario);
    showRhythmCheck(scenario);
  };
}

/** Adds what the previous owner has entered before hearing that the code was taken over. */
export function joinHandedOver({sentAt, ...event}: ShownEvent): Operation {
  return (dispatch, getState) => {
    const state = getState();
    const {scenario, socket} = state;
    const {handedOver} = socket;
    if (!handedOver || handedOver.serverId !== scenario.serverId) return;
    // the previous owner has the event again, and this user has entered none of it
    if (!isSame(handedOver.transferHistory, event.transferHistory)) return;
    dispatch(followClock(sentAt)); // the acceptance may have been on its way for long
    const {steps, ownerId} = scenario;
    const before = {...handedOver, steps, ownerId};
    const there = {...event, steps};
    // Whoever has ended it there, in one message or several, hasn't ended it here: only their entries count.
    const hasEnded = isEndedElsewhere(there, {...state, scenario: before});
    const entered = hasEnded ? goingOn(there, before) : there;
    const whole = merge(before, scenario, entered);
    dispatch(setHandedOver(entered));
    if (isEndedElsewhere(hasEnded ? there : whole, state)) {
      dispatch(hearOfEnd({...whole, status: event.status}, scenario, true));
      dispatch(updateServer());
    } else if (!isSame(whole, scenario)) {
      dispatch(setScenario(whole));
      dispatch(restartClocks());
      dispatch(updateServer());
      if (whole.custom[CB_MODE] !== scenario.custom[CB_MODE]) showMode(whole);
    }
  };
}
