import {startScenario} from '@/scenariomodel/scenario/state';
import type {Scenario} from '@/scenariomodel/types';

import {getScenarioWithNotices, needsAttention} from './alerts';
import {activeSorter, archivedSorter, emrViewSorter, eventPriority} from './order';
import type {EventListEntry} from './state';
import {forNewUser, withKept, withUnsent} from './unsent';

const NOW = new Date('2026-03-05T16:00:00Z');
const ago = (minutes: number) => new Date(NOW.getTime() - minutes * 60_000).toISOString();

interface Given {
  typeId: number;
  /** Minutes since time zero, last known normal or arrival. */
  clock?: number;
  outcome?: number;
  answers?: Record<string, unknown>;
  custom?: Record<string, unknown>;
}

const CLOCKS: Record<number, (time: string) => object> = {
  1: (time) => ({2164: {answer: time}}),
  2: (time) => ({5104: {SelectionText: time}}),
  5: (time) => ({51050: {selectionText: time}}),
  6: (time) => ({2164: {answer: time}}),
};

const event = ({typeId, clock, outcome, answers, custom = {}}: Given): Scenario => ({
  ...startScenario,
  typeId,
  custom,
  answers: {
    ...(clock === undefined ? {} : CLOCKS[typeId]?.(ago(clock))),
    ...(outcome === undefined ? {} : {stepTwoOutcome: {id: outcome}}),
    ...answers,
  },
});

const threeHours = {threeHourBundleCompleteOutcome: {id: 15}};
const sixHours = {sixHourBundleCompleteOutcome: {id: 16}};
const severityDone = {buttonStates: [3, 3, 3, 0]};

test.each<[string, Given, boolean]>([
  ['sepsis before the third hour', {typeId: 1, clock: 149, outcome: 4}, false],
  ['sepsis near the third hour', {typeId: 1, clock: 150, outcome: 4}, true],
  ['the bundle is complete', {typeId: 1, clock: 150, outcome: 4, answers: threeHours}, false],
  ['sepsis near the sixth hour', {typeId: 6, clock: 330, outcome: 7, answers: threeHours}, true],
  ['both are', {typeId: 6, clock: 330, outcome: 7, answers: {...threeHours, ...sixHours}}, false],
  ['mild sepsis, severity done', {typeId: 1, clock: 150, outcome: 4, custom: severityDone}, false],
  ['SIRS alone', {typeId: 1, clock: 150, outcome: 1}, false],
  ['maybe SIRS', {typeId: 1, clock: 150, outcome: 3}, true],
  ['sepsis without any outcome', {typeId: 1, clock: 150}, false],
  ['stroke without a decision', {typeId: 2, clock: 150}, true],
  ['stroke, no candidate', {typeId: 2, clock: 150, outcome: 9}, false],
  ['stroke, candidate', {typeId: 2, clock: 150, outcome: 10}, true],
  ['stroke, tPA ordered', {typeId: 2, clock: 150, outcome: 10, custom: {tpaOrdered: true}}, false],
  [
    'stroke, too late for a candidate',
    {typeId: 2, clock: 300, answers: {stepFourOutcome: {id: 10}, stepOneOutcome: {id: 9}}},
    false,
  ],
  ['heart attack, catheter under way', {typeId: 5, clock: 40, answers: {54017: {answer: true}}}, false],
  ['heart attack, no catheter yet', {typeId: 5, clock: 40, answers: {54017: {answer: false}}}, true],
  ['heart attack at 30 minutes', {typeId: 5, clock: 30}, true],
  ['heart attack at 90 minutes', {typeId: 5, clock: 90}, false],
  ['a clock in the future', {typeId: 5, clock: -30}, false],
  ['an unreadable clock', {typeId: 5, answers: {51050: {selectionText: 'soon'}}}, false],
  ['a code', {typeId: 3, clock: 150}, false],
])('attention: %s', (_, given, needed) => {
  expect(needsAttention(event(given), NOW)).toBe(needed);
});

const entry = (scenario: Partial<Scenario>, more: Partial<EventListEntry> = {}): EventListEntry => ({
  status: 'active',
  owner_id: 0,
  created_on: ago(60),
  ...more,
  scenario: {...startScenario, ...scenario},
});

test('alert flags stand on copies', () => {
  const given = entry(event({typeId: 5, clock: 40}));
  const [flagged] = getScenarioWithNotices([given], NOW);
  expect(flagged!.displayAlert).toBe(true);
  expect(given.displayAlert).toBeUndefined();
});

test('the most urgent event stands first', () => {
  const inOrder = {
    'sepsis EMR with alert': entry(event({typeId: 6}), {displayAlert: true}),
    'septic shock with alert': entry(event({typeId: 1, outcome: 8}), {displayAlert: true}),
    'heart attack': entry(event({typeId: 5})),
    'code of the server, older': entry(event({typeId: 3}), {care_scenario_id: 3, created_on: ago(90)}),
    'code of the server': entry(event({typeId: 3}), {care_scenario_id: 3}),
    'code of the phone': entry(event({typeId: 3})),
    'tPA candidate': entry(event({typeId: 2, outcome: 10})),
    'sepsis without time zero': entry(event({typeId: 1, outcome: 4})),
    'sepsis for two hours': entry(event({typeId: 1, outcome: 4, clock: 120})),
    'sepsis for one hour': entry(event({typeId: 1, outcome: 4, clock: 60})),
  };
  const names = new Map(Object.entries(inOrder).map(([name, one]) => [one, name]));
  const sorted = Object.values(inOrder).reverse().sort(activeSorter);
  expect(sorted.map((one) => names.get(one))).toEqual(Object.keys(inOrder));
  expect(Object.values(inOrder).map(eventPriority)).toEqual([600, 150, 50, 37, 37, 30, 24, 13, 13, 13]);
});

test("one patient's finished events follow those under way, the newest first", () => {
  const [old, recent] = [90, 30].map((age) => entry({}, {status: 'complete', created_on: ago(age)}));
  const active = entry({});
  expect([old!, active, recent!].sort(emrViewSorter)).toEqual([active, recent, old]);
  expect([old!, recent!].sort(archivedSorter)).toEqual([recent, old]);
});

const ME = 7;
const OTHER = 8;
const local = (id: string, ownerId: number, more: Partial<Scenario> = {}, pending = true) =>
  entry({patient_scenario_id: id, ownerId, ...more}, {pending});

const reloaded = (
  fromServer: EventListEntry[],
  listed: EventListEntry[],
  inOtherList: EventListEntry[] = [],
  serverKnows: (localId: string) => boolean = () => true,
) =>
  withUnsent(fromServer, {...{userId: ME, listed, inOtherList, serverKnows}, unsentStatus: () => undefined});

test('a reload of the list keeps what the server has not got', () => {
  const answers = {1: {answer: 'given'}};
  const onPhone = [
    local('never created', ME),
    local("nobody's", 0),
    local("somebody else's", OTHER),
    local('created meanwhile', ME, {answers}),
    local('changed here', ME, {serverId: 42, answers}),
    local('taken by somebody', ME, {serverId: 43, answers}),
    local('sent', ME, {serverId: 44, answers}, false),
  ];
  const fromServer = [
    local('created meanwhile', ME, {serverId: 41}),
    local('changed here', ME, {serverId: 42, status: 'complete'}),
    local('taken by somebody', OTHER, {serverId: 43}),
    local('sent', ME, {serverId: 44}),
  ];
  const merged = reloaded(fromServer, onPhone, [], (id) => id === 'created meanwhile');
  expect(
    merged.map(({scenario, pending}) => [
      scenario.patient_scenario_id,
      scenario.serverId,
      pending,
      scenario.answers === answers,
    ]),
  ).toEqual([
    ['never created', 0, true, false],
    ["nobody's", 0, true, false],
    ['created meanwhile', 41, true, true],
    ['changed here', 42, true, true],
    ['taken by somebody', 43, true, true], // until its user knows
    ['sent', 44, false, false],
  ]);
  expect(merged[3]!.scenario.status).toBe('complete');
});

test("the user's unsent events stay in the list where the user has put them", () => {
  const row = (id: string, ownerId = ME) => local(id, ownerId, {serverId: 42});
  const ids = (fromServer: EventListEntry[], onPhone: EventListEntry[], inOtherList: EventListEntry[]) =>
    reloaded(fromServer, onPhone, inOtherList).map(({scenario}) => scenario.patient_scenario_id);
  expect(ids([row('ended here'), row('running')], [], [row('ended here')])).toEqual(['running']);
  expect(ids([], [row('not in the answer'), local('sent', ME, {serverId: 43}, false)], [])).toEqual([
    'not in the answer',
  ]);
  expect(ids([row('taken by somebody', OTHER)], [], [row('taken by somebody')])).toEqual([
    'taken by somebody',
  ]);
});

test('what another phone of the user may have replaced is looked after in one of the lists', () => {
  const listed = {...local('ended elsewhere', ME, {serverId: 42}, false), lastSeen: {answers: {}}};
  const archived = reloaded([local('ended elsewhere', ME, {serverId: 42})], [], [listed]);
  expect(reloaded([], [listed])).toEqual([listed]);
  expect(archived).toMatchObject([{lastSeen: listed.lastSeen}]);
  expect(reloaded([], [listed], archived)).toEqual([]);
});

test("a new user's list holds nothing of anybody else", () => {
  const [mine, others, sent] = [local('a', ME), local('b', OTHER), local('c', OTHER, {serverId: 4}, false)];
  const [anonymous, lost] = [local('d', 0), local('e', 0, {serverId: 5})];
  expect(forNewUser([mine, others, sent, anonymous, lost], ME)).toEqual({
    stays: [mine, anonymous],
    aside: [others],
  });
});

test('what was kept for a user comes back, also into a list that was loaded before', () => {
  const answers = {1: {answer: 'given'}};
  const kept = ['known', 'unknown', 'changed since'].map((id) => local(id, ME, {answers}));
  const listed = [
    local('known', ME, {serverId: 41}, false),
    local('changed since', ME, {serverId: 42, answers: {2: {answer: 'later'}}}),
    local('sent', ME, {serverId: 43}, false),
  ];
  expect(
    withKept(listed, kept).map(({scenario, pending}) => [
      scenario.patient_scenario_id,
      scenario.serverId,
      pending,
      scenario.answers,
    ]),
  ).toEqual([
    ['unknown', 0, true, answers],
    ['known', 41, true, answers],
    ['changed since', 42, true, {...answers, 2: {answer: 'later'}}],
    ['sent', 43, false, {}],
  ]);
});
