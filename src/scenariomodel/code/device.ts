/** What the device at the patient does. */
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
