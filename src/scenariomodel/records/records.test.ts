import {ann, at, bob, codeBlue, record, twoCycles} from '../testing/code';
import type {ProtocolStep, ScenarioAnswers} from '../types';
import {transform} from './index';
import {codeBlueMetrics} from './metrics';

const outcome = (id: number, user = ann) => ({id, user, time: at('10:00:00')});

test.each([
  [
    'sepsis',
    1,
    {
      stepOneOutcome: 1,
      stepThreeOutcome: 7,
      threeHourBundleCompleteOutcome: 15,
      sixHourBundleCompleteOutcome: 16,
    },
    [7, 15, 16],
  ],
  ['sepsis with a bundle only', 6, {threeHourBundleCompleteOutcome: 15}, [15]],
  ['stroke', 2, {stepOneOutcome: 10, stepThreeOutcome: 12, stepFourOutcome: 9}, [10]],
  [
    'heart attack',
    5,
    {stepThreeOutcome: 50, stepFourOutcome: 54, stepTwoOutcome: 56, stepFiveOutcome: 57},
    [56],
  ],
  ['code blue', 3, {stepOneOutcome: 1}, []],
])('%s sends its furthest outcome and the bundles', (_name, typeId, ids, sent) => {
  const answers = Object.fromEntries(Object.entries(ids).map(([key, id]) => [key, outcome(id)]));
  expect(transform(typeId, [], answers).map((row) => 'outcome_id' in row && row.outcome_id)).toEqual(sent);
});

const step = (...questions: {id: number; type: string; [field: string]: unknown}[]): ProtocolStep => ({
  text: 'Step',
  questions: questions.map((question) => ({name: `q${question.id}`, ...question})),
});

test('each answer gives its rows with the number of its step, and an odd one costs no other', () => {
  const steps = [
    step({id: 1, type: 'boolean'}, {id: 2, type: 'constructor'}),
    step({id: 3, type: 'boolean'}, {id: 4, type: 'modalCheckBoxList', options: null}),
  ];
  const answers = {
    1: record(1, 'boolean', {answer: true, time: at('10:00:00')}),
    2: record(2, 'constructor', {answer: true}),
    3: record(3, 'boolean', {answer: false, time: at('10:00:01')}),
    4: record(4, 'modalCheckBoxList', {selectedIndexes: [9]}),
  };
  expect(transform(1, steps, answers)).toMatchObject([
    {question_id: 1, answer_id: [1], user_id: 7, step: 1},
    {question_id: 3, answer_id: [2], step: 2},
    {question_id: 4, step: 2},
  ]);
});

test('a tick that two pages share is one order', () => {
  const order = {id: 54014, type: 'LabOrder'};
  const answers = {54014: record(54014, 'LabOrder', {time: at('10:00:00')})};
  expect(transform(5, [step({...order, pageIndex: 3}, {...order, pageIndex: 4})], answers)).toHaveLength(1);
});

test('what was documented afterwards goes out under the questions of the running code', () => {
  const {steps} = codeBlue();
  const shock = {value: 200, text: 'Clear and Deliver Shock', time: at('09:50:00'), user: ann};
  const answers = {905: record(905, 'radioShockSequence', {answer: 200, history: [shock, shock]}), 906: null};
  const rows = transform(3, steps, answers).filter((row) => 'step' in row);
  expect(rows).toMatchObject([
    {question_id: 301, step: 8},
    {question_id: 301, step: 8},
  ]);
});

test('a code sends its outcome with the step of its end', () => {
  const {steps, answers} = codeBlue();
  expect(transform(3, steps, answers)).toContainEqual({
    user_id: 7,
    outcome_id: 13,
    time: at('10:30:00'),
    step: 5,
  });
});

/** Metric id and value of each record. */
const metrics = (answers: ScenarioAnswers) =>
  codeBlueMetrics(3, answers).map(({question_id, userdata}) => [question_id, userdata]);

test('the timing of a code with two cycles', () => {
  expect(metrics(twoCycles)).toEqual([
    [804, '2024-03-05T10:00:00Z'],
    [800, '95'], // no pulse at 10:00:00, compressions at 10:01:35
    [802, '0'],
    [802, '0'],
    [801, '190'],
    [805, '150'],
    [803, '270'], // from the arrest, not from the first press at 10:00:05
  ]);
  expect(codeBlueMetrics(3, twoCycles).find(({question_id}) => question_id === 805)?.user_id).toBe(bob.id);
  expect(codeBlueMetrics(1, twoCycles)).toEqual([]);
});

const cycles = (...starts: string[]) =>
  record(200, 'compressionTimer', {
    history: starts.map((clock, place) => ({value: place + 1, startTime: at(clock), user: ann})),
  });
const timer = (...marks: [string, string][]) =>
  record(103, 'multiTotalTimer', {history: marks.map(([answer, clock]) => ({answer, time: at(clock)}))});
const times = (id: number, ...clocks: string[]) =>
  record(id, 'hiddenTime', {
    time: at('12:00:00'),
    answer: clocks.map((clock) => ({time: at(clock), user: ann})),
  });

test.each<[string, ScenarioAnswers, number, string[]]>([
  [
    'a change to the defibrillator and the wait for the shock are counted once',
    {
      200: cycles('10:00:00', '10:02:00'),
      103: timer(['start', '10:00:00'], ['end', '10:05:00']),
      201: record(201, 'selectDevice', {
        history: [
          {answer: 0, analyze: at('10:02:10')},
          {answer: 1, analyze: at('10:02:50')},
        ],
      }),
      301: record(301, 'shockSequence', {
        history: [
          {text: 'Return to Compressions', time: at('10:03:00')},
          {text: 'Clear and Deliver Shock', time: at('10:03:25')},
        ],
      }),
    },
    802,
    ['0', '65'],
  ],
  [
    'compressions before the code: a run, and one that goes on into the first cycle',
    {
      200: cycles('10:02:00'),
      103: timer(['start', '10:02:00'], ['end', '10:05:00']),
      902: times(902, '10:00:00', '10:00:30'),
      903: times(903, '10:01:00'),
    },
    802,
    ['60', '90'],
  ],
  [
    'a stop before any start counts for nothing',
    {903: times(903, '10:00:00'), 902: times(902, '10:01:00')},
    802,
    [],
  ],
  [
    'compressions that ran when the code began took no time',
    {
      102: record(102, 'booleanCB', {answer: false, time: at('10:00:00')}),
      200: record(200, 'compressionTimer', {
        history: [{value: 1, startTime: at('10:01:00'), cprInProgress: true}],
      }),
    },
    800,
    ['0'],
  ],
  [
    'compressions from before the arrest say nothing about the delay',
    {
      102: record(102, 'booleanCB', {answer: false, time: at('10:05:00')}),
      200: cycles('10:06:00'),
      902: times(902, '10:00:00'),
    },
    800,
    [],
  ],
  [
    'a shock that was documented afterwards came first',
    {
      102: record(102, 'booleanCB', {answer: false, time: at('10:00:00')}),
      301: record(301, 'shockSequence', {
        history: [{text: 'Clear and Deliver Shock', time: at('10:03:00')}],
      }),
      905: record(905, 'radioShockSequence', {
        history: [{text: 'Clear and Deliver Shock', value: 200, time: at('10:01:00')}],
      }),
    },
    801,
    ['60'],
  ],
  [
    'a defibrillator before the AED takes from the cycle',
    {
      200: cycles('10:00:00', '10:02:00'),
      103: timer(['start', '10:00:00'], ['end', '10:05:00']),
      201: record(201, 'selectDevice', {
        history: [
          {answer: 1, analyze: at('10:00:30')},
          {answer: 0, analyze: at('10:01:00')},
        ],
      }),
    },
    802,
    ['-30', '0'],
  ],
  [
    'an extra end after the end of a code is not paired with the next start',
    {
      102: record(102, 'booleanCB', {answer: false, time: at('10:00:00')}),
      103: timer(
        ['start', '10:00:00'],
        ['end', '10:10:00'],
        ['end', '10:11:00'],
        ['start', '10:20:00'],
        ['end', '10:30:00'],
      ),
    },
    803,
    ['600', '600'],
  ],
  [
    'a patient who only lost the pulse after a first end had no time without one before it',
    {
      103: timer(['start', '10:01:00'], ['end', '10:01:00'], ['start', '10:02:00'], ['end', '10:03:00']),
      602: record(602, 'multiHiddenTime', {history: [{answer: true, time: at('10:01:50')}]}),
    },
    803,
    ['0', '60'],
  ],
  [
    'half a second counts as the next one',
    {102: record(102, 'booleanCB', {answer: 0, time: at('10:00:00.500')}), 200: cycles('10:00:10.499')},
    800,
    ['9'],
  ],
])('%s', (_name, answers, id, values) => {
  expect(metrics(answers).flatMap(([each, value]) => (each === id ? value : []))).toEqual(values);
});
