/**
 * The timers of a code. None counts: every second its text is made anew from the stored start, so it is right after
 * a pause, and on every phone that follows. Only starts, ends and stops reach the server.
 */
import {askAboutEvent} from '@/core/eventQuestion';
import {setHandoffEnabled} from '@/core/live/setters';
import {getCurrentScene} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {readTime, utcText} from '@/core/time';
import {earlyEpinephrineText} from '@/protocols';
import {
  elapsedTimeText,
  NO_TIME,
  pulselessSince,
  remainingTimeText,
  secondsLeft,
} from '@/scenariomodel/code/clocks';
import {isAedAnalysing, isAnalysing} from '@/scenariomodel/code/device';
import {codeTimer, drugGiven} from '@/scenariomodel/code/doses';
import {atCycleEnd, isUnderDoseLimit} from '@/scenariomodel/code/drugRules';
import {
  CODE_TIMERS,
  CodeBlueModes,
  Questions,
  ScenarioKeys,
  type CodeTimer,
  type Drug,
} from '@/scenariomodel/keys';
import {updateCustom} from '@/scenariomodel/scenario/answering';
import {setPreChargeDefib, storeAnswer} from '@/scenariomodel/scenario/setters';
import {updateServer} from '@/scenariomodel/scenario/upload';
import {answerOf, isTotalTimeEnded} from '@/scenariomodel/utils';

import {enter, questionOf, runsCode, setFlags} from '../answers';
import {startTicker, stopTicker} from './tickers';

const {COMPRESSIONS, COMPRESSIONS_STOPPED, EPINEPHRINE, AMIODARONE} = Questions;
const {TIME_PULSELESS, UNSTABLE_TIME, CARE_TIME, CARE_COUNTDOWN} = Questions;

const modeOf = ({scenario}: StoreState) => scenario.custom[ScenarioKeys.CB_MODE];

/** (Re)starts the clock of a cycle or dose. A silent one sends nothing: the event was only opened. */
export function startMedTimer(id: CodeTimer, silent = false): Operation {
  return (dispatch, getState) => {
    dispatch(runMedTimer(id, silent));
    if (!silent && runsCode(getState())) dispatch(updateServer());
  };
}

/** The same for a cycle or dose that has just been entered, and is on its way to the server with that. */
export function runMedTimer(id: CodeTimer, silent = false): Operation {
  return (dispatch) => {
    dispatch(showTimeLeft(id, new Date()));
    startTicker(id, (now) => dispatch(timerTick(id, silent, now)));
  };
}

function isRunning({scenario}: StoreState, id: CodeTimer): boolean {
  const question = questionOf(scenario, id);
  const record = codeTimer(scenario.answers, id);
  return Boolean(question && record?.running && isUnderDoseLimit(question, record, scenario.answers));
}

/** False when there is none. */
function showTimeLeft(id: CodeTimer, now: Date): Operation<boolean> {
  return (dispatch, getState) => {
    if (!isRunning(getState(), id)) return false;
    const {scenario} = getState();
    const {interval} = questionOf(scenario, id)!;
    const {startTime} = codeTimer(scenario.answers, id)!;
    if (secondsLeft(startTime, interval, now) <= 0) return false;
    const display = remainingTimeText(startTime, interval, now);
    const record = answerOf(scenario.answers, id)!;
    if (display !== record.display) dispatch(storeAnswer(id, {...record, display}));
    return true;
  };
}

function timerTick(id: CodeTimer, silent: boolean, now: Date): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    if (!questionOf(scenario, id)) return;
    const record = answerOf(scenario.answers, id);
    if (!record) return stopTicker(id);
    if (dispatch(showTimeLeft(id, now))) return;

    const runs = isRunning(getState(), id);
    stopTicker(id);
    if (runs) dispatch(timerExpired(id));
    dispatch(storeAnswer(id, withoutDisplay(record)));
    if (!silent && runsCode(getState())) dispatch(updateServer());
  };
}

function withoutDisplay({display: _display, ...record}: {display?: string}): object {
  return {...record, running: false};
}

/** Brings the owner to the screen on which the next cycle or dose is given. */
function timerExpired(id: CodeTimer): Operation {
  return (dispatch, getState) => {
    const state = getState();
    if (!runsCode(state) || state.app.disableActiveTab) return;
    if (id === COMPRESSIONS) return dispatch(compressionAlert());
    const {answers, custom} = state.scenario;
    const isShown = custom[id === AMIODARONE ? ScenarioKeys.SHOW_AMIODARONE : ScenarioKeys.SHOW_EPINEPHRINE];
    if (custom[ScenarioKeys.CHECK_PULSE] || state.socket.handoffInProcess || !isShown) return;
    navigate(isAedAnalysing(answers) ? 'AedCB' : 'MainCompressionCB');
  };
}

export function stopMedTimer(id: CodeTimer): Operation {
  return (dispatch, getState) => {
    stopTicker(id);
    const record = answerOf(getState().scenario.answers, id);
    if (!record) return;
    dispatch(storeAnswer(id, {...record, running: false}));
    // `record` still says whether there was a cycle to stop
    if (id === COMPRESSIONS && record.running && runsCode(getState())) dispatch(compressionsStopped());
  };
}

function compressionsStopped(): Operation {
  return (dispatch, getState) => {
    const stops = answerOf(getState().scenario.answers, COMPRESSIONS_STOPPED)?.answer;
    dispatch(enter(COMPRESSIONS_STOPPED, [...(Array.isArray(stops) ? stops : []), utcText()]));
  };
}

/** A cycle is over: the owner's team checks the pulse and changes places. */
export function compressionAlert(): Operation {
  return (dispatch, getState) => {
    const state = getState();
    if (!runsCode(state) || modeOf(state) === CodeBlueModes.MODE_FINALIZED) return;
    // What holds now, not when somebody finds the time to press "OK".
    const isDeviceAnalysing = isAnalysing(state.scenario.answers);
    const isEpinephrineEarly = earlyEpinephrineText() !== '';
    const next = isDeviceAnalysing ? 'RhythmAndShockCB' : 'MainCompressionCB';

    if (getCurrentScene() === 'DocumentView') navigate(next);
    dispatch(updateCustom(ScenarioKeys.STOP_COMPRESSIONS, true));
    const tasks = isDeviceAnalysing
      ? ' Check Pulse \n Analyze Rhythm \n Change Compressors'
      : 'Check Pulse \n Change Compressors';
    askAboutEvent('Stop Compressions', tasks, [{text: 'OK', onPress: () => dispatch(acknowledged())}]);

    function acknowledged(): Operation {
      return () => {
        if (isTotalTimeEnded(answerOf(getState().scenario.answers, TIME_PULSELESS))) return;
        dispatch(compressionsStopped());
        if (isDeviceAnalysing) dispatch(setHandoffEnabled(false));
        else dispatch(setPreChargeDefib(false));
        dispatch(setFlags(atCycleEnd(isDeviceAnalysing, isEpinephrineEarly)));
        navigate(next);
      };
    }
  };
}

/** The clock of the present time without a pulse. */
export function startTotalTimer(): Operation {
  return (dispatch, getState) => {
    stopTicker(TIME_PULSELESS);
    const since = pulselessSince(answerOf(getState().scenario.answers, TIME_PULSELESS));
    if (!since) return;
    const show = (now: Date) =>
      dispatch(updateCustom(ScenarioKeys.TOTAL_TIME_DISPLAY, elapsedTimeText(since, now)));
    show(new Date());
    startTicker(TIME_PULSELESS, show);
  };
}

export function stopTotalTimer(): Operation {
  return (dispatch, getState) => {
    stopTicker(TIME_PULSELESS);
    const time = utcText();
    const record = answerOf(getState().scenario.answers, TIME_PULSELESS);
    const start = {answer: 'start', time: pulselessSince(record) ?? time};
    dispatch(enter(TIME_PULSELESS, [...(record?.history ?? [start]), {answer: 'end', time}]));
  };
}

export function startRespArrestTotalTimer(): Operation {
  return (dispatch, getState) => {
    const current = () => answerOf(getState().scenario.answers, UNSTABLE_TIME);
    stopTicker(UNSTABLE_TIME);
    if (!current()?.running) return;
    const show = (now: Date) => {
      const record = current();
      if (!record?.running) return stopTicker(UNSTABLE_TIME);
      const display = elapsedTimeText(record.startTime, now);
      if (display !== record.display) dispatch(storeAnswer(UNSTABLE_TIME, {...record, display}));
    };
    show(new Date());
    startTicker(UNSTABLE_TIME, show);
  };
}

export function stopRespArrestTotalTimer(): Operation {
  return (dispatch, getState) => {
    stopTicker(UNSTABLE_TIME);
    const end = utcText();
    const record = answerOf(getState().scenario.answers, UNSTABLE_TIME) ?? {
      startTime: end,
      display: '0m:00s',
    };
    dispatch(enter(UNSTABLE_TIME, {...record, running: false, end}));
  };
}

/** After a return of circulation a lost pulse takes the code up again, for as long as this runs. */
export function startRoscCountDown(): Operation {
  return (dispatch, getState) => {
    stopTicker(CARE_COUNTDOWN);
    const {scenario} = getState();
    const since = answerOf(scenario.answers, CARE_TIME)?.history?.at(-1)?.time;
    if (!readTime(since)) return;
    const countdown: number = questionOf(scenario, CARE_COUNTDOWN)?.countdown ?? 0;
    dispatch(updateCustom(ScenarioKeys.ROSC_SHOW_LOST_PULSE, true));
    const show = (now: Date) =>
      dispatch(updateCustom(ScenarioKeys.ROSC_COUNTDOWN_DISPLAY, remainingTimeText(since, countdown, now)));
    if (secondsLeft(since, countdown, new Date()) > 0) show(new Date());
    startTicker(CARE_COUNTDOWN, (now) => {
      if (secondsLeft(since, countdown, now) > 0) show(now);
      else dispatch(stopRoscCountDown());
    });
  };
}

export function stopRoscCountDown(): Operation {
  return (dispatch) => {
    stopTicker(CARE_COUNTDOWN);
    dispatch(
      setFlags({
        [ScenarioKeys.ROSC_COUNTDOWN_DISPLAY]: NO_TIME,
        [ScenarioKeys.ROSC_SHOW_LOST_PULSE]: false,
      }),
    );
  };
}

/** The clock of a patient who has a pulse: still, or again. */
function startPulseClock(): Operation {
  return (dispatch, getState) => {
    const mode = modeOf(getState());
    if (mode === CodeBlueModes.MODE_RESP_ARREST) dispatch(startRespArrestTotalTimer());
    if (mode === CodeBlueModes.MODE_ROSC) dispatch(startRoscCountDown());
  };
}

/** Restarts the timers of a code from their stored start times. */
export function startCBTimers(silent = false): Operation {
  return (dispatch, getState) => {
    if (!isTotalTimeEnded(answerOf(getState().scenario.answers, TIME_PULSELESS))) {
      for (const id of CODE_TIMERS) dispatch(startMedTimer(id, silent));
      dispatch(startTotalTimer());
    }
    dispatch(startPulseClock());
  };
}

/** Goes on with a record that is still within its time. */
function resume(id: CodeTimer): Operation {
  return (dispatch, getState) => {
    dispatch(storeAnswer(id, {...answerOf(getState().scenario.answers, id)!, running: true}));
    dispatch(startMedTimer(id));
  };
}

/** A dose timer that still has time left goes on. */
export function checkMedTimerRestart(id: Drug): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const question = questionOf(scenario, id);
    const record = drugGiven(scenario.answers, id);
    if (!question || !record || !isUnderDoseLimit(question, record, scenario.answers)) return;
    if (secondsLeft(record.startTime, question.interval, new Date()) > 0) dispatch(resume(id));
  };
}

/** After an entry was struck out or restored: another dose may be the latest now, or none. */
export function followDoses(): Operation {
  return (dispatch, getState) => {
    if (isTotalTimeEnded(answerOf(getState().scenario.answers, TIME_PULSELESS))) return;
    for (const drug of [EPINEPHRINE, AMIODARONE] as const) {
      if (dispatch(showTimeLeft(drug, new Date()))) continue;
      dispatch(stopMedTimer(drug));
      dispatch(checkMedTimerRestart(drug));
    }
  };
}

/** A cycle goes on, or ends if it ran out meanwhile. One that was stopped stays so. */
export function checkCompressionTimerRestart(): Operation {
  return (dispatch, getState) => {
    const state = getState();
    const question = questionOf(state.scenario, COMPRESSIONS);
    const record = answerOf(state.scenario.answers, COMPRESSIONS);
    if (!question || !record) return;
    const stops = answerOf(state.scenario.answers, COMPRESSIONS_STOPPED)?.answer;
    const lastStop = Array.isArray(stops) ? readTime(stops.at(-1)?.time) : null;
    if (lastStop && lastStop > (readTime(record.startTime) ?? 0)) return;

    if (secondsLeft(record.startTime, question.interval, new Date()) > 0) {
      if (record.running) dispatch(resume(COMPRESSIONS));
    } else if (modeOf(state) === CodeBlueModes.MODE_CB) {
      if (runsCode(state)) dispatch(compressionAlert());
      stopTicker(COMPRESSIONS);
      dispatch(storeAnswer(COMPRESSIONS, withoutDisplay(record)));
    }
  };
}

/** Restarts the timers that the open event's mode calls for. */
export function checkTimerRestart(): Operation {
  return (dispatch, getState) => {
    if (modeOf(getState()) !== CodeBlueModes.MODE_CB) return dispatch(startPulseClock());
    dispatch(startTotalTimer());
    if (!isAedAnalysing(getState().scenario.answers)) dispatch(checkCompressionTimerRestart());
    dispatch(checkMedTimerRestart(EPINEPHRINE));
    dispatch(checkMedTimerRestart(AMIODARONE));
  };
}
