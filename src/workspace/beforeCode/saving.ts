/** How an entry on the time before the app was in use gets into the event. */
import {dispatch, getState} from '@/core/runtime';
import {UserSelectors} from '@/core/selectors';
import {typedAmount, withEntry} from '@/questiontypes/operations';
import type {EarlierEntry} from '@/scenariomodel/answerForms';
import {answerAll} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';

export interface Draft {
  /** As its view reported it, or as it is stored. */
  entry?: EarlierEntry;
  /** When it happened. */
  time: Date | null;
  isChanged: boolean;
}

const isFilled = (text: unknown) => String(text ?? '').trim() !== '';

/** What has to be entered besides the time; for other types, anything at all. */
const isComplete: Partial<Record<string, (entry: {value?: unknown; dosage?: string}) => boolean>> = {
  hiddenTime: () => true,
  hiddenSingleDose: () => true,
  preCodeFreeTextDosage: ({dosage}) => typedAmount(String(dosage)) > 0,
  preCodePALSShock: ({value}) => typedAmount(String(value)) > 0,
  cbFreeText: ({value}) => isFilled(value),
};

export function canSave({type}: QuestionDefinition, {entry, time, isChanged}: Draft): boolean {
  if (!isChanged || !time) return false;
  return isComplete[type]?.(entry ?? {}) ?? entry !== undefined;
}

/** What was typed, for whoever reads that it was not finished. A choice says nothing by its position. */
export function textOf({text, type}: QuestionDefinition, {entry}: Draft): string | undefined {
  const {value, dosage = value}: {value?: unknown; dosage?: unknown} = entry ?? {};
  if (typeof dosage !== 'string' || !isFilled(dosage)) return undefined;
  const typed = `${typeof value === 'string' ? value : dosage}`.trim();
  return `${text}: ${typed}${type === 'preCodePALSShock' ? ' Joules' : ''}`;
}

/** Stores a new entry, with `editIndex` -1, or one in place of an earlier one, which stays readable. */
export function saveEntry(
  question: QuestionDefinition,
  editIndex: number,
  entry: EarlierEntry | undefined,
  time: Date,
): void {
  const record = getState().scenario.answers[question.id];
  const user = UserSelectors.getUserAnswerObject(getState());
  const given = {...startOf(question), ...entry} as EarlierEntry;
  const value = withEntry(question, record, given, {editIndex, time, user});
  // an arrest doesn't begin with compressions of long ago: their answer has the time when they were documented
  const answeredAt = question.type === 'hiddenTime' ? undefined : time;
  dispatch(answerAll([{question, value, time: answeredAt, edited: editIndex}]));
}

/** What the question itself says about each of its entries. */
function startOf({id, type, dosage}: QuestionDefinition): object {
  if (type === 'hiddenSingleDose') return {dosage};
  return type === 'cbFreeText' ? {id} : {};
}
