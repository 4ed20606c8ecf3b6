/** Doses given before the app was in use. */
import type {EarlierDose, RecordOf} from '@/scenariomodel/answerForms';

import {questionIdFor} from './choices';
import {valueOf} from './history';
import {entryRows} from './rows';

const textOf = (entry: EarlierDose) => valueOf(entry) as string;

/** The server's code for doses without a code. */
const GIVEN = 26;

export const chosenDoseRows = entryRows<RecordOf<'dosageSelect'>>((question, entry) => ({
  answer_id: [entry.answer_id ?? GIVEN],
  userdata: textOf(entry),
}));

export const fixedDoseRows = entryRows<RecordOf<'hiddenSingleDose'>>((question, entry) => ({
  answer_id: [question.answer_id ?? GIVEN],
  userdata: textOf(entry),
}));

export const typedDoseRows = entryRows<RecordOf<'preCodeFreeTextDosage'>>((question, entry) => ({
  question_id: questionIdFor(question, entry.text),
  answer_id: [1],
}));
