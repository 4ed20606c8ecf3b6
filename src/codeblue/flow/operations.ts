/** The modes of a code, from start to end, and what each change does to the timers. */
import {setBackButtonTarget, setCBQuickLaunched, setDisableActiveTab} from '@/core/app/setters';
import {leadsCode} from '@/core/codeHere';
import type {ShownEvent} from '@/core/live/messages';
import {setHandedOver} from '@/core/live/setters';
import {sendCompleteSocket, socketUnsubscribe} from '@/core/live/sharing';
import {getCurrentScene} from '@/core/navigation';
import {followClock} from '@/core/present';
import {dispatch, navigate} from '@/core/runtime';
import {UserSelectors} from '@/core/selectors';
import type {Operation} from '@/core/store';
import {utcMillisText, utcText} from '@/core/time';
import {palsWeightFlags, showsAvailableDevices} from '@/protocols';
import {Devices} from '@/scenariomodel/code/device';
import {afterLostPulse} from '@/scenariomodel/code/drugRules';
import {weightThatCounts} from '@/scenariomodel/code/weight';
import type {DocumentEntry} from '@/scenariomodel/document';
import {entryName, questionIdOf} from '@/scenariomodel/document/marks';
import {CodeBlueModes, Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {setPreChargeDefib, storeAnswer} from '@/scenariomodel/scenario/setters';
import {addComments, setFlags, updateCustom} from '@/scenariomodel/scenario/answering';
import {goingOn, isEndedElsewhere} from '@/scenariomodel/scenario/endedElsewhere';
import {isSame} from '@/scenariomodel/scenario/joining';
import {setPalsCB, setScenario} from '@/scenariomodel/scenario/load';
import {followDoseTable} from '@/scenariomodel/scenario/hospital';
import {merge} from '@/scenariomodel/scenario/merge';
import {hearOfEnd} from '@/scenariomodel/scenario/owner';
import {withProtocol} from '@/scenariomodel/scenario/protocol';
import {restartClocks} from '@/scenariomodel/scenario/refresh';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {Scenario} from '@/scenariomodel/types';
import {commentUnfinished} from '@/scenariomodel/unfinished';
import {answerOf, isTotalTimeEnded, questionOf} from '@/scenariomodel/utils';

import {enter} from '../answers';
import {clearNeurologicalData} from '../interventions/collector';
import {commitHeartRhythms} from '../interventions/entries';
import {
  checkTimerRestart,
  startRoscCountDown,
  stopCycle,
  stopRespArrestTotalTimer,
  stopRoscCountDown,
  stopTotalTimer,
  stopWatching,
  watchClocks,
} from '../timers/operations';
import {showMode, showRhythmCheck} from './presentScreen';

const {DEVICE, OUTCOME, PULSE} = Questions;
const {TIME_PULSELESS, UNSTABLE_TIME, LOST_PULSE, CARE_TIME} = Questions;
const {
  CB_MODE,
  CHECK_PULSE,
  ONLY_COMPRESSIONS,
  ROSC_INITIATED,
  ROSC_SHOW_LOST_PULSE,
  SHOW_AVAILABLE_DEVICES,
} = ScenarioKeys;
const {EVENT_DOC_DELETED_ENTRIES} = ScenarioKeys;

export const setMode = (mode: (typeof CodeBlueModes)[keyof typeof CodeBlueModes]) =>
  updateCustom(CB_MODE, mode);

/** Adds an entry to an answer that keeps a history. */
const enterNext =
  (id: number, entry: object): Operation =>
  (dispatch, getState) =>
    dispatch(enter(id, [...(answerOf(getState().scenario.answers, id)?.history ?? []), entry]));

export function beginAdult(): Operation {
  return (dispatch) => {
    dispatch(setPalsCB(false));
    dispatch(updateCustom(SHOW_AVAILABLE_DEVICES, true));
  };
}

/**
 * Starts a child's code. The devices are offered once the weight is known. It may be known already if somebody has
 * changed the kind of patient.
 */
export function beginPALS(): Operation {
  return (dispatch, getState) => {
    dispatch(followDoseTable());
    dispatch(setPalsCB(true));
    dispatch(updateCustom(SHOW_AVAILABLE_DEVICES, showsAvailableDevices(getState().scenario.answers)));
  };
}

export const PALSWeightAnswered = (): Operation => updateCustom(SHOW_AVAILABLE_DEVICES, true);

export function prematureStopCompressions(): Operation {
  return (dispatch, getState) => {
    dispatch(stopCycle());
    dispatch(updateCustom(CHECK_PULSE, true));
    const comment = {
      text: 'Compressions stopped prematurely',
      time: utcMillisText(),
      user: UserSelectors.getUserAnswerObject(getState()),
    };
    dispatch(addComments(comment));
    navigate('Interventions');
  };
}

export function stopCycleAndDoses(): Operation {
  return (dispatch) => {
    dispatch(stopCycle());
    dispatch(setPreChargeDefib(false));
  };
}

/** Stops the clocks of a code. The outcome, which is asked next, decides how it goes on. */
export function endCode(leads = true): Operation {
  return (dispatch, getState) => {
    const {answers, custom} = getState().scenario;
    dispatch(stopCycleAndDoses());
    // If the end is opened twice, the code still ends only once.
    if (!isTotalTimeEnded(answerOf(answers, TIME_PULSELESS))) dispatch(stopTotalTimer());
    dispatch(setBackButtonTarget(null));
    if (!answerOf(answers, PULSE)) dispatch(enter(UNSTABLE_TIME, null));
    if (custom[CB_MODE] === CodeBlueModes.MODE_RESP_ARREST && !answerOf(answers, UNSTABLE_TIME)?.end)
      dispatch(stopRespArrestTotalTimer());
    if (leads) navigate('EndCodeCB');
  };
}

export function startRosc(): Operation {
  return (dispatch) => {
    dispatch(
      setFlags({
        [ROSC_INITIATED]: false,
        [ROSC_SHOW_LOST_PULSE]: true,
        [CHECK_PULSE]: false,
        [CB_MODE]: CodeBlueModes.MODE_ROSC,
      }),
    );
    dispatch(enterNext(CARE_TIME, {answer: 'start', time: utcText()}));
    dispatch(startRoscCountDown());
    navigate('RoscCB');
  };
}

export function stopRosc(time = utcText()): Operation {
  return (dispatch, getState) => {
    if (!answerOf(getState().scenario.answers, CARE_TIME)) return;
    dispatch(enterNext(CARE_TIME, {answer: 'end', time}));
    dispatch(stopRoscCountDown());
  };
}

/**
 * Ticked rhythms are saved, and a text that is being typed becomes a comment. Anything else that wasn't saved is
 * dropped.
 */
export function saveCollected(): void {
  commitHeartRhythms();
  dispatch(commentUnfinished());
  clearNeurologicalData();
}

export function finalizeCode(endsCare = true, leads = true): Operation {
  return (dispatch) => {
    saveCollected();
    if (endsCare) dispatch(stopRosc());
    dispatch(setMode(CodeBlueModes.MODE_FINALIZED));
    dispatch(updateServer());
    dispatch(sendCompleteSocket());
    if (leads) navigate('EndCodeCB');
  };
}

/** Records a lost pulse. `time` is when "Lost Pulse" was pressed, before it was confirmed: all clocks go by it. */
export const answerLostPulse = (time: string): Operation => enterNext(LOST_PULSE, {answer: true, time});

/** Runs when an unstable patient loses the pulse. The time without a pulse starts. */
export function respArrestLostPulse(time?: string): Operation {
  return (dispatch) => {
    if (time) dispatch(answerLostPulse(time));
    dispatch(stopRespArrestTotalTimer(time));
    dispatch(setMode(CodeBlueModes.MODE_CB)); // set before the last answer, which sends it to the watchers
    dispatch(enter(TIME_PULSELESS, [{answer: 'start', time: time ?? utcText()}]));
    dispatch(watchClocks());
    navigate('MainCompressionCB');
  };
}

/** Runs when the pulse is lost again after ROSC. The code is resumed. */
export function roscLostPulse(time?: string): Operation {
  return (dispatch, getState) => {
    if (time) dispatch(answerLostPulse(time));
    dispatch(stopRosc(time));
    dispatch(enterNext(TIME_PULSELESS, {answer: 'start', time: time ?? utcText()}));
    dispatch(watchClocks());

    const device = answerOf(getState().scenario.answers, DEVICE);
    if (device) {
      const defibrillator = {answer: Devices.DEFIB, deviceTime: utcText(), analyze: null};
      dispatch(enter(DEVICE, {...defibrillator, history: [...(device.history ?? []), defibrillator]}));
    }
    dispatch(setMode(CodeBlueModes.MODE_CB));
    dispatch(setFlags(afterLostPulse));
    dispatch(enter(OUTCOME, {...answerOf(getState().scenario.answers, OUTCOME), answer: null}));
    navigate('MainCompressionCB');
  };
}

/** Runs when the user leaves the screens of the code, which goes on. A user who has only looked at it stops nothing. */
export function stopCodeBlue(leaveSocket = false): Operation {
  return (dispatch, getState) => {
    const {cbQuickLaunched, disableActiveTab} = getState().app;
    if (cbQuickLaunched) dispatch(setCBQuickLaunched(false));
    if (!disableActiveTab) dispatch(stopCycleAndDoses());
    stopWatching();
    if (leaveSocket) dispatch(socketUnsubscribe());
  };
}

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
    if (getCurrentScene() === 'MainCompressionCB') showRhythmCheck(scenario);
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
    // The code goes on here, whatever has ended it there. That may take several messages.
    const hasEnded = isEndedElsewhere(there, {...state, scenario: before});
    const entered = hasEnded ? goingOn(there, before) : there;
    const whole = merge(before, scenario, entered);
    dispatch(setHandedOver(entered));
    const isEnded = isEndedElsewhere(hasEnded ? there : whole, state);
    if (!isEnded && isSame(whole, scenario)) return;
    dispatch(isEnded ? hearOfEnd({...whole, status: event.status}, scenario, true) : setScenario(whole));
    if (!isEnded) dispatch(restartClocks());
    dispatch(updateServer());
    if (!isEnded && whole.custom[CB_MODE] !== scenario.custom[CB_MODE]) showMode(whole);
  };
}

/** Strikes out an entry. It stays readable in the document. */
export function handleDeleteEntry(row: DocumentEntry & {id: string | number}): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const question = questionOf(scenario, questionIdOf(row.id));
    const entry = question && entryName(question, row);
    const mark = {
      time: utcText(),
      user: UserSelectors.getUserAnswerObject(getState()),
      ...(entry && {entry}),
    };
    dispatch(setStrikeOuts({...scenario.answers[EVENT_DOC_DELETED_ENTRIES], [row.id]: mark}));
  };
}

function setStrikeOuts(marks: object): Operation {
  return (dispatch, getState) => {
    const weight = () => weightThatCounts(getState().scenario.answers);
    const before = weight();
    dispatch(storeAnswer(EVENT_DOC_DELETED_ENTRIES, marks));
    const {answer = '', estimatedWeight = false} = weight() ?? {};
    if (answer !== (before?.answer ?? '')) dispatch(setFlags(palsWeightFlags(answer, estimatedWeight)));
    dispatch(updateServer());
  };
}

export function handleRestoreEntry({id}: {id: string | number}): Operation {
  return (dispatch, getState) => {
    const marks = getState().scenario.answers[EVENT_DOC_DELETED_ENTRIES] ?? {};
    // Older versions struck out several rows together. The ids of these rows begin with the stored id.
    const marked = id in marks ? id : (Object.keys(marks).find((one) => `${id}`.startsWith(`${one}-`)) ?? id);
    const {[marked]: mark, ...others} = marks;
    if (mark) dispatch(setStrikeOuts(others));
  };
}
