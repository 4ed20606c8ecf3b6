/** The weight on which all doses of a child rest. */
import {listOf} from '@/questiontypes/operations/options';

import type {Stored, WeightEntry} from '../answerForms';
import {isMarkOf} from '../document/marks';
import {PALS_WEIGHT_QUESTION_NUMBER, ScenarioKeys} from '../keys';
import type {ScenarioAnswers} from '../types';
import {answerOf} from '../utils';

const QUESTION = {id: PALS_WEIGHT_QUESTION_NUMBER, type: 'weightAndType'};

/** The latest one that was not struck out; nothing where none is left. The record has them all. */
export function weightThatCounts(answers: ScenarioAnswers | null | undefined): Stored<'weightAndType'> {
  const record = answerOf(answers, PALS_WEIGHT_QUESTION_NUMBER);
  const marks = Object.entries(Object(answers?.[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES]));
  const entries = listOf<WeightEntry>(record?.history);
  if (!marks.length || !entries.length) return record;
  // the id of a row ends with the phase in which it stands
  const isStruckOut = (entry: WeightEntry, place: number) =>
    marks.some(
      ([id, mark]) => id.startsWith(`${QUESTION.id}-${place}-`) && isMarkOf(Object(mark), QUESTION, entry),
    );
  const left = entries.filter((entry, place) => !isStruckOut(entry, place));
  if (left.at(-1) === entries.at(-1)) return record;
  return left.length ? {...record!, ...left.at(-1)!} : undefined;
}
