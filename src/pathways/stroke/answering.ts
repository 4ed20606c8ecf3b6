/** What the answers to a stroke's questions set off. Each operation takes the question and what was entered. */
import {notifyAllScenarioUsers} from '@/core/push/operations';
import {inRoom} from '@/core/push/texts';
import {navigate} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {
  answer,
  outcome,
  setFlags,
  setScenarioNotifications,
  updateCustom,
} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {startArrivalTimer, startNormalTimer, stopArrivalTimer, stopNormalTimer} from './operations';
import {
  afterOrder,
  criteriaToAskAgain,
  flagsOfAnswer,
  IN_PROGRESS,
  isOutdated,
  outdatedSymptoms,
  reopensDecision,
  WAITS_FOR_LAST_NORMAL,
  type Decision,
  type StrokeEvent,
} from './rules';

/**
 * A shared shape, so that a page can be given any of these operations to take its answers.
 */
type Answering = (question: QuestionDefinition, value: unknown) => Operation;

const {STEP_ONE_OUTCOME, STEP_FOUR_OUTCOME, TREATMENT_MESSAGE, TPA_ORDERED} = ScenarioKeys;

/**
 * Last normal time and arrival each steer a clock; any other symptom is merely stored. A time
 * arrives as a string, yes and no as booleans.
 */
export const answerSymptom: Answering = (question, value) => (dispatch, getState) => {
  const isTime = typeof value === 'string';
  // Read before the new answer is stored: a time counts only if the question had been answered
  // with yes before.
  const stored = answerOf(getState().scenario.answers, question.id);

  if (question.id === Questions.STROKE_ARRIVAL) {
    if (isTime) dispatch(startArrivalTimer(value));
    if (value === false) dispatch(stopArrivalTimer());
  }
  const isLastNormal = question.id === Questions.STROKE_LAST_NORMAL;
  if (isLastNormal && isTime && stored?.answer) {
    dispatch(outcome(STEP_ONE_OUTCOME, null));
    dispatch(startNormalTimer(value));
  }
  // Without a last normal time the patient is no candidate, and a clock still running from an
  // earlier entry has to stop.
  if (isLastNormal && value === false) {
    dispatch(outcome(STEP_ONE_OUTCOME, Outcomes.PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID));
    dispatch(stopNormalTimer());
  }
  dispatch(answer(question, value));
  // Comes after the answer is stored, because the operation is given no time and has to find it in
  // the state.
  if (isLastNormal && isTime) dispatch(setScenarioNotifications());
};

/**
 * An empty list is the entry that clears an answer.
 */
export const dropOtherSymptoms = (): Operation => (dispatch, getState) =>
  outdatedSymptoms(getState().scenario).forEach((question) => dispatch(answer(question, [])));

/** Of the pages that lead to the decision on the drug. */
export const answerForDecision: Answering = (question, value) => (dispatch, getState) => {
  // The event before the new answer. The next two lines compare it with what was entered, so they
  // must run before anything is dispatched.
  const {scenario} = getState();
  const isOpen = reopensDecision(question, value, scenario);
  const outdated = criteriaToAskAgain(question, value, scenario);
  dispatch(setFlags(flagsOfAnswer(question, value, scenario)));
  dispatch(answer(question, value));
  // Criteria to be asked again are cleared through this same operation, which then also sees to
  // the decision; hence the early return.
  if (outdated) return void dispatch(answerForDecision(outdated, []));
  // Reads the state afresh, as `scenario` above lacks the answer just stored. If the decision was
  // neither reopened nor outdated, it stands.
  if (!isOpen && !isOutdated(getState().scenario)) return;
  dispatch(updateCustom(TREATMENT_MESSAGE, IN_PROGRESS));
  dispatch(outcome(STEP_FOUR_OUTCOME, null));
};

/** Of the pages for patients who may get the drug. */
export const answerForCandidate: Answering = (question, value) => (dispatch, getState) => {
  if (question.name !== 'IVTPAOrdered') return void dispatch(answer(question, value));
  // Flag and answer both go in before `afterOrder` looks at the event. If it yields an outcome,
  // that is stored; otherwise the reminders are set again.
  dispatch(updateCustom(TPA_ORDERED, Boolean(value)));
  dispatch(answer(question, value));
  const decided = afterOrder(getState().scenario);
  dispatch(decided ? outcome(STEP_FOUR_OUTCOME, decided) : setScenarioNotifications());
};

/**
 * Turns a rule into an operation: `decide` only judges the event, and everything it asks for
 * happens here.
 */
export const carryOut =
  (decide: (event: StrokeEvent) => Decision): Operation =>
  (dispatch, getState) => {
    const {scenario} = getState();
    const decision = decide(scenario);
    if (decision.waits) dispatch(updateCustom(TREATMENT_MESSAGE, WAITS_FOR_LAST_NORMAL));
    // The outcome is stored only if it differs from the one before, so opening the page twice does
    // not write it twice.
    const before = answerOf(scenario.answers, STEP_FOUR_OUTCOME)?.id;
    if (decision.outcome && decision.outcome !== before)
      dispatch(outcome(STEP_FOUR_OUTCOME, decision.outcome));
    if (decision.tellsTeam) dispatch(alertTeam(scenario.room, scenario.patient_scenario_id));
    // Runs in every case, even when the decision changed nothing.
    navigate(decision.opens);
  };

function alertTeam(room: string, localId: string): Operation {
  const text = `Stroke patient is a tPA candidate${inRoom(room)}. Select to open event.`;
  return notifyAllScenarioUsers('Stroke TPA Candidate Identified', text, 'EVENT_ALERT', localId);
}
