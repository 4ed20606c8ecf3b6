/** Doses given before the app was in use. */
import type {EarlierDose, RecordOf} from '@/scenariomodel/answerForms';

import {questionIdFor} from './choices';
import {valueOf} from './history';
import {entryRows} from './rows';

const textOf = (entry: EarlierDose) => valueOf(entry) as string;

/** The server's code for doses without a code. */
const GIVEN = 26;

/** These rows name the user who stored the answer last, not the one who made the entry. */
export const chosenDoseRows = entryRows<RecordOf<'dosageSelect'>>((question, entry, record) => ({
  user_id: record.user?.id,
  answer_id: [entry.answer_id ?? GIVEN],
  userdata: textOf(entry),
}));

export const fixedDoseRows = entryRows<RecordOf<'hiddenSingleDose'>>((question, entry, record) => ({
  user_id: record.user?.id,
  answer_id: [question.answer_id ?? GIVEN],
  userdata: textOf(entry),
}));

export const typedDoseRows = entryRows<RecordOf<'preCodeFreeTextDosage'>>((question, entry) => ({
  user_id: undefined,
  question_id: questionIdFor(question, entry.text),
  answer_id: [1],
}));
