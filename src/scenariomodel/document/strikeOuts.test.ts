/*
 * Answers a question again after all of it was struck out, and checks that the strike-out stays
 * with the old entry and spares the new one. The rows come from transform, run on the new answers
 * merged with what rowMarksAfter returns.
 */
import {ann, at, bob, codeBlue, record, twoCycles} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {questionOf} from '../utils';
import {transform} from './index';
import {rowMarksAfter} from './strikeOuts';

const dose = (value: number, clock: string) => ({value, startTime: at(clock), user: ann});
const doses = (...history: object[]) => record(202, 'medTimer', {history});
const outcomes = {answer: 1, history: [{answer: 1, time: at('10:20:00')}]};

test.each<[what: string, before: object, marks: object, after: object, rows: [string, boolean][]]>([
  [
    'a dose after all doses were struck out as one',
    doses(dose(1, '10:02:00')),
    {202: {user: bob}},
    doses(dose(1, '10:02:00'), dose(2, '10:06:00')),
    [
      ['04:02:00', true],
      ['04:06:00', false],
    ],
  ],
  [
    'an outcome after one without a time',
    record(500, 'cbOutcome', {answer: 0}),
    {500: {user: bob}},
    record(500, 'cbOutcome', outcomes),
    [
      ['04:20:00', false],
      ['', true],
    ],
  ],
])('%s is not struck out', (_what, before, marks, after, expected) => {
  const {id} = before as {id: number};
  const code = codeBlue({...twoCycles, [id]: before, EVENT_DOC_DELETED_ENTRIES: marks} as ScenarioAnswers);
  const answers = {...code.answers, [id]: after};
  // A mark on 202 as a whole would cover the new dose too, so it moves to the first dose. The
  // outcome without a time matches no new entry, so its mark keeps a copy of the row.
  const now = {...answers, ...rowMarksAfter(questionOf(code, id)!, code, answers, {})};
  const rows = transform({...code, answers: now}, {features: []}).flatMap(({data}) =>
    data.filter((row) => String(row.id).split('-')[0] === String(id)),
  );
  // A row without a time gets an empty key, and the comparison also depends on row order.
  const told = new Map(rows.map(({time, deleted}) => [time?.split(' ')[1] ?? '', !!deleted]));
  expect([...told]).toEqual(expected);
});
