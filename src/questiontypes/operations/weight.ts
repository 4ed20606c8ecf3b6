/** The patient's weight. It is entered in kilograms or pounds, and stored as a text in kilograms. */
import {utcText} from '@/core/time';

import type {RecordOf} from '@/scenariomodel/answerForms';
import {weightThatCounts} from '@/scenariomodel/code/weight';

import {recordOf, type Answer} from './answers';
import {listOf} from './options';
import {oneRow, yesNo, type Transform} from './rows';
import {typedAmount} from './typedNumbers';

export type WeightUnit = 'Kg' | 'Lbs';

const KG_PER_POUND = 0.45359237;
const ML_PER_KG = 30;

/** The number in a weight. Gives 0 for "7-", "-70" or none. */
const weightIn = (text: unknown): number => typedAmount(String(text ?? '')) || 0;

/** Converts a typed weight to kilograms. Gives undefined for a text that is no weight. Like '', that clears it. */
export function typedWeight(text: string, unit: WeightUnit): string | undefined {
  if (text === '') return '';
  const weight = weightIn(text);
  const kilograms = unit === 'Kg' ? weight : Math.round(weight * KG_PER_POUND);
  return kilograms ? String(kilograms) : undefined;
}

/** Converts a stored weight for the entry field. */
export function shownWeight(kilograms: unknown, unit: WeightUnit): string {
  if (unit === 'Kg') return String(kilograms ?? '');
  const weight = weightIn(kilograms);
  return weight ? String(Math.round(weight / KG_PER_POUND)) : '';
}

/**
 * 30 ml for each kilogram, or 0 without a weight. The result is rounded, because 30 times 4.1 is 122.99999999999999 in
 * floating point.
 */
export const bolusVolume = (kilograms: unknown): number =>
  Math.round(ML_PER_KG * weightIn(kilograms) * 100) / 100;

/** The answer to the bolus question, calculated from the weight. An empty text clears it. */
export const bolusText = (kilograms: unknown): string =>
  weightIn(kilograms) ? `${bolusVolume(kilograms)} mls NS or LR bolus` : '';

/**
 * A child's weight in a code. A value with its history is added to that history, and any other value starts a new one.
 * An estimate from another patient's record counts only until a weight is entered.
 */
export const answerPalsWeight: Answer<'weightAndType'> = (question, value, user) => {
  if (value == null) return null;
  const {answer, estimatedWeight, fromRecord} = value;
  const entry = {answer, estimatedWeight, time: utcText(), user, ...(fromRecord && {fromRecord})};
  const own = listOf(value.history).filter((other) => !(other?.fromRecord && other.estimatedWeight));
  return recordOf(question, {...entry, history: [...own, entry]});
};

const weightRow = oneRow((question, record: RecordOf<'weightAndType'>) => ({
  answer_id: [yesNo(record.answer)],
  userdata: record.answer || undefined,
  estimatedWeight: record.estimatedWeight,
}));

/** The weight that the doses rest on. One that was struck out is sent only if there is no other. */
export const palsWeightRow: Transform<'weightAndType'> = (question, record, scenario) =>
  weightRow(question, record && {...record, ...weightThatCounts(scenario?.answers)});
