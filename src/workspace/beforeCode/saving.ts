/** How an entry on the time before the app was in use gets into the event. */
import {dispatch, getState} from '@/core/runtime';
import {UserSelectors} from '@/core/selectors';
import {getQuestionComponentAnswer, withEntry} from '@/questiontypes/operations';
import type {EarlierEntry} from '@/scenariomodel/answerForms';
import {documentQuestion} from '@/scenariomodel/document';
import {EVER} from '@/scenariomodel/document/window';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {answer} from '@/scenariomodel/scenario/answering';
import {storeAnswer} from '@/scenariomodel/scenario/setters';
import type {QuestionDefinition, ScenarioAnswers} from '@/scenariomodel/types';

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
  preCodeFreeTextDosage: ({dosage}) => isFilled(dosage),
  preCodePALSShock: ({value}) => isFilled(value),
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

/** Stores a new entry, with `editIndex` -1, or one in place of an earlier one. */
export function saveEntry(
  question: QuestionDefinition,
  editIndex: number,
  entry: EarlierEntry | undefined,
  time: Date,
): void {
  const {scenario} = getState();
  const {answers} = scenario;
  const user = UserSelectors.getUserAnswerObject(getState());
  const given = {...startOf(question), ...entry} as EarlierEntry;
  const value = withEntry(question, answers[question.id], given, {editIndex, time, user});

  const record = getQuestionComponentAnswer(question, value, user, scenario);
  const marks = movedMarks(question, answers, {...answers, [question.id]: {...record, user}});
  for (const [key, moved] of Object.entries(marks)) dispatch(storeAnswer(key, moved));
  dispatch(answer(question, value, time));
}

/** What the question itself says about each of its entries. */
function startOf({id, type, dosage}: QuestionDefinition): object {
  if (type === 'hiddenSingleDose') return {dosage};
  return type === 'cbFreeText' ? {id} : {};
}

/**
 * Comments and strike-outs are kept by the id of the row, and some ids tell what was chosen. They stay with their entry
 * when something else is chosen.
 */
function movedMarks(
  question: QuestionDefinition,
  before: ScenarioAnswers,
  after: ScenarioAnswers,
): ScenarioAnswers {
  const [old, now] = [before, after].map((answers) => rowIds(question, answers)) as [RowIds, RowIds];
  const moves = new Map([...old].map(([place, id]) => [id, now.get(place) ?? id]));
  if ([...moves].every(([from, to]) => from === to)) return {};
  const {EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES} = ScenarioKeys;
  return Object.fromEntries(
    [EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES]
      .filter((key) => before[key])
      .map((key) => [
        key,
        Object.fromEntries(
          Object.entries(before[key] ?? {}).map(([id, mark]) => [moves.get(id) ?? id, mark]),
        ),
      ]),
  );
}

type RowIds = Map<number, string>;

/** By the place of the entry in its list. A single one from an old event has none. */
const rowIds = (question: QuestionDefinition, answers: ScenarioAnswers): RowIds =>
  new Map(
    documentQuestion(question, answers, {window: EVER, ordinal: 1}).map(({id, index}) => [
      Number(index ?? 0),
      String(id),
    ]),
  );
