/*
 * Builds the rows of totals for a code: doses and shocks given, and the time shown by its timers.
 * A fixed list of places picks the questions from the code's steps, each is worked out by the
 * first rule that fits it, and the marks kept under its "totals" id are added. Running times are
 * summed up to the code's `now`, so the rows hold for that moment only.
 */
import {unstableText} from '../code/clocks';
import {dosesGiven, shocksGiven} from '../code/doses';
import {DRUGS, Questions} from '../keys';
import type {QuestionDefinition} from '../types';
import {answerOf} from '../utils';
import {ownMarks} from './marks';
import {periodsThatCount, type Code} from './phases';
import {sumText, timerPeriods} from './pulseless';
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

/** How many doses or shocks the patient was given; nothing for a question that doesn't count them. */
function numberGiven(id: number, code: Code): number | undefined {
  if (id === Questions.SHOCKS) return shocksGiven(code).length;
  const drug = DRUGS.find((one) => one === id);
  return drug && dosesGiven(code, drug).length;
}

function total(question: QuestionDefinition, code: Code): Partial<DocumentEntry> {
  const {answers, now} = code;
  const record = answerOf(answers, question.id);
  const given = numberGiven(question.id, code);
  // Zero is a count too and must end here, with null as its answer; a truth test would send it on
  // to the timer rules below.
  if (given !== undefined) return {text: question.totalDocText, answer: given ? String(given) : null};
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
    // A step or place that this code doesn't have is passed over.
    const question = code.steps[step]?.questions[place];
    if (!question) return [];
    const id = `totals${question.id}`;
    return {id, ...total(question, code), ...ownMarks(code.answers, id)};
  });
