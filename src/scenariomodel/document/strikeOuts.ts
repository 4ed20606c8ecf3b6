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
 * The strike-outs after a question was answered, with the comments on them. They move with their entries. Where the
 * answer has replaced a struck-out entry, the mark keeps its row. What was chosen or entered anew has no mark.
 */
export function rowMarksAfter(
  question: QuestionDefinition,
  {steps, answers}: Pick<Scenario, 'steps' | 'answers'>,
  after: ScenarioAnswers,
): RowMarks {
  const marks = answers[EVENT_DOC_DELETED_ENTRIES] ?? {};
  const own = Object.keys(marks).filter((id) => questionIdOf(id) === question.id && !marks[id]!.row);
  // whoever edits what was done earlier moves its marks
  if (!own.length || isEarlier(question.id)) return {};

  const [before, now] = [answers, after].map(
    (copy) => new Map(rowsOfQuestion(question, {steps, answers: copy}).map(({row}) => [String(row.id), row])),
  ) as [Map<string, DocumentEntry>, Map<string, DocumentEntry>];
  const nameOf = (row?: DocumentEntry) => row && entryName(question, row);
  const placeNow = (id: string): string | undefined => {
    if (!holdsEntries(after[question.id])) return undefined;
    const name = nameOf(before.get(id));
    return nameOf(now.get(id)) === name ? id : [...now].find(([, row]) => nameOf(row) === name)?.[0];
  };
  const moves = new Map(
    own.map((id): [string, {to?: string; row?: DeletedEntryMark['row']}] => {
      const [to, old] = [placeNow(id), before.get(id)];
      if (to || !old?.deleted) return [id, {to}];
      const {question_id, text, answer, time, user} = old;
      return [id, {to: `${id}-${time}`, row: {question_id, text, answer, time, user}}];
    }),
  );
  if ([...moves].every(([id, {to}]) => id === to)) return {};
  const comments = Object.entries(answers[EVENT_DOC_COMMENTS] ?? {});
  return {
    [EVENT_DOC_DELETED_ENTRIES]: Object.fromEntries(
      Object.entries(marks).flatMap(([id, mark]) => {
        const {to, row} = moves.get(id) ?? {to: id};
        return to ? [[to, row ? {...mark, row} : mark]] : [];
      }),
    ),
    ...(comments.length && {
      [EVENT_DOC_COMMENTS]: Object.fromEntries(
        comments.map(([id, written]) => [moves.get(id)?.to ?? id, written]),
      ),
    }),
  };
}
