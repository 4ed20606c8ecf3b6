/**
 * What the answers to the questions of sepsis set off. Several answers that come together are stored first, and ruled
 * once: nothing is decided by half of a new set of readings.
 */
import type {Operation} from '@/core/store';
import {isLater, readTime} from '@/core/time';
import {bolusText} from '@/questiontypes/operations';
import {NOT_MET, type EmrReading} from '@/questiontypes/operations/emr';
import {EmrPatientSelectors} from '@/scenariomodel/emr/selectors';
import {syncQuestion} from '@/scenariomodel/emr/sync';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {
  answerAll,
  setFlags,
  setScenarioNotifications,
  updateCustom,
  updateVital,
  type Entered,
} from '@/scenariomodel/scenario/answering';
import {tickedByHand} from '@/scenariomodel/sepsisOrders';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {decideShock, treatmentFlag} from './bundles';
import {
  carryOut,
  finish,
  reportSeverity,
  updateSixHourCompletion,
  updateThreeHourCompletion,
} from './deciding';
import {outcomeOf, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {setTimeZero, startSepsisArrivalTimer, stopSepsisArrivalTimer} from './operations';
import {
  afterOrder,
  criteriaOf,
  decideInfection,
  decideSirs,
  isSepsisRuledOut,
  readTimeZero,
  ruledOut,
  signsOf,
} from './screening';
import {
  decideSeverity,
  hasEarlierOutcomes,
  isSeverityKnown,
  isSeverityOpen,
  ruledOutSigns,
  severityFlags,
} from './severity';
import {takeBackWrongTap, withoutInfection, withoutSirs} from './wrongTap';

/** Answers to questions of one page, by hand or from the medical record. */
interface Given extends Entered {
  question: QuestionDefinition;
}
export type TakeAnswers = (given: readonly Given[]) => Operation<unknown>;

const cleared = (questions: readonly QuestionDefinition[]): Given[] =>
  questions.map((question) => ({question, value: false}));

/** Answers from the medical record for some questions; `force` also replaces what they rest on. */
export const fillFromRecord =
  (questions: readonly QuestionDefinition[], take: TakeAnswers, force = false): Operation =>
  (dispatch) => {
    const found: Given[] = [];
    questions.forEach((question) =>
      dispatch(
        syncQuestion(
          question,
          (_, value, time) => found.push({question, value, time, fromRecord: true}),
          force,
        ),
      ),
    );
    if (found.length) dispatch(take(found));
  };

/** Another reading was chosen for a question. */
export const chooseRecord =
  (question: QuestionDefinition, reading: EmrReading, take: TakeAnswers): Operation =>
  (dispatch) => {
    dispatch(updateVital(question.id, reading));
    dispatch(fillFromRecord([question], take, true));
  };

// The step on SIRS

export const handleSirsTestAnswer: TakeAnswers = (given) => (dispatch, getState) => {
  const {isPending} = criteriaOf(getState().scenario);
  for (const {question, value} of given) {
    if (question.name !== 'ArrivalTimer') continue;
    if (typeof value === 'string') dispatch(startSepsisArrivalTimer(value));
    if (value === false) dispatch(stopSepsisArrivalTimer());
  }
  dispatch(answerAll(given));
  dispatch(screenAgain());
  dispatch(finish());
  const isNormal = given.some(({question, value}) => question.name === 'WBCcount' && value === NOT_MET);
  dispatch(checkTimeZeroAutoStart(isPending && isNormal));
};

/**
 * "No SIRS" takes the outcomes of the later steps with it, and so their reminders. Where it was a wrong tap, what these
 * steps have stored decides again at once.
 */
const screenAgain = (): Operation => (dispatch, getState) => {
  const wasRuledOut = isSepsisRuledOut(getState().scenario);
  dispatch(carryOut(decideSirs));
  if (!wasRuledOut || isSepsisRuledOut(getState().scenario)) return;
  dispatch(takeBackWrongTap());
  dispatch(catchUpOnInfection());
  dispatch(catchUpOnSeverity());
};

/**
 * The clock counts from when the answers were first enough for SIRS, and stops when they no longer are. What is entered
 * later never moves it on: only a normal white-cell count that was pending and other vitals that were chosen do, until an
 * infection is found.
 */
export const checkTimeZeroAutoStart =
  (mayMoveOn = false): Operation =>
  (dispatch, getState) => {
    const state = getState();
    const {getLabs, getVitals} = EmrPatientSelectors;
    const time = readTimeZero(state.scenario, getVitals(state), getLabs(state));
    const isMoved = mayMoveOn && signsOf(state.scenario) !== 'some';
    if (time === null) return void dispatch(isMoved ? setTimeZero(null, {byHand: false}) : withoutSirs());
    const stored = readTime(timeZeroOf(state.scenario));
    if (time && (isMoved || !stored || time < stored)) dispatch(setTimeZero(time, {byHand: false}));
  };

/** What was ordered for a patient with SIRS. */
export const answerOrders: TakeAnswers = (given) => (dispatch, getState) => {
  const {scenario} = getState();
  const effects = given.map(({question, value}) => afterOrder(scenario, question, Boolean(value)));
  effects.forEach(({flags}) => dispatch(setFlags(flags)));
  dispatch(answerAll([...cleared(effects.flatMap((effect) => effect.ruledOut)), ...given]));
};

/** Answers temperature, heart rate and respiration rate by readings that were taken together. */
export const chooseVitals =
  (time: string): Operation =>
  (dispatch, getState) => {
    dispatch(updateCustom(ScenarioKeys.VITAL_SET_TIME, time));
    const criteria = pageOf(getState().scenario, Steps.SIRS, 0).filter(({vital}) => vital);
    dispatch(fillFromRecord(criteria, handleSirsTestAnswer, true));
    dispatch(checkTimeZeroAutoStart(true));
    dispatch(updateCustom(ScenarioKeys.VITAL_WARNING_MESSAGE, ''));
  };

// The step on the infection

const ruleInfection = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const isScreened = outcomeOf(scenario, ScenarioKeys.STEP_ONE_OUTCOME) !== undefined;
  const isWithoutSigns = signsOf(scenario) === 'none';
  if (!isWithoutSigns) dispatch(takeBackWrongTap());
  dispatch(isWithoutSigns && isScreened ? withoutInfection() : checkTimeZeroAutoStart());
  dispatch(carryOut(decideInfection));
  dispatch(catchUpOnSeverity());
  dispatch(finish());
  dispatch(reportSeverity(scenario));
};

export const answerInfection: TakeAnswers = (given) => (dispatch, getState) => {
  const {scenario} = getState();
  const others = given.flatMap(({question}) => ruledOut(scenario, question));
  dispatch(answerAll([...cleared(others), ...given]));
  dispatch(ruleInfection());
};

/** Signs that were entered before the first step was done are ruled when the page opens. */
export const catchUpOnInfection = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const signs = signsOf(scenario);
  if (!signs || outcomeOf(scenario, ScenarioKeys.STEP_ONE_OUTCOME) === undefined) return;
  if (signs === 'none') dispatch(withoutInfection());
  dispatch(carryOut(decideInfection));
};

export const answerInfectionResult: TakeAnswers = (given) => (dispatch) => {
  for (const {question, value} of given) {
    if (question.name === 'TimeZeroTimer') dispatch(setTimeZero(readTime(value), {byHand: true}));
    if (question.name === 'LacLevelUnavailable')
      dispatch(updateCustom(ScenarioKeys.LAC_LEVEL_UNAVAILABLE, Boolean(value)));
  }
  dispatch(answerAll(given.filter(({question}) => question.name !== 'TimeZeroTimer')));
};

// The step on severity

export const handleEvaluateSevSepAnser: TakeAnswers = (given) => (dispatch, getState) => {
  const {scenario} = getState();
  const others = given.flatMap(({question}) => ruledOutSigns(scenario, question));
  dispatch(answerAll([...cleared(others), ...given]));
  dispatch(carryOut(severityFlags));
  dispatch(reopenRepeat(given));
  dispatch(ruleSeverity());
};

/** Only a later sample than the first one shows what the treatment does: an earlier one of the record is no repeat. */
const reopenRepeat =
  (given: readonly Given[]): Operation =>
  (dispatch, getState) => {
    const {scenario} = getState();
    const first = given.find(({question, fromRecord}) => fromRecord && question.name === 'LactateSevere');
    const repeat = pageOf(scenario, Steps.TREATMENT, 1).find(
      ({id, type}) => type === 'triQuestionLac' && answerOf(scenario.answers, id)?.fromRecord,
    );
    if (!first || !repeat || isLater(answerOf(scenario.answers, repeat.id)?.time, first.time)) return;
    dispatch(updateVital(repeat.id, null));
    dispatch(handleSixHourAnswer([{question: repeat, value: null}]));
  };

const ruleSeverity = (): Operation => (dispatch, getState) => {
  dispatch(carryOut(decideSeverity));
  if (isSeverityOpen(getState().scenario)) return void dispatch(finish());
  dispatch(updateThreeHourCompletion());
  dispatch(updateSixHourCompletion());
};

/** Blood pressure and lactate may have been known before the infection was evaluated. */
export const catchUpOnSeverity = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const isDecided = outcomeOf(scenario, ScenarioKeys.STEP_THREE_OUTCOME) !== undefined;
  if (isDecided || isSepsisRuledOut(scenario)) return;
  if (isSeverityKnown(scenario) && hasEarlierOutcomes(scenario)) dispatch(ruleSeverity());
};

/** What is taken back on one page is so on the other, too. */
function withTwins(event: SepsisEvent, given: readonly Given[]): Given[] {
  const twins = given.flatMap(({question, value}) =>
    value === false ? tickedByHand(event, question).filter(({id}) => id !== question.id) : [],
  );
  return [...cleared(twins), ...given];
}

/** What every sepsis needs, whether it is severe or not. */
export const answerFirstTreatment: TakeAnswers = (given) => (dispatch, getState) => {
  for (const {question, value} of given)
    if (question.name === 'ObtainCultures')
      dispatch(updateCustom(ScenarioKeys.BLOOD_CULTURES_OBTAINED, Boolean(value)));
  dispatch(answerAll(withTwins(getState().scenario, given)));
  dispatch(setScenarioNotifications());
  dispatch(updateThreeHourCompletion());
};

// The treatment bundles

/** Stores answers with their flags. The question after the weight keeps the bolus, and when that was worked out. */
const answerTreatment: TakeAnswers = (given) => (dispatch, getState) => {
  const questions = getState().scenario.steps[Steps.TREATMENT]?.questions ?? [];
  const boluses = given.flatMap(({question, value, fromRecord}): Given[] => {
    const next = questions[questions.findIndex(({id}) => id === question.id) + 1];
    return question.type === 'freeTextNumber' && next
      ? [{question: next, value: bolusText(value), fromRecord}]
      : [];
  });
  for (const {question, value} of given) dispatch(setFlags(treatmentFlag(question, value)));
  dispatch(answerAll([...withTwins(getState().scenario, given), ...boluses]));
};

export const handleThreeHourAnswer: TakeAnswers = (given) => (dispatch) => {
  dispatch(answerTreatment(given));
  dispatch(updateThreeHourCompletion());
};

export const handleSixHourAnswer: TakeAnswers = (given) => (dispatch) => {
  dispatch(answerTreatment(given));
  dispatch(updateSixHourCompletion());
  dispatch(carryOut(decideShock));
};

/** Of the page for a septic shock. */
export const answerReassessment: TakeAnswers = (given) => (dispatch) => {
  dispatch(answerAll(given));
  dispatch(updateSixHourCompletion());
};
