/*
 * Checks the state and the text of the small timer together, for compressions and both drugs at
 * one fixed moment. Each row gives a question id and answers; the question itself comes from the
 * adult or child protocol and brings the interval, warning time and type that decide the result.
 */
import {utcText} from '@/core/time';
import {initialCB} from '@/protocols';
import {doses} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {questionOf} from '../utils';

import {miniTimerState, miniTimerText} from './miniTimer';

const now = new Date('2026-03-05T16:30:00.700Z');
const running = (secondsAgo: number) => ({
  running: true,
  dosageCount: 1,
  startTime: utcText(new Date(now.getTime() - secondsAgo * 1000)),
});
/**
 * Without secondsAgo the time of the dose is over: one such amiodarone reads DUE.
 */
const given = (count: number, secondsAgo?: number) => doses(count, secondsAgo, now.getTime());
const ENDED = {history: [{answer: 'start' as const}, {answer: 'end' as const}]};
const child = {1001: {answer: true}};
const [COMP, EPI, AMIO] = [200, 202, 203];

// A cycle lasts 120 s: begun 89 s ago it has 31 left and runs, at 90 it has 30 and is ending,
// since the warning time itself counts.
test.each<[string, number, ScenarioAnswers, string, string]>([
  ['no cycle yet', COMP, {}, 'resting', '--:--'],
  ['a cycle with 31 s left', COMP, {200: running(89)}, 'running', '0m:31s'],
  ['a cycle with 30 s left', COMP, {200: running(90)}, 'ending', '0m:30s'],
  ['a cycle in its first second', COMP, {200: running(0)}, 'running', '2m:00s'],
  ['a cycle that is over', COMP, {200: given(3)}, 'resting', '--:--'],
  ['no epinephrine yet', EPI, {}, 'resting', '--:--'],
  ['epinephrine again', EPI, {202: given(5)}, 'due', 'DUE'],
  ['epinephrine once the code has ended', EPI, {202: given(5), 103: ENDED}, 'resting', '--:--'],
  ['amiodarone with 60 s left', AMIO, {203: given(1, 120)}, 'ending', '1m:00s'],
  ['a second amiodarone', AMIO, {203: given(1)}, 'due', 'DUE'],
  ['a third amiodarone for an adult', AMIO, {203: given(2)}, 'resting', '--:--'],
  ['a third amiodarone for a child', AMIO, {...child, 203: given(2)}, 'due', 'DUE'],
  ['a fourth amiodarone for a child', AMIO, {...child, 203: given(3)}, 'resting', '--:--'],
])('the small timer of %s', (_what, id, answers, state, text) => {
  // The mere presence of 1001 picks the child protocol, whatever its answer.
  const code = {steps: initialCB('1001' in answers).steps, answers};
  const question = questionOf(code, id)!;
  expect(miniTimerState(question, code, now)).toBe(state);
  expect(miniTimerText(question, code, now)).toBe(text);
});
