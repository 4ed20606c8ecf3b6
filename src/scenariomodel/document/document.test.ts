/*
 * Checks how the recorded answers of an emergency become a document of titled sections, with rows
 * of time, text, answer and person. Scenarios go through transform by way of build, readable or
 * documented, and start from codeBlue with answers put in or replaced. The tables on question
 * types, vitals and windows call documentQuestion directly, and calcStartTime is tested by itself.
 * Entries are written in UTC and printed in CST, so 10:01:35 going in reads 04:01:35 coming out.
 */
import {getInitialCB} from '@/protocols';
import {airwayAdded, siteAdded} from '@/questiontypes/operations';

import {ann, at, bob, codeBlue, doses, record, twoCycles} from '../testing/code';
import type {QuestionDefinition, Scenario, ScenarioAnswers} from '../types';
import {calcStartTime} from './pulseless';
import {documentQuestion, transform, type DocumentEntry} from './index';

/**
 * The care total of 55m:30s in the first test is the stretch from 10:04:30 up to this moment.
 * Moving it changes that total and also decides which entries lie in the future, such as the one
 * at 11:00:20.
 */
const now = new Date(at('11:00:00'));
const build = (scenario: Scenario, features: string[] = []) => transform(scenario, {now, features});

/** Sections by title, each row as "time text: answer". */
const readable = (scenario: Scenario, features?: string[]) =>
  Object.fromEntries(
    build(scenario, features).map(({text, data}) => [
      text,
      data.map((row) =>
        [row.time?.split(' ')[1], row.text, row.answer].filter((part) => part != null).join(' | '),
      ),
    ]),
  );

// Cycle 2 opens with the compressions of 04:03:35, so the shock of 04:03:10 still belongs to Cycle
// 1.
test('a code reads by time, each entry in the phase in which it happened', () => {
  // toEqual compares arrays in order but ignores the order of an object's keys. This proves the
  // order of the rows within a section, not that of the sections; the tests that list titles do
  // the latter.
  expect(readable(codeBlue())).toEqual({
    'Initial Assessment': [
      '03:59:50 | App Launched | Initiated',
      '03:59:55 | Patient Type | Adult',
      '04:00:00 | Pulse? | No',
    ],
    'Cycle 1': [
      '04:01:35 | CPR Initiated | Yes',
      '04:02:10 | Device Attached and Analyzing | Defib: Yes',
      '04:02:30 | Epinephrine | 1 mg',
      '04:03:00 | Select Rhythm | Has Pulse',
      '04:03:05 | Charge Defibrillator | 200 Joules',
      '04:03:10 | Clear and Deliver Shock | 200 Joules',
    ],
    'Cycle 2': ['04:03:35 | CPR Resumed | Yes', 'Time Spent Pulseless | 4m:25s'],
    'Post-Resuscitation Care 1': ['04:30:00 | Patient Resuscitated'],
    Outcome: ['04:30:00 | Patient Resuscitated'],
    'Resuscitation Staff': [
      '04:31:00 | Lead Running Resuscitation | Dr Hale',
      '04:31:00 | Intubated by | Ann Lee',
    ],
    Totals: [
      'Total Time Pulseless | 4m:25s',
      'Total Epinephrine Doses Given | 1',
      'Total Amiodarone Doses Given',
      'Total Shocks Given | 1',
      'Total Unstable Patient Time | 0s',
      'Total Post-Resuscitation Care Time | 55m:30s',
    ],
  });
});

describe('row ids, under which comments and deletions are kept', () => {
  // Rows of all sections are gathered into one flat list, so a test can look for an id without
  // knowing its section. The given answers are laid over twoCycles and replace an answer there
  // that has the same id.
  const rowIds = (answers: ScenarioAnswers) =>
    build(codeBlue({...twoCycles, ...answers}), ['NOPHI']).flatMap(({data}) => data.map(({id}) => id));

  test('carry the ordinal of the section, whatever stands before it', () => {
    // The comment is made in the very second of the first compressions and gets the same suffix,
    // 2, as the device row of Cycle 1.
    const comments = {EVENT_COMMENTS: [{text: 'Backboard', time: at('10:01:35'), user: ann}]};
    expect(rowIds(comments)).toEqual(expect.arrayContaining(['201-16-2', 'comment-0-2', 'timepulseless3']));
    // 1m:05s from 10:00:30 ends at 10:01:35, so the unstable time lies just before the first
    // compressions. The id of the pulseless time moves from 3 to 4, while the device and the
    // comment keep their 2, and what was stored under those ids still finds its row.
    const unstable = record(600, 'totalTimer', {startTime: at('10:00:30'), display: '1m:05s'});
    expect(rowIds({...comments, 600: unstable})).toEqual(
      expect.arrayContaining(['201-16-2', 'comment-0-2', 'timepulseless4']),
    );
  });

  test('are marked by whoever struck the row or its question out', () => {
    const mark = {time: at('10:40:00'), user: bob};
    const answers = {
      ...twoCycles,
      EVENT_DOC_DELETED_ENTRIES: {'202-1': mark},
      EVENT_DOC_COMMENTS: {'202-1': [{text: 'Wrong drug', time: at('10:40:00')}]},
    };
    const rows = build(codeBlue(answers)).flatMap(({data}) => data);
    // A row that was struck out stays in the document with the mark on it. The mark keeps its raw
    // time, while the time of the comment is turned into text: 10:40:00 UTC becomes 04:40:00 CST.
    expect(rows.find(({id}) => id === '202-1')).toMatchObject({
      deleted: mark,
      comments: [{text: 'Wrong drug', time: '3/5/2024 04:40:00 CST'}],
    });
  });

  test('tell a dose from its accidental double', () => {
    // Both places of the list hold this same object, so an id made of question and value alone
    // would occur twice. The second one gets a further -1, which lets either be struck out without
    // the other.
    const dose = {value: 0, time: at('09:50:00'), user: ann};
    const answers = {907: record(907, 'dosageSelect', {answer: [dose, dose]})};
    expect(rowIds(answers)).toEqual(expect.arrayContaining(['907-0', '907-0-1']));
  });

  test('a defibrillator charged before any device was chosen still has its row', () => {
    // The answer -1 stands for no device, so the row takes its number from the charge: the 25
    // given here becomes the middle part of 201-25-2.
    const preChargeDefib = {id: 25, text: 'Pre-Charge Defib', value: true, time: at('10:02:00')};
    const answers = {201: record(201, 'selectDevice', {history: [{answer: -1, preChargeDefib}]})};
    expect(rowIds(answers)).toContain('201-25-2');
  });
});

/** The rows of these answers: section, text, answer and person. */
const documented = (answers: ScenarioAnswers, isChild: boolean) => {
  // The answers under test are spread last, so they win over those of twoCycles.
  const scenario = codeBlue({...twoCycles, ...answers});
  // Only the questions change here; the answers keep the type and form in which they were entered.
  // The type of a record may therefore differ from that of the question it now meets, which is
  // what happens when the age of the patient is corrected during the code.
  const steps = isChild ? getInitialCB(undefined, true).steps : scenario.steps;
  // A row id begins with the id of its question, up to the first hyphen. Filtering on that part
  // drops the other rows of twoCycles and leaves the order of the document as it is.
  const ids = Object.keys(answers);
  return build({...scenario, steps}).flatMap(({text: title, data}) =>
    data
      .filter(({id}) => ids.includes(String(id).split('-')[0]!))
      .map(({text, answer, user}) => [title, text, answer, user?.id]),
  );
};

/**
 * Cycle 2 begins at 10:03:35. This time therefore falls in Cycle 1, and late, five seconds past
 * the border, falls in Cycle 2.
 */
const early = {time: at('10:02:00')};
const late = {time: at('10:03:40')};
const before = 'Pre-Doc Interventions';
/**
 * Responses and totals made by these two helpers have the same second, so only their order in the
 * history tells which responses come before which total.
 */
const response = (score: number) => ({...early, id: 41119, answer: {behaviour: 'Eyes', score}});
const total = (score: number) => ({
  ...early,
  id: 41116,
  answer: {isScore: true, score, text: 'Total GCS Score'},
});

// Each row is expected as section, text, answer and user id. Ann is 7 and Bob is 8: an entry that
// names its own user shows that one, the others fall back on 7. In the case of the sum, the ids
// 41116-0 and 41116-2 strike out the responses 3 and 4. The first total then has nothing left and
// goes blank, while the second still comes to 2. The entry at 11:00:20 lies twenty seconds after
// now and still lands in the care period, which is open.
test.each<[string, boolean, ScenarioAnswers, unknown[][]]>([
  [
    'a site of an old event',
    false,
    {400: record(400, 'ivaccess', {answer: true, subAnswers: {0: [{...early, 0: 2, 1: 1}]}})},
    [['Cycle 1', 'Vascular Access', 'PIV Site #1\nSite: Hand\nSide: Right', 7]],
  ],
  [
    'the airway of an old event',
    false,
    {401: record(401, 'airwayAccess', {answer: true, subAnswers: {...early, 0: 3, 1: 0}})},
    [['Cycle 1', 'Airways', 'Airway: Endotracheal Tube\nSize: N/A', 7]],
  ],
  [
    'a line and an airway of which nobody has said more',
    false,
    {
      400: record(
        400,
        'ivaccess',
        siteAdded({} as QuestionDefinition, null, {kind: 1}, new Date(early.time))!,
      ),
      401: record(
        401,
        'airwayAccess',
        airwayAdded({} as QuestionDefinition, null, undefined, new Date(late.time))!,
      ),
    },
    [
      ['Cycle 1', 'IO #1', '', 7],
      ['Cycle 2', 'Airway Access #1', '', 7],
    ],
  ],
  [
    'a site that was completed in the next cycle',
    false,
    {
      400: record(400, 'ivaccess', {
        answer: true,
        subAnswers: {0: [{...late, 0: {...early, value: 0}, 1: {...late, value: 0, user: bob}}]},
      }),
    },
    [
      ['Cycle 1', 'PIV #1', 'Site : AC \n ', 7],
      ['Cycle 2', 'PIV #1', 'Side : Left \n ', 8],
    ],
  ],
  [
    'a defibrillator that somebody else charged in advance',
    false,
    {
      201: record(201, 'selectDevice', {
        history: [
          {answer: 1, user: bob, preChargeDefib: {...early, id: 25, text: 'Pre-Charge', value: true}},
        ],
      }),
    },
    [['Cycle 1', 'Pre-Charge', 'Yes', 8]],
  ],
  [
    'what two people entered',
    false,
    {
      41148: record(41148, 'cbBool', {
        answer: [
          {...early, value: 'Present', user: bob},
          {...late, value: 'Not Present'},
        ],
      }),
    },
    [
      ['Cycle 1', 'Gag Reflex', 'Present', 8],
      ['Cycle 2', 'Gag Reflex', 'Not Present', 7],
    ],
  ],
  [
    'a dose by its weight, in a code that turned out to be of an adult',
    false,
    {202: record(202, 'medTimer', {history: [{value: 1, dosage: '0.1mg | 1ml', startTime: at('10:02:00')}]})},
    [['Cycle 1', 'Epinephrine', '0.1mg', 7]],
  ],
  [
    'what was documented of a child before it became an adult code',
    false,
    {
      901: record(901, 'radioMultiChoice', {answer: 2, history: [{...early, value: 2, text: 'Pulse?'}]}),
      904: record(904, 'radioHeartRhythm', {history: [{...early, value: 5}]}),
      906: record(906, 'preCodeFreeTextDosage', {
        history: [{...early, value: '0.1 mg IO', dosage: '0.1', text: 'Epinephrine'}],
      }),
      907: record(907, 'preCodeFreeTextDosage', {history: [{...early, value: '50 mg ', dosage: '50'}]}),
    },
    [
      [before, 'Pulse?', '< 60 bpm with instability', 7],
      [before, "Patient's Heart Rhythm", 'Pulse < 60 BPM with instability', 7],
      [before, 'Epinephrine', '0.1 mg IO', 7],
      [before, 'Amiodarone', '50 mg ', 7],
    ],
  ],
  [
    'what was documented of an adult before it became a code of a child',
    true,
    {
      901: record(901, 'radioBoolean', {answer: false, history: [{...early, value: false, text: 'Pulse?'}]}),
      906: record(906, 'hiddenSingleDose', {answer: [{...early, dosage: '1 mg'}]}),
      907: record(907, 'dosageSelect', {answer: [{...early, value: 1, dosage: '150 mg'}]}),
    },
    [
      [before, 'Pulse?', 'No', 7],
      [before, 'Epinephrine', '1 mg', 7],
      [before, 'Amiodarone', '150 mg', 7],
    ],
  ],
  [
    'an entry of a phone whose clock is ahead',
    false,
    {
      40905: record(40905, 'multiFreeText', {
        history: [{time: at('11:00:20'), text: 'Pacing', value: ' 70 mA'}],
      }),
    },
    [['Post-Resuscitation Care 1', 'Pacing', ' 70 mA', 7]],
  ],
  [
    'a sum of which a response was struck out',
    false,
    {
      41116: record(41116, 'cbExpandableButton', {
        answer: {history: [response(3), total(3), response(4), response(2), total(2)]},
      }),
      EVENT_DOC_DELETED_ENTRIES: {'41116-0': {user: ann}, '41116-2': {user: ann}},
    },
    [
      ['Cycle 1', 'GCS Eyes', '3', 7],
      ['Cycle 1', 'Total GCS Score', '', 7],
      ['Cycle 1', 'GCS Eyes', '4', 7],
      ['Cycle 1', 'GCS Eyes', '2', 7],
      ['Cycle 1', 'Total GCS Score', '2', 7],
    ],
  ],
  ['an outcome that a lost pulse took back', false, {500: record(500, 'cbOutcome', {answer: null})}, []],
])('%s is documented as it was entered', (_name, isChild, answers, rows) => {
  // The comparison is exact in number and order, so a row too many fails just as a lost one does.
  // The outcome with a null answer must give no row at all.
  expect(documented(answers, isChild)).toEqual(rows);
});

/**
 * Dated 09:50:00, ten minutes before the first question on the pulse, with its dosage as text and
 * no chosen value.
 */
const dose = {time: at('09:50:00'), dosage: '1 mg'};

// The last column is one line of the Totals section. Doses add up over the code and the time
// before it: three from question 202 and two from 906 make 5. Shocks are counted from the history
// and not from the answer: where the answer is 2, one of the two entries says that no shock was
// indicated, so the total is 1. A total with nothing to count has no answer, which readable turns
// into the bare label.
test.each<[string, ScenarioAnswers, string]>([
  ['nothing', {}, 'Total Time Pulseless | 0s'],
  ['no dose', {}, 'Total Epinephrine Doses Given'],
  [
    'doses before and during the code',
    {
      202: record(202, 'medTimer', doses(3)),
      906: record(906, 'hiddenSingleDose', {answer: [dose, dose]}),
    },
    'Total Epinephrine Doses Given | 5',
  ],
  [
    'a typed dose before the code',
    {907: record(907, 'preCodeFreeTextDosage', {answer: '5 mg ', history: [dose]})},
    'Total Amiodarone Doses Given | 1',
  ],
  [
    'a neonate who needed no shock',
    {
      301: record(301, 'shockSequence', {
        answer: 1,
        history: [{value: 'Shock Not Indicated - Neonate', time: at('10:00:00')}],
      }),
    },
    'Total Shocks Given',
  ],
  [
    'a shock, and later a rhythm for which none was indicated',
    {
      301: record(301, 'shockSequence', {
        answer: 2,
        history: [
          {text: 'Clear and Deliver Shock', time: at('10:00:00')},
          {value: 'Shock Not Indicated - Neonate', time: at('10:02:00')},
        ],
      }),
    },
    'Total Shocks Given | 1',
  ],
  [
    'the record of an old event',
    {103: record(103, 'multiTotalTimer', {display: '12m:00s'})},
    'Total Time of Code | 12m:00s',
  ],
])('the totals of a code with %s', (_name, answers, line) => {
  // toContain looks for an equal element and not for a part of one, so the bare 'Total Shocks
  // Given' does not match a line that reads 'Total Shocks Given | 1'.
  expect(readable(codeBlue(answers)).Totals).toContain(line);
});

// With nothing struck out there are two doses and one shock, so either dose leaves 1 behind. The
// pulseless time runs from the missing pulse at 09:50:00 to 10:04:30, which is 14m:30s; without
// that entry it begins at 10:00:05 and comes to 4m:25s. The last case is the control: it strikes
// out an entry that does not touch the pulseless time.
test.each([
  ['the dose', '202-1', 'Total Epinephrine Doses Given | 1'],
  ['the dose before the code', '906-0', 'Total Epinephrine Doses Given | 1'],
  ['the shock', '301-1', 'Total Shocks Given'],
  ['the charge before the shock', '301-0', 'Total Shocks Given | 1'],
  ['the missing pulse on arrival', '901-0', 'Total Time Pulseless | 4m:25s'],
  ['the time without a pulse', 'timepulseless3', 'Total Time Pulseless | 0m:00s'],
  ['another entry', '300-0-0', 'Total Time Pulseless | 14m:30s'],
])('once %s is struck out, the totals say so', (_what, id, line) => {
  // The two answers from before the code are added so that striking them out makes a difference to
  // the totals of twoCycles.
  const answers = {
    ...twoCycles,
    901: record(901, 'radioBoolean', {answer: false, history: [{value: false, time: at('09:50:00')}]}),
    906: record(906, 'hiddenSingleDose', {answer: [dose]}),
    EVENT_DOC_DELETED_ENTRIES: {[id]: {time: at('10:40:00')}},
  };
  expect(readable(codeBlue(answers)).Totals).toContain(line);
});

test('a pulse that is lost during care counts for the next cycle, or for the last one where none follows', () => {
  // Turns pairs of mark and clock time into the history of a timer, in which a start and the end
  // after it bound one stretch.
  const marks = (...entries: [string, string][]) =>
    entries.map(([answer, clock]) => ({answer, time: at(clock)}));
  // The pulse is gone twice: for 4m:25s from 10:00:05 and, after a period of care, for 5m:00s from
  // 10:20:00. No compressions follow the second loss, so there is no third cycle that could hold
  // it.
  const lost = {
    ...twoCycles,
    103: record(103, 'multiTotalTimer', {
      history: marks(['start', '10:00:05'], ['end', '10:04:30'], ['start', '10:20:00'], ['end', '10:25:00']),
    }),
    700: record(700, 'multiTotalTimer', {history: marks(['start', '10:04:30'], ['end', '10:20:00'])}),
  };
  const pulseless = (answers: ScenarioAnswers) =>
    build(codeBlue(answers)).flatMap(({text, data}) =>
      data.filter(({text: row}) => row === 'Time Spent Pulseless').map(({id, answer}) => [text, id, answer]),
    );
  // Both stretches fall to Cycle 2. The extra one takes the suffix -1, so the cycle's own stretch
  // keeps the id under which a deletion may already be stored.
  expect(pulseless(lost)).toEqual([
    ['Cycle 2', 'timepulseless3-1', '5m:00s'],
    ['Cycle 2', 'timepulseless3', '4m:25s'],
  ]);
  // Compressions at 10:20:30 open Cycle 3, half a minute after the pulse was lost. The 5m:00s move
  // there as timepulseless5, because Cycle 3 is the fifth section, after the assessment, two
  // cycles and the care between them.
  const history = [...twoCycles[200]!.history!, {value: 3, startTime: at('10:20:30')}];
  expect(pulseless({...lost, 200: {...twoCycles[200], history}})).toEqual([
    ['Cycle 2', 'timepulseless3', '4m:25s'],
    ['Cycle 3', 'timepulseless5', '5m:00s'],
  ]);
});

test('a pulse that is back in the second in which a cycle begins ends that cycle', () => {
  // The pulse returns at 10:03:35, the second in which compressions open Cycle 2, so that cycle
  // has no length.
  const [from, to] = [{answer: 'start', time: at('10:00:05')}, at('10:03:35')];
  const back = {
    ...twoCycles,
    103: record(103, 'multiTotalTimer', {history: [from, {answer: 'end', time: to}]}),
    700: record(700, 'multiTotalTimer', {history: [{answer: 'start', time: to}]}),
  };
  const sections = build(codeBlue(back));
  // Slicing from 1 skips the initial assessment. The cycle without length must still come before
  // the care that begins in the same second.
  expect(sections.slice(1, 4).map(({text}) => text)).toEqual([
    'Cycle 1',
    'Cycle 2',
    'Post-Resuscitation Care 1',
  ]);
  // The pulseless time is listed in the cycle in which the pulse came back. Leaving that cycle out
  // as empty would take this row with it.
  expect(sections[2]!.data).toContainEqual(expect.objectContaining({text: 'Time Spent Pulseless'}));
});

test('care between two cycles and an odd answer leave the rest of the document as it is', () => {
  // The first stretch lies wholly inside Cycle 1, which runs from 10:01:35 to 10:03:35. The second
  // has a start and no end, so it is still open.
  const care = [
    {answer: 'start', time: at('10:02:30')},
    {answer: 'end', time: at('10:03:00')},
    {answer: 'start', time: at('10:04:30')},
  ];
  // Neither null nor 5 is a usable time. The any type lets such an answer past the type checker,
  // since stored data need not keep to the types.
  const stopped: any = {answer: [null, 5]};
  const odd = {...twoCycles, 700: record(700, 'multiTotalTimer', {history: care}), 204: stopped};
  // Care is listed after the cycle in which it began, and that cycle is not split around it: the
  // next compressions open Cycle 2, with the second care period after it.
  expect(build(codeBlue(odd)).map(({text}) => text)).toEqual([
    'Initial Assessment',
    'Cycle 1',
    'Post-Resuscitation Care 1',
    'Cycle 2',
    'Post-Resuscitation Care 2',
    'Outcome',
    'Resuscitation Staff',
    'Totals',
  ]);
});

// The time in the history goes before that of the record: in the first case 09:55:00 wins over
// 12:00:00. With a pulse on arrival the time of 901 is passed over and the first argument,
// 10:00:00, is the result. A lost pulse under 602 also sets the start, and its time comes back
// with the milliseconds it was stored with.
test.each([
  [
    'no pulse on arrival',
    {901: {answer: false, time: at('12:00:00'), history: [{time: at('09:55:00')}]}},
    '09:55:00',
  ],
  ['a pulse on arrival', {901: {answer: 1, time: at('09:55:00')}}, '10:00:00'],
  ['a lost pulse', {602: {history: [{answer: true, time: '2024-03-05T09:58:00.000Z'}]}}, '09:58:00.000'],
])('the pulseless time begins with %s', (_name, answers, start) => {
  expect(calcStartTime(at('10:00:00'), answers)).toBe(at(start));
});

/**
 * Index, score and id differ, so that a mix-up shows. Stored indexes count from 0: [1, 0, 7] reads
 * 'Two, One', in the order of choice and without 7, for which there is no option, and [0, 1]
 * scores 1 + 2 = 3. In a question with additional options, index 2 goes on past these two and
 * finds 'More'. Where options are marked RequiredAnswer, the missing ones are listed, so choosing
 * index 0 alone names 'Two'.
 */
const options = [
  {text: 'One', score: 1, id: 11},
  {text: 'Two', score: 2, id: 12, showWarning: true, warningText: 'Careful'},
];

/** [type, question fields, answer fields, what the row says]; the expected texts are worked out by hand. */
test.each<[string, object, object, DocumentEntry]>([
  ['boolean', {}, {answer: false}, {answer: 'No'}],
  ['booleanWithWarn', {warningText: 'Stop'}, {answer: true}, {answer: 'Yes', warning: 'Stop'}],
  [
    'boolSelectTime',
    {},
    {answer: true, selectionText: at('16:00:00')},
    {answer: 'March 5th 2024, 10:00 CST'},
  ],
  ['boolSelectTime', {}, {answer: true}, {answer: 'Yes'}],
  [
    'boolSelectTimeWithOption',
    {options, warningText: 'Late'},
    {answer: false, selectedIndex: 1},
    {answer: 'Two', warning: 'Late'},
  ],
  ['modalCheckBoxList', {options}, {selectedIndexes: [1, 0, 7]}, {answer: 'Two, One'}],
  ['dropDownCounter', {options}, {selectedIndex: 1}, {answer: 'Two \nScore: 2'}],
  ['LabOrder', {}, {}, {answer: 'Ordered'}],
  ['dropdownSingleSelectWithWarn', {options}, {selectedIndex: 1}, {answer: 'Two', warning: 'Careful'}],
  ['criteriaModal', {options}, {answer: false, selectedIndexes: [0, 1]}, {answer: "Doesn't Meet:\nOne\nTwo"}],
  [
    'criteriaAdditionalModal',
    {options, AdditionalOptions: [{text: 'More'}]},
    {answer: false, selectedIndexes: [2]},
    {answer: "Doesn't meet:\nMore"},
  ],
  [
    'criteriaModal',
    {
      options: [...options.map((one) => ({...one, RequiredAnswer: true})), {text: 'None'}],
      name: 'InclusionCriteria',
    },
    {answer: false, selectedIndexes: [0]},
    {answer: "Doesn't Meet:\nTwo"},
  ],
  ['criteriaModal', {options, name: 'ExclusionCriteria'}, {answer: true}, {answer: 'None present'}],
  [
    'criteriaAdditionalModal',
    {options, name: 'RealtiveExclusionCriteria'},
    {answer: false, selectedIndexes: [1]},
    {answer: 'Present:\nTwo'},
  ],
  ['dropDownMultiSelect', {options}, {selectedIndexes: [0]}, {answer: 'Completed:\nOne'}],
  ['dropDownMultiSelect', {options}, {selectedIndexes: [0], names: ['Reed']}, {answer: 'Completed:\nReed'}],
  ['MultiSelectDropDownModal', {options}, {selectedIndexes: [0, 1]}, {answer: 'One, Two, Score: 3\n'}],
  ['triQuestion', {pendingText: 'Waiting'}, {answer: 1}, {answer: 'Waiting', vital: null}],
  ['freeText', {}, {answer: 'As told'}, {answer: 'As told'}],
  ['cbYesNoWithOption', {}, {answer: 1, instability: true}, {answer: '< 60 bpm with instability'}],
  ['preCodePALSShock', {}, {history: [{value: '20', time: at('10:00:00')}]}, {answer: '20 Joules'}],
])('%s %j with %j', (type, fields, answer, row) => {
  // The fields of the case are spread last, so they can replace a default, as the criteria do with
  // the name.
  const question: QuestionDefinition = {id: 5, name: 'q', type, text: 'Q', ...fields};
  // Only the first row and the listed fields are compared. A listed null is compared too, which is
  // how 'vital: null' is checked.
  expect(documentQuestion(question, {5: record(5, type, answer)})[0]).toMatchObject({text: 'Q', ...row});
});

// Vitals can change both the wording and the time of a row. The mean pressure in brackets is (120
// + 2 × 80) / 3, rounded to 93. An administration date in the year 1 counts as none, so that row
// takes created_date, 08:00:00.
test.each([
  [
    'booleanEMRCalc',
    {reading: '120/80', read_at: at('09:00:00')},
    {vital: '120/80 (93)', time: at('09:00:00')},
  ],
  ['checkBox', {Value: '2.1', LabDate: at('09:30:00')}, {answer: 'Resulted', vital: '2.1 mmol'}],
  [
    'emrLab',
    {administered: true, administered_on: '0001-01-01T00:00:00Z', created_date: at('08:00:00')},
    {answer: 'Initiated', time: at('08:00:00')},
  ],
  ['emrLab', {Value: '', LabDate: at('09:30:00')}, {answer: 'Ordered', time: at('09:30:00')}],
])('%s shows what the record system says: %j', (type, vital, row) => {
  const question = {id: 5, name: 'q', type, units: 'mmol'};
  // Vitals are looked up by question id, so their key has to be the 5 of the question.
  const rows = documentQuestion(question, {5: record(5, type, {answer: true})}, {vitals: {5: vital}});
  expect(rows[0]).toMatchObject(row);
});

// Neighbouring sections share their border, and an entry on it must stand in exactly one of them.
// Types marked start belong to the section that begins there, types marked end to the one that
// closes. hiddenTime occurs with both: a list of times belongs to the end, a single time to the
// start.
test.each([
  ['medTimer', 'start', {history: [{value: 1, startTime: at('10:00:00')}]}],
  ['multiHiddenTime', 'start', {history: [{time: at('10:00:00')}]}],
  ['interCounter', 'start', {history: [{value: 1, time: at('10:00:00')}]}],
  ['shockSequence', 'end', {history: [{value: 200, time: at('10:00:00')}]}],
  ['hiddenTime', 'end', {answer: [at('10:00:00')]}],
  ['hiddenTime', 'start', {answer: at('10:00:00')}],
  ['cbOutcome', 'end', {history: [{answer: 0, time: at('10:00:00')}]}],
])('an entry of %s on the border of two sections belongs to the one whose %s it is', (type, edge, answer) => {
  // Windows are given in milliseconds. map also passes an index, which does no harm because
  // Date.parse reads a single argument.
  const [before, border, after] = [at('09:00:00'), at('10:00:00'), at('11:00:00')].map(Date.parse) as [
    number,
    number,
    number,
  ];
  const question = {id: 5, name: 'q', type, text: 'Q'};
  const count = (from: number, to: number) =>
    documentQuestion(question, {5: record(5, type, answer)}, {window: {from, to}}).length;
  expect([count(before, border), count(border, after)]).toEqual(edge === 'start' ? [0, 1] : [1, 0]);
});

describe('a pathway', () => {
  const outcome = (id: number) => ({id, user: ann, time: at('10:00:00')});
  const question = (id: number, name: string, more: object = {}) => ({
    id,
    name,
    type: 'LabOrder',
    text: name,
    ...more,
  });
  // typeId sets the kind of event: 1 is sepsis, 2 a stroke and 5 a heart attack in the tests
  // below. The rest of the scenario is that of codeBlue.
  const event = (typeId: number, steps: Scenario['steps'], answers: ScenarioAnswers): Scenario => ({
    ...codeBlue(answers),
    typeId,
    steps,
  });
  const done = (...ids: number[]) =>
    Object.fromEntries(ids.map((id) => [id, record(id, 'LabOrder', {answer: true})]));

  test('one tick documents one order, of the page that the treatment follows', () => {
    // Both questions have the id 54014, and answers are kept by id, so one tick matches the two of
    // them. Something else has to decide which was meant, or the order would be documented twice.
    const steps = [
      {
        text: 'Treatment',
        questions: [question(54014, 'Statin', {pageIndex: 3}), question(54014, 'Lovenox', {pageIndex: 4})],
      },
    ];
    const texts = (answers: ScenarioAnswers) =>
      build(event(5, steps, answers))
        .find(({text}) => text === 'Treatment')
        ?.data.map(({text}) => text);
    // Without an outcome of step four, the tick is read as the order on page 3.
    expect(texts(done(54014))).toEqual(['Statin']);
    // Either outcome of step four, the primary or the secondary, moves the reading to page 4.
    expect(texts({...done(54014), stepFourOutcome: outcome(54)})).toEqual(['Lovenox']);
    expect(texts({...done(54014), stepFourSecondaryOutcome: outcome(62)})).toEqual(['Lovenox']);
    // A record that holds the name of its question goes before the page: this order stays a statin
    // although step four has an outcome.
    const statin = {54014: record(54014, 'LabOrder', {name: 'Statin'})};
    expect(texts({...statin, stepFourOutcome: outcome(54)})).toEqual(['Statin']); // ordered for the catheter before
  });

  test('a question on the time that is no longer asked of a stroke is not documented', () => {
    const questions = [
      question(1, 'StrokeLastedLessThan', {type: 'boolean'}),
      question(2, 'StrokeLastedBetween', {type: 'boolean'}),
    ];
    // Inside this test the name hides the helper of the module, which returns whole rows; this one
    // returns question ids.
    const documented = (isInTime: boolean) => {
      const answers = {1: record(1, 'boolean', {answer: isInTime}), 2: record(2, 'boolean', {answer: true})};
      return build(event(2, [{text: 'Treatment', questions}], answers)).flatMap(({data}) =>
        data.map(({question_id}) => question_id),
      );
    };
    // Question 2 has an answer in both runs. When question 1 says no, that answer is still in the
    // scenario but gets no row.
    expect([documented(true), documented(false)]).toEqual([[1, 2], [1]]);
  });

  // The first outcome of the stroke has its user taken away, so its row is a title alone. Two
  // outcomes give three rows there, the third going with tpaOrdered in custom. The heart attack
  // has five outcomes, listed by step with the primary one first.
  test.each<[string, number, ScenarioAnswers, object, string[]]>([
    [
      'a stroke',
      2,
      {stepOneOutcome: {...outcome(9), user: undefined}, stepFourOutcome: outcome(10)},
      {tpaOrdered: true},
      [
        'PATIENT IS NOT AN IV TPA CANDIDATE',
        'PATIENT IS AN IV TPA CANDIDATE | Ann Lee',
        'IV TPA ORDERED | Ann Lee',
      ],
    ],
    [
      'a heart attack',
      5,
      {
        ...{
          stepThreeOutcome: outcome(50),
          stepThreeSecondaryOutcome: outcome(52),
          stepFourOutcome: outcome(54),
        },
        ...{stepFourSecondaryOutcome: outcome(62), stepFiveOutcome: outcome(59)},
      },
      {},
      [
        ...['STEMI | Ann Lee', 'PCI ONLY | Ann Lee', 'FIBRONLYTIC CANDIDATE | Ann Lee'],
        ...['FIBRONLYTIC THERAPY INITIATED | Ann Lee', 'LOW RISK HEART SCORE | Ann Lee'],
      ],
    ],
  ])(
    'the document of %s lists each recorded outcome with its time and author',
    (_, typeId, answers, custom, rows) => {
      const order = question(5, 'IVTPAOrdered');
      // The same question stands in four steps, yet the list of the stroke holds the order once.
      const steps = [1, 2, 3, 4].map(() => ({text: 'Step', questions: [order]}));
      // Outcomes lead the document, so the first section is taken without a look at its title.
      const [outcomes] = build({
        ...event(typeId, steps, {...answers, 5: record(5, 'LabOrder', {time: at('10:00:00')})}),
        custom,
      });
      expect(outcomes!.data.map(({text, user}) => [text, user?.name].filter(Boolean).join(' | '))).toEqual(
        rows,
      );
      // The compared lines leave the times out, so their presence is checked separately.
      expect(outcomes!.data.every(({time}) => time)).toBe(true);
    },
  );

  test('fluids join the bundle with a shock, outcomes lead and owners close the document', () => {
    const bundle = '3 Hour Treatment Bundle';
    // Questions with a bundle are listed under the name of the bundle, so 'Treatment Bundle
    // Compliance' is not the title of a section in the result.
    const steps = [
      {text: 'SIRS', questions: [question(1, 'Fever')]},
      {
        text: 'Treatment Bundle Compliance',
        questions: [
          question(2, 'Lactate', {bundle}),
          question(3, 'FluidCalculation', {bundle}),
          question(4, 'FluidInitiated', {bundle}),
        ],
      },
    ];
    const answers = {...done(1, 2, 3), stepTwoOutcome: outcome(4), stepThreeOutcome: outcome(12)};
    const transfers = [
      {target_user_id: 8, target_user_name: 'Bob Ray ', source_user_name: 'Ann Lee', time: at('10:00:00')},
    ];
    const sepsis = {...event(1, steps, answers), transferHistory: transfers};
    // FluidCalculation is ticked as well, yet without hypotension the bundle shows the lactate
    // alone.
    expect(readable(sepsis)).toMatchObject({
      [bundle]: ['Lactate | Ordered'],
      'Ownership History': ['04:00 | Bob Ray claimed ownership.'], // who has no title is stored with a blank in its place
    });
    // With hypotension the calculation joins, which makes 2. FluidInitiated has no answer here and
    // so gets no row.
    expect(readable({...sepsis, custom: {hypotension: true}})[bundle]).toHaveLength(2);
    // Fluids that were given bring in both fluid rows even without the flag, so the lactate and
    // these two make 3.
    const given = {...sepsis, answers: {...answers, ...done(4)}}; // before the pressure recovered
    expect(readable(given)[bundle]).toHaveLength(3);
    // An array keeps the order that the comparison of objects above ignores, so this line proves
    // that outcomes come first and ownership last.
    expect(build(sepsis).map(({key, data}) => [key, data.length])).toEqual([
      ['Outcomes', 1], // both ids read "PATIENT HAS SEPSIS"
      ['SIRS', 1],
      [bundle, 1],
      ['Ownership History', 1],
    ]);
  });
});
