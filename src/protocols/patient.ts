/** What the answers of an open code say about its patient, and the account's features about the patients it treats. */
import {weightThatCounts} from '@/scenariomodel/code/weight';
import {FeatureNames} from '@/scenariomodel/constants';
import {PALS_QUESTION_NUMBER} from '@/scenariomodel/keys';
import type {ScenarioAnswers} from '@/scenariomodel/types';

import {readWeight} from './dosage';

type Answers = ScenarioAnswers | null | undefined;

const patientType = (answers: Answers) => answers?.[PALS_QUESTION_NUMBER];

/** True in a pediatric code, and only there. */
export const isPALSCB = (answers: Answers): boolean => patientType(answers)?.answer === true;

export const isPALSAnswered = (answers: Answers): boolean => patientType(answers) != null;

export function getPALSWeightOrNull(answers: Answers): string | null {
  const weight = weightThatCounts(answers)?.answer;
  return typeof weight === 'string' && weight !== '' ? weight : null;
}

/** The weight as it was entered, 0 without one. To dose by it, take `getDosingWeight`. */
export const getPALSWeight = (answers: Answers): string | 0 => getPALSWeightOrNull(answers) ?? 0;

/**
 * The kilograms to dose a child by, or 0. Whoever is not known to be a child is treated as an adult, whatever weight
 * is left from a pediatric start.
 */
export const getDosingWeight = (answers: Answers): number =>
  isPALSCB(answers) ? readWeight(getPALSWeight(answers)) || 0 : 0;

/** The flag SHOW_AVAILABLE_DEVICES of a pediatric code: devices are offered once the weight is known. */
export const showsAvailableDevices = (answers: Answers): boolean => readWeight(getPALSWeight(answers)) > 0;

export const isAdultOnlyMode = (featureAccess?: readonly string[] | null): boolean =>
  !featureAccess?.includes(FeatureNames.FEATURE_PALS_AND_ADULT);

/** No account treats children alone. */
export const isPALSOnlyMode = (_featureAccess?: readonly string[] | null): boolean => false;
