/*
 * Works out from an event's stored answers which outcomes, flags and ruled-out questions follow,
 * without dispatching anything. Each function takes the event and hands back its changes; an empty
 * object leaves what is stored as it is, whereas an outcome of null takes it back. They are listed
 * together at the end, with the score ahead of the findings, which look at the risk it yields.
 */
import {isFibrinolysisGiven} from '@/scenariomodel/fibrinolysis';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {answerOf} from '@/scenariomodel/utils';

import type {Decide} from '../decision';
import {isOverruled, isRiskWithoutFindings, NO_SYMPTOM} from './routing';
import {checkForOutcome, findingsOutcomes, heartScore, isOnsetOver12Hours, riskOf, SCORE} from './rules';

const {
  STEP_ONE_OUTCOME,
  STEP_THREE_OUTCOME,
  STEP_THREE_SECONDARY_OUTCOME,
  STEP_FOUR_OUTCOME,
  STEP_FOUR_SECONDARY_OUTCOME,
  STEP_FIVE_OUTCOME,
} = ScenarioKeys;

/** With a cardiac pain other symptoms are asked for than without it. */
const symptoms: Decide = ({steps, answers}) => {
  // Without an answer about the pain nothing is concluded. A yes clears the outcome of step one; a
  // no touches it once other symptoms are entered, so [7] gives 60 and [2] gives null.
  const pain = answerOf(answers, Questions.CARDIAC_CHEST_PAIN);
  if (!pain) return {};
  const unasked = pain.answer ? Questions.OTHER_SYMPTOMS : Questions.TYPICAL_SYMPTOMS;
  const others: number[] | undefined = answerOf(answers, Questions.OTHER_SYMPTOMS)?.selectedIndexes;
  const hasNone = !pain.answer && others?.includes(NO_SYMPTOM);
  return {
    ruledOut: steps[0]?.questions.filter(({id}) => id === unasked && answerOf(answers, id)),
    ...((pain.answer || others) && {
      outcomes: [[STEP_ONE_OUTCOME, hasNone ? Outcomes.HEART_ATTACK_NO_SYMPTOMS_ID : null]],
    }),
  };
};

/**
 * Free text alone is no score: it would otherwise count as 0 points and a low risk. With 4 points
 * the flag becomes 4 and the outcome 58.
 */
const score: Decide = ({steps, answers}) => {
  const questions = steps[SCORE]?.questions ?? [];
  if (!questions.some(({id, type}) => type !== 'FreeText' && answerOf(answers, id))) return {};
  const points = heartScore(questions, answers);
  return {flags: {heart_score: points}, outcomes: [[STEP_FIVE_OUTCOME, riskOf(points)]]};
};

/**
 * An unanswered question gives null as well, so a therapy outcome cannot outlive its answer.
 */
const drug: Decide = ({answers}) => ({
  outcomes: [
    [
      STEP_FOUR_SECONDARY_OUTCOME,
      answerOf(answers, Questions.FIBRINOLYSIS_STARTED)?.answer
        ? Outcomes.HEART_ATTACK_FIBRONLYTIC_THERAPY_INITIATED_ID
        : null,
    ],
  ],
});

/** The risk alone may have made a NON-STEMI of a patient without findings. */
const findings: Decide = (event) => {
  const {answers} = event;
  const isByRisk =
    isRiskWithoutFindings(event) &&
    checkForOutcome(STEP_THREE_OUTCOME, Outcomes.HEART_ATTACK_NON_STEMI_OUTCOME_ID, answers);
  // Nothing is handed back, so neither the NON-STEMI nor the choice of catheter is touched.
  if (isByRisk) return {};
  const isOver = isOnsetOver12Hours(event);
  // while nobody knows the onset, the decision for a catheter stays
  const isForCatheter = checkForOutcome(
    STEP_THREE_SECONDARY_OUTCOME,
    Outcomes.HEART_ATTACK_PCI_ONLY_ID,
    answers,
  );
  // An onset known to be under 12 hours is false and must win over a stored 52, hence ?? and not
  // ||. If it is unknown, 52 passes as true, and its absence as null, since false would claim a
  // known onset.
  return {outcomes: findingsOutcomes(answers, isOver ?? (isForCatheter || null))};
};

const candidate: Decide = (event) => {
  // This comes before the overruling: a drug that was given keeps its candidate outcome whatever
  // else was found.
  if (isFibrinolysisGiven(event))
    return {outcomes: [[STEP_FOUR_OUTCOME, Outcomes.HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID]]};
  // Withdraws but never appoints: that the criteria are met makes nobody a candidate here.
  return isOverruled(event) ? {outcomes: [[STEP_FOUR_OUTCOME, null]]} : {};
};

export const conclusionsOfHeartAttack: readonly Decide[] = [symptoms, score, drug, findings, candidate];
