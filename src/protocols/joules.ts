/** The energies that a shock may be charged to. */
import {calcDosage} from './activeTable';
import {joulesOf, type PALSJoules} from './dosage';
import type {Weight} from './types';

const ADULT_JOULES = [120, 200, 300, 360];
/** Of an adult, for calculations that don't depend on the weight. */
export const ADULT_WEIGHT = 91;

export function getAdultJoules(): readonly (number | string)[] {
  const {calcResult} = calcDosage('301_adult', ADULT_WEIGHT);
  if (calcResult.length === 0) return ADULT_JOULES;
  return typeof calcResult === 'string' ? [calcResult] : calcResult;
}

/** What to offer for a child's shock, or nothing when the table has no such calculation. */
export const getPALSJoules = (questionId: number, weight: Weight): PALSJoules | null =>
  joulesOf(calcDosage(questionId, weight), weight);
