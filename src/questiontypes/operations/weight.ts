/** The patient's weight: entered in kilograms or pounds, kept as a text in kilograms. */
import {utcText} from '@/core/time';

import type {RecordOf} from '@/scenariomodel/answerForms';

import {recordOf, type Answer} from './answers';
import {listOf} from './options';
import {oneRow, yesNo} from './rows';

export type WeightUnit = 'Kg' | 'Lbs';

const KG_PER_POUND = 0.45359237;
const ML_PER_KG = 30;

const PLAIN_NUMBER = /^(\d+\.?\d*|\.\d+)$/;

/** The number in a typed weight, or nothing: "7-", "-70" and "0" are no weights. */
function weightIn(text: unknown): number | null {
  const trimmed = String(text ?? '').trim();
  return PLAIN_NUMBER.test(trimmed) ? Number(trimmed) || null : null;
}

/** What a typed text stands for, in kilograms. Nothing, or empty text, clears the weight. */
export function typedWeight(text: string, unit: WeightUnit): string | undefined {
  if (text === '') return '';
  const weight = weightIn(text);
  if (weight === null) return undefined;
  return unit === 'Kg' ? text : String(Math.round(weight * KG_PER_POUND));
}

/** A stored weight as the entry field shows it. */
export function shownWeight(kilograms: unknown, unit: WeightUnit): string {
  if (unit === 'Kg') return String(kilograms ?? '');
  const weight = weightIn(kilograms);
  return weight === null ? '' : String(Math.round(weight / KG_PER_POUND));
}

/** 30 ml for each kilogram, 0 without a weight. Rounded: 30 times 4.1 is 122.99999999999999 in floating point. */
export const bolusVolume = (kilograms: unknown): number =>
  Math.round(ML_PER_KG * (weightIn(kilograms) ?? 0) * 100) / 100;

/** The answer of the bolus question that follows the weight; empty text clears it. */
export const bolusText = (kilograms: unknown): string =>
  weightIn(kilograms) === null ? '' : `${bolusVolume(kilograms)} mls NS or LR bolus`;

/**
 * The weight of a child in a code. A value that brings its history is added to it, any other starts anew. What was left
 * of another patient's record, as an estimate, has served until now.
 */
export const answerPalsWeight: Answer<'weightAndType'> = (question, value, user) => {
  if (value == null) return null;
  const {answer, estimatedWeight, fromRecord} = value;
  const entry = {answer, estimatedWeight, time: utcText(), user, ...(fromRecord && {fromRecord})};
  const own = listOf(value.history).filter((other) => !(other?.fromRecord && other.estimatedWeight));
  return recordOf(question, {...entry, history: [...own, entry]});
};

export const palsWeightRow = oneRow((question, record: RecordOf<'weightAndType'>) => ({
  answer_id: [yesNo(record.answer)],
  userdata: record.answer || undefined,
  estimatedWeight: record.estimatedWeight,
}));
