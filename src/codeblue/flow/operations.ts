/** The modes of a code, from start to end, and what each change does to the timers. */
import {setBackButtonTarget, setCBQuickLaunched} from '@/core/app/setters';
import {sendCompleteSocket, socketUnsubscribe} from '@/core/live/sharing';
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
import {setPalsCB} from '@/scenariomodel/scenario/load';
import {followDoseTable} from '@/scenariomodel/scenario/hospital';
import {updateServer} from '@/scenariomodel/scenario/upload';
import {commentUnfinished} from '@/scenariomodel/unfinished';
import {answerOf, isTotalTimeEnded, questionOf} from '@/scenariomodel/utils';

import {enter, enterNext} from '../answers';
import {clearNeurologicalData} from '../interventions/collector';
import {commitHeartRhythms} from '../interventions/entries';
import {
  startRoscCountDown,
  stopCycle,
  stopRespArrestTotalTimer,
  stopRoscCountDown,
  stopTotalTimer,
  stopWatching,
  watchClocks,
} from '../timers/operations';

const {DEVICE, OUTCOME, PULSE} = Questions;
const {TIME_PULSELESS, UNSTABLE_TIME, LOST_PULSE, CARE_TIME} = Questions;
const {CB_MODE, CHECK_PULSE, ROSC_INITIATED, ROSC_SHOW_LOST_PULSE, SHOW_AVAILABLE_DEVICES} = ScenarioKeys;
const {EVENT_DOC_DELETED_ENTRIES} = ScenarioKeys;

export const setMode = (mode: (typeof CodeBlueModes)[keyof typeof CodeBlueModes]) =>
  updateCustom(CB_MODE, mode);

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
export function respArrestLostPulse(time = utcText()): Operation {
  return (dispatch) => {
    dispatch(answerLostPulse(time));
    dispatch(stopRespArrestTotalTimer(time));
    dispatch(setMode(CodeBlueModes.MODE_CB)); // set before the last answer, which sends it to the watchers
    dispatch(enter(TIME_PULSELESS, [{answer: 'start', time}]));
    dispatch(watchClocks());
    navigate('MainCompressionCB');
  };
}

/** Runs when the pulse is lost again after ROSC. The code is resumed. */
export function roscLostPulse(time = utcText()): Operation {
  return (dispatch, getState) => {
    dispatch(answerLostPulse(time));
    dispatch(stopRosc(time));
    dispatch(enterNext(TIME_PULSELESS, {answer: 'start', time}));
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
