/**
 * What a press in a running code does besides storing an answer. Screens pass on what the question views report. If a
 * press opens another screen, that happens here too.
 */
import {askAboutEvent} from '@/core/eventQuestion';
import {askToEndCode} from '@/frame/askToEndCode';
import {getCurrentScene} from '@/core/navigation';
import {present} from '@/core/present';
import {dispatch, navigate} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import type {DialogButton} from '@/platform/dialogs';
import {isPALSCB, palsWeightFlags} from '@/protocols';
import type {BesidesShock, ShockAnswer} from '@/questiontypes/operations';
import type {InputOf} from '@/scenariomodel/answerForms';
import {AppConstants} from '@/scenariomodel/constants';
import {drugSecondsLeft, timerSecondsLeft} from '@/scenariomodel/code/clocks';
import {Devices} from '@/scenariomodel/code/device';
import {drugGiven} from '@/scenariomodel/code/doses';
import {
  afterAedCount,
  afterRhythm,
  afterShockStep,
  atCycleStart,
  atDose,
  isShockable,
  unlocked,
} from '@/scenariomodel/code/drugRules';
import {
  CodeBlueModes,
  CodeEnds,
  DRUG_FLAGS,
  PALS_QUESTION_NUMBER,
  PALS_WEIGHT_QUESTION_NUMBER,
  Questions,
  Rhythms,
  ScenarioKeys,
  type CodeTimer,
  type Drug,
} from '@/scenariomodel/keys';
import {answersThatStand, withStruckOut} from '@/scenariomodel/document/standing';
import {setFlags, updateCustom} from '@/scenariomodel/scenario/answering';
import {setPreChargeDefib} from '@/scenariomodel/scenario/setters';
import {endOfCode} from '@/scenariomodel/outcomes';
import {answerOf, questionOf} from '@/scenariomodel/utils';

import {enter, enterNext, isPatientTypeChosen} from '../answers';
import {goOnToStaff} from '../flow/afterCode';
import {beginAdult, beginPALS, finalizeCode, PALSWeightAnswered, startRosc} from '../flow/operations';
import {stopCycle, watchClocks} from '../timers/operations';

const {BREATHING, PULSE, TIME_PULSELESS, UNSTABLE_TIME, COMPRESSIONS, DEVICE} = Questions;
const {RHYTHM, SHOCKS, OUTCOME, CARE_BEGUN} = Questions;
const {CB_MODE, CHECK_PULSE, DEVICE_SELECTED, DISABLE_CHARGE_DEFIB, NEONATE_SHOCK_COUNT} = ScenarioKeys;
const {EVENT_DOC_DELETED_ENTRIES} = ScenarioKeys;
const {PALS_REANSWER_PALS_QUESTION, ROSC_INITIATED, SHOW_AVAILABLE_DEVICES} = ScenarioKeys;

// The start

function choosePatientType(isChild: boolean): Operation {
  return (dispatch) => {
    dispatch(updateCustom(PALS_REANSWER_PALS_QUESTION, false));
    dispatch(isChild ? beginPALS() : beginAdult());
    // comes last, because it sends the event with its protocol and flags
    dispatch(enter(PALS_QUESTION_NUMBER, isChild));
    navigate('DiagnosticScreenCB');
  };
}

export const chooseAdult = () => choosePatientType(false);
export const choosePediatric = () => choosePatientType(true);

/** Goes on without asking: the choice was made, or the account has none. */
export function openAssessment(): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    if (!isPatientTypeChosen(scenario)) return dispatch(chooseAdult());
    dispatch(isPALSCB(scenario.answers) ? beginPALS() : beginAdult());
    navigate('DiagnosticScreenCB');
  };
}

/** Runs for "Continue" under a child's weight. Earlier weights stay readable. */
export function enterWeight(value: InputOf<'weightAndType'>): Operation {
  return (dispatch, getState) => {
    const history = answerOf(getState().scenario.answers, PALS_WEIGHT_QUESTION_NUMBER)?.history;
    dispatch(setFlags(palsWeightFlags(value.answer, Boolean(value.estimatedWeight))));
    dispatch(PALSWeightAnswered());
    // comes last, because it sends the event with its flags
    dispatch(enter(PALS_WEIGHT_QUESTION_NUMBER, {...value, history}));
  };
}

const BREATHES = 2;

/** Stores whether the patient breathes well. A patient who doesn't is unstable from now on. */
export function answerBreathing(position: number): Operation {
  return (dispatch) => {
    dispatch(enter(BREATHING, position));
    if (position !== BREATHES) dispatch(enter(UNSTABLE_TIME, true));
  };
}

/**
 * Stores the answer on the pulse. For an adult it is yes or no. For a child it is 0, 1 or 2, because the pulse may be
 * too slow.
 */
export function answerPulse(value: boolean | number): Operation {
  return (dispatch) => {
    dispatch(enter(PULSE, value));
    if (value !== true && value !== 1) return dispatch(beginArrest());
    dispatch(updateCustom(CB_MODE, CodeBlueModes.MODE_RESP_ARREST)); // the next answer sends this to the watchers
    dispatch(enter(UNSTABLE_TIME, {startTime: utcText(), running: true}));
    dispatch(watchClocks());
    navigate('RespArrestCB');
  };
}

/** Runs when there is no pulse. Compressions may already be under way. */
export function beginArrest(isCprInProgress = false): Operation {
  return (dispatch) => {
    dispatch(enter(TIME_PULSELESS, [{answer: 'start', time: utcText()}]));
    dispatch(watchClocks());
    dispatch(updateCustom(CB_MODE, CodeBlueModes.MODE_CB));
    if (isCprInProgress) dispatch(enter(COMPRESSIONS, [true]));
    dispatch(enter(UNSTABLE_TIME, null));
    navigate('MainCompressionCB');
  };
}

// Cycles and doses

/** Starts the next cycle or dose. */
function startNext(id: CodeTimer): Operation {
  return (dispatch, getState) => {
    dispatch(enter(id, answerOf(getState().scenario.answers, id)?.history ?? []));
    dispatch(watchClocks());
  };
}

/** The second press of a double tap does nothing, because a cycle is running by then. */
export function startCycle(): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const question = questionOf(scenario, COMPRESSIONS);
    const cycle = answerOf(scenario.answers, COMPRESSIONS);
    if (!question || timerSecondsLeft(question, cycle, present()) > 0) return;
    dispatch(setFlags(atCycleStart(scenario)));
    dispatch(setPreChargeDefib(false));
    dispatch(startNext(COMPRESSIONS));
  };
}

/**
 * Gives a dose, unless the time of the last one still runs or the patient has had all. If the drug is locked, the first
 * press only says why. Unlocking it doesn't give a dose yet.
 */
export function pressDrug(drug: Drug): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    if (!scenario.custom[DRUG_FLAGS[drug].locked]) {
      if (!drugGiven(scenario, drug).next || drugSecondsLeft(scenario, drug, present()) > 0) return;
      dispatch(setFlags(atDose(drug, scenario)));
      return dispatch(startNext(drug));
    }
    const unlock = () => dispatch(setFlags(unlocked(drug)));
    askAboutEvent('Warning', questionOf(scenario, drug)?.unlockMessage, [{text: 'Ok', onPress: unlock}]);
  };
}

// Device, rhythm and shocks

/** Runs for "Analyze Now". `report` is the new answer of the question on the device. */
export function analyzeNow(report: InputOf<'selectDevice'>): Operation {
  return (dispatch) => {
    dispatch(stopCycle());
    const isAed = report.answer === Devices.AED;
    if (!isAed) dispatch(updateCustom(CHECK_PULSE, true));
    dispatch(setFlags({[SHOW_AVAILABLE_DEVICES]: false, [DEVICE_SELECTED]: true}));
    dispatch(enter(DEVICE, report));
    navigate(isAed ? 'AedCB' : 'RhythmAndShockCB');
  };
}

/** Runs when a defibrillator replaces the AED. */
export function defibArrived(): Operation {
  return (dispatch, getState) => {
    dispatch(updateCustom(CHECK_PULSE, true));
    const history = answerOf(getState().scenario.answers, DEVICE)?.history;
    const now = utcText();
    const defibrillator = {answer: Devices.DEFIB, deviceTime: now, analyze: now};
    if (history) dispatch(enter(DEVICE, {...defibrillator, history: [...history, defibrillator]}));
    navigate('RhythmAndShockCB');
  };
}

/** Stores the rhythm; `report` is the new answer. Tells whether the shock follows on the same screen. */
export function chooseRhythm(report: InputOf<'heartRhythm'>): Operation<boolean> {
  return (dispatch, getState) => {
    // a double tap: the team is already back at compressions
    if (getCurrentScene() !== 'RhythmAndShockCB') return false;
    const {scenario} = getState();
    const rhythm = report.history.at(-1)?.value ?? Rhythms.HAS_PULSE;
    dispatch(setFlags(afterRhythm(rhythm, scenario)));
    if (rhythm === Rhythms.HAS_PULSE) {
      askToEndCode('End this Resuscitation', () => dispatch(endBy(report)));
      return false;
    }
    dispatch(enter(RHYTHM, report));
    if (isShockable(rhythm)) return true;
    navigate('MainCompressionCB');
    return false;
  };
}

function endBy(report: InputOf<'heartRhythm'>): Operation {
  return (dispatch) => {
    dispatch(enter(RHYTHM, report));
    navigate('EndCodeCB');
  };
}

/**
 * Stores one step of the shock. After the shock, the team returns to compressions. Until then the defibrillator stays
 * charged, also if the rhythm is corrected.
 */
export function takeShockStep(report: ShockAnswer, besides: BesidesShock = {}): Operation {
  return (dispatch, getState) => {
    if (getCurrentScene() !== 'RhythmAndShockCB') return; // a double tap, as above
    const {scenario} = getState();
    const {answers, custom} = scenario;
    dispatch(setFlags(afterShockStep({...scenario, answers: {...answers, [SHOCKS]: report}})));
    const last = report.history.at(-1);
    const isDelivered = last?.text === questionOf(scenario, SHOCKS)?.options?.at(-1)?.text;
    if (besides.charged) dispatch(updateCustom(DISABLE_CHARGE_DEFIB, true));
    if (besides.charged || isDelivered) dispatch(setPreChargeDefib(!isDelivered));
    if (besides.neonate) dispatch(updateCustom(NEONATE_SHOCK_COUNT, (custom[NEONATE_SHOCK_COUNT] ?? 0) + 1));
    dispatch(enter(SHOCKS, report)); // comes last, because it sends the event with its flags
    if (isDelivered || last?.value === AppConstants.SHOCK_NOT_INDICATED_NEONATE_TEXT)
      navigate('MainCompressionCB');
  };
}

/** Counts a shock of the AED, or takes one back. */
export function countAedShock(shown: ShockAnswer): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const question = questionOf(scenario, SHOCKS);
    const report: ShockAnswer = question ? withStruckOut(question, shown, scenario) : shown;
    // the marks of what is struck out still name the places before this press
    const answers = {...answersThatStand(scenario), [SHOCKS]: shown, [EVENT_DOC_DELETED_ENTRIES]: undefined};
    dispatch(setFlags(afterAedCount({...scenario, answers})));
    dispatch(enter(SHOCKS, report));
  };
}

// The end

/**
 * Stores the outcome at this `position`. A second tap changes nothing. Before a patient is declared dead, the app asks,
 * and records the time of the first press.
 */
function enterOutcome(position: number, goOn: () => void): Operation {
  return (dispatch, getState) => {
    const isAsked = ({scenario}: StoreState) => endOfCode(scenario.answers) === undefined;
    if (!isAsked(getState())) return;
    const time = utcText();
    const store = () => {
      const history = answerOf(getState().scenario.answers, OUTCOME)?.history ?? [];
      dispatch(enter(OUTCOME, {answer: position, history: [...history, {answer: position, time}]}));
      goOn();
    };
    if (position !== CodeEnds.DECEASED) return store();
    const buttons: DialogButton[] = [
      {text: 'CANCEL', style: 'cancel'},
      {text: 'Confirm', style: 'destructive', onPress: store},
    ];
    askAboutEvent('Patient Deceased', 'Are you sure this patient is deceased?', buttons, isAsked);
  };
}

/**
 * Stores the outcome of a running code. Care for a patient with a pulse starts at once, even if nobody is signed in.
 */
export const chooseOutcome = (position: number): Operation =>
  enterOutcome(position, () => {
    if (position === CodeEnds.RESUSCITATED) return dispatch(startRosc());
    dispatch(finalizeCode(false, false));
    goOnToStaff();
  });

/** Stores the outcome of a code that is already over. This starts neither care nor a clock. */
export const recordOutcome = (position: number): Operation => enterOutcome(position, goOnToStaff);

/** Starts the care after ROSC, once each time that the pulse comes back. */
export function initiateCare(): Operation {
  return (dispatch, getState) => {
    if (getState().scenario.custom[ROSC_INITIATED]) return;
    dispatch(updateCustom(ROSC_INITIATED, true));
    dispatch(enterNext(CARE_BEGUN, {answer: true, time: utcText()}));
  };
}
