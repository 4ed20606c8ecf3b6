/*
 * Checks the collector's rules for replacing, grouping, scoring and dropping unsaved entries.
 * Entries go in through `collect` and are read back by parent or group. The list lives at module
 * level, so it outlasts each test unless it is cleared.
 */
import {createAppStore} from '@/shell/testing';
import {startScenario} from '@/scenariomodel/scenario/state';

import {
  clearNeurologicalData,
  deletePupillaryCollectionData,
  getPupillaryCollectionData,
  getSectionData,
  getSectionSum,
  hasSubAnswersEntriesWithIds,
  updateNeurologicalFunctions,
} from './collector';

const collect = (parentId: number, id: number, type: string, answer: unknown) =>
  updateNeurologicalFunctions({parentId, id, type, answer, time: '2024-03-05T10:00:00Z'});
/**
 * The `id` here is the parent's, while the pairs show each entry's own id.
 */
const collected = (id: number) => getPupillaryCollectionData({id}).map((entry) => [entry.id, entry.answer]);

// This empties the list, but the collector still remembers which event it was collecting for.
beforeEach(clearNeurologicalData);

test('a tile is the one choice of its parent, ticked rhythms stand side by side', () => {
  collect(41118, 1, 'navTile', 'to speech');
  // A second tile overwrites only answer and time, so the entry keeps id 1.
  collect(41118, 2, 'navTile', 'to pain');
  collect(41106, 3, 'interCheckbox', 'PEA');
  collect(41106, 4, 'interCheckbox', 'VFIB');
  collect(41106, 3, 'interCheckbox', 'VTACH');
  // Entry and parent must both match, so id 9 removes nothing.
  deletePupillaryCollectionData(9, 41106);
  expect([collected(41118), collected(41106)]).toEqual([
    [[1, 'to pain']],
    [
      [3, 'VTACH'],
      [4, 'VFIB'],
    ],
  ]);
});

test('what belongs to a group, and its score', () => {
  const question = (id: number, group: string, count?: number) => ({
    id,
    name: '',
    type: '',
    groups: [group],
    count,
  });
  const questions = [
    question(5, 'coma', 3),
    question(6, 'coma', 4),
    question(7, 'pupils', 9),
    question(8, 'coma'),
  ];
  collect(6, 1, 'navTile', 'to pain');
  collect(7, 2, 'navTile', {subAnswers: {41120: {}}});
  expect(getSectionData({name: 'coma'}, questions).map(({id}) => id)).toEqual([1]);
  // The sum reads `count` from the questions, not the entries: 3 + 4 + 0 for the missing count
  // gives 7.
  expect(['coma', 'none'].map((name) => getSectionSum({name}, questions))).toEqual([7, 0]);
  expect([[41120], [41121]].map((ids) => hasSubAnswersEntriesWithIds(ids, 2))).toEqual([true, false]);
  // Entry 1 holds plain text, which has no `subAnswers`, so the result is false instead of an
  // error.
  expect(hasSubAnswersEntriesWithIds([41120], 1)).toBe(false);
});

test("one patient's entries never reach the next; the same event keeps them when it is opened again", () => {
  const {dispatch, operations} = createAppStore();
  const open = (patient_scenario_id: string) =>
    dispatch({type: 'SET_SCENARIO', payload: {...startScenario, patient_scenario_id}});
  open('first');
  collect(41106, 3, 'interCheckbox', 'PEA');
  // Resetting the scenario alone must not empty the list; only a different event id does.
  operations.resetScenario();
  open('first');
  expect(collected(41106)).toHaveLength(1);
  open('second');
  expect(collected(41106)).toEqual([]);
});
