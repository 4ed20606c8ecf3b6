/*
 * Checks which events need attention, how lists of events are sorted, and how a list from the
 * server is combined with the records on the phone. The builders stack up: one makes a scenario,
 * the next wraps it into a list entry, and a third adds ids and an owner. The merge cases run on a
 * new store each time and reduce the result to short strings, so that order, origin and pending
 * state are compared at once.
 */
import {nameOf, NOBODY, type EventRecord} from '@/scenariomodel/scenario/record';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {Scenario} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {getScenarioWithNotices, needsAttention} from './alerts';
import {activeSorter, archivedSorter, emrViewSorter, eventPriority} from './order';
import type {EventListEntry} from './state';
import {withRecords} from './records';

const NOW = new Date('2026-03-05T16:00:00Z');
/**
 * Counts back from the fixed time, so ago(150) is 13:30 UTC. A negative number gives a time still
 * to come: ago(-30) is 16:30.
 */
const ago = (minutes: number) => new Date(NOW.getTime() - minutes * 60_000).toISOString();

interface Given {
  typeId: number;
  /** Minutes since time zero, last known normal or arrival. */
  clock?: number;
  outcome?: number;
  answers?: Record<string, unknown>;
  custom?: Record<string, unknown>;
}

/**
 * Each type keeps its time under its own answer key, and the field's spelling differs too. A type
 * without an entry, such as 3, gets no clock at all, even if the case gives one.
 */
const CLOCKS: Record<number, (time: string) => object> = {
  1: (time) => ({2164: {answer: time}}),
  2: (time) => ({5104: {SelectionText: time}}),
  5: (time) => ({51050: {selectionText: time}}),
  6: (time) => ({2164: {answer: time}}),
};

/**
 * The given answers are spread last, so they win over a clock or outcome under the same key. That
 * is how a case can put in an unreadable time.
 */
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

// Neighbouring cases differ in as little as possible, so a failure points to one condition. With
// outcome 4, 149 minutes gives false and 150 gives true; the same 150 minutes gives false again
// once the bundle is complete.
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
  ['heart attack, catheter under way', {typeId: 5, clock: 40, answers: {54017: {answer: true}}}, true],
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

test('alert flags are set on copies of the entries', () => {
  const given = entry(event({typeId: 5, clock: 40}));
  const [flagged] = getScenarioWithNotices([given], NOW);
  expect(flagged!.displayAlert).toBe(true);
  // The flag must not be written into the entry that was passed in.
  expect(given.displayAlert).toBeUndefined();
});

test('the most urgent event stands first', () => {
  // The keys stand in the expected order, and the test compares against them, so moving a line
  // here changes what is expected.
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
  // Entries are looked up by identity, which works because sorting moves the same objects around.
  const names = new Map(Object.entries(inOrder).map(([name, one]) => [one, name]));
  // Reversed first, so that a sorter that leaves everything in place fails.
  const sorted = Object.values(inOrder).reverse().sort(activeSorter);
  expect(sorted.map((one) => names.get(one))).toEqual(Object.keys(inOrder));
  // Equal numbers show where priority alone doesn't decide. Both codes of the server have 37, and
  // the older one goes first; the three sepsis events have 13, and two hours goes before one.
  expect(Object.values(inOrder).map(eventPriority)).toEqual([600, 150, 50, 37, 37, 30, 24, 13, 13, 13]);
});

test("one patient's finished events follow those under way, the newest first", () => {
  // The active entry dates from 15:00, between these two at 14:30 and 15:30, so only its status
  // can put it first.
  const [old, recent] = [90, 30].map((age) => entry({}, {status: 'complete', created_on: ago(age)}));
  const active = entry({});
  expect([old!, active, recent!].sort(emrViewSorter)).toEqual([active, recent, old]);
  expect([old!, recent!].sort(archivedSorter)).toEqual([recent, old]);
});

const ME = 7;
const OTHER = 8;
const row = (id: string, ownerId = ME, more: Partial<Scenario> = {}) =>
  entry(
    {patient_scenario_id: id, serverId: 42, status: 'active', ownerId, ...more},
    {status: more.status ?? 'active', owner_id: ownerId},
  );
/**
 * One shared object: finding this very object in a listed scenario proves that it came from the
 * phone's record, as rows from the server don't have it.
 */
const answers = {1: {answer: 'given'}};
type Held = Partial<EventRecord> & {event?: Partial<Scenario>; userId?: number};

/** The list of active or archived events that a user sees whose phone has these records. */
function listed(
  rows: EventListEntry[],
  held: Record<string, Held>,
  isActive = true,
  other: EventListEntry[] = [],
) {
  // A record counts as unsent and known to the server unless the case says otherwise. Its key
  // includes the user, so it can be held for somebody else.
  const records = Object.entries(held).map(([id, {event, userId = ME, ...record}]) => {
    const own = {...row(id, userId).scenario, answers, ...event};
    return [nameOf(userId, id), {own, base: {}, unsent: true, ...record}];
  });
  const {store, getState} = createAppStore();
  store.dispatch({type: 'SET_USER_ID', payload: ME});
  store.dispatch({type: 'SET_EVENT_RECORDS', payload: Object.fromEntries(records)});
  // Fills the list that is not being asked for, since an event there can affect the result.
  store.dispatch({type: isActive ? 'SET_EVENT_ARCHIVED' : 'SET_EVENT_ACTIVE', payload: other});
  return withRecords(rows, isActive, getState()).map(({scenario, pending}) =>
    [scenario.patient_scenario_id, pending && 'pending', scenario.answers === answers && 'own']
      .filter(Boolean)
      .join(),
  );
}

test('a list from the server shows what only this phone has', () => {
  const rows = [row('changed here'), row('taken by somebody', OTHER), row('sent'), row('may be replaced')];
  const held: Record<string, Held> = {
    'never created': {base: null, event: {serverId: 0}},
    'not in the answer': {},
    "somebody else's": {userId: OTHER},
    "nobody's": {userId: NOBODY, base: null, event: {serverId: 0, ownerId: OTHER}},
    'changed here': {},
    'taken by somebody': {}, // until its user knows
    sent: {unsent: false},
    'may be replaced': {unsent: false, sent: {}},
  };
  // Events that only the phone has come before the server's rows, which keep their order. The
  // record held for another user is missing.
  expect(listed(rows, held)).toEqual([
    "nobody's,pending,own",
    'never created,pending,own',
    'not in the answer,pending,own',
    'changed here,pending,own',
    'taken by somebody,pending,own',
    'sent',
    'may be replaced,own',
  ]);
});

// The phone's status decides the list: a record with status complete removes the active row, and
// adds the event to the archive even when the server sent no rows.
test.each<[string, EventListEntry[], Held, boolean, string[]]>([
  ['ended here', [row('a')], {event: {status: 'complete'}}, true, []],
  ['ended here', [], {event: {status: 'complete'}}, false, ['a,pending,own']],
  ['taken up again here', [row('a', ME, {status: 'complete'})], {}, false, []],
  ['ended elsewhere, and sent from here', [], {unsent: false, sent: {}}, true, []],
])('an event that was %s is in one list only', (_what, rows, held, isActive, shown) => {
  expect(listed(rows, {a: held}, isActive, [row('a', ME, {status: 'complete'})])).toEqual(shown);
});
