/*
 * Checks the live document of a code: which sections it has and in what order, which phase an
 * entry falls into, and what the totals say. Helpers parse the JSON texts of the selectors and
 * shorten rows to single lines, so expectations read like the screen. The clock stands still at
 * 10:40:00 because open timers are measured against it. Later tests compare the live rows with
 * those of `transform`, and check which texts change when only the clock or a timer moves.
 */
import {at, ann, bob, codeBlue, doses, record, twoCycles} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {EventDocumentSelectors, transform, type DocumentEntry} from './index';

const {getDocSections, getSectionData} = EventDocumentSelectors;

/**
 * Durations of running timers and the place of later entries are worked out from this moment, so
 * changing it changes expected values below.
 */
const NOW = new Date(at('10:40:00'));
beforeEach(() => jest.useFakeTimers({now: NOW}));
afterEach(() => jest.useRealTimers());

const titles = (answers: ScenarioAnswers): string[] =>
  JSON.parse(getDocSections(codeBlue(answers))).sections.map(({text}: {text: string}) => text);

/**
 * Each call makes a new reader, so nothing is remembered from one expectation to the next. A title
 * outside the document becomes null, and `lines` then throws instead of passing as an empty
 * section.
 */
const entries = (answers: ScenarioAnswers, title: string): DocumentEntry[] =>
  JSON.parse(getSectionData()(codeBlue(answers), title) ?? 'null');

/**
 * Characters 11 to 18 of the stored time are its clock. Missing parts are left out, so a row
 * without a time starts with its text.
 */
const lines = (answers: ScenarioAnswers, title: string) =>
  entries(answers, title).map(({time, text, answer}) =>
    [time?.slice(11, 19), text, answer].filter(Boolean).join(' | '),
  );

/**
 * Marks alternate between start and end. Two clocks make a closed period, and an odd number leaves
 * the last one open.
 */
const marks = (...clocks: string[]) =>
  clocks.map((clock, place) => ({answer: place % 2 ? 'end' : 'start', time: at(clock)}));
const care = (...clocks: string[]) => record(700, 'multiTotalTimer', {history: marks(...clocks)});
/**
 * Has a start and a display but no end. The display is what the totals are expected to repeat.
 */
const unstable = record(600, 'totalTimer', {startTime: at('10:00:30'), display: '1m:05s'});
const {102: pulse, 200: cycles, 500: outcome, 501: staff, 700: firstCare} = twoCycles;

/**
 * These sections and those in `END` are expected in every code, even one without answers; the
 * table lists only what stands between them.
 */
const START = ['Pre-Doc Interventions', 'Initial Assessment'];
const END = ['Notes', 'Totals', 'Lead Provider Summary'];

// Care from 10:02:00 to 10:03:00 lies between cycles that begin at 10:01:35 and 10:03:35, so it
// stands between them. Without compressions, care follows the outcome instead. A staff list of
// empty names gives no section.
test.each<[string, ScenarioAnswers, string[]]>([
  ['that has just begun', {}, []],
  ['of a patient with a pulse', {102: pulse, 600: unstable}, ['Unstable Patient']],
  ['whose pulse was never checked', {600: unstable}, []],
  [
    'with compressions after a lost pulse',
    {200: cycles, 700: care('10:02:00', '10:03:00')},
    ['Cycle 1', 'Post-Resuscitation Care 1', 'Cycle 2'],
  ],
  [
    'that ended after care',
    {
      200: cycles,
      500: outcome,
      501: staff,
      700: firstCare,
      1010: record(1010, 'radioBoolean', {answer: true}),
    },
    [
      'Cycle 1',
      'Cycle 2',
      'Post-Resuscitation Care 1',
      'Outcome',
      'Resuscitation Staff',
      'Post-Resuscitation Disposition',
    ],
  ],
  [
    'that needed no compressions',
    {102: pulse, 600: unstable, 500: outcome, 700: firstCare},
    ['Unstable Patient', 'Outcome', 'Post-Resuscitation Care 1'],
  ],
  ['with an empty list of staff', {501: record(501, 'cbStaff', {answer: ['', '']})}, []],
])('the sections of a code %s', (_name, answers, between) => {
  expect(titles(answers)).toEqual([...START, ...between, ...END]);
});

test('each entry stands once, in the phase in which it happened', () => {
  const comment = (clock: string) => ({text: `Said at ${clock}`, time: at(clock), user: ann});
  const answers = {
    ...twoCycles,
    EVENT_COMMENTS: ['09:59:59', '10:01:35', '10:04:30', '10:41:00'].map(comment),
  };
  // Earlier than every phase, so it belongs to the assessment.
  expect(lines(answers, 'Initial Assessment')).toContain('09:59:59 | Said at 09:59:59');
  // A comment made at the very second the cycle begins belongs to that cycle, after the row that
  // opens it. The remaining rows are taken from the same code without comments, which shows that
  // nothing else moved.
  expect(lines(answers, 'Cycle 1')).toEqual([
    '10:01:35 | CPR Initiated | Yes',
    '10:01:35 | Said at 10:01:35',
    ...lines(twoCycles, 'Cycle 1').slice(1),
  ]);
  expect(lines(answers, 'Cycle 2')).toEqual([
    '10:03:35 | CPR Resumed | Yes',
    'Time Spent Pulseless | 4m:25s',
  ]);
  // written on a phone whose clock is ahead
  expect(lines(answers, 'Post-Resuscitation Care 1')).toEqual([
    '10:04:30 | Said at 10:04:30',
    '10:30:00 | Patient Resuscitated',
    '10:41:00 | Said at 10:41:00',
  ]);
});

test('what a phone recorded whose clock is behind stands in the first phase, not nowhere', () => {
  // Given five seconds before the first cycle begins at 10:01:35.
  const dose = record(202, 'medTimer', {history: [{value: 1, startTime: at('10:01:30'), user: bob}]});
  expect(lines({200: cycles, 202: dose}, 'Cycle 1').slice(0, 2)).toEqual([
    '10:01:30 | Epinephrine | 1 mg',
    '10:01:35 | CPR Initiated | Yes',
  ]);
});

test('a cycle that began, by the clock of another phone, before the last one repeats nothing', () => {
  // The third cycle starts half a minute before the second. If each cycle simply ran from its own
  // start to the next one, 10:02:45 would fall into both the first and the third.
  const history = ['10:01:00', '10:03:00', '10:02:30'].map((clock, place) => ({
    value: place + 1,
    startTime: at(clock),
  }));
  const EVENT_COMMENTS = ['10:02:45', '10:03:15'].map((clock) => ({text: clock, time: at(clock), user: ann}));
  const answers = {200: record(200, 'compressionTimer', {history}), EVENT_COMMENTS};
  // Gathers the comments of all three cycles, so a repeated one would make the list longer than
  // two.
  const said = ['Cycle 1', 'Cycle 2', 'Cycle 3'].flatMap((title) =>
    entries(answers, title).filter(({type}) => type === 'EVENT_COMMENTS'),
  );
  expect(said.map(({text}) => text)).toEqual(['10:02:45', '10:03:15']);
});

test('what was given during care is not repeated in an unstable phase without compressions', () => {
  const answers = {
    102: pulse,
    103: record(103, 'totalTimer', {
      history: ['start', 'end'].map((answer) => ({answer, time: at('10:04:20')})),
    }),
    500: outcome,
    600: unstable,
    700: firstCare,
    202: record(202, 'medTimer', {
      dosageCount: 1,
      history: [{value: 1, startTime: at('10:20:00'), user: bob}],
    }),
  };
  // The loss of pulse starts and ends at 10:04:20, which makes a period of 0 seconds. The empty
  // list shows that this row is left out too, along with the dose given at 10:20:00.
  expect(lines(answers, 'Unstable Patient')).toEqual([]);
  expect(lines(answers, 'Post-Resuscitation Care 1')).toContain('10:20:00 | Epinephrine | 1 mg');
});

test('a weight entered as a cycle begins is listed once, in the phase before', () => {
  // Exactly the start of the second cycle. Unlike a comment made at such a moment, a weight goes
  // to the phase that is ending.
  const history = [{answer: '12', estimatedWeight: true, time: at('10:03:35'), user: ann}];
  const answers = {...twoCycles, 1000: record(1000, 'weightAndType', {history})};
  const line = '10:03:35 | Estimated Weight Entry | 12 KG';
  expect(['Cycle 1', 'Cycle 2'].map((title) => lines(answers, title).includes(line))).toEqual([true, false]);
});

// The 3 adds the single dose of 906 to the two of 202, while the empty list of 907 stays blank.
// The running timer started at 10:37:55, which is 2m:05s before the fixed clock.
test.each<[string, ScenarioAnswers, string[]]>([
  ['nothing', {}, ['0s', '', '', '', '0s', '0s']],
  [
    'doses before and in the code',
    {
      202: record(202, 'medTimer', doses(2)),
      906: record(906, 'hiddenSingleDose', {answer: [{dosage: '1 mg', time: at('09:50:00')}]}),
      907: record(907, 'dosageSelect', {answer: []}),
    },
    ['0s', '3', '', '', '0s', '0s'],
  ],
  [
    'a patient who is still unstable',
    {600: record(600, 'totalTimer', {running: true, startTime: at('10:37:55')})},
    ['0s', '', '', '', '2m:05s', '0s'],
  ],
])('the totals of a code with %s', (_name, answers, expected) => {
  expect(entries(answers, 'Totals').map(({answer}) => answer ?? '')).toEqual(expected);
});

test('the screen and the sent document have the same rows, under the same ids', () => {
  const answers = {
    ...twoCycles,
    600: unstable,
    EVENT_COMMENTS: [{text: 'Backboard', time: at('10:02:00'), user: ann}],
    EVENT_DOC_DELETED_ENTRIES: {'comment-0-2': {time: at('10:40:00'), user: bob}, '202-1': {user: bob}},
  };
  const event = codeBlue(answers);
  // The loop follows the sent document, which has no empty sections, so only sections with rows
  // are compared. Passing an empty list of features keeps the result independent of the signed-in
  // user.
  for (const {text, data} of transform(event, {features: []})) {
    // Times are left out because `transform` rewrites them for reading. Null and undefined answers
    // are made equal, since JSON drops undefined fields.
    const marked = (rows: DocumentEntry[]) =>
      rows.map(({id, text: row, answer, user, deleted}) => [
        id,
        row,
        answer ?? '',
        user?.id,
        deleted?.user?.id,
      ]);
    // The title is part of the comparison so that a failure names its section.
    expect([text, marked(entries(answers, text))]).toEqual([text, marked(data)]);
  }
});

test('a second of a running timer changes only the texts that count', () => {
  // The loss of pulse at 10:00:05 has no end and there is no care, so the pulseless time in the
  // last cycle is still counting.
  const running = {
    ...twoCycles,
    103: record(103, 'multiTotalTimer', {history: marks('10:00:05')}),
    700: undefined,
  };
  const event = codeBlue({...running, 600: unstable});
  // A reader remembers only its last section, so each title needs its own; one shared reader would
  // build the text anew on every call.
  const readers = Object.fromEntries(
    ['Initial Assessment', 'Cycle 1', 'Cycle 2', 'Totals'].map((title) => [title, getSectionData()]),
  );
  const read = (answers: ScenarioAnswers) =>
    Object.entries(readers).map(([title, reader]) => reader({...event, answers}, title));
  const before = read(event.answers);
  jest.setSystemTime(NOW.getTime() + 1000);
  // The answers are a new object, so all four texts are built again. The first two must still come
  // out equal, as screens compare them by value.
  const after = read({...event.answers, 600: {...unstable, display: '1m:06s'}});
  expect(before.map((text, place) => text === after[place])).toEqual([true, true, false, false]);
  expect(after[3]).toContain('1m:06s');

  // between two cycles no timer changes an answer
  const same = {...event.answers};
  // Both reads now get the very same answers and only the clock moves. The first two readers can
  // return what they remember, while the last cycle and the totals must notice the new second by
  // themselves.
  const earlier = read(same);
  jest.setSystemTime(NOW.getTime() + 2000);
  expect(read(same).map((text, place) => text === earlier[place])).toEqual([true, true, false, false]);
});

test('a title that is not in the document gives nothing', () => {
  // Undefined sets a missing section apart from one that exists without rows, which gives the text
  // of an empty list.
  expect(getSectionData()(codeBlue(), 'Cycle 3')).toBeUndefined();
});
