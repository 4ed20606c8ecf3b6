/** Questions that are answered from the medical record. `custom.vitals` stores which reading was chosen for each. */
import {readTime} from '@/core/time';
import type {RecordOf, Stored} from '@/scenariomodel/answerForms';
import type {AnswerRecord, QuestionDefinition, Scenario} from '@/scenariomodel/types';

import {optionAt} from './options';
import {oneRow, yesNo} from './rows';

/** A reading of the current patient. A blood pressure is written "120/80". */
export interface EmrVital {
  vitals_type_id: number;
  reading: string;
  read_at: string;
}

/** A laboratory order. Its value is empty until there is a result. */
export interface EmrLab {
  LabID: number | string;
  Value: string;
  LabDate: string;
  InternalAnalyteID?: number;
  InternalTypeID?: number;
}

export interface EmrMedOrder {
  InternalTypeID?: number;
  created_date: string;
  start_date?: string | null;
  administered: boolean;
  administered_on: string;
}

/** Any of them. Fields that it has not are missing. */
export type EmrReading = Partial<EmrVital & EmrLab & EmrMedOrder>;

type EmrOrder = EmrReading | null | undefined;

/** The colour of a question: unknown, worrying or fine. */
export type EmrMark = 'grey' | 'red' | 'green';

const PENDING_MARKS: EmrMark[] = ['red', 'grey', 'green'];

type EmrType =
  'booleanEMR' | 'booleanEMRCalc' | 'triQuestionPending' | 'triQuestionLac' | 'emrLab' | 'emrLabResult';

export function emrMark(question: QuestionDefinition, record: Stored<EmrType>): EmrMark {
  if (question.type === 'emrLabResult') return record ? 'red' : 'green';
  if (!record) return 'grey';
  if (question.type === 'triQuestionPending') return optionAt(PENDING_MARKS, record.answer) ?? 'grey';
  if (question.type === 'triQuestionLac') return record.answer === 0 ? 'green' : 'red';
  return record.answer ? 'red' : 'green';
}

/** Nothing lies between limits that are missing. */
export const strictlyBetween = (value: number, low = NaN, high = NaN): boolean => value > low && value < high;

/** Splits a reading such as "120/80". Without the second number there is no mean arterial pressure. */
export function bloodPressure(reading: unknown): {systolic: number | null; map: number | null} {
  const parts = String(reading ?? '').split('/');
  const [systolic, diastolic] = parts.map((part) => (part.trim() === '' ? NaN : Number(part)));
  if (systolic === undefined || !Number.isFinite(systolic)) return {systolic: null, map: null};
  if (diastolic === undefined || !Number.isFinite(diastolic)) return {systolic, map: null};
  return {systolic, map: Math.round((2 * diastolic + systolic) / 3)};
}

export function isHypotensive(question: QuestionDefinition, reading: unknown): boolean {
  const {systolic, map} = bloodPressure(reading);
  return (
    (systolic !== null && strictlyBetween(systolic, question.lowRange, question.highRange)) ||
    (map !== null && strictlyBetween(map, question.calcLow, question.calcHigh))
  );
}

export const isLabInBounds = (question: QuestionDefinition, value: unknown): boolean =>
  strictlyBetween(
    numberIn(value) ?? NaN,
    question.labLowRange || question.lowRange,
    question.labHighRange || question.highRange,
  );

/** Less than a laboratory reports. */
const A_BIT = 1e-6;

/**
 * "<10" and ">15.0" lie beyond what the laboratory measures: just below and just above the number. Text that is no
 * number, such as "refused", is shown and answers nothing.
 */
export function numberIn(text: unknown): number | null {
  const [, beyond, digits = ''] = /^([<>]?)=?(.*)$/.exec(String(text ?? '').replace(/\s/g, '')) ?? [];
  const value = digits === '' ? NaN : Number(digits);
  if (!Number.isFinite(value)) return null;
  if (!beyond) return value;
  return beyond === '<' ? value - A_BIT : value + A_BIT;
}

/** Of the white-cell count. */
export const [MET, PENDING, NOT_MET] = [0, 1, 2];

/** What the record answers. Without a time it means "pending" or "not found". */
export interface Report {
  value: unknown;
  time?: string;
}

/** What a reading or a result answers; an order that it was given. */
export function reportOf(question: QuestionDefinition, given: EmrReading): Report | undefined {
  const {name, type, vital, lab, lowRange, highRange} = question;
  if (!vital && !lab) return {value: true, time: emrTime(given)};
  const time = vital ? given.read_at : given.LabDate;
  if (name === 'HypotensionSevere') {
    const isReadable = bloodPressure(given.reading).systolic !== null;
    return isReadable ? {value: isHypotensive(question, given.reading), time} : undefined;
  }
  const number = numberIn(vital ? given.reading : given.Value);
  if (number === null) return undefined;
  if (type === 'triQuestionLac') return {value: number < 2 ? 0 : number < 4 ? 1 : 2, time};
  if (type === 'triQuestionPending') return {value: isLabInBounds(question, number) ? NOT_MET : MET, time};
  if (name === 'Temperature')
    return {value: !strictlyBetween(Math.round(number * 10) / 10, lowRange, highRange), time};
  return {
    value: vital ? strictlyBetween(number, lowRange, highRange) : isLabInBounds(question, number),
    time,
  };
}

type Answer = (Partial<AnswerRecord> & {answer?: unknown}) | null | undefined;

/**
 * What the medical record means for the answer that a question has. A reading answers what nothing has answered, and
 * replaces an answer, whoever gave it, only if it is newer and worse. It dates and documents an answer only if it says
 * the same; otherwise it just stands beside it on the screen.
 */
export function meaningOf(
  {type}: Pick<QuestionDefinition, 'type'>,
  report: Report | undefined,
  record: Answer,
): 'answers' | 'says the same' | 'stands beside' {
  if (!report) return 'stands beside';
  if (!record) return 'answers';
  if (report.value === record.answer) return 'says the same';
  const isCounting = type === 'triQuestionPending';
  if (isCounting && record.answer === PENDING) return 'answers';
  const [read, pressed] = [readTime(report.time), readTime(record.time)];
  const isNewer = read && pressed && read > pressed;
  const isWorse = isCounting ? report.value === MET : Number(report.value) > Number(record.answer);
  return isNewer && isWorse ? 'answers' : 'stands beside';
}

/** The reading that an answer rests on. */
export function readingFor(
  question: QuestionDefinition,
  record: Answer,
  chosen: EmrOrder,
): EmrReading | undefined {
  const isSame = chosen && meaningOf(question, reportOf(question, chosen), record) === 'says the same';
  return isSame ? chosen : undefined;
}

/** The record system's time for "not given yet". */
const NOT_GIVEN = '0001-01-01T00:00:00Z';

/** The time that counts for an order, a result or a medication. */
export function emrTime(emrRecord: EmrOrder): string | undefined {
  const {administered_on: given, created_date: created, LabDate: resulted} = emrRecord ?? {};
  return (given == null ? resulted : given > NOT_GIVEN ? given : created) || undefined;
}

export interface OrderStatus {
  text: 'Not Ordered' | 'Ordered' | 'Resulted' | 'Initiated';
  mark: EmrMark | 'ordered';
  time?: string;
}

const MUST_BE_ORDERED = ['BloodCulturesTreatment', 'ObtainCultures'];

/** The state of an order. A missing medication or blood culture is marked in red, other missing orders are not. */
export function orderStatus(question: QuestionDefinition, emrRecord: EmrOrder): OrderStatus {
  if (!emrRecord) {
    const isMissed = !!question.med || MUST_BE_ORDERED.includes(question.name);
    return {text: 'Not Ordered', mark: isMissed ? 'red' : 'grey'};
  }
  const time = emrTime(emrRecord) ?? emrRecord.created_date;
  if (question.med ? !emrRecord.administered : !emrRecord.Value)
    return {text: 'Ordered', mark: 'ordered', time};
  return {text: question.med ? 'Initiated' : 'Resulted', mark: 'green', time};
}

/** The positions 0, 1 and 2 mean yes, pending and no. The server's codes for these are 1, 3 and 2. */
const THREE_WAY_CODES = [1, 3, 2];

export const threeWayRow = oneRow((question, record: RecordOf<'triQuestion'>) => {
  const code = optionAt(THREE_WAY_CODES, record.answer);
  return code ? {answer_id: [code]} : null;
});

const chosenFor = (question: QuestionDefinition, scenario?: Scenario) =>
  scenario?.custom?.vitals?.[question.id];

export const lactateRow = oneRow((question, record: RecordOf<'triQuestionLac'>, scenario) => {
  const code = optionAt(THREE_WAY_CODES, record.answer);
  const result = readingFor(question, record, chosenFor(question, scenario));
  return code ? {answer_id: [code], userdata: result?.LabDate || record.time} : null;
});

export const orderRow = oneRow((question, record: RecordOf<'emrLab'>, scenario) => ({
  answer_id: [yesNo(record.answer)],
  userdata: emrTime(chosenFor(question, scenario)) ?? record.time,
}));

const ELEVATED_ONLY = '*Optional - Initial was not elevated';

/** The line below a lactate question. A second measurement is optional if the first value was low. */
export function lactateDescription(question: QuestionDefinition, custom: Scenario['custom']): string {
  const description = question.description ?? '';
  const isOptional =
    question.name === 'RemeasureLactateShockTreatment' && !custom.highLactate && !custom.veryHighLactate;
  if (!isOptional) return description;
  return description ? `${ELEVATED_ONLY} - ${description}` : ELEVATED_ONLY;
}

/** Sorts readings for a table, newest first. */
export const newestFirst = <Reading>(
  readings: readonly Reading[],
  timeOf: (reading: Reading) => unknown,
): Reading[] =>
  [...readings].sort((a, b) => (readTime(timeOf(b))?.getTime() ?? 0) - (readTime(timeOf(a))?.getTime() ?? 0));
