/** Doses given before the app was in use. */
import {questionIdFor} from './choices';
import {valueOf} from './history';
import {entryRows} from './rows';

/** The server's code for a dose that has none of its own. */
const GIVEN = 26;

/** These rows name whoever stored the answer last, not who made the entry. */
export const chosenDoseRows = entryRows((question, entry, record) => ({
  user_id: record.user?.id,
  answer_id: [entry.answer_id ?? GIVEN],
  userdata: valueOf(entry),
}));

export const fixedDoseRows = entryRows((question, entry, record) => ({
  user_id: record.user?.id,
  answer_id: [question.answer_id ?? GIVEN],
  userdata: valueOf(entry),
}));

export const typedDoseRows = entryRows((question, entry) => ({
  user_id: undefined,
  question_id: questionIdFor(question, entry.text),
  answer_id: [1],
}));
