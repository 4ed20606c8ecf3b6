/** Which questions the pages of severity and treatment ask of this patient. */
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {getsBolus, isLateShock, wasShock} from './bundles';
import {isAnswered, isOnPage, isWithoutLabs, type SepsisEvent} from './event';

export type Asks = (question: QuestionDefinition, event: SepsisEvent) => boolean;

const isShown = ({type}: QuestionDefinition) => type !== 'FreeText' && type !== 'calculatedNumber';

/** Lactate isn't asked for where nobody can measure it. */
export const asksForSeverity: Asks = (question, event) =>
  isOnPage(0, question) && isShown(question) && !(question.name === 'LactateSevere' && isWithoutLabs(event));

export const isWeight = ({type}: QuestionDefinition): boolean => type === 'freeTextNumber';
/** The bolus, with the weight that it is worked out from. */
const isBolus = (question: QuestionDefinition) => isWeight(question) || question.name === 'FluidInitiated';

export const asksInThreeHours: Asks = (question, event) => {
  if (!isOnPage(0, question) || !isShown(question)) return false;
  if (isBolus(question)) return getsBolus(event);
  return question.name !== 'IVFluidsInitiated' || !getsBolus(event);
};

/** Drugs that support the blood pressure. */
export const isVasopressor = (question: QuestionDefinition): boolean =>
  ['checkBox', 'emrLab'].includes(question.type) && !isBolus(question);

export const asksInSixHours: Asks = (question, event) => {
  if (!isOnPage(1, question) || !isShown(question)) return false;
  if (question.type === 'booleanWithModal') return wasShock(event);
  if (isBolus(question)) return isLateShock(event);
  if (!isVasopressor(question) || isAnswered(event, question)) return true;
  return Boolean(event.custom[ScenarioKeys.PERSISTENT_HYPOTENSTION]);
};

/** What a pressure that stays low calls for stands right below the question about it. */
const SIX_HOUR_ORDER = ['booleanWithModal', 'boolean', 'freeTextNumber', 'checkBox', 'emrLab'];
export const placeInSixHours = ({type}: QuestionDefinition): number =>
  SIX_HOUR_ORDER.includes(type) ? SIX_HOUR_ORDER.indexOf(type) : SIX_HOUR_ORDER.length;
