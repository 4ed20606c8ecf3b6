import {initialCB} from '@/protocols';
import {totalRows} from '../document/totals';
import {Questions, type Drug} from '../keys';
import {codeBlueMetrics} from '../records/metrics';
import {at, record} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {startScenario} from '../scenario/state';
import {questionOf} from '../utils';
import {drugGiven, lastTyped, shocksGiven} from './doses';

const {EPINEPHRINE, AMIODARONE} = Questions;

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
const codeWith = (answers: ScenarioAnswers) => ({
  ...startScenario,
  typeId: 3,
  steps: initialCB('1001' in answers).steps,
  answers: {103: pulseless, 200: cycle, ...answers},
});

// How many doses, when the clock began, and the number of the next dose.
test.each<[string, Drug, ScenarioAnswers, [number, string?, number?]]>([
  ['nothing', EPINEPHRINE, {}, [0, undefined, 1]],
  ['START', EPINEPHRINE, started(EPINEPHRINE, ['10:01:00', '1 mg']), [1, '10:01:00', 2]],
  ['"Epinephrine"', EPINEPHRINE, typed(40435, ['10:01:00', '1']), [1, '10:01:00', 2]],
  ['"Epi IV/IO"', EPINEPHRINE, {...CHILD, ...typed(41703, ['10:01:00', '0.1'])}, [1, '10:01:00', 2]],
  ['"Epi ETT"', EPINEPHRINE, {...CHILD, ...typed(41704, ['10:01:00', '1'])}, [1, '10:01:00', 2]],
  ['"Amiodarone"', AMIODARONE, typed(41502, ['10:01:00', '300']), [1, '10:01:00', 2]],
  [
    'epinephrine before the code',
    EPINEPHRINE,
    earlier(906, 'hiddenSingleDose', ['09:50:00', '1 mg']),
    [1, '09:50:00', 2],
  ],
  [
    'an infusion, a spritzer and an injection into a muscle',
    EPINEPHRINE,
    {
      ...typed(40704, ['10:01:00', '1']),
      ...typed(41705, ['10:01:00', '1']),
      ...typed(40434, ['10:01:00', '1']),
    },
    [0, undefined, 1],
  ],
  ['an infusion', AMIODARONE, typed(40700, ['10:01:00', '1']), [0, undefined, 1]],
  [
    'doses typed while there was a pulse',
    EPINEPHRINE,
    typed(40435, ['09:59:59', '1'], ['10:15:00', '1']),
    [0, undefined, 1],
  ],
  [
    'a dose typed after the pulse was lost again',
    EPINEPHRINE,
    typed(40435, ['10:21:00', '1']),
    [1, '10:21:00', 2],
  ],
  [
    'START, and the same dose typed again at once and later',
    EPINEPHRINE,
    {...started(EPINEPHRINE, ['10:01:00', '1 mg']), ...typed(40435, ['10:01:59', '1.0'], ['10:02:00', '1'])},
    [2, '10:02:00', 3],
  ],
  [
    "a child's START, typed again, and another dose",
    EPINEPHRINE,
    {
      ...CHILD,
      ...started(EPINEPHRINE, ['10:01:00', '0.126mg | 1.26ml']),
      ...typed(41703, ['10:01:20', '0.13'], ['10:01:40', '0.2']),
    },
    [2, '10:01:40', 3],
  ],
  [
    "a child's START, typed again, and a further dose of almost the same amount",
    AMIODARONE,
    {
      ...CHILD,
      ...started(AMIODARONE, ['10:02:09', '62.5mg | 1.25ml']),
      ...typed(41502, ['10:02:18', '63'], ['10:02:59', '60']),
    },
    [2, '10:02:59', 3],
  ],
  [
    'an earlier dose that is entered later',
    EPINEPHRINE,
    {
      ...started(EPINEPHRINE, ['10:05:00', '1 mg']),
      ...earlier(906, 'hiddenSingleDose', ['09:50:00', '1 mg']),
    },
    [2, '10:05:00', 3],
  ],
  [
    'doses that are struck out',
    EPINEPHRINE,
    {
      ...started(EPINEPHRINE, ['10:02:00', '1 mg'], ['10:05:00', '1 mg']),
      ...typed(40435, ['10:08:00', '1']),
      ...earlier(906, 'hiddenSingleDose', ['09:50:00', '1 mg']),
      ...struckOut('202-2', '40435-0', '906-0'),
    },
    [1, '10:02:00', 2],
  ],
  [
    'a START that is struck out, and the dose typed instead',
    EPINEPHRINE,
    {
      ...started(EPINEPHRINE, ['10:01:00', '1 mg']),
      ...typed(40435, ['10:01:20', '1']),
      ...struckOut('202-1'),
    },
    [1, '10:01:20', 2],
  ],
  [
    "an adult's dose that is struck out, before the patient turns out to be a child",
    EPINEPHRINE,
    {...CHILD, ...typed(40435, ['10:01:00', '1'], ['10:05:00', '1']), ...struckOut('40435-1')},
    [1, '10:01:00', 2],
  ],
  ['150 mg alone', AMIODARONE, earlier(907, 'dosageSelect', ['09:50:00', '150 mg']), [1, '09:50:00', 1]],
  [
    '150 mg, then 300 mg',
    AMIODARONE,
    {...earlier(907, 'dosageSelect', ['09:50:00', '150 mg']), ...started(AMIODARONE, ['10:01:00', '300 mg'])},
    [2, '10:01:00', 2],
  ],
  [
    '300 mg and 150 mg',
    AMIODARONE,
    typed(41502, ['10:01:00', '300'], ['10:05:00', '150']),
    [2, '10:05:00', undefined],
  ],
  [
    "a child's two doses",
    AMIODARONE,
    {...CHILD, ...typed(41502, ['10:01:00', '50'], ['10:05:00', '50'])},
    [2, '10:05:00', 3],
  ],
  [
    "a child's three doses",
    AMIODARONE,
    {...CHILD, ...typed(41502, ['10:01:00', '50'], ['10:05:00', '50'], ['10:08:00', '50'])},
    [3, '10:08:00', undefined],
  ],
])('the patient was given %s', (_, drug, answers, [count, clock, next]) => {
  const code = codeWith(answers);
  const startTime = clock && at(clock);
  expect(drugGiven(code, drug)).toEqual({dosageCount: count, startTime, next, running: !!count && !!next});

  const totals = totalRows({...code, now: new Date()});
  expect(totals.find(({id}) => id === `totals${drug}`)!.answer).toBe(count ? String(count) : null);
  const metric = codeBlueMetrics(3, code.steps, code.answers);
  expect(metric.some(({question_id}) => question_id === (drug === EPINEPHRINE ? 805 : 806))).toBe(count > 0);
});

const ETT = {
  ...CHILD,
  202: record(202, 'medTimer', {
    history: [{value: 1, startTime: at('10:05:00'), dosage: '1mg | 1ml', routeLabel: '(ETT)'}],
  }),
};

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

test('shocks before the code count with those of the code; a newborn who needed none had none', () => {
  const shocks = (id: number, type: string, ...steps: object[]) => ({
    [id]: record(id, type, {answer: 1, history: steps.map((step) => ({time: at('10:01:00'), ...step}))}),
  });
  const delivered = {text: 'Clear and Deliver Shock'};
  const notIndicated = {text: 'Defibrillator Charge to', value: 'Shock Not Indicated - Neonate'};
  const code = codeWith({
    ...shocks(301, 'shockSequence', {text: 'Return to Compressions'}, notIndicated, delivered),
    ...shocks(905, 'radioShockSequence', {...delivered, value: 200}, {...delivered, value: 300}),
    ...struckOut('905-1'),
  });
  expect([shocksGiven(code).length, shocksGiven(code, true).length]).toEqual([2, 3]);
});
