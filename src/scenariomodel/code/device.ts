/** What the device at the patient does. */
import {readTime} from '@/core/time';
import {listOf} from '@/questiontypes/operations/options';

import type {HistoryEntry} from '../answerForms';
import {Questions} from '../keys';
import type {ScenarioAnswers} from '../types';
import {answerOf} from '../utils';

/** Positions of the devices in their question. */
export const Devices = {AED: 0, DEFIB: 1, TELEMETRY: 2} as const;

export const isAnalysing = (answers: ScenarioAnswers): boolean =>
  Boolean(answerOf(answers, Questions.DEVICE)?.analyze);

export const isAedAnalysing = (answers: ScenarioAnswers): boolean =>
  isAnalysing(answers) && answerOf(answers, Questions.DEVICE)?.answer === Devices.AED;

/** When compressions were stopped. */
export const stopsIn = (answers: ScenarioAnswers): HistoryEntry[] =>
  listOf<HistoryEntry>(answerOf(answers, Questions.COMPRESSIONS_STOPPED)?.answer);

/**
 * Compressions go on under an AED. Its analysis only stops the clock of their cycle, which is stored as a stop: older
 * versions count the seconds of compressions from it.
 */
function isClockStop(answers: ScenarioAnswers, stop?: HistoryEntry | string): boolean {
  const time = readTime(typeof stop === 'string' ? stop : stop?.time)?.getTime() ?? NaN;
  return listOf(answerOf(answers, Questions.DEVICE)?.history).some((device) => {
    const since = time - (readTime(device?.analyze)?.getTime() ?? NaN);
    return device?.answer === Devices.AED && since >= 0 && since <= 1000; // a press that took until the next second
  });
}

/** The answer to a question as it is documented: with the stops of compressions alone. Each keeps its place. */
export function documentedAnswer(answers: ScenarioAnswers, id: number) {
  const record = answerOf(answers, id);
  if (id !== Questions.COMPRESSIONS_STOPPED || !Array.isArray(record?.answer)) return record;
  const stops = record.answer.map((stop: HistoryEntry) => (isClockStop(answers, stop) ? null : stop));
  return {...record, answer: stops};
}

export const isCompressedUnderAed = (answers: ScenarioAnswers): boolean =>
  isAedAnalysing(answers) && isClockStop(answers, stopsIn(answers).at(-1));
