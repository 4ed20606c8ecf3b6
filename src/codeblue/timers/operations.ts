/**
 * The timers of a code. No timer counts, and none changes the event while it runs. Each text is calculated from the
 * stored start. So it is right after a pause, and on every phone that follows.
 */
import {askAboutEvent} from '@/core/eventQuestion';
import {leadsCode} from '@/core/codeHere';
import {eachSecond} from '@/core/eachSecond';
import {getCurrentScene} from '@/core/navigation';
import {present} from '@/core/present';
import {navigate} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {readTime, utcText} from '@/core/time';
import {earlyEpinephrineText} from '@/protocols';
import {careSecondsLeft, drugSecondsLeft, pulselessSince, secondsLeft} from '@/scenariomodel/code/clocks';
import {isAedAnalysing, isAnalysing, stopsIn} from '@/scenariomodel/code/device';
import {drugGiven} from '@/scenariomodel/code/doses';
import {atCycleEnd} from '@/scenariomodel/code/drugRules';
import {endedPulselessTime, endedUnstableTime, stoppedCycle} from '@/scenariomodel/code/ending';
import {CodeBlueModes, DRUG_FLAGS, DRUGS, Questions, ScenarioKeys, type Drug} from '@/scenariomodel/keys';
import {setFlags, updateCustom} from '@/scenariomodel/scenario/answering';
import {setPreChargeDefib, storeAnswer} from '@/scenariomodel/scenario/setters';
import {updateServer} from '@/scenariomodel/scenario/upload';
import {isHandoffOnItsWay} from '@/scenariomodel/teams/handoff';
import {answerOf, isTotalTimeEnded, modeOf, questionOf} from '@/scenariomodel/utils';

import {enter} from '../answers';

const {COMPRESSIONS, COMPRESSIONS_STOPPED, TIME_PULSELESS, UNSTABLE_TIME} = Questions;

let stop: (() => void) | undefined;

/** When the clocks of the event were last looked at. */
let looked: {event: string; at: Date} | undefined;

/** The dose that fell due while the code was being handed over. The handoff may come to nothing. */
let putOff: {event: string; drug: Drug} | undefined;

/** Notices when a clock has run out. It also runs for watchers. The clocks themselves are drawn from their starts. */
export function watchClocks(): Operation {
  return (dispatch, getState) => {
    stop?.();
    const event = getState().scenario.patient_scenario_id;
    if (looked?.event !== event) looked = {event, at: present()};
    stop = eachSecond(() => {
      if (getState().scenario.patient_scenario_id !== event) return stopWatching();
      dispatch(showPutOff());
      const [before, now] = [looked?.at ?? present(), present()];
      looked = {event, at: now};
      dispatch(endCycleIfOver(now));
      for (const drug of DRUGS)
        if (isDue(getState(), drug, now) && !isDue(getState(), drug, before)) dispatch(doseDue(drug));
      const {scenario} = getState();
      if (scenario.custom[ScenarioKeys.ROSC_SHOW_LOST_PULSE] && careSecondsLeft(scenario, now) <= 0)
        dispatch(stopRoscCountDown());
    });
  };
}

export function stopWatching(): void {
  stop?.();
  stop = looked = undefined;
}

function endCycleIfOver(now: Date): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const record = answerOf(scenario.answers, COMPRESSIONS);
    const {interval} = questionOf(scenario, COMPRESSIONS) ?? {};
    if (!interval || !record?.running || secondsLeft(record.startTime, interval, now) > 0) return;
    dispatch(compressionAlert());
    dispatch(storeAnswer(COMPRESSIONS, withoutDisplay(record)));
    if (leadsCode(getState())) dispatch(updateServer()); // a phone that only reads sends nothing
  };
}

function withoutDisplay({display: _display, ...record}: {display?: string}): object {
  return {...record, running: false};
}

const isDue = ({scenario}: StoreState, drug: Drug, now: Date): boolean =>
  drugGiven(scenario, drug).running && drugSecondsLeft(scenario, drug, now) <= 0;

/** Opens the screen for the next dose on the owner's phone. */
function doseDue(drug: Drug): Operation {
  return (dispatch, getState) => {
    const state = getState();
    if (!leadsCode(state)) return;
    dispatch(updateServer()); // older versions of the app go by the clock that they are sent
    const {answers, custom} = state.scenario;
    if (custom[ScenarioKeys.CHECK_PULSE] || !custom[DRUG_FLAGS[drug].shown]) return;
    if (state.socket.handoffInProcess) putOff = {event: state.scenario.patient_scenario_id, drug};
    else navigate(isAedAnalysing(answers) ? 'AedCB' : 'MainCompressionCB');
  };
}

/** Runs each second. Who still leads the code then is shown what is due. */
function showPutOff(): Operation {
  return (dispatch, getState) => {
    if (!putOff || isHandoffOnItsWay(getState())) return;
    const {event, drug} = putOff;
    putOff = undefined;
    if (getState().scenario.patient_scenario_id === event && isDue(getState(), drug, present()))
      dispatch(doseDue(drug));
  };
}

export function stopCycle(): Operation {
  return (dispatch, getState) => {
    const cycle = stoppedCycle(getState().scenario, present());
    if (!cycle) return;
    dispatch(storeAnswer(COMPRESSIONS, cycle));
    if (leadsCode(getState())) dispatch(compressionsStopped());
  };
}

function compressionsStopped(): Operation {
  return (dispatch, getState) =>
    dispatch(enter(COMPRESSIONS_STOPPED, [...stopsIn(getState().scenario.answers), utcText()]));
}

/** When compressions were last started, and when they were last stopped. */
const lastCycle = ({scenario: {answers}}: StoreState): string =>
  [answerOf(answers, COMPRESSIONS)?.startTime, stopsIn(answers).at(-1)?.time].join();

/** Runs when a cycle is over. The owner's team checks the pulse and changes places. */
export function compressionAlert(): Operation {
  return (dispatch, getState) => {
    const state = getState();
    if (!leadsCode(state)) return;
    // What counts is the state now, not when somebody presses "OK".
    const isDeviceAnalysing = isAnalysing(state.scenario.answers);
    const isEpinephrineEarly = earlyEpinephrineText() !== '';
    const next = isDeviceAnalysing ? 'RhythmAndShockCB' : 'MainCompressionCB';

    if (getCurrentScene() === 'DocumentView') navigate(next);
    dispatch(updateCustom(ScenarioKeys.STOP_COMPRESSIONS, true));
    const tasks = isDeviceAnalysing
      ? ' Check Pulse \n Analyze Rhythm \n Change Compressors'
      : 'Check Pulse \n Change Compressors';
    const buttons = [{text: 'OK', onPress: () => dispatch(acknowledged())}];
    // The previous owner may have stopped this cycle, or started the next one, before hearing of the handover.
    const isLast = (now: StoreState) => lastCycle(now) === lastCycle(state);
    askAboutEvent('Stop Compressions', tasks, buttons, isLast);

    function acknowledged(): Operation {
      return () => {
        if (isTotalTimeEnded(answerOf(getState().scenario.answers, TIME_PULSELESS))) return;
        if (!isDeviceAnalysing) dispatch(setPreChargeDefib(false));
        dispatch(setFlags(atCycleEnd(isDeviceAnalysing, isEpinephrineEarly)));
        dispatch(compressionsStopped()); // comes last, because it sends the event with its flags
        navigate(next);
      };
    }
  };
}

/** Both clocks follow from the answers: the time without a pulse, and the time of an unstable patient. */
export const [startTotalTimer, startRespArrestTotalTimer] = [watchClocks, watchClocks];

export function stopTotalTimer(): Operation {
  return (dispatch, getState) => {
    dispatch(enter(TIME_PULSELESS, endedPulselessTime(getState().scenario.answers, utcText())));
  };
}

export function stopRespArrestTotalTimer(time = utcText()): Operation {
  return (dispatch, getState) =>
    dispatch(enter(UNSTABLE_TIME, endedUnstableTime(getState().scenario.answers, time)));
}

/** Starts the countdown at the top of a code after ROSC. */
export function startRoscCountDown(): Operation {
  return (dispatch, getState) => {
    const isRunning = careSecondsLeft(getState().scenario, present()) > 0;
    dispatch(updateCustom(ScenarioKeys.ROSC_SHOW_LOST_PULSE, isRunning));
    dispatch(watchClocks());
  };
}

export const stopRoscCountDown = (): Operation => updateCustom(ScenarioKeys.ROSC_SHOW_LOST_PULSE, false);

/** Continues the clocks of a code. */
export function startCBTimers(silent = false): Operation {
  return (dispatch, getState) => {
    const state = getState();
    const isPulseless = pulselessSince(answerOf(state.scenario.answers, TIME_PULSELESS)) !== undefined;
    dispatch(modeOf(state.scenario) === CodeBlueModes.MODE_ROSC ? startRoscCountDown() : watchClocks());
    if (!silent && isPulseless && leadsCode(state)) dispatch(updateServer());
  };
}

/** Continues a cycle, or ends it if it has run out meanwhile. A stopped cycle stays stopped. */
export function checkCompressionTimerRestart(): Operation {
  return (dispatch, getState) => {
    const state = getState();
    const question = questionOf(state.scenario, COMPRESSIONS);
    const record = answerOf(state.scenario.answers, COMPRESSIONS);
    if (!question || !record) return;
    const lastStop = readTime(stopsIn(state.scenario.answers).at(-1)?.time);
    if (lastStop && lastStop > (readTime(record.startTime) ?? 0)) return;

    if (secondsLeft(record.startTime, question.interval, present()) > 0) {
      if (!record.running) return;
      dispatch(watchClocks());
      if (leadsCode(state)) dispatch(updateServer());
    } else if (modeOf(state.scenario) === CodeBlueModes.MODE_CB) {
      dispatch(compressionAlert());
      dispatch(storeAnswer(COMPRESSIONS, withoutDisplay(record)));
    }
  };
}

/** Restarts the timers for the event's current mode. There are none while the outcome is being asked. */
export function checkTimerRestart(): Operation {
  return (dispatch, getState) => {
    dispatch(startCBTimers(true));
    if (modeOf(getState().scenario) !== CodeBlueModes.MODE_CB) return;
    if (isTotalTimeEnded(answerOf(getState().scenario.answers, TIME_PULSELESS))) return;
    if (!isAedAnalysing(getState().scenario.answers)) dispatch(checkCompressionTimerRestart());
  };
}
