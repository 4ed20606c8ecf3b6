/** What the answers to a heart attack's questions set off. Each operation takes the question and what was entered. */
import {navigate} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {showDialog} from '@/platform/dialogs';
import {isFibrinolysisGiven} from '@/scenariomodel/fibrinolysis';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {answer, outcome, setScenarioNotifications} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {
  determineCatheter,
  determineHeartAttackStepThreeOutcome,
  heartScoreOutcome,
  setOnsetGreaterThan12Hours,
  startHeartAttackArrivalTimer,
  startOnsetTimer,
  stopHearAttackArrivalTimer,
  stopOnsetTimer,
} from './operations';
import {isForFibrinolysis, isOverruled, isRiskWithoutFindings, NO_SYMPTOM, STABLE} from './routing';
import {checkForOutcome, withExclusive} from './rules';

type Answering = (question: QuestionDefinition, value: any) => Operation;

const {
  STEP_ONE_OUTCOME,
  STEP_THREE_OUTCOME,
  STEP_THREE_SECONDARY_OUTCOME,
  STEP_FOUR_OUTCOME,
  STEP_FOUR_SECONDARY_OUTCOME,
} = ScenarioKeys;
const {HEART_ATTACK_PCI_ONLY_ID: PCI_ONLY} = Outcomes;

/** Takes back the answers of the questions that follow another one. */
const clearNext =
  (step: number, {id}: QuestionDefinition, count: number): Operation =>
  (dispatch, getState) => {
    const questions = getState().scenario.steps[step]?.questions ?? [];
    const next = questions.findIndex((question) => question.id === id) + 1;
    questions.slice(next, next + count).forEach((question) => dispatch(answer(question, null)));
  };

/** What the answers set off before they are stored. */
const symptomEffects: Record<number, Answering> = {
  [Questions.CARDIAC_CHEST_PAIN]: (question, isThere) => (dispatch) => {
    dispatch(clearNext(0, question, 2));
    // nobody with this pain is without symptoms
    if (isThere) dispatch(outcome(STEP_ONE_OUTCOME, null));
  },
  [Questions.HEART_ATTACK_ARRIVAL]: (_question, value) => (dispatch) => {
    if (typeof value === 'string') dispatch(startHeartAttackArrivalTimer(value));
    if (value === false) dispatch(stopHearAttackArrivalTimer());
  },
  [Questions.HEART_ATTACK_ONSET]: (_question, value) => (dispatch) => {
    if (typeof value === 'string') dispatch(startOnsetTimer(value));
    else dispatch(stopOnsetTimer());
    if (typeof value === 'number') dispatch(setOnsetGreaterThan12Hours(value > 0));
  },
  [Questions.OTHER_SYMPTOMS]: (_question, value) =>
    outcome(STEP_ONE_OUTCOME, value.includes(NO_SYMPTOM) ? Outcomes.HEART_ATTACK_NO_SYMPTOMS_ID : null),
};

export const answerSymptom: Answering = (question, value) => (dispatch) => {
  const input = question.id === Questions.OTHER_SYMPTOMS ? withExclusive(NO_SYMPTOM, value) : value;
  const effect = symptomEffects[question.id];
  if (effect) dispatch(effect(question, input));
  dispatch(answer(question, input));
  if (typeof value === 'string' && question.id === Questions.HEART_ATTACK_ARRIVAL)
    dispatch(setScenarioNotifications());
};

export const answerOrder: Answering = (question, value) => (dispatch) => {
  if (question.id === Questions.LABS_AVAILABLE) dispatch(clearNext(1, question, 1));
  if (question.id === Questions.NITRO)
    showDialog(
      'Caution',
      'Caution: Do not administer nitro if patient is taking a vasodilator (Erectile dysfunction meds/Pulmonary Hypotension Meds).',
    );
  dispatch(answer(question, value));
};

/** Signs of instability decide on the orders, not on what kind of heart attack it is. */
export const answerFinding: Answering = (question, value) => (dispatch) => {
  if (question.id === Questions.INSTABILITY) return void dispatch(answerInstability(question, value));
  dispatch(answer(question, value));
  dispatch(determineHeartAttackStepThreeOutcome());
  dispatch(withdrawFibrinolysis());
};

export const answerInstability: Answering = (question, value) =>
  answer(question, withExclusive(STABLE, value));

/** Whether a catheter is in reach. */
export const answerReach: Answering = (question, isInReach) => (dispatch) => {
  dispatch(answer(question, isInReach));
  dispatch(determineCatheter());
  dispatch(withdrawFibrinolysis());
};

const withdrawFibrinolysis = (): Operation => (dispatch, getState) => {
  if (isOverruled(getState().scenario)) dispatch(outcome(STEP_FOUR_OUTCOME, null));
};

/** Once the drug was given, its page and outcome stay. */
export const decideOnFibrinolysis = (): Operation => (dispatch, getState) => {
  const state = getState();
  const isGiven = isFibrinolysisGiven(state.scenario);
  const isCandidate = isGiven || isForFibrinolysis(state);
  if (!isGiven || checkForOutcome(STEP_FOUR_OUTCOME, null, state.scenario.answers)) {
    const candidate = isCandidate ? Outcomes.HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID : null;
    dispatch(outcome(STEP_FOUR_OUTCOME, candidate));
    dispatch(outcome(STEP_THREE_SECONDARY_OUTCOME, isCandidate ? null : PCI_ONLY));
  }
  navigate(isCandidate ? 'HeartAttackFibrChecklist' : 'HeartAttackPCIOnly');
};

/**
 * Of the criteria for the clot-dissolving drug, and of its orders. Onset and catheter decide nothing once it was given;
 * they do so again when that turns out to be wrong.
 */
export const answerFibrinolysis: Answering = (question, value) => (dispatch) => {
  const isAboutDrug = question.id === Questions.FIBRINOLYSIS_STARTED;
  if (isAboutDrug)
    dispatch(
      outcome(
        STEP_FOUR_SECONDARY_OUTCOME,
        value ? Outcomes.HEART_ATTACK_FIBRONLYTIC_THERAPY_INITIATED_ID : null,
      ),
    );
  dispatch(answer(question, value));
  dispatch(determineCatheter());
  dispatch(withdrawFibrinolysis());
};

export const answerScore: Answering = (question, value) => (dispatch) => {
  dispatch(answer(question, value));
  dispatch(heartScoreOutcome());
};

/** A patient without findings, but at risk, is treated like one with a NON-STEMI. */
export const takeRiskOver = (): Operation => (dispatch, getState) => {
  if (isRiskWithoutFindings(getState().scenario))
    dispatch(outcome(STEP_THREE_OUTCOME, Outcomes.HEART_ATTACK_NON_STEMI_OUTCOME_ID));
  navigate('HeartAttackSteps');
};
