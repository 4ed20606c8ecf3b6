/** Answers the questions of a page from the patient's record. */
import type {Operation} from '@/core/store';

import {setFlags, updateVital} from '../scenario/answering';
import type {QuestionDefinition} from '../types';
import {fillingOf} from './filling';

/** Takes an answer from the record: the place of the question on its page, the answer, and its time in the record. */
type TakeAnswer = (index: number, value: any, time?: string) => unknown;

/**
 * Fills one question. Whoever shows it gets the answer, and decides what follows from it; that happens before this
 * returns.
 */
export function syncQuestion(
  question: QuestionDefinition,
  takeAnswer: TakeAnswer,
  force = false,
  index = 0,
): Operation {
  return (dispatch, getState) => {
    const {flags, link, report} = fillingOf(getState(), question, force);
    if (flags) dispatch(setFlags(flags));
    if (link !== undefined) dispatch(updateVital(question.id, link));
    if (report) takeAnswer(index, report.value, report.time);
  };
}

export function syncPage(
  questions: readonly QuestionDefinition[],
  takeAnswer: TakeAnswer = () => undefined,
  force = false,
): Operation {
  return (dispatch) =>
    questions.forEach((question, index) => dispatch(syncQuestion({...question}, takeAnswer, force, index)));
}
