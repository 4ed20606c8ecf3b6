/** The entry of a child's weight: what was typed, and the flags that follow from it. */
import type {ScenarioCustom} from '@/scenariomodel/types';

import {determinePatientTapeColor} from './activeTable';
import {readWeight} from './dosage';
import type {Weight} from './types';

/** One number, in kilograms: "1 25" must not become 1 kg, nor "12lb" 12 kg. */
const ONE_NUMBER = /^\s*\d*[.,]?\d*\s*(kg)?\s*$/i;

/** A higher number is a newborn's weight in grams. Read as kilograms, it would give a thousandfold dose. */
const HEAVIEST_KG = 250;

/** The typed weight as it is stored, such as "12.5". Undefined if it is 0 or less, or too much for a person. */
export function enteredPALSWeight(typed: string): string | null {
  const kilograms = readWeight(typed);
  return kilograms > 0 && kilograms <= HEAVIEST_KG && ONE_NUMBER.test(typed) ? String(kilograms) : null;
}

/** Why a typed weight isn't taken, or nothing. */
export function weightFault(typed: string): string {
  if (enteredPALSWeight(typed)) return '';
  return readWeight(typed) > HEAVIEST_KG
    ? `Enter a weight up to ${HEAVIEST_KG} kg`
    : 'Enter a weight above 0 kg';
}

/** Flags to store, in this order, whenever a child's weight is entered or corrected. */
export function palsWeightFlags(weight: Weight, estimated: boolean): ScenarioCustom {
  const band = determinePatientTapeColor(weight);
  return {
    PALS_TAPE_COLOR: [band.band_color, band.color_name ?? ''],
    PALS_WEIGHT_ESTIMATED: estimated,
    PALS_WEIGHT_RANGE: band.weight_range ?? '',
  };
}
