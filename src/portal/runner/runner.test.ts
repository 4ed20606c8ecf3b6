/*
 * Feeds small hand-built trees of nodes to an app store and checks the state of the run after each
 * operation. Every tree comes from `runOf`, which makes a store of its own, so answers, pages and
 * timers don't leak from one tree into another. Within a test the steps build on each other, so
 * their order matters. The last two tests need no store and call the plain functions for elapsed
 * time and criteria directly.
 */
import {createAppStore} from '@/shell/testing';

import {ActionKind, CriteriaType, NodeType, type CareScenarioNode} from '../definition/types';
import {meetsCriterion} from './answers';
import {formatElapsed} from './timers';

const {NTANSWER, NTCARESCENARIO, NTDATE, NTMULTIPLECHOICE, NTPAGE, NTSINGLECHOICE, NTTIMER} = NodeType;
const {CTNOCRITERIA, CTLESS} = CriteriaType;

/**
 * The tree is given as a flat list: `parent_id` alone links the nodes, and `nodes` stays empty
 * unless `more` fills it.
 */
const node = (
  id: string,
  parent_id: string,
  type: number,
  more: Partial<CareScenarioNode> = {},
): CareScenarioNode => ({id, parent_id, type, title: id, weight: 0, actions: [], nodes: [], ...more});

/**
 * The figure to compare with is fixed at 5, so the criteria type and the weight of the answer
 * decide whether an action fits.
 */
const action = (id: string, action_type: number, target = '', criteria_type: number = CTNOCRITERIA) => ({
  id,
  action_type,
  criteria_type,
  criteria: 5,
  target,
});

function runOf(...nodes: CareScenarioNode[]) {
  const phone = createAppStore();
  const actions = [
    action('few-to-P2', ActionKind.ATJUMP, 'P2', CTLESS),
    action('modal', ActionKind.ATSHOW, 'M'),
    action('outcome', ActionKind.ATOUTCOME),
    action('nothing', ActionKind.ATNOACTION),
    action('start', ActionKind.ATSTARTTIMER, 'T'),
    action('stop', ActionKind.ATSTOPTIMER, 'T'),
  ];
  const definition = {id: 1, care_scenario_id: 1, name: 'Check', version: 1, scenario: {nodes, actions}};
  // The title goes first: choosing the definition afterwards must leave "Events" in the user
  // slice, which the first test checks.
  phone.operations.setCurrentScenario('Events');
  phone.operations.setCurrentScenario(definition);
  const answers = () => phone.getState().activecs.answers.map(({id, value}) => [id, value]);
  // Functions, because the reducers replace the run with each change; an object taken here would
  // go stale.
  return {...phone, answers, run: () => phone.getState().activecs};
}

afterEach(() => jest.useRealTimers());

test('one option at a time, or several; a second press takes an option back', () => {
  const {operations, answers, getState} = runOf(
    node('one', 'P1', NTSINGLECHOICE),
    node('a', 'one', NTANSWER),
    node('b', 'one', NTANSWER),
    node('many', 'P1', NTMULTIPLECHOICE),
    node('c', 'many', NTANSWER),
    node('d', 'many', NTANSWER),
  );
  // "b" takes the place of "a" under the single choice, "c" and "d" stay side by side, and
  // "nobody", which is no node, leaves no answer.
  for (const id of ['a', 'b', 'c', 'd', 'nobody']) operations.setAnswer(id, id);
  expect(answers()).toEqual([
    ['b', 'b'],
    ['c', 'c'],
    ['d', 'd'],
  ]);
  operations.setAnswer('b', 'b');
  operations.setAnswer('c', 'c');
  expect(answers()).toEqual([['d', 'd']]);

  expect(getState().user.CurrentScenario).toBe('Events');
  operations.setCurrentScenario('Code Blue'); // a screen: nothing runs
  operations.setAnswer('a', 'a');
  expect(answers()).toEqual([['d', 'd']]);
});

test('the first action that fits decides, and pages lead back', () => {
  const {operations, run} = runOf(
    node('q', 'P1', NodeType.NTTEXT, {actions: ['gone', 'outcome', 'few-to-P2', 'modal']}),
    node('quiet', 'P1', NodeType.NTTEXT, {actions: ['nothing', 'modal']}),
  );
  operations.setScenarioPage('P1');
  operations.setAnswer('quiet', 'x', 9);
  expect(run()).toMatchObject({page: 'P1', pageHistory: [], modalVisible: ''});
  // 5 isn't less than 5, so the jump is passed over. Neither the unknown "gone" nor the outcome
  // ends the search, and the modal is reached.
  operations.setAnswer('q', 'x', 5);
  expect(run()).toMatchObject({page: 'P1', modalVisible: 'M'});
  operations.setAnswer('q', 'y', 4);
  expect(run()).toMatchObject({page: 'P2', pageHistory: ['P1']});
  // The second call finds an empty history and must leave the page as it is.
  operations.goBack();
  operations.goBack();
  expect(run()).toMatchObject({page: 'P1', pageHistory: []});
});

test('a weight is carried up to the root, and ends where the links form a loop', () => {
  const heavy = {weight: 3};
  const tree = runOf(
    node('root', '', NTCARESCENARIO),
    node('P1', 'root', NTPAGE),
    node('one', 'P1', NTMULTIPLECHOICE),
    node('a', 'one', NTANSWER, heavy),
    node('b', 'one', NTANSWER, heavy),
  );
  const weights = ({run}: typeof tree) => run().answers.map(({id, weight}) => [id, weight]);
  tree.operations.setAnswer('a', true, 3);
  tree.operations.setAnswer('b', true, 3);
  // Five entries are the two options, "one", "P1" and "root"; 3 + 3 gives "one" its 6.
  expect(weights(tree)).toEqual(expect.arrayContaining([['one', 6]]));
  expect(weights(tree)).toHaveLength(5);

  // The parents run from x to z to y and back to x. x keeps the 1 it was answered with, while the
  // 3 of its node is what goes up.
  const loop = runOf(node('x', 'z', NTPAGE, heavy), node('y', 'x', NTPAGE), node('z', 'y', NTPAGE));
  loop.operations.setAnswer('x', true, 1);
  expect(weights(loop)).toEqual([
    ['x', 1],
    ['z', 3],
    ['y', 3],
  ]);
});

test('a timer shows how long ago it began, starts anew and stops', () => {
  jest.useFakeTimers({now: new Date('2026-03-05T10:00:00Z')});
  const {operations, run} = runOf(
    node('begin', 'P1', NTDATE, {actions: ['start']}),
    node('end', 'P1', NodeType.NTBUTTON, {actions: ['stop']}),
    node('T', 'P1', NTTIMER),
  );
  const shown = () => run().answers.find(({id}) => id === 'T')?.value;
  // Counted beforehand, so that timers the store may already have don't matter.
  const ticking = jest.getTimerCount();
  operations.setAnswer('begin', '2026-03-05T09:00:00Z');
  // The second start clears the first interval, hence one more timer and not two. From 09:59:00 to
  // 10:00:01 is 61 seconds, "1m : 1s".
  operations.setAnswer('begin', '2026-03-05T09:59:00Z');
  expect(jest.getTimerCount()).toBe(ticking + 1);
  jest.advanceTimersByTime(1000);
  expect(shown()).toBe('1m : 1s');
  operations.setAnswer('end', true);
  jest.advanceTimersByTime(5000);
  expect([shown(), jest.getTimerCount()]).toEqual(['1m : 1s', ticking]);
  // An empty start removes the reading and sets no new timer.
  operations.setAnswer('begin', '');
  expect(shown()).toBeUndefined();
});

test.each([
  [999, undefined],
  [59_000, '59s'],
  [3_600_000, '1h : 0m : 0s'],
  [-7_200_000, '22h : 0m : 0s'],
])('after %i ms a timer reads %s', (passed, text) => {
  // Noon in local time, as `formatElapsed` adds a day by the local calendar: two hours before the
  // start become 24 - 2 = 22 hours.
  const start = new Date(2026, 5, 10, 12).getTime();
  expect(formatElapsed(start, start + passed)).toBe(text);
});

test('a criterion compares the weight of the answer with 5', () => {
  // Lists the criteria types that hold for a weight. Type 1 holds even without one, and type 7 for
  // none of these.
  const met = (weight?: number) => [1, 2, 3, 4, 5, 6, 7].filter((type) => meetsCriterion(type, 5, weight));
  expect([met(4), met(5), met(6), met()]).toEqual([[1, 3, 4], [1, 2, 4, 6], [1, 5, 6], [1]]);
});
