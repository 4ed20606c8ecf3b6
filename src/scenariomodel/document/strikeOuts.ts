/** What is struck out stays in the answers and in the document, and counts nowhere. */
import {isRecord} from '@/core/fromOutside';

import {ScenarioKeys} from '../keys';
import type {QuestionDefinition, Scenario, ScenarioAnswers} from '../types';
import {entryName, isEarlier, questionIdOf} from './marks';
import {rowsOfQuestion} from './phases';
import type {DeletedEntryMark, DocumentEntry} from './types';

const {EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES} = ScenarioKeys;

/** Whether an answer is a list of entries. Any other is one entry, and answering it again makes another. */
function holdsEntries(record: unknown): boolean {
  if (!isRecord(record)) return false;
  const {history, subAnswers, answer} = record;
  return Boolean(history ?? subAnswers) || Array.isArray(answer) || holdsEntries(answer);
}

type RowMarks = Pick<ScenarioAnswers, typeof EVENT_DOC_COMMENTS | typeof EVENT_DOC_DELETED_ENTRIES>;

/**
 * The strike-outs and comments after a question was answered. They move with their entries. Where the answer has
 * replaced or removed such an entry, the mark keeps its row, and it stays readable. What was entered anew has neither.
 */
export function rowMarksAfter(
  question: QuestionDefinition,
  {steps, answers}: Pick<Scenario, 'steps' | 'answers'>,
  after: ScenarioAnswers,
  removed: DeletedEntryMark,
): RowMarks {
  const marks = answers[EVENT_DOC_DELETED_ENTRIES] ?? {};
  const comments = answers[EVENT_DOC_COMMENTS] ?? {};
  const own = Object.keys({...marks, ...comments}).filter(
    (id) => questionIdOf(id) === question.id && !marks[id]?.row,
  );
  // whoever edits what was done earlier moves its marks
  if (!own.length || isEarlier(question.id)) return {};

  const [before, now] = [answers, after].map(
    (copy) => new Map(rowsOfQuestion(question, {steps, answers: copy}).map(({row}) => [String(row.id), row])),
  ) as [Map<string, DocumentEntry>, Map<string, DocumentEntry>];
  const nameOf = (row?: DocumentEntry) => row && entryName(question, row);
  const record = after[question.id];
  const placeNow = (id: string): string | undefined => {
    // what was only commented may be corrected
    if (!marks[id] && !Array.isArray(record?.history) && now.has(id)) return id;
    if (!holdsEntries(record)) return undefined;
    const name = nameOf(before.get(id));
    return nameOf(now.get(id)) === name ? id : [...now].find(([, row]) => nameOf(row) === name)?.[0];
  };
  const moves = new Map(
    own.map((id): [string, {to?: string; mark?: DeletedEntryMark}] => {
      const [to, old] = [placeNow(id), before.get(id)];
      if (to || !old || !(old.deleted || comments[id])) return [id, {to, mark: marks[id]}];
      const {question_id, text, answer, time, user} = old;
      const row = {question_id, text, answer, time, user};
      return [id, {to: `${id}-${time}`, mark: {...(old.deleted ?? removed), row}}];
    }),
  );
  if ([...moves].every(([id, {to}]) => id === to)) return {};
  const others = Object.entries(marks).filter(([id]) => !moves.has(id));
  const moved = [...moves.values()].flatMap(({to, mark}) => (to && mark ? [[to, mark] as const] : []));
  return {
    [EVENT_DOC_DELETED_ENTRIES]: Object.fromEntries([...others, ...moved]),
    [EVENT_DOC_COMMENTS]: Object.fromEntries(
      Object.entries(comments).map(([id, written]) => [moves.get(id)?.to ?? id, written]),
    ),
  };
}
