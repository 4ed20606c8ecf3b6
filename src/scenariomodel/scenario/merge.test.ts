import {Logger} from '@/core/logger';

import {transform} from '../document';
import {CodeBlueModes, ScenarioKeys} from '../keys';
import {ann, at, bob, codeBlue, record, twoCycles} from '../testing/code';
import type {AnswerUser, Scenario, ScenarioAnswers} from '../types';
import {merge} from './merge';
import {startScenario} from './state';

const epi = (clock: string, value: number, user = ann) => ({
  startTime: at(clock),
  dosage: '1 mg',
  value,
  user,
});
const doses = (...history: object[]) => ({
  202: record(202, 'medTimer', {dosageCount: history.length, startTime: 'x', history}),
});
const comment = (text: string, clock: string, user = ann) => ({text, time: at(clock), user});
const note = (answer: string, clock: string) => ({5: record(5, 'freeTextString', {answer, time: at(clock)})});
const photo = (imageNumber: number, text: string, clock: string) => ({imageNumber, text, time: at(clock)});

const counter = (...steps: [value: number, clock: string][]) => ({
  9: record(9, 'interCounter', {
    value: steps.reduce((sum, [value]) => sum + value, 0),
    history: steps.map(([value, clock]) => ({value, time: at(clock)})),
  }),
});
const shocks = (...steps: [value: unknown, clock: string][]) => ({
  301: record(301, 'shockSequence', {
    answer: steps.filter(([value]) => typeof value !== 'number').length,
    history: steps.map(([value, clock]) => ({
      ...(value === undefined ? {text: 'Clear and Deliver Shock'} : {text: 'Charge to', value}),
      time: at(clock),
    })),
  }),
});
const cycle = (clock: string, value: number) => ({startTime: at(clock), value, user: ann});
const cycles = (...history: object[]) => ({
  200: record(200, 'compressionTimer', {dosageCount: history.length, history}),
});
const span = (...marks: [answer: string, clock: string][]) => ({
  103: record(103, 'multiTotalTimer', {
    history: marks.map(([answer, clock]) => ({answer, time: at(clock)})),
  }),
});
const staff = (clock: string, ...answer: string[]) => ({
  501: record(501, 'cbStaff', {answer, time: at(clock)}),
});
const site = (fields: object) => ({7: record(7, 'interAccess', {answer: true, subAnswers: {0: [fields]}})});
const chosen = (value: number, clock: string) => ({value, time: at(clock)});

const [EPI_1, EPI_2, OTHER_EPI] = [epi('10:01:00', 1), epi('10:04:00', 2), epi('10:04:30', 2, bob)];
const [C1, C2, C3] = [comment('a', '10:01:00'), comment('b', '10:02:00'), comment('c', '10:03:00', bob)];

const RULES: [rule: string, before: object, here: object, there: object, result: object][] = [
  [
    'what one copy left alone comes from the other',
    note('a', '10:01:00'),
    note('a', '10:01:00'),
    note('b', '10:02:00'),
    note('b', '10:02:00'),
  ],
  ['a removal holds', note('a', '10:01:00'), {5: null}, note('a', '10:01:00'), {5: null}],
  [
    'an entry beats a clearing',
    note('a', '10:01:00'),
    {5: null},
    note('b', '10:02:00'),
    note('b', '10:02:00'),
  ],
  [
    'of two other answers the later counts',
    {},
    note('a', '10:03:00'),
    note('b', '10:02:00'),
    note('a', '10:03:00'),
  ],
  [
    'doses of both, each once, numbered anew',
    doses(EPI_1),
    doses(EPI_1, EPI_2),
    doses(EPI_1, OTHER_EPI),
    doses(EPI_1, EPI_2, {...OTHER_EPI, value: 3}),
  ],
  [
    'without a common copy',
    {},
    doses(EPI_1, EPI_2),
    doses(EPI_1, OTHER_EPI),
    doses(EPI_1, EPI_2, {...OTHER_EPI, value: 3}),
  ],
  [
    'a changed entry stays in its place',
    {X: [C1, C2]},
    {X: [{...C1, text: 'A'}, C2]},
    {X: [C1, C2, C3]},
    {X: [{...C1, text: 'A'}, C2, C3]},
  ],
  ['an entry that was taken out stays out', {X: [C1, C2]}, {X: [C2]}, {X: [C1, C2, C3]}, {X: [C2, C3]}],
  [
    'cycles stand in order of time',
    {},
    cycles(cycle('10:00:00', 1), cycle('10:04:00', 2)),
    cycles(cycle('10:02:00', 1), cycle('10:06:00', 2)),
    cycles(cycle('10:00:00', 1), cycle('10:02:00', 2), cycle('10:04:00', 3), cycle('10:06:00', 4)),
  ],
  [
    'a code that both have ended was over at the first end',
    span(['start', '10:00:00']),
    span(['start', '10:00:00'], ['end', '10:20:30']),
    span(['start', '10:00:00'], ['end', '10:20:00']),
    span(['start', '10:00:00'], ['end', '10:20:00']),
  ],
  [
    'shocks are counted, not their energies',
    shocks([200, '10:00:00'], [undefined, '10:00:10']),
    shocks([200, '10:00:00'], [undefined, '10:00:10'], [300, '10:02:00'], [undefined, '10:02:10']),
    shocks([200, '10:00:00'], [undefined, '10:00:10'], ['Shock Not Indicated - Neonate', '10:04:00']),
    shocks(
      [200, '10:00:00'],
      [undefined, '10:00:10'],
      [300, '10:02:00'],
      [undefined, '10:02:10'],
      ['Shock Not Indicated - Neonate', '10:04:00'],
    ),
  ],
  [
    'a counter is added up',
    counter([1, '10:00:00']),
    counter([1, '10:00:00'], [1, '10:01:00']),
    counter([1, '10:00:00'], [1, '10:02:00'], [-1, '10:03:00']),
    counter([1, '10:00:00'], [1, '10:02:00'], [-1, '10:03:00'], [1, '10:01:00']),
  ],
  [
    'staff role by role',
    staff('10:00:00', 'A', 'B', ''),
    staff('10:01:00', 'A', 'Bo', ''),
    staff('10:02:00', 'A', 'B', 'C'),
    staff('10:02:00', 'A', 'Bo', 'C'),
  ],
  [
    'photos by number, the later',
    {},
    {X: {photos: [photo(0, 'a', '10:01:00'), photo(1, 'new', '10:05:00')]}},
    {X: {photos: [photo(0, 'a', '10:01:00'), photo(1, 'old', '10:02:00'), photo(2, 'c', '10:03:00')]}},
    {X: {photos: [photo(0, 'a', '10:01:00'), photo(1, 'new', '10:05:00'), photo(2, 'c', '10:03:00')]}},
  ],
  [
    'two add to one access site',
    site({0: chosen(1, '10:00:00')}),
    site({0: chosen(1, '10:00:00'), 1: chosen(2, '10:01:00')}),
    site({0: chosen(1, '10:00:00'), 2: chosen(0, '10:02:00')}),
    site({0: chosen(1, '10:00:00'), 1: chosen(2, '10:01:00'), 2: chosen(0, '10:02:00')}),
  ],
];

const event = (answers: object, more: Partial<Scenario> = {}): Scenario => ({
  ...startScenario,
  typeId: 3,
  answers: answers as ScenarioAnswers,
  ...more,
});

test.each(RULES)('%s', (_rule, before, here, there, result) => {
  expect(merge(event(before), event(here), event(there)).answers).toEqual(result);
});

test('a drug of a pathway that both phones have ordered was ordered at the first time, whoever joins', () => {
  const ordered = (clock: string, by = ann) => ({
    54020: record(54020, 'boolean', {answer: true, time: at(clock), user: by}),
    stepFourSecondaryOutcome: {id: 62, time: at(clock), user: by},
  });
  const pathway = (answers: object) => event(answers, {typeId: 5});
  const [first, second] = [ordered('10:00:06'), ordered('10:00:26', bob)];
  expect(merge(pathway({}), pathway(second), pathway(first)).answers).toEqual(first);
  expect(merge(pathway({}), pathway(first), pathway(second)).answers).toEqual(first);
  const again = ordered('10:09:00');
  expect(merge(pathway(first), pathway(again), pathway(first)).answers).toEqual(again);
});

test.each<[odd: string, answers: object, more: object, isLogged?: boolean]>([
  ['a number that is no time', {EVENT_COMMENTS: [{...C1, time: 1e300}]}, {}],
  ['an empty place among the comments', {EVENT_COMMENTS: [null, C1]}, {}],
  [
    'a list of counts that is none',
    {},
    {typeId: 5, steps: [{text: '', questions: []}], custom: {completionCounts: {}}},
  ],
  ['a protocol that can not be read', {}, {typeId: 5, steps: [{text: ''}]}, true],
])('%s costs no entry', (...[, answers, more, isLogged = false]) => {
  const logged = jest.spyOn(Logger, 'logError').mockReturnValue(undefined);
  const here = event({...answers, ...note('a', '10:05:00')}, more);
  const there = event({...answers, ...staff('10:06:00', 'A')}, more);
  expect(Object.keys(merge({}, here, there).answers)).toEqual(expect.arrayContaining(['5', '501']));
  expect(logged).toHaveBeenCalledTimes(isLogged ? 1 : 0);
  logged.mockRestore();
});

test('flags and patient come whole from the copy with the latest entry; a weight band follows the weight', () => {
  const weight = (answer: string, clock: string) => ({1000: record(1000, 'x', {answer, time: at(clock)})});
  const here = event(weight('12', '10:05:00'), {
    initials: 'AB',
    custom: {CB_MODE: 2, CHECK_PULSE: true, PALS_WEIGHT_RANGE: '12-14'},
  });
  const there = event(
    {...weight('7', '10:01:00'), ...note('a', '10:09:00')},
    {
      initials: 'CD',
      custom: {CB_MODE: 3, CHECK_PULSE: false, PALS_WEIGHT_RANGE: '6-7'},
    },
  );
  const merged = merge({}, here, there);
  expect(merged).toMatchObject({
    initials: 'CD',
    custom: {CB_MODE: 3, CHECK_PULSE: false, PALS_WEIGHT_RANGE: '12-14'},
  });
  expect(merge(there, here, there)).toMatchObject({initials: 'AB', custom: here.custom});
});

test.each([
  ['the drug of a stroke was ordered', 2, {5420: {time: at('10:01:00')}}, {tpaOrdered: true}],
  ['a lactate showed a shock', 1, {3103: {answer: 2, time: at('10:01:00')}}, {veryHighLactate: true}],
])('%s on one phone: that holds, whatever the other one enters later', (_, typeId, entered, flags) => {
  const custom = {tpaOrdered: false, veryHighLactate: false, completionCounts: [1]};
  const before = event({}, {typeId, custom});
  const here = event(entered, {typeId, custom: {...custom, ...flags}});
  const there = event(note('a', '10:09:00'), {typeId, custom: {...custom, completionCounts: [2]}});
  for (const copies of [[here, there] as const, [there, here] as const])
    expect(merge(before, ...copies)).toMatchObject({answers: entered, custom: flags});
});

test('a code that one phone has ended stays so, whatever the clock of the other one says', () => {
  const code = (CB_MODE: number, answers: object, flags = {}) =>
    event(answers, {custom: {CB_MODE, ...flags}});
  const marks: Parameters<typeof span> = [
    ['start', '10:00:00'],
    ['end', '10:08:00'],
  ];
  const lost: Parameters<typeof span> = [...marks, ['start', '10:10:20']];
  const before = code(CodeBlueModes.MODE_ROSC, span(...marks));
  const here = code(CodeBlueModes.MODE_FINALIZED, span(...lost, ['end', '10:10:15']));
  const late = {...span(...lost), ...doses(epi('10:10:30', 1))};
  const there = code(CodeBlueModes.MODE_CB, late, {SHOW_EPINEPHRINE: true});
  for (const {custom, answers} of [merge(before, here, there), merge(before, there, here)]) {
    expect(custom.CB_MODE).toBe(CodeBlueModes.MODE_FINALIZED);
    expect(answers[103]?.history?.at(-1)).toMatchObject({answer: 'end'});
    expect(answers[202]?.history).toHaveLength(1);
  }
});

test('the screens of the phone that leads a code stay, whatever the other one enters later', () => {
  const start = codeBlue(twoCycles);
  const resumed = {...twoCycles, EVENT_RESUMPTIONS: [{by: ann.id, since: 1}]};
  const leading = {...codeBlue(resumed), custom: {SHOW_INTERVENTIONS: true}};
  const other = {...codeBlue({...twoCycles, ...note('a', '11:00:00')}), custom: {SHOW_INTERVENTIONS: false}};
  for (const copies of [[leading, other] as const, [other, leading] as const])
    expect(merge(start, ...copies).custom.SHOW_INTERVENTIONS).toBe(true);
});

test('a locked drug stays locked until the other copy brings a shock', () => {
  const three: Parameters<typeof shocks> = [
    [undefined, '10:01:00'],
    [undefined, '10:03:00'],
    [undefined, '10:05:00'],
  ];
  const given = {...twoCycles, ...shocks(...three), ...doses(epi('10:04:00', 1))};
  const custom = {AMIODARONE_LOCKED: true}; // the pulse was lost again
  const start = {...codeBlue(given), custom};
  const noted = {...codeBlue({...given, ...note('a', '10:09:00')}), custom};
  const shocked = {
    ...codeBlue({...given, ...shocks(...three, [undefined, '10:07:00'])}),
    custom: {AMIODARONE_LOCKED: false},
  };
  const commented = {...codeBlue({...given, EVENT_COMMENTS: [C1]}), custom};
  expect(merge(start, noted, commented).custom.AMIODARONE_LOCKED).toBe(true);
  for (const copies of [[noted, shocked] as const, [shocked, noted] as const])
    expect(merge(start, ...copies).custom.AMIODARONE_LOCKED).toBe(false);
});

test('what was said of a comment moves with it, although its row names its place and its cycle', () => {
  const start = {...twoCycles, EVENT_COMMENTS: [comment('first', '10:02:00')]};
  const mine = [...start.EVENT_COMMENTS, comment('mine', '10:04:00')];
  const here = {
    ...start,
    EVENT_COMMENTS: mine,
    EVENT_DOC_DELETED_ENTRIES: {'comment-1-3': {user: ann}},
    EVENT_DOC_COMMENTS: {'202-1': [{text: 'late'}], 'comment-1-3': [{text: 'wrong patient'}]},
  };
  const there = {
    ...start,
    ...cycles(cycle('10:01:35', 1), cycle('10:02:35', 2), cycle('10:03:35', 3)),
    EVENT_COMMENTS: [...start.EVENT_COMMENTS, comment('theirs', '10:03:00', bob)],
    EVENT_DOC_COMMENTS: {'202-1': [{text: 'by whom?'}]},
  };
  const {answers} = merge(codeBlue(start), codeBlue(here), codeBlue(there));
  expect(answers.EVENT_COMMENTS?.[2]).toEqual(mine[1]);
  expect(answers.EVENT_DOC_DELETED_ENTRIES).toEqual({'comment-2-4': {user: ann}});
  expect(answers.EVENT_DOC_COMMENTS).toEqual({
    '202-1': [{text: 'by whom?'}, {text: 'late'}],
    'comment-2-4': [{text: 'wrong patient'}],
  });
});

const gas = (clock: string) => ({40300: record(40300, 'interCheckbox', {answer: true, time: at(clock)})});
const strikeOut = (fields = {}) => ({
  EVENT_DOC_DELETED_ENTRIES: {40300: {time: at('10:04:00'), user: ann, ...fields}},
});
const [OLD, STRUCK, NEW] = [gas('10:02:00'), {...gas('10:02:00'), ...strikeOut()}, gas('10:05:00')];

test.each<[what: string, before: object, here: object, there: object]>([
  ['before', STRUCK, NEW, STRUCK],
  ['on the other phone', OLD, NEW, STRUCK],
  ['and the copies have nothing in common', {}, NEW, STRUCK],
  ['and an older phone left the mark', STRUCK, STRUCK, {...NEW, ...strikeOut({entry: at('10:02:00')})}],
])('what was entered anew counts, if the old entry was struck out %s', (_when, ...given) => {
  const [before, here, there] = given.map((answers) => codeBlue({...twoCycles, ...answers}));
  for (const merged of [merge(before!, here!, there!), merge(before!, there!, here!)]) {
    const rows = transform(merged, {features: []}).flatMap(({data}) => data);
    expect(rows.find(({id}) => id === 40300)).toMatchObject({
      time: expect.stringContaining(':05:00'),
      deleted: null,
    });
  }
});

const replaced = {
  [`40300-${at('10:02:00')}`]: {
    ...{time: at('10:04:00'), user: ann, entry: at('10:02:00')},
    row: {question_id: 40300, text: 'ABG', answer: 'Drawn', time: at('10:02:00'), user: ann},
  },
};
const ANEW = {...NEW, EVENT_DOC_DELETED_ENTRIES: replaced};

test.each<[what: string, before: object, there: object]>([
  ['and the other phone has seen that', STRUCK, STRUCK],
  ['and the other phone has not', OLD, OLD],
  ['on both phones', OLD, STRUCK],
  ['and the other phone has restored it', STRUCK, OLD],
  ['and the copies have nothing in common', {}, STRUCK],
  [
    'and the other phone has struck out something else',
    STRUCK,
    {...STRUCK, EVENT_DOC_DELETED_ENTRIES: {...STRUCK.EVENT_DOC_DELETED_ENTRIES, '202-1': {user: bob}}},
  ],
])('an entry stays readable that was struck out before it was entered anew, %s', (_when, ...given) => {
  const [before, there] = given.map((answers) => codeBlue({...twoCycles, ...answers}));
  const here = codeBlue({...twoCycles, ...ANEW});
  for (const merged of [merge(before!, here, there!), merge(before!, there!, here)]) {
    const rows = transform(merged, {features: []})
      .flatMap(({data}) => data)
      .filter(({text}) => text === 'ABG');
    expect(rows.map(({time, deleted}) => [time, !!deleted])).toEqual([
      [expect.stringContaining(':02:00'), true],
      [expect.stringContaining(':05:00'), false],
    ]);
  }
});

// ---- at random ----

const copyOf = (answers: ScenarioAnswers): ScenarioAnswers => JSON.parse(JSON.stringify(answers));

function randomCopy(before: Scenario, user: AnswerUser, random: (limit: number) => number): Scenario {
  const answers = copyOf(before.answers);
  const clock = (place: number) =>
    new Date(Date.parse(at('10:05:00')) + (place * 2 + (user === ann ? 0 : 1)) * 1000).toISOString();
  for (let place = 0; place < 8; place++) {
    const time = clock(place);
    const strikeOut = (row: string) =>
      (answers.EVENT_DOC_DELETED_ENTRIES = {...answers.EVENT_DOC_DELETED_ENTRIES, [row]: {time, user}});
    const {200: compressions, 202: epinephrine, 301: shocks}: Record<string, any> = answers;
    [
      () => {
        compressions.history.push({value: (compressions.dosageCount += 1), startTime: time, user});
      },
      () => {
        epinephrine.history.push({
          value: (epinephrine.dosageCount += 1),
          startTime: time,
          dosage: '1 mg',
          user,
        });
      },
      () => shocks.history.push({value: 200, text: 'Clear and Deliver Shock', time, user}),
      () =>
        (answers.EVENT_COMMENTS = [...(answers.EVENT_COMMENTS ?? []), {text: `by ${user.name}`, time, user}]),
      () => strikeOut(`202-${1 + random(epinephrine.dosageCount)}`),
      () => strikeOut(`301-${random(shocks.history.length)}`),
    ][random(6)]!();
  }
  return {...before, answers};
}

const entriesOf = ({answers}: Scenario): string[] =>
  [200, 202, 301]
    .flatMap((id) => answers[id].history.map(({startTime, time}: any) => `${id} ${startTime ?? time}`))
    .concat((answers[ScenarioKeys.EVENT_COMMENTS] ?? []).map(({time}: any) => `comment ${time}`));

/** The struck-out entries, each named by its time. */
const struckOut = ({answers}: Scenario): string[] =>
  Object.keys(answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES] ?? {}).map((row) => {
    const [id, place] = row.split('-').map(Number) as [number, number];
    const entry = answers[id].history[id === 202 ? place - 1 : place];
    return `${id} ${entry.startTime ?? entry.time}`;
  });

const both = (one: string[], other: string[]) => [...new Set([...one, ...other])].sort();

test('of any two copies no entry is lost or doubled, and what was struck out stays so', () => {
  let state = 1;
  const random = (limit: number) => (state = (state * 48271) % 2147483647) % limit;
  const start = codeBlue(copyOf(twoCycles));
  for (let round = 0; round < 20; round++) {
    const [here, there] = [randomCopy(start, ann, random), randomCopy(start, bob, random)];
    for (const before of [start, {}]) {
      const merged = merge(before, here, there);
      expect(entriesOf(merged).sort()).toEqual(both(entriesOf(here), entriesOf(there)));
      expect(struckOut(merged).sort()).toEqual(both(struckOut(here), struckOut(there)));
      expect(merge(before, merged, there)).toEqual(merged);
      expect(merge(before, here, merged).answers).toEqual(merged.answers);
    }
  }
});
