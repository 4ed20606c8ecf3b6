import {setter, type Operation} from '@/core/store';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {outcome, updateCustom} from '@/scenariomodel/scenario/answering';
import type {OutcomeChange} from '@/scenariomodel/types';

import {mayRecord, show} from '../clocks';
import {tickHeartAttack} from './clocks';
import {
  catheterOutcome,
  findingsOutcomes,
  heartScore,
  isClearedByScore,
  isOnsetOver12Hours,
  riskOf,
  SCORE,
} from './rules';

export const startHeartAttackArrivalTimer = setter('START_HEART_ATTACK_ARRIVAL_TIMER');
export const stopHearAttackArrivalTimer = () => ({type: 'STOP_HEART_ATTACK_ARRIVAL_TIMER'}) as const;
export const startOnsetTimer = setter('START_HEART_ATTACK_ONSET_TIMER');
export const stopOnsetTimer = () => ({type: 'STOP_HEART_ATTACK_ONSET_TIMER'}) as const;

/** Once a second, while the patient bar is on display. */
export const heartAttackTick = (): Operation => (_, getState) => {
  const state = getState();
  const next = tickHeartAttack(state.heartAttackTimer, state.scenario, new Date(), mayRecord(state));
  show(next, state.heartAttackTimer, setter('HEART_ATTACK_TIMER_TICK'));
};

/** For an onset that nobody knows exactly. Until it is estimated, more than 12 hours are assumed. */
export const setOnsetGreaterThan12Hours =
  (isOver: boolean | null): Operation =>
  (dispatch, getState) => {
    dispatch({type: 'SET_ONSET_GREATER_THAN_12_HOURS', payload: isOver});
    if (isOver !== null) dispatch(record(catheterOutcome(getState().scenario.answers, isOver)));
  };

const record =
  (outcomes: readonly OutcomeChange[]): Operation =>
  (dispatch) =>
    outcomes.forEach(([key, outcomeId]) => dispatch(outcome(key, outcomeId)));

/** After an answer to a finding. The onset changes less. */
export const determineHeartAttackStepThreeOutcome = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  dispatch(record(findingsOutcomes(scenario.answers, isOnsetOver12Hours(scenario))));
};

/** After an answer on which the choice between catheter and clot-dissolving drug rests. */
export const determineCatheter = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  dispatch(record(catheterOutcome(scenario.answers, isOnsetOver12Hours(scenario))));
};

export const calculateHeartScore = (): Operation => (dispatch, getState) => {
  const {steps, answers} = getState().scenario;
  dispatch(updateCustom(ScenarioKeys.HEART_SCORE, heartScore(steps[SCORE]?.questions ?? [], answers)));
};

export const heartScoreOutcome = (): Operation => (dispatch, getState) => {
  dispatch(calculateHeartScore());
  const {custom, answers} = getState().scenario;
  const risk = riskOf(Number(custom[ScenarioKeys.HEART_SCORE]));
  dispatch(outcome(ScenarioKeys.STEP_FIVE_OUTCOME, risk));
  if (isClearedByScore(risk, answers)) dispatch(outcome(ScenarioKeys.STEP_THREE_OUTCOME, null));
};

/** Nothing takes this action; both pathways have one under this name. */
export const setLastNormalNoticeId = (noticeId: string) =>
  ({type: 'SET_HEART_ATTACK_ONSET_NOTICE_ID', payload: noticeId}) as const;
