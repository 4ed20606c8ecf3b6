/** The two shapes of a code's rows: one for a whole answer, or one for each entry of a history. */
import type {EntryOf} from '@/questiontypes/operations/history';
import {listOf} from '@/questiontypes/operations/options';

import type {HistoryEntry} from '../answerForms';
import type {AnswerRecord, QuestionDefinition, ScenarioAnswers} from '../types';
import {ownMarks, questionMarks} from './marks';
import type {DocumentEntry} from './types';
import {entriesWithin, type Edge, type TimeWindow} from './window';

export interface RowContext<Stored = AnswerRecord> {
  question: QuestionDefinition;
  record: Stored;
  answers: ScenarioAnswers;
  /** Absent where the whole answer is shown. */
  window?: TimeWindow;
  /** 1 plus the number of cycle and post-resuscitation sections up to the one that the rows are for. */
  ordinal: number;
}

export type Rows<Stored = AnswerRecord> = (context: RowContext<Stored>) => DocumentEntry[];

interface SingleRow<Stored> {
  id?: (context: RowContext<Stored>) => string | number;
  answer: (context: RowContext<Stored>) => unknown;
  text?: (context: RowContext<Stored>) => string | undefined;
  withIndex?: boolean;
}

export const single =
  <Stored extends AnswerRecord & {answer?: unknown}>({
    id,
    answer,
    text,
    withIndex,
  }: SingleRow<Stored>): Rows<Stored> =>
  (context) => {
    const {question, record, answers} = context;
    const rowId = id ? id(context) : question.id;
    return [
      {
        id: rowId,
        question_id: question.id,
        text: text ? text(context) : question.text,
        time: record.time,
        user: record.user,
        answer: answer(context),
        ...(withIndex && {index: record.answer as number}),
        ...ownMarks(answers, rowId),
      },
    ];
  };

interface HistoryRow<Stored, Entry> {
  /** Those of its `history`, unless the type keeps them elsewhere. */
  entries?: (record: Stored) => readonly Entry[];
  timeOf?: (entry: Entry) => unknown;
  /** Which end of the window belongs to it. */
  edge: Edge;
  /** Whether all entries are shown when there is no window. Otherwise the answer then gives no rows. */
  withoutWindow?: boolean;
  row: (entry: Entry, position: number, context: RowContext<Stored>) => DocumentEntry;
  /** Striking out the whole question strikes out these rows too. */
  followsQuestion?: boolean;
}

const ownTime = (entry: unknown) => (entry as HistoryEntry | null)?.time;

export function historyRows<Stored extends AnswerRecord, Entry = EntryOf<Stored>>({
  entries,
  timeOf = ownTime,
  edge,
  withoutWindow,
  row,
  followsQuestion,
}: HistoryRow<Stored, Entry>): Rows<Stored> {
  return (context) => {
    const {question, record, answers, window} = context;
    const all = entries ? entries(record) : listOf<Entry>((record as {history?: unknown}).history);
    if (!window && !withoutWindow) return [];
    const shown = window
      ? entriesWithin(all, window, edge, (entry) => entry && timeOf(entry))
      : all.map((entry, position) => ({entry, position}));
    return shown
      .filter(({entry}) => entry != null)
      .map(({entry, position}) => {
        const built: DocumentEntry = {
          id: `${question.id}-${position}`,
          question_id: question.id,
          index: position,
          text: question.text,
          time: timeOf(entry) as string,
          user: (entry as HistoryEntry).user ?? record.user,
          ...row(entry, position, context),
        };
        const marks = followsQuestion
          ? questionMarks(answers, built.id, question.id)
          : ownMarks(answers, built.id);
        return {...built, ...marks};
      });
  };
}

/** Rows that name no question: they are struck out and commented by their own id only. */
export const withoutQuestion =
  <Stored>(rows: Rows<Stored>): Rows<Stored> =>
  (context) =>
    rows(context).map(({question_id, ...row}) => row);
