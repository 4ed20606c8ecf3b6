/*
 * Looks through an event's answers for its current outcome, and gives null if no step has one.
 */
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {OutcomeRecord, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

/**
 * The first hit wins: with steps one and three answered, step three counts.
 */
const LATEST_FIRST = [
  ScenarioKeys.STEP_FOUR_OUTCOME,
  ScenarioKeys.STEP_THREE_OUTCOME,
  ScenarioKeys.STEP_TWO_OUTCOME,
  ScenarioKeys.STEP_ONE_OUTCOME,
];

/** The outcome of the latest step that has one. */
export const getScenarioOutcome = ({answers}: Pick<Scenario, 'answers'>): OutcomeRecord | null =>
  LATEST_FIRST.map((key) => answerOf(answers, key)).find(Boolean) ?? null;
