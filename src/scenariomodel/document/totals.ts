import {listOf} from '@/questiontypes/operations/options';

import type {Stored} from '../answerForms';
import {Questions} from '../keys';
import type {ProtocolStep, QuestionDefinition, ScenarioAnswers} from '../types';
import {answerOf} from '../utils';
import {ownMarks} from './marks';
import {pulselessPeriods, sumText, timerPeriods} from './pulseless';
import type {DocumentEntry} from './types';

/** The questions with a total, by step and place in the step. */
const PLACES = [
  [0, 3],
  [1, 1],
  [1, 2],
  [2, 1],
  [5, 0],
  [6, 0],
] as const;

/** What was given before the code was documented, by the question of the code that it counts for. */
const BEFORE_CODE: Readonly<Record<number, number>> = {
  [Questions.EPINEPHRINE]: Questions.EARLIER_EPINEPHRINE,
  [Questions.AMIODARONE]: Questions.EARLIER_AMIODARONE,
  [Questions.SHOCKS]: Questions.EARLIER_SHOCKS,
};

const KEEPS_HISTORY = [
  'preCodeFreeTextDosage',
  'preCodePALSShock',
  'radioShockSequence',
  'radioMultiChoice',
  'radioBoolean',
];

type EarlierRecord = {type?: string; answer?: unknown; history?: unknown} | null | undefined;

/** Doses or shocks that were documented afterwards; nothing when the question has no answer. */
function givenBefore(record: EarlierRecord): number | undefined {
  if (record?.answer == null) return undefined;
  return listOf(KEEPS_HISTORY.includes(record.type ?? '') ? record.history : record.answer).length;
}

/** The count with what was given before the code. */
export const getPreDocAnswer = (count: unknown, record: EarlierRecord): number =>
  (Number(count) || 0) + (givenBefore(record) ?? 0);

/** Where a neonate needed no shock, the record counts one all the same. */
const shocksNotGiven = (shocks: Stored<'shockSequence'>): number =>
  listOf(shocks?.history).filter(({value}) => String(value).includes('eonate')).length;

function countText(
  id: number,
  record: {answer?: unknown; dosageCount?: unknown} | undefined,
  answers: ScenarioAnswers,
): string | null {
  const before = answerOf(answers, BEFORE_CODE[id]!);
  const counted = Number(record?.dosageCount ?? record?.answer) || 0;
  const notGiven = id === Questions.SHOCKS ? shocksNotGiven(answerOf(answers, id)) : 0;
  const total = getPreDocAnswer(Math.max(0, counted - notGiven), before);
  return total > 0 || givenBefore(before) !== undefined ? String(total) : null;
}

function total(question: QuestionDefinition, answers: ScenarioAnswers, now: Date): Partial<DocumentEntry> {
  const record = answerOf(answers, question.id);
  if (question.id in BEFORE_CODE) {
    return {text: question.totalDocText, answer: countText(question.id, record, answers)};
  }
  if (
    question.id === Questions.UNSTABLE_TIME ||
    (question.id === Questions.TIME_PULSELESS && record && !record.history)
  ) {
    return {text: question.totalDocText, answer: record ? record.display : '0s'};
  }
  if (!record) return {text: question.text, answer: '0s'};
  const periods =
    question.id === Questions.TIME_PULSELESS ? pulselessPeriods(answers) : timerPeriods(record.history);
  return {text: question.text, answer: record.history ? sumText(periods, now) : ''};
}

export const totalRows = (
  steps: readonly ProtocolStep[],
  answers: ScenarioAnswers,
  now: Date,
): DocumentEntry[] =>
  PLACES.flatMap(([step, place]) => {
    const question = steps[step]?.questions[place];
    if (!question) return [];
    const id = `totals${question.id}`;
    return {id, ...total(question, answers, now), ...ownMarks(answers, id)};
  });
