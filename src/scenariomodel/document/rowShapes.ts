/** The two shapes of a code's rows: one for a whole answer, or one for each entry of a history. */
import {listOf} from '@/questiontypes/operations/options';

import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {ownMarks, questionMarks} from './marks';
import type {DocumentEntry} from './types';
import {entriesWithin, type Edge, type TimeWindow} from './window';

export interface RowContext {
  question: QuestionDefinition;
  record: any;
  answers: ScenarioAnswers;
  /** Absent where the whole answer is shown. */
  window?: TimeWindow;
  /** 1 plus the number of cycle and post-resuscitation sections up to the one that the rows are for. */
  ordinal: number;
}

export type Rows = (context: RowContext) => DocumentEntry[];

interface SingleRow {
  id?: (context: RowContext) => string | number;
  answer: (context: RowContext) => unknown;
  text?: (context: RowContext) => string | undefined;
  withIndex?: boolean;
}

export const single =
  ({id, answer, text, withIndex}: SingleRow): Rows =>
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
        ...(withIndex && {index: record.answer}),
        ...ownMarks(answers, rowId),
      },
    ];
  };

interface HistoryRow {
  entries?: (record: any) => any[];
  timeOf?: (entry: any) => unknown;
  /** Which end of the window belongs to it. */
  edge: Edge;
  /** All entries are shown where there is no window; otherwise such an answer gives no rows then. */
  withoutWindow?: boolean;
  row: (entry: any, position: number, context: RowContext) => DocumentEntry;
  /** Striking out the whole question strikes out these rows too. */
  followsQuestion?: boolean;
}

const ownTime = (entry: any) => entry?.time;

export function historyRows({
  entries,
  timeOf = ownTime,
  edge,
  withoutWindow,
  row,
  followsQuestion,
}: HistoryRow): Rows {
  return (context) => {
    const {question, record, answers, window} = context;
    const all = entries ? entries(record) : listOf(record.history);
    if (!window && !withoutWindow) return [];
    const shown = window
      ? entriesWithin(all, window, edge, timeOf)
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
          user: entry.user ?? record.user,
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
  (rows: Rows): Rows =>
  (context) =>
    rows(context).map(({question_id, ...row}) => row);
