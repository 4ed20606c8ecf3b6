/** The doses that count. One that was struck out was never given: the next follows from the others. */
import {weakMapMemoize} from 'reselect';

import {readTime} from '@/core/time';

import type {DoseEntry, Stored} from '../answerForms';
import {isStruckOut} from '../document/marks';
import {Questions, ScenarioKeys, type CodeTimer, type Drug} from '../keys';
import type {ScenarioAnswers, StrikeOuts} from '../types';
import {answerOf} from '../utils';

const {EVENT_DOC_DELETED_ENTRIES} = ScenarioKeys;

/** Screens compare the list by identity, every second. */
const notStruckOut = weakMapMemoize((id: number, doses: readonly DoseEntry[], marks: StrikeOuts) =>
  doses.filter(
    ({value, startTime}) =>
      !isStruckOut(
        {[EVENT_DOC_DELETED_ENTRIES]: marks},
        {id, type: 'medTimer'},
        {id: `${id}-${value}`, time: startTime},
      ),
  ),
);

export function dosesThatCount(
  id: number,
  doses: readonly DoseEntry[],
  answers: ScenarioAnswers | undefined,
): readonly DoseEntry[] {
  const marks = answers?.[EVENT_DOC_DELETED_ENTRIES];
  return marks ? notStruckOut(id, doses, marks) : doses;
}

const startOf = ({startTime}: DoseEntry): number => readTime(startTime)?.getTime() ?? 0;

/**
 * What the patient was given of a drug, with the start of the latest dose. Undefined when no dose counts. The stored
 * record keeps all doses, also those that were struck out, and new ones are added there.
 */
export function drugGiven(answers: ScenarioAnswers, drug: Drug): Stored<'medTimer'> {
  const record = answerOf(answers, drug);
  if (!Array.isArray(record?.history)) return record;
  const history = dosesThatCount(drug, record.history, answers);
  if (history.length === record.history.length) return record;
  if (!history.length) return undefined;
  const {startTime} = history.reduce((one, other) => (startOf(other) >= startOf(one) ? other : one));
  return {...record, startTime, dosageCount: history.length, history: history as DoseEntry[]};
}

/** The clock of a drug or of the compressions. */
export const codeTimer = (answers: ScenarioAnswers, id: CodeTimer) =>
  id === Questions.COMPRESSIONS ? answerOf(answers, id) : drugGiven(answers, id);
