import {listOf} from '@/questiontypes/operations/options';

import type {Stored} from '../answerForms';
import {unstableText} from '../code/clocks';
import {DocumentTexts} from '../constants';
import {Questions} from '../keys';
import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {answerOf} from '../utils';
import {ownMarks} from './marks';
import {periodsThatCount, type Code} from './phases';
import {sumText, timerPeriods} from './pulseless';
import {safeRows} from './sections';
import type {DocumentEntry} from './types';
import {EVER} from './window';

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
  return listOf(KEEPS_HISTORY.includes(record.type ?? '') ? record.history : record.answer).filter(Boolean)
    .length;
}

/** The count with what was given before the code. */
export const getPreDocAnswer = (count: unknown, record: EarlierRecord): number =>
  (Number(count) || 0) + (givenBefore(record) ?? 0);

/** Where a neonate needed no shock, the record counts one all the same. */
const shocksNotGiven = (shocks: Stored<'shockSequence'>): number =>
  listOf(shocks?.history).filter((shock) => String(shock?.value).includes('eonate')).length;

/** How many doses or shocks of an answer are struck out. A shock has steps before it, which are no shocks. */
const numberStruckOut = (question: QuestionDefinition | undefined, answers: ScenarioAnswers): number =>
  question
    ? safeRows(question, answers, {window: EVER}).filter(
        ({deleted, text}) =>
          deleted && (question.id !== Questions.SHOCKS || text === DocumentTexts.SHOCK_TEXT),
      ).length
    : 0;

function countText(question: QuestionDefinition, {steps, answers}: Code): string | null {
  const {id} = question;
  const earlierId = BEFORE_CODE[id]!;
  const [record, before] = [answerOf(answers, id), answerOf(answers, earlierId)];
  const earlier = steps.flatMap(({questions}) => questions).find((each) => each.id === earlierId);
  const counted = Number(record?.dosageCount ?? record?.answer) || 0;
  const notGiven = id === Questions.SHOCKS ? shocksNotGiven(answerOf(answers, id)) : 0;
  const total =
    getPreDocAnswer(Math.max(0, counted - notGiven - numberStruckOut(question, answers)), before) -
    numberStruckOut(earlier, answers);
  return total > 0 || givenBefore(before) === 0 ? String(total) : null;
}

function total(question: QuestionDefinition, code: Code): Partial<DocumentEntry> {
  const {answers, now} = code;
  const record = answerOf(answers, question.id);
  if (question.id in BEFORE_CODE) {
    return {text: question.totalDocText, answer: countText(question, code)};
  }
  if (question.id === Questions.UNSTABLE_TIME)
    return {text: question.totalDocText, answer: unstableText(code, now) ?? '0s'};
  if (question.id === Questions.TIME_PULSELESS && record && !record.history)
    return {text: question.totalDocText, answer: record.display};
  if (!record) return {text: question.text, answer: '0s'};
  const periods =
    question.id === Questions.TIME_PULSELESS ? periodsThatCount(code) : timerPeriods(record.history);
  return {text: question.text, answer: record.history ? sumText(periods, now) : ''};
}

export const totalRows = (code: Code): DocumentEntry[] =>
  PLACES.flatMap(([step, place]) => {
    const question = code.steps[step]?.questions[place];
    if (!question) return [];
    const id = `totals${question.id}`;
    return {id, ...total(question, code), ...ownMarks(code.answers, id)};
  });
