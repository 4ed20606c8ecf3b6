/** What the rules of sepsis read of an event, and what they come to. */
import {Questions, ScenarioKeys, StepButtonState} from '@/scenariomodel/keys';
import type {OutcomeKey, QuestionDefinition, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import type {Decision} from '../decision';

export type SepsisEvent = Pick<Scenario, 'typeId' | 'steps' | 'answers' | 'custom'>;

/** The steps, by their place in the protocol. */
export const Steps = {SIRS: 0, INFECTION: 1, SEVERITY: 2, TREATMENT: 3} as const;

export const isAnswered = ({answers}: SepsisEvent, {id}: Pick<QuestionDefinition, 'id'>): boolean =>
  answerOf(answers, id) !== undefined;

export const isOnPage = (page: number, {pageIndex}: QuestionDefinition): boolean =>
  pageIndex === page || (Array.isArray(pageIndex) && pageIndex.includes(page));

export const pageOf = ({steps}: SepsisEvent, step: number, page: number): readonly QuestionDefinition[] =>
  (steps[step]?.questions ?? []).filter((question) => isOnPage(page, question));

export const outcomeOf = ({answers}: Pick<SepsisEvent, 'answers'>, key: OutcomeKey): number | undefined =>
  answerOf(answers, key)?.id;

/** The outcome of a step, written only when it is another one. */
export const changedOutcome = (
  event: SepsisEvent,
  key: OutcomeKey,
  outcomeId: number | null,
): NonNullable<Decision['outcomes']> =>
  (outcomeOf(event, key) ?? null) === outcomeId ? [] : [[key, outcomeId]];

export const timeZeroOf = ({answers}: SepsisEvent): string | undefined =>
  answerOf(answers, Questions.SEPSIS_TIME_ZERO)?.answer;

/** The bundles count from time zero, and begin with a lactate: without one of them they wait. */
export const isTreatmentLocked = ({custom}: SepsisEvent): boolean =>
  custom[ScenarioKeys.BUTTON_STATE]?.[Steps.TREATMENT] === StepButtonState.LOCKED;

/** Nobody can measure the lactate, and there is none. */
export const isWithoutLabs = (event: SepsisEvent): boolean =>
  Boolean(event.custom[ScenarioKeys.LABS_UNAVAILABLE] || event.custom[ScenarioKeys.LAC_LEVEL_UNAVAILABLE]) &&
  !pageOf(event, Steps.SEVERITY, 0).some(
    (question) => question.name === 'LactateSevere' && isAnswered(event, question),
  );
