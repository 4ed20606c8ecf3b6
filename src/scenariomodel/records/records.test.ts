/*
 * Checks what an event sends to the server by feeding hand-built answers, keyed by question id, to
 * transform or straight to codeBlueMetrics and comparing the rows that come back. The first tests
 * cover outcomes, step numbers and shared or odd answers. The middle ones trace the timing of a
 * code, where figures are seconds written as text and small helpers turn clock times into the
 * records of a timer, a list or a pulse check. The last ones run the same answers twice, without
 * and with an entry struck out, and compare the two results. The steps of a code are built once
 * and shared by the tests of its timing and of struck entries.
 */
import {ann, at, bob, codeBlue, record, twoCycles} from '../testing/code';
import type {BackendRecord, ProtocolStep, ScenarioAnswers, StrikeOuts} from '../types';
import {EventDocumentSelectors} from '../document';
import {transform} from './index';
import {codeBlueMetrics} from './metrics';

/**
 * The outcomes share one time, so nothing but the id can decide which of them is the furthest.
 */
const outcome = (id: number, user = ann) => ({id, user, time: at('10:00:00')});

// The highest id among the leading outcomes of the care type wins, and the bundles follow it.
// Stroke looks at steps one and four only, so of 10, 12 and 9 it sends 10. For a heart attack, 57
// is passed over because step five is no leading outcome, which leaves 56. The id 60 is ranked as
// 0: it loses to 50 although it is larger, yet it still goes out when nothing else was recorded.
// Code blue has no list of leading outcomes and sends none this way.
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
  ['heart attack without symptoms', 5, {stepOneOutcome: 60, stepThreeOutcome: 50}, [50]],
  ['heart attack without symptoms and findings', 5, {stepOneOutcome: 60}, [60]],
  ['code blue', 3, {stepOneOutcome: 1}, []],
])('%s sends its furthest outcome and the bundles', (_name, typeId, ids, sent) => {
  const answers = Object.fromEntries(Object.entries(ids).map(([key, id]) => [key, outcome(id)]));
  // A row without an outcome_id becomes false instead of being dropped, so an unexpected metric
  // row would make the comparison fail as well.
  expect(transform(typeId, [], answers).map((row) => 'outcome_id' in row && row.outcome_id)).toEqual(sent);
});

test('an outcome that was stored without a user goes out as its owner’s', () => {
  const answers = {stepOneOutcome: {id: 9, time: at('10:00:00')}};
  // The care type comes from the first argument, 2, not from the event. With no steps loaded, the
  // event serves only to supply ownerId.
  const sent = transform(2, [], answers, {...codeBlue(answers), ownerId: 8});
  expect(sent).toEqual([{user_id: 8, outcome_id: 9, time: at('10:00:00')}]);
});

/**
 * The generated name comes before the spread, so a question that brings its own name keeps it.
 */
const step = (...questions: {id: number; type: string; [field: string]: unknown}[]): ProtocolStep => ({
  text: 'Step',
  questions: questions.map((question) => ({name: `q${question.id}`, ...question})),
});

// Question 2 has a type named like a member that plain objects inherit, and must yield no row.
// Question 4 has null for options and a selected index of 9, yet its row is still expected.
// Neither may cost questions 1 and 3 their rows.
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
  // For arrays toMatchObject also compares the length, so a row for question 2 would fail here
  // although the fields of the rows are matched only in part. The steps are counted from 1.
  expect(transform(1, steps, answers)).toMatchObject([
    {question_id: 1, answer_id: [1], user_id: 7, step: 1},
    {question_id: 3, answer_id: [2], step: 2},
    {question_id: 4, step: 2},
  ]);
});

// Questions are reduced by id within one step, before rows are built. Without that the single
// answer under 54014 would be read once for page 3 and again for page 4, giving two rows.
test('a tick that two pages share is one order', () => {
  const order = {id: 54014, type: 'LabOrder'};
  const answers = {54014: record(54014, 'LabOrder', {time: at('10:00:00')})};
  expect(transform(5, [step({...order, pageIndex: 3}, {...order, pageIndex: 4})], answers)).toHaveLength(1);
});

test('what was documented afterwards goes out under the questions of the running code', () => {
  const {steps} = codeBlue();
  const shock = {value: 200, text: 'Clear and Deliver Shock', time: at('09:50:00'), user: ann};
  // The same shock is listed twice on purpose: entries of a history are not merged, so two rows
  // must come out. The null under 906 is an answer that was emptied and gives no row.
  const answers = {905: record(905, 'radioShockSequence', {answer: 200, history: [shock, shock]}), 906: null};
  // Metric rows carry no step and drop out here. What remains must be two rows under 301, the
  // analyticsId of question 905, with step 8 for the place 7. A third row would mean that this
  // step had also been sent the ordinary way.
  const rows = transform(3, steps, answers).filter((row) => 'step' in row);
  expect(rows).toMatchObject([
    {question_id: 301, step: 8},
    {question_id: 301, step: 8},
  ]);
});

test('a code sends its outcome with the step of its end', () => {
  const {steps, answers} = codeBlue();
  // Code blue has no leading outcomes, and the rows made from those carry no step. The step in
  // this row shows that it was built from a question of the fifth step.
  expect(transform(3, steps, answers)).toContainEqual({
    user_id: 7,
    outcome_id: 13,
    time: at('10:30:00'),
    step: 5,
  });
});

const {steps} = codeBlue();

/** Metric id and value of each record. */
const metrics = (answers: ScenarioAnswers) =>
  codeBlueMetrics(3, steps, answers).map(({question_id, userdata}) => [question_id, userdata]);

test('the timing of a code with two cycles', () => {
  // The order is part of the expectation: arrest, cycles, shock, doses, then periods without a
  // pulse. A figure that has no mark gives no row at all, which is why 806 is absent here.
  expect(metrics(twoCycles)).toEqual([
    [804, '2024-03-05T10:00:00Z'],
    [800, '95'], // no pulse at 10:00:00, compressions at 10:01:35
    [802, '0'],
    [802, '0'],
    [801, '190'],
    [805, '150'],
    [803, '270'], // from the arrest, not from the first press at 10:00:05
  ]);
  // A dose is credited to the user of its own entry, not to whoever holds the record.
  expect(codeBlueMetrics(3, steps, twoCycles).find(({question_id}) => question_id === 805)?.user_id).toBe(
    bob.id,
  );
  expect(codeBlueMetrics(1, steps, twoCycles)).toEqual([]);
});

/**
 * The start of a cycle also closes the one before it. The last cycle stays open, and sends no 802
 * row, unless the timer has an end at or after its start.
 */
const cycles = (...starts: string[]) =>
  record(200, 'compressionTimer', {
    history: starts.map((clock, place) => ({value: place + 1, startTime: at(clock), user: ann})),
  });
/**
 * The marks do double duty: pairs of start and end make the periods without a pulse, and an end
 * also closes the last compression cycle.
 */
const timer = (...marks: [string, string][]) =>
  record(103, 'multiTotalTimer', {history: marks.map(([answer, clock]) => ({answer, time: at(clock)}))});
/**
 * The record's own time, 12:00:00, is kept apart from the listed clocks. The arrest is read from
 * the record, while runs of compressions are read from the list, so a mix-up of the two shows in
 * the figures.
 */
const times = (id: number, ...clocks: string[]) =>
  record(id, 'hiddenTime', {
    time: at('12:00:00'),
    answer: clocks.map((clock) => ({time: at(clock), user: ann})),
  });

// In the first case the second cycle has 40 seconds from one device to the other, 10:02:10 to
// 10:02:50. The wait for the shock is sought from 10:02:50 on and adds 25, from 10:03:00 to
// 10:03:25, which makes 65. In the second case the run from 10:00:00 to 10:01:00 gives 60, and the
// unstopped start at 10:00:30 adds 90 to the cycle of 10:02:00. In the last one 0.500 rounds up to
// second 1 and 10.499 down to 10, hence 9.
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
    'an arrest of which only earlier compressions tell began when they were documented',
    {902: times(902, '10:00:00')},
    804,
    [at('12:00:00')],
  ],
  [
    'an arrest begins without a pulse, however long ago there were compressions',
    {
      102: record(102, 'booleanCB', {answer: false, time: at('10:00:00')}),
      301: record(301, 'shockSequence', {
        history: [{text: 'Clear and Deliver Shock', time: at('10:03:10')}],
      }),
      902: times(902, '08:00:00'),
    },
    801,
    ['190'],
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
  // Values of the wanted id are kept in order and with duplicates; an empty list therefore means
  // that no such row was sent.
  expect(metrics(answers).flatMap(([each, value]) => (each === id ? value : []))).toEqual(values);
});

/**
 * The last entry supplies the answer and time of the record, so entries must be given in order of
 * time and there must be at least one.
 */
const pulses = (...entries: [boolean, string][]) =>
  record(901, 'radioBoolean', {
    answer: entries.at(-1)![0],
    time: at(entries.at(-1)![1]),
    history: entries.map(([value, clock]) => ({value, time: at(clock)})),
  });

// The period ends at 10:05:00. The server counts from the earliest missing pulse, so 09:50:00
// gives 900 seconds, while the document's 10 minutes reach back to 09:55:00 only. Earlier
// compressions are dated by their record, 12:00:00, and the earlier of that and the first press
// counts, which leaves 300.
test.each<[what: string, before: ScenarioAnswers, server: string, document: string]>([
  ['compressions before it change nothing', {902: times(902, '09:50:00', '09:55:00')}, '300', '5m:00s'],
  [
    'from a missing pulse before it',
    {901: pulses([false, '09:50:00'], [false, '09:55:00'])},
    '900',
    '10m:00s',
  ],
  [
    'from a pulse that was lost before it',
    {602: record(602, 'multiHiddenTime', {history: [{answer: true, time: at('09:50:00')}]})},
    '900',
    '15m:00s',
  ],
])('the first time without a pulse counts from its start: %s', (_what, before, server, document) => {
  const answers = {...before, 103: timer(['start', '10:00:00'], ['end', '10:05:00'])};
  expect(metrics(answers).find(([id]) => id === 803)?.[1]).toBe(server);
  const totals = EventDocumentSelectors.getSectionData()(codeBlue(answers), 'Totals')!;
  expect(JSON.parse(totals)[0]).toMatchObject({text: 'Total Time Pulseless', answer: document});
});

const shock = (clock: string) => ({text: 'Clear and Deliver Shock', value: 200, time: at(clock), user: ann});
/**
 * The pulse is held in value, because the start of the arrest is sought by that field within a
 * history.
 */
const pulse = (value: boolean, clock: string) => ({text: 'Pulse?', value, time: at(clock), user: ann});
/**
 * These entries have a startTime and no time; marksOf falls back to the one when the other is
 * missing.
 */
const doses = (...clocks: string[]) =>
  record(202, 'medTimer', {
    history: clocks.map((clock, place) => ({value: place + 1, startTime: at(clock)})),
  });
const noPulse = record(102, 'booleanCB', {answer: false, time: at('10:00:00')});
/**
 * The third cycle has nothing to close it, so these answers give two 802 rows for three starts.
 */
const begun = {102: noPulse, 200: cycles('10:01:00', '10:03:00', '10:05:00')};

// The row key has a form of its own for different questions: 202-1 is the first dose, but 301-0
// the first shock. Striking the dose of 10:02:00 leaves the one of 10:06:00, so 120 becomes 360;
// striking the only dose removes the row. In the last case the 120 goes and the 60 stays 60:
// periods are filtered after they are measured, so the one left over is not measured from the
// arrest instead.
test.each<
  [what: string, answers: ScenarioAnswers, row: string, id: number, before: string[], after: string[]]
>([
  ['a dose', {...begun, 202: doses('10:02:00', '10:06:00')}, '202-1', 805, ['120'], ['360']],
  ['the only dose', {...begun, 202: doses('10:02:00')}, '202-1', 805, ['120'], []],
  [
    'a dose from before the code',
    {102: noPulse, 906: record(906, 'hiddenSingleDose', {answer: [shock('10:01:00'), shock('10:02:00')]})},
    '906-0',
    805,
    ['60'],
    ['120'],
  ],
  [
    'a chosen dose from before the code',
    {
      102: noPulse,
      907: record(907, 'dosageSelect', {
        answer: [
          {value: 1, time: at('10:01:00')},
          {value: 0, time: at('10:02:00')},
        ],
      }),
    },
    '907-1',
    806,
    ['60'],
    ['120'],
  ],
  [
    'a shock',
    {
      ...begun,
      301: record(301, 'shockSequence', {answer: 2, history: [shock('10:02:00'), shock('10:04:00')]}),
    },
    '301-0',
    801,
    ['120'],
    ['240'],
  ],
  ['a cycle', begun, '200-1', 800, ['60'], ['180']],
  ['the first pulse check', begun, '102', 804, [at('10:00:00')], [at('10:01:00')]],
  [
    'compressions from before the code',
    {902: times(902, '09:50:00', '09:58:00')},
    '902-0',
    804,
    [at('12:00:00')], // when they were documented
    [at('12:00:00')],
  ],
  [
    'a pulse from before the code',
    {
      901: record(901, 'radioBoolean', {
        answer: true,
        history: [pulse(false, '09:50:00'), pulse(true, '09:55:00')],
      }),
    },
    '901-1',
    804,
    [],
    [at('09:50:00')],
  ],
  [
    'a pause of the compressions',
    {...begun, 204: times(204, '10:01:20', '10:01:40')},
    '204-0',
    802,
    ['20', '0'],
    ['40', '0'],
  ],
  [
    'a device',
    {
      ...begun,
      201: record(201, 'selectDevice', {
        history: [
          {answer: 0, analyze: at('10:01:10')},
          {answer: 1, analyze: at('10:01:50')},
        ],
      }),
    },
    '201-16-2',
    802,
    ['40', '0'],
    ['0', '0'],
  ],
  [
    'a time without a pulse',
    {
      ...begun,
      103: timer(['start', '10:00:00'], ['end', '10:02:00'], ['start', '10:03:00'], ['end', '10:04:00']),
    },
    'timepulseless2',
    803,
    ['120', '60'],
    ['60'],
  ],
])('%s that is struck out counts in no figure', (_what, answers, row, id, before, after) => {
  // The marks travel inside the answers, under their own key, and codeBlueMetrics leaves out the
  // struck entries before it computes anything.
  const figures = (marks: StrikeOuts) =>
    metrics({...answers, EVENT_DOC_DELETED_ENTRIES: marks}).flatMap(([each, value]) =>
      each === id ? value : [],
    );
  expect(figures({})).toEqual(before);
  expect(figures({[row]: {user: ann}})).toEqual(after);
});

// The entry of 09:40:00 is the earliest but has a pulse, so it is skipped and 09:50:00 begins the
// arrest. This depends on the record's answer being false: with true the whole record would be
// passed over, history included.
test('an arrest did not begin while there was a pulse', () => {
  const history = [pulse(true, '09:40:00'), pulse(false, '09:50:00')];
  const answers = {901: record(901, 'radioBoolean', {answer: false, time: at('09:50:00'), history})};
  expect(metrics(answers)).toEqual([[804, at('09:50:00')]]);
});

const weight = (answer: string, clock: string) => ({answer, estimatedWeight: false, time: at(clock)});
const rhythm = (value: number, clock: string) => ({value, cycle: 1, time: at(clock), user: ann});

// In these cases one row goes out for several entries, and it shows the latest. Once that is
// struck out the row must fall back to the entry before it, value and time alike: the weight
// returns from 70 to 7 and from 10:02:00 to 10:01:00.
test.each<[what: string, answers: ScenarioAnswers, row: string, before: BackendRecord, after: BackendRecord]>(
  [
    [
      "a child's weight",
      {
        1000: record(1000, 'weightAndType', {
          ...weight('70', '10:02:00'),
          history: [weight('7', '10:01:00'), weight('70', '10:02:00')],
        }),
      },
      '1000-1-1',
      {question_id: 1000, userdata: '70', time: at('10:02:00')},
      {question_id: 1000, userdata: '7', time: at('10:01:00')},
    ],
    [
      'a pulse from before the code',
      {
        901: record(901, 'radioBoolean', {
          answer: true,
          time: at('09:55:00'),
          history: [pulse(false, '09:50:00'), pulse(true, '09:55:00')],
        }),
      },
      '901-1',
      {question_id: 102, answer_id: [1], time: at('09:55:00')},
      {question_id: 102, answer_id: [2], time: at('09:50:00')},
    ],
    [
      'the rhythm of the first cycle',
      {
        200: cycles('10:01:00'),
        300: record(300, 'heartRhythm', {history: [rhythm(0, '10:02:00'), rhythm(1, '10:02:05')]}),
      },
      '300-1-1',
      {question_id: 300, time: at('10:02:05')},
      {question_id: 300, time: at('10:02:00')},
    ],
  ],
)('%s goes out as it was before a wrong entry that is struck out', (_what, answers, row, before, after) => {
  const sent = (marks: StrikeOuts) => {
    const event = codeBlue({...answers, EVENT_DOC_DELETED_ENTRIES: marks});
    const rows = transform(3, steps, event.answers, event);
    // Metric rows have a question_id too, so the comparison by id is needed to leave them out; the
    // check before it passes over outcome rows, which have none.
    return rows.filter((each) => 'question_id' in each && each.question_id === before.question_id);
  };
  // The list has one element, so a second row for the superseded entry would fail.
  expect(sent({})).toMatchObject([before]);
  expect(sent({[row]: {user: ann}})).toMatchObject([after]);
});

test('the total in the row of a counter leaves out what is struck out', () => {
  const history = ['10:02:00', '10:03:00', '10:04:00'].map((clock) => ({value: 1, time: at(clock)}));
  const totals = (marks: StrikeOuts) => {
    // The record says 3 in total, but that is not what the rows should repeat: their totals have
    // to be added up from the history.
    const saline = {40200: record(40200, 'interCounter', {value: 3, history})};
    const event = codeBlue({...twoCycles, ...saline, EVENT_DOC_DELETED_ENTRIES: marks});
    const rows = transform(3, steps, event.answers, event);
    return rows.flatMap((row) => ('userdata' in row && row.question_id === 40200 ? row.userdata : []));
  };
  expect(totals({})).toEqual(['1', '2', '3']);
  // The key counts from 0, so 40200-1 is the entry of 10:03:00. Its row is still sent, but the
  // total stays at 1 there and reaches only 2 with the last entry.
  expect(totals({'40200-1': {user: ann}})).toEqual(['1', '1', '2']);
});
