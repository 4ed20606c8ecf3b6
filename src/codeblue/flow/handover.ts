/** Lets this phone lead a code that others have led, or still add to: a colleague, or another phone of the user. */
import {setDisableActiveTab} from '@/core/app/setters';
import {leadsCode} from '@/core/codeHere';
import type {ShownEvent} from '@/core/live/messages';
import {setHandedOver} from '@/core/live/setters';
import {getCurrentScene} from '@/core/navigation';
import {followClock} from '@/core/present';
import type {Operation} from '@/core/store';
import {withResumption} from '@/scenariomodel/code/leading';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {isEndedElsewhere} from '@/scenariomodel/scenario/endedElsewhere';
import {isSame} from '@/scenariomodel/scenario/joining';
import {setScenario} from '@/scenariomodel/scenario/load';
import {merge} from '@/scenariomodel/scenario/merge';
import {hearOfEnd} from '@/scenariomodel/scenario/owner';
import {withProtocol} from '@/scenariomodel/scenario/protocol';
import {restartClocks} from '@/scenariomodel/scenario/refresh';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {Scenario} from '@/scenariomodel/types';
import {modeOf} from '@/scenariomodel/utils';

import {checkTimerRestart} from '../timers/operations';
import {showMode, showRhythmCheck} from './presentScreen';

const {CHECK_PULSE, ONLY_COMPRESSIONS} = ScenarioKeys;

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
    const {UserId: ownerId} = state.user;
    const answers = withResumption(event.answers, ownerId, new Date());
    dispatch(setScenario(withProtocol({...event, ownerId, answers}, state)));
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
    const isMoved = isInCourse && !isSame(stageOf(scenario), stageOf(before));
    if (!leadsCode(getState()) || (modeOf(scenario) === modeOf(before) && !isMoved)) return;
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
    // Another phone of that user may show an older copy. So nothing counts as removed there.
    const shown = merge({}, before, {...event, steps});
    const whole = merge(before, scenario, shown);
    dispatch(setHandedOver(shown));
    if (isEndedElsewhere(whole, state)) {
      dispatch(hearOfEnd(whole, scenario, true));
      dispatch(updateServer());
    } else if (!isSame(whole, scenario)) {
      dispatch(setScenario(whole));
      dispatch(restartClocks());
      dispatch(updateServer());
      dispatch(goOnFromOther(scenario));
    }
  };
}
