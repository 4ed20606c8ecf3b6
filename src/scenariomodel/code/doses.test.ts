/*
 * Checks which entries count as a dose or a shock, and for whom. The helpers build records of
 * doses that were started, typed or given before the code, and `codeWith` lays them into one
 * scenario with a pulseless clock and a compression cycle. The first table reads each scenario
 * through the drug timer, the totals and the metrics, as doses from before the code count in the
 * last two alone. The other tests cover the text beside typed fields and the two counts of shocks.
 */
import {initialCB} from '@/protocols';
import {totalRows} from '../document/totals';
import {Questions, type Drug} from '../keys';
import {codeBlueMetrics} from '../records/metrics';
import {at, record} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {startScenario} from '../scenario/state';
import {questionOf} from '../utils';
import {drugGiven, lastTyped, shocksGiven, shocksInCode} from './doses';

const {EPINEPHRINE, AMIODARONE} = Questions;

/**
 * The value numbers the doses from 1, and striking out goes by it: '202-2' takes the dose of 10:05
 * from a list of two. The clock stands in `startTime`, which `dosesStarted` copies to `time`
 * before it sorts.
 */
const started = (drug: Drug, ...doses: [clock: string, dosage: string][]) => ({
  [drug]: record(drug, 'medTimer', {
    history: doses.map(([clock, dosage], place) => ({value: place + 1, startTime: at(clock), dosage})),
  }),
});
const typed = (id: number, ...doses: [clock: string, value: string][]) => ({
  [id]: record(id, 'cbFreeText', {history: doses.map(([clock, value]) => ({value, time: at(clock)}))}),
});
const earlier = (id: number, type: string, ...doses: [clock: string, dosage: string][]) => ({
  [id]: record(id, type, {
    answer: 0,
    history: doses.map(([clock, dosage]) => ({value: 0, dosage, time: at(clock)})),
  }),
});
const struckOut = (...ids: string[]) => ({
  EVENT_DOC_DELETED_ENTRIES: Object.fromEntries(ids.map((id) => [id, {time: at('10:30:00')}])),
});

/** Without a pulse from 10:00 to 10:10, and again since 10:20. */
const pulseless = record(103, 'multiTotalTimer', {
  history: [
    {answer: 'start', time: at('10:00:00')},
    {answer: 'end', time: at('10:10:00')},
    {answer: 'start', time: at('10:20:00')},
  ],
});
const cycle = record(200, 'compressionTimer', {history: [{value: 1, startTime: at('10:00:00')}]});
const CHILD = {1001: record(1001, 'radioBoolean', {answer: true})};
/**
 * The steps depend on whether 1001 is present, whatever its answer. A row's answers are spread
 * last, so one that brings its own 103 or 200 replaces these clocks.
 */
const codeWith = (answers: ScenarioAnswers) => ({
  ...startScenario,
  typeId: 3,
  steps: initialCB('1001' in answers).steps,
  answers: {103: pulseless, 200: cycle, ...answers},
});

// How many doses the timer counts, when its clock began, the number of the next dose, and how many were given in all.
test.each<[string, Drug, ScenarioAnswers, [number, string?, number?], total?: number]>([
  ['nothing', EPINEPHRINE, {}, [0, undefined, 1]],
  ['START', EPINEPHRINE, started(EPINEPHRINE, ['10:01:00', '1 mg']), [1, '10:01:00', 2]],
  [
    'START, and what was typed later',
    EPINEPHRINE,
    {...started(EPINEPHRINE, ['10:01:00', '1 mg']), ...typed(40435, ['10:02:30', '1'])},
    [1, '10:01:00', 2],
  ],
  ['typed amiodarone alone', AMIODARONE, typed(41502, ['10:01:00', '300']), [0, undefined, 1]],
  [
    '300 mg, which is typed again 90 seconds later',
    AMIODARONE,
    {...started(AMIODARONE, ['10:01:00', '300 mg']), ...typed(41502, ['10:02:30', '300'])},
    [1, '10:01:00', 2],
  ],
  [
    "a child's START, and what was typed",
    EPINEPHRINE,
    {
      ...CHILD,
      ...started(EPINEPHRINE, ['10:01:00', '0.126mg | 1.26ml']),
      ...typed(41703, ['10:01:20', '0.13']),
      ...typed(41704, ['10:05:00', '1']),
    },
    [1, '10:01:00', 2],
  ],
  [
    'a dose before the code alone',
    EPINEPHRINE,
    earlier(906, 'hiddenSingleDose', ['09:50:00', '1 mg']),
    [0, undefined, 1],
    1,
  ],
  [
    'START, and doses before the code',
    AMIODARONE,
    {
      ...started(AMIODARONE, ['10:05:00', '300 mg']),
      ...earlier(907, 'dosageSelect', ['09:50:00', '300 mg'], ['09:55:00', '150 mg']),
    },
    [1, '10:05:00', 2],
    3,
  ],
  [
    'doses that are struck out',
    EPINEPHRINE,
    {
      ...started(EPINEPHRINE, ['10:02:00', '1 mg'], ['10:05:00', '1 mg']),
      ...earlier(906, 'hiddenSingleDose', ['09:50:00', '1 mg']),
      ...struckOut('202-2', '906-0'),
    },
    [1, '10:02:00', 2],
  ],
  [
    '300 mg and 150 mg',
    AMIODARONE,
    started(AMIODARONE, ['10:01:00', '300 mg'], ['10:05:00', '150 mg']),
    [2, '10:05:00', undefined],
  ],
  [
    "a child's two doses",
    AMIODARONE,
    {...CHILD, ...started(AMIODARONE, ['10:01:00', '50mg'], ['10:05:00', '50mg'])},
    [2, '10:05:00', 3],
  ],
  [
    "a child's three doses",
    AMIODARONE,
    {...CHILD, ...started(AMIODARONE, ['10:01:00', '50mg'], ['10:05:00', '50mg'], ['10:08:00', '50mg'])},
    [3, '10:08:00', undefined],
  ],
])('the patient was given %s', (_, drug, answers, [count, clock, next], total = count) => {
  const code = codeWith(answers);
  const startTime = clock && at(clock);
  // The pulseless clock ends on a start, so it never stops the timer here, and `running` hangs on
  // the doses alone: one given and another allowed. An adult who had 300 mg and 150 mg has no next
  // dose; a child who had two may have a third.
  expect(drugGiven(code, drug)).toEqual({dosageCount: count, startTime, next, running: !!count && !!next});

  const totals = totalRows({...code, now: new Date()});
  // The total equals the timer's count unless a row gives its own: one dose started and two before
  // the code make 3, while the next dose is still number 2. Without any dose the answer is null,
  // not '0'.
  expect(totals.find(({id}) => id === `totals${drug}`)!.answer).toBe(total ? String(total) : null);
  const metric = codeBlueMetrics(3, code.steps, code.answers);
  // One dose from before the code is enough for the metric, even where the timer counts 0. A typed
  // dose alone is not.
  expect(metric.some(({question_id}) => question_id === (drug === EPINEPHRINE ? 805 : 806))).toBe(total > 0);
});

/**
 * `lastTyped` strips the brackets and looks for ETT in the text of the field, so this dose shows
 * beside one route only. A dose without a `routeLabel` fits every text, since each contains the
 * empty string.
 */
const ETT = {
  ...CHILD,
  202: record(202, 'medTimer', {
    history: [{value: 1, startTime: at('10:05:00'), dosage: '1mg | 1ml', routeLabel: '(ETT)'}],
  }),
};

// The expected clocks are six hours behind those given to `at`: 10:05 reads 04:05. The later entry
// wins, whether typed or started, so 0.5 mg typed at 10:15 hides the dose of 10:05.
test.each<[string, number, ScenarioAnswers, string[]]>([
  ['nothing', 40435, {}, []],
  ['a typed dose', 40435, typed(40435, ['10:01:00', '1']), ['1 mg', 'at 04:01']],
  ['a dose that was started', 40435, started(EPINEPHRINE, ['10:05:00', '1 mg']), ['1 mg', 'at 04:05']],
  [
    'a dose that was typed after the pulse was back',
    40435,
    {...typed(40435, ['10:15:00', '0.5']), ...started(EPINEPHRINE, ['10:05:00', '1 mg'])},
    ['0.5 mg', 'at 04:15'],
  ],
  ["a child's dose into the airway, not beside the other route", 41703, ETT, []],
  ["a child's dose into the airway", 41704, ETT, ['1 mg', 'at 04:05']],
  ['an infusion', 40704, {...started(EPINEPHRINE, ['10:05:00', '1 mg'])}, []],
])('beside the field stands %s', (_, id, answers, expected) => {
  const code = codeWith(answers);
  expect(lastTyped(questionOf(code, id)!, code)).toEqual(expected);
});

test('shocks before the code count in the total alone, and a newborn who needed none for the drugs alone', () => {
  const shocks = (id: number, type: string, ...steps: object[]) => ({
    [id]: record(id, type, {answer: 1, history: steps.map((step) => ({time: at('10:01:00'), ...step}))}),
  });
  const delivered = {text: 'Clear and Deliver Shock'};
  const notIndicated = {text: 'Defibrillator Charge to', value: 'Shock Not Indicated - Neonate'};
  const code = codeWith({
    ...shocks(301, 'shockSequence', {text: 'Return to Compressions'}, notIndicated, delivered),
    ...shocks(905, 'radioShockSequence', {...delivered, value: 200}, {...delivered, value: 300}, delivered),
    ...struckOut('905-1'),
  });
  // The return to compressions is no shock, which leaves 2 steps for the drugs. Only one of them
  // bears the text of a delivered shock; with the two earlier shocks that are not struck out, the
  // total is 3.
  expect([shocksGiven(code).length, shocksInCode(code).length]).toEqual([3, 2]);
});
