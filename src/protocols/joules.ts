/** The energies that a shock may be charged to. */
import {calcDosage} from './activeTable';
import {readWeight} from './dosage';
import type {Weight} from './types';

const ADULT_JOULES = [120, 200, 300, 360];
/** Of an adult, for calculations that don't depend on the weight. */
const ADULT_WEIGHT = 91;
const HIGHEST_JOULES = 360;
const HIGHEST_JOULES_PER_KG = 10;

export function getAdultJoules(): readonly (number | string)[] {
  const {calcResult} = calcDosage('301_adult', ADULT_WEIGHT);
  if (calcResult.length === 0) return ADULT_JOULES;
  return typeof calcResult === 'string' ? [calcResult] : calcResult;
}

export interface PALSJoules {
  /** 2 and 4 J/kg, the two that can be chosen at once. */
  choices: [number, number];
  /** The recommended range of an amount that is typed. */
  lowest: number;
  highest: number;
}

/**
 * What to offer for a child's shock, or nothing when the table has no such calculation. The table raises every
 * energy to a step of the defibrillator; the upper end must stay within 10 J/kg all the same.
 */
export function getPALSJoules(questionId: number, weight: Weight): PALSJoules | null {
  const {calcResult} = calcDosage(questionId, weight);
  if (typeof calcResult === 'string') return null;
  const [twoPerKg, fourPerKg, lowest, tenPerKg] = calcResult.map((text) => Math.round(Number(text)));
  if (![twoPerKg, fourPerKg, lowest, tenPerKg].every(Number.isFinite)) return null;
  const kilograms = readWeight(weight);
  const limit = kilograms > 0 ? Math.floor(kilograms * HIGHEST_JOULES_PER_KG) : HIGHEST_JOULES;
  return {
    choices: [twoPerKg!, fourPerKg!],
    lowest: lowest!,
    highest: Math.min(tenPerKg!, HIGHEST_JOULES, limit),
  };
}
