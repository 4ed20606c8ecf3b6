import {initialCB} from '@/protocols';

import {Questions, ScenarioKeys as Keys} from '../keys';
import {drugTimerState} from './drugTimer';

const {EPINEPHRINE, AMIODARONE} = Questions;

const questionOf = (id: number) =>
  initialCB(false).steps[1]!.questions.find((question: {id: number}) => question.id === id)!;

const both = {[Keys.SHOW_EPINEPHRINE]: true, [Keys.SHOW_AMIODARONE]: true};
const locked = {...both, [Keys.EPINEPHRINE_LOCKED]: true, [Keys.AMIODARONE_LOCKED]: true};
const waiting = {...both, [Keys.DISABLE_COMPRESSION_PAGE]: true};
const child = {1001: {answer: true}, 1000: {answer: '12.5'}};
const doses = (id: number, dosageCount: number, running = false) => ({[id]: {dosageCount, running}});

test.each([
  ['not offered', EPINEPHRINE, {}, {}, 'hidden'],
  ['offered', EPINEPHRINE, {}, both, 'ready'],
  ['locked', EPINEPHRINE, {}, locked, 'locked'],
  ['locked while its time runs', EPINEPHRINE, doses(EPINEPHRINE, 1, true), locked, 'locked'],
  ['given', EPINEPHRINE, doses(EPINEPHRINE, 9, true), both, 'running'],
  ['due again', EPINEPHRINE, doses(EPINEPHRINE, 9), both, 'ready'],
  ['an adult had two', AMIODARONE, doses(AMIODARONE, 2, true), locked, 'allGiven'],
  ['a child had two', AMIODARONE, {...child, ...doses(AMIODARONE, 2)}, both, 'ready'],
  ['a child had three', AMIODARONE, {...child, ...doses(AMIODARONE, 3)}, both, 'allGiven'],
  ['a child without a weight', EPINEPHRINE, {1001: {answer: true}}, both, 'hidden'],
  ['an adult before compressions', EPINEPHRINE, {}, waiting, 'ready'],
  ['a child before compressions', EPINEPHRINE, child, waiting, 'awaited'],
])('a drug: %s', (_case, id, answers, custom, state) => {
  const code = {answers: {200: {dosageCount: 1}, ...answers}, custom};
  expect(drugTimerState(questionOf(id), code)).toBe(state);
});
