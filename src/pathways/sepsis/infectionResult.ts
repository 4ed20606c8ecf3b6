/** What is asked once the infection was evaluated: the treatment counts from time zero, and begins with a lactate. */
import {FeatureNames} from '@/scenariomodel/constants';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {isAnswered, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {signsOf} from './screening';

const {LACTATE_ORDERED, LABS_UNAVAILABLE, LAC_LEVEL_UNAVAILABLE, STEP_MESSAGES} = ScenarioKeys;

export const hasNoInfection = (event: SepsisEvent): boolean => signsOf(event) === 'none';

const isLactate = ({name}: QuestionDefinition) => name === 'DrawSTATLactate';
/** A hospital's question may have no name. */
const isProvider = ({name}: QuestionDefinition) => String(name).includes('ProviderNotified');

/** One more name is offered as soon as there is one before it. */
const isProviderOffered = (event: SepsisEvent, question: QuestionDefinition): boolean =>
  question.firstOne || isAnswered(event, question) || isAnswered(event, {id: question.id - 1});

/** Of the second page, for an account with these features. */
export function asksAfterInfection(
  question: QuestionDefinition,
  event: SepsisEvent,
  features: readonly string[],
): boolean {
  if (hasNoInfection(event)) return false;
  if (isProvider(question))
    return features.includes(FeatureNames.PROVIDER_NOTIFIED) && isProviderOffered(event, question);
  if (question.type === 'checkBox' && event.custom[LABS_UNAVAILABLE]) return false;
  return !(isLactate(question) && event.custom[LACTATE_ORDERED]);
}

const isLactateSettled = (event: SepsisEvent): boolean =>
  [LACTATE_ORDERED, LABS_UNAVAILABLE, LAC_LEVEL_UNAVAILABLE].some((flag) => event.custom[flag]) ||
  pageOf(event, Steps.INFECTION, 1).some((question) => isLactate(question) && isAnswered(event, question));

export const isInfectionSettled = (event: SepsisEvent): boolean =>
  hasNoInfection(event) || (Boolean(timeZeroOf(event)) && isLactateSettled(event));

/** What still keeps the treatment waiting. */
export const isAwaited = ({name}: QuestionDefinition, event: SepsisEvent): boolean =>
  name === 'TimeZeroTimer' || (name === 'DrawSTATLactate' && !isLactateSettled(event));

/** An evaluation of the severity that was begun goes on. */
export const afterInfection = (event: SepsisEvent): 'EvaluateSevereSepsis' | 'SepsisSteps' => {
  const message = String(event.custom[STEP_MESSAGES]?.[Steps.SEVERITY] ?? '');
  return message.includes('PROGRESS') && !hasNoInfection(event) ? 'EvaluateSevereSepsis' : 'SepsisSteps';
};
