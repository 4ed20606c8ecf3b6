import {readingsOf} from '@/protocols';

import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {answerOf} from '../utils';
import {CODE_BLUE_ROWS, type RowTable} from './codeBlueRows';
import {isMarkOf} from './marks';
import {pathwayRow, type PathwayRowOptions} from './pathwayRows';
import type {Rows} from './rowShapes';
import {airwayRows, deviceRows, interventionGroupRows, vascularAccessRows} from './structuredRows';
import type {DocumentEntry} from './types';
import type {TimeWindow} from './window';

const ROWS: RowTable = {
  ...CODE_BLUE_ROWS,
  selectDevice: deviceRows,
  interCheckAndCount: interventionGroupRows,
  ivaccess: vascularAccessRows,
  airwayAccess: airwayRows,
};

export interface DocumentQuestionOptions extends PathwayRowOptions {
  /** Leaves out the entries beyond it. Types whose entries belong to sections give no rows without one. */
  window?: TimeWindow;
  /** The ordinal of the section that the rows are for; it is part of some row ids. */
  ordinal?: number;
}

/** The rows of one question of the event: none while it is unanswered, or when its type is not documented. */
export function documentQuestion(
  question: QuestionDefinition,
  answers: ScenarioAnswers,
  {window, ordinal = 0, ...options}: DocumentQuestionOptions = {},
): DocumentEntry[] {
  const record = answerOf(answers, question.id);
  if (record == null) return [];
  if (Object.hasOwn(ROWS, question.type)) {
    return readingsOf(question, record).flatMap((reading) => {
      const rows = ROWS[reading.question.type as keyof RowTable] as Rows;
      return rows({...reading, answers, window, ordinal}).map((row) =>
        withOwnStrikeOut(reading.question, row),
      );
    });
  }
  const row = pathwayRow(question, answers, options);
  return row ? [row] : [];
}

const withOwnStrikeOut = (question: QuestionDefinition, row: DocumentEntry): DocumentEntry =>
  !row.deleted || isMarkOf(row.deleted, question, row) ? row : {...row, deleted: null};
