/** Every question of a code, from what its view reports to the document and to the server. */
import {Logger} from '@/core/logger';
import {getInitialCB, initialCB, withOrigin} from '@/protocols';
import {
  initialCBDunmere,
  initialCBFenmarch,
  initialCBOrrin,
  initialCBQuillon,
  initialCBTalbeck,
} from '@/protocols/definitions';
import {
  chosenDose,
  counterStep,
  earlierRhythm,
  earlierValue,
  getQuestionComponentAnswer,
  listOf,
  onTeamArrivalButtonPress,
  questionTypeOperations,
  rhythmChosen,
  submitMultiFreeTextAnswers,
  typedDose,
  withEntry,
} from '@/questiontypes/operations';

import {transform as serverRecords} from '../records';
import {ann, at, codeBlue} from '../testing/code';
import type {QuestionDefinition, QuestionOption, Scenario, ScenarioAnswers} from '../types';
import {documentQuestion, EventDocumentSelectors, transform, type DocSections} from './index';

/**
 * Both selectors return JSON text that has to be parsed. getSectionData is a factory: calling it
 * gives a selector, which then takes the scenario and the title of a section.
 */
const {getDocSections, getSectionData} = EventDocumentSelectors;
/**
 * One minute after the compressions of 10:00:00 that open Cycle 1, so entries with this time fall
 * inside that cycle and not on its border.
 */
const time = at('10:01:00');
const now = new Date(time);

/**
 * groups is optional. A question without it is in no group, and the double negation turns the
 * undefined into false.
 */
const isIn = ({groups}: QuestionDefinition, name: string) => !!groups?.includes(name);

/** A rule of a view for what was done earlier, and the editor that saves its entry. */
const earlier =
  <Press>(rule: (question: QuestionDefinition, record: null, press: Press, now: Date) => any, press: Press) =>
  (question: QuestionDefinition) =>
    withEntry(question, null, rule(question, null, press, now), {editIndex: -1, time: now, user: ann});

const choice = {id: 1, value: 'Yes', time};
/**
 * A detail of a pupil is stored inside the entry of the pupil, under the id of the detail, and
 * reads 'Pupil Size: 3 mm' in the row of question 41139.
 */
const pupil = {
  time,
  subAnswers: {41144: {time, answer: {id: 3, value: '3 mm', displayQuestion: 'Pupil Size'}}},
};
/**
 * One response and the total after it give two rows, which is why 41116 is expected twice further
 * down.
 */
const comaScale = [
  {id: 41119, time, answer: {behaviour: 'Eye Opening Response', score: 3, scoreTitle: 'To speech'}},
  {id: 41116, time, answer: {isScore: true, score: 3, text: 'Total GCS Score'}},
];

/** What the views and the engine report, by question type. */
const INPUTS: Record<string, (question: QuestionDefinition) => unknown> = {
  // Question 99, the launch of the app, reports one time; the other questions of this type report
  // a list.
  hiddenTime: ({id}) => (id === 99 ? time : [time]),
  multiChoiceSingleCB: () => 1,
  booleanCB: () => false,
  cbYesNoWithOption: () => 2,
  // The care timer, 700, starts at 10:02:00. Had it started with the other entries at 10:01:00,
  // they would lie on the border between Cycle 1 and the care.
  multiTotalTimer: ({id}) => [{answer: 'start', time: id === 700 ? at('10:02:00') : time}],
  multiHiddenTime: () => [{answer: true, time}],
  // One minute from 09:59:00 ends at 10:00:00, when the compressions begin, so the unstable time
  // lies before Cycle 1.
  totalTimer: () => ({running: true, startTime: at('09:59:00'), display: '1m:00s'}),
  compressionTimer: () => [],
  // An empty list is still an input, since only undefined makes the loop skip a question. It holds
  // no dose, so the 1 mg in the adult's row of question 202 does not come from here.
  medTimer: () => [],
  // Device 0 together with a time of analysis is what makes the row read 'Device Attached and
  // Analyzing' with 'AED: Yes'.
  selectDevice: () => ({answer: 0, analyze: time, history: [{answer: 0, deviceTime: time, analyze: time}]}),
  heartRhythm: (question) => rhythmChosen(question, null, {position: 1, cycle: 1}, now),
  radioHeartRhythm: earlier(earlierRhythm, 1),
  shockSequence: () => ({answer: 1, history: [{text: 'Clear and Deliver Shock', time}]}),
  radioShockSequence: earlier(earlierValue, 200),
  preCodePALSShock: earlier(earlierValue, '20'),
  radioMultiChoice: earlier(earlierValue, 1),
  // Of this type only 901 is answered here. Question 1001 is set beforehand by everythingAnswered,
  // and undefined keeps the loop from overwriting it.
  radioBoolean: (question) => (question.id === 901 ? earlier(earlierValue, false)(question) : undefined),
  hiddenSingleDose: ({dosage}) => [{dosage, time}],
  dosageSelect: earlier(chosenDose, 1),
  preCodeFreeTextDosage: earlier(typedDose, {dosage: '0.1', route: 'IO'}),
  // The outer key 1 is the kind of line, here an IO; the inner keys 0 and 4 are groups of choices
  // within that kind. Value 0 in group 0 is the site that the row shows.
  ivaccess: () => ({
    answer: true,
    subAnswers: {
      1: [{time, 0: {value: 0, textEntry: '', time}, 4: {value: true, textEntry: 'Bob', time}}],
    },
  }),
  // Group 4 holds a list, as it allows several choices at once. Its free text 35 stands in the row
  // as 'ETCO2: 35' and goes to the server as data beside the site.
  airwayAccess: () => ({
    answer: true,
    subAnswers: [{time, 0: {value: 3, time}, 4: [{value: 4, time, freeText: '35'}]}],
  }),
  // Details of a pupil are kept with the pupil.
  cbFreeText: (question) =>
    isIn(question, 'LeftPupil') ? undefined : {answer: '5', history: [{value: '5', time}]},
  cbDropdown: () => undefined,
  // One type reports three shapes: nothing for a detail of the left pupil, a single object for
  // sedation and a list for the rest.
  cbBool: (question) => {
    if (isIn(question, 'LeftPupil')) return undefined;
    return isIn(question, 'Sedation') ? choice : [choice];
  },
  cbExpandableButton: ({name}) => {
    if (name === 'GlasgowComaScale') return {history: comaScale};
    return name.endsWith('Pupil') ? [pupil] : undefined;
  },
  // Vitals of the heart rhythm report a list of timed entries, while the other boxes of this type
  // report a plain true.
  interCheckbox: (question) => (isIn(question, 'HeartRhythmVitals') ? [{value: true, time}] : true),
  interCounter: (question) => counterStep(question, null, 1, now),
  // Each item of the question gets the value 70, so pacing with its two fields reads ' 70 mA 70
  // rate'.
  multiFreeText: (question) => {
    const values = Object.fromEntries(question.items!.map(({id}) => [id, '70']));
    return submitMultiFreeTextAnswers(question, null, values, now);
  },
  teamArrivals: (question) => onTeamArrivalButtonPress(question, null, 'Paged', now),
  cbOutcome: () => ({answer: 0, history: [{answer: 0, time}]}),
  // Names are kept by the position of the role. The second position is that of the airway, which
  // gives question 501 its single row.
  cbStaff: () => ['', 'Dr Hale'],
  basicText: () => 'ICU',
  // Typed as local time, so the document shows 4:01 AM CST without a shift.
  basicDate: () => '03/05/2024 04:01',
  // The dose of a child follows from this weight: a tenth of 12.5 is the 1.25mg expected of
  // question 202.
  weightAndType: () => ({answer: '12.5', estimatedWeight: true}),
};

/** A code in which every question of the protocol was answered once. */
function everythingAnswered(isChild: boolean, {steps} = getInitialCB(undefined, isChild), inputs = INPUTS) {
  const scenario = {...codeBlue({}), steps};
  // Set before the loop, because each record below is made from a scenario that holds the answers
  // so far, and this one says whether the patient is a child.
  const answers: ScenarioAnswers = {1001: {id: 1001, type: 'radioBoolean', answer: isChild, time, user: ann}};
  const questions = steps.flatMap((step) => step.questions);
  // The weight comes first: a child's doses follow from it.
  for (const question of [...questions].sort((one, other) => +(other.id === 1000) - +(one.id === 1000))) {
    const input = inputs[question.type]?.(question);
    // undefined stands for a question that was left alone. A false, a 0 or an empty list is real
    // input and goes on.
    if (input === undefined) continue;
    // The compressions get an earlier clock, which starts Cycle 1 a minute before the other
    // entries. jest.setSystemTime works only under fake timers, so a caller has to turn them on
    // first.
    jest.setSystemTime(new Date(question.id === 200 ? at('10:00:00') : time));
    // The answers are passed as a copy, so that records added later in the loop do not show up in
    // a scenario that was already handed over.
    const record = getQuestionComponentAnswer(question, input, ann, {...scenario, answers: {...answers}});
    // time and user are written last and win over those of the record. Where no record was made
    // they are all that is stored, and the question still counts as answered.
    answers[question.id] = {...(record && withOrigin(record, null, question, steps)), time, user: ann};
  }
  // questions keep the order of the protocol, since the sorting above worked on a copy.
  return {...scenario, answers, questions};
}

/** [question, "section | text | answer" of each row, what the server gets], worked out by hand. */
type Expected = [id: number, rows: string[], sent: object[]];

/**
 * An empty last list means that nothing is claimed about what is sent, not that nothing is sent.
 * Answer ids are numbers of the server and not positions: the rhythm at position 1 of question 300
 * goes out as 18.
 */
const both: Expected[] = [
  [99, ['Initial Assessment | App Launched | Initiated'], [{answer_id: [1], step: 1}]],
  [100, ['Initial Assessment | Is patient breathing? | Not Breathing'], [{answer_id: [9], step: 1}]],
  [200, ['Cycle 1 | CPR Initiated | Yes'], [{answer_id: [1], userdata: at('10:00:00'), step: 2}]],
  [201, ['Cycle 1 | Device Attached and Analyzing | AED: Yes'], []],
  [204, ['Cycle 1 | Compressions Stopped | Yes'], [{answer_id: [1], step: 2}]],
  [300, ['Cycle 1 | Select Rhythm | VFIB'], [{answer_id: [18], step: 3}]],
  [400, ['Cycle 1 | IO #1 | Site : Humoral Head \n '], [{answer_id: [73], userdata: '0', step: 4}]],
  [
    401,
    ['Cycle 1 | Endotracheal Tube #1 | Airway: Endotracheal Tube\nCheck placement: ETCO2: 35\n'],
    [
      {answer_id: [33], userdata: '0'},
      {answer_id: [106], userdata: '{"site":"0","data":"35"}'},
    ],
  ],
  [40300, ['Cycle 1 | ABG | Drawn'], [{answer_id: [28]}]],
  [40905, ['Cycle 1 | Transcutaneous pacing |  70 mA 70 rate'], []],
  [41102, ['Cycle 1 | Blood Pressure | 5'], [{userdata: '5'}]],
  [41108, ['Cycle 1 | Heart Rhythm | Normal Sinus Rhythm'], [{answer_id: [null]}]],
  [41116, ['Cycle 1 | GCS Eye Opening Response | To speech \n 3', 'Cycle 1 | Total GCS Score | 3'], []],
  [41137, ['Cycle 1 | Pupils PERRL | Yes'], []],
  [41139, ['Cycle 1 | Left Pupil Response | Pupil Size: 3 mm\n'], []],
  [41148, ['Cycle 1 | Gag Reflex | Yes'], []],
  [41150, ['Cycle 1 | Sedation received within the hour? | Yes'], []],
  [41152, ['Cycle 1 | ICU team Paged'], []],
  [501, ['Resuscitation Staff | Airway | Dr Hale'], [{answer_id: [11107], userdata: 'Dr Hale', step: 5}]],
  [602, ['Cycle 1 | Lost Pulse'], [{answer_id: [1], userdata: time, step: 6}]],
  [702, ['Cycle 1 | Post-Resuscitation Care Initiated | Yes'], [{answer_id: [1], step: 7}]],
  [900, ['Pre-Doc Interventions | Is patient breathing? | Not Breathing'], []],
  [902, ['Pre-Doc Interventions | CPR Initiated | Initiated'], []],
  [904, ["Pre-Doc Interventions | Patient's Heart Rhythm | VFIB"], []],
  [908, ['Pre-Doc Interventions | Comment Entry | 5'], []],
  [1000, ['Cycle 1 | Estimated Weight Entry | 12.5 KG'], [{userdata: '12.5', estimatedWeight: true}]],
  [1010, ['Post-Resuscitation Disposition | Transferred To | ICU'], [{userdata: 'ICU', step: 10}]],
  [
    1013,
    ['Post-Resuscitation Disposition | Time Resuscitation Team Completed Care | March 5th 2024, 4:01 AM CST'],
    [{userdata: 'March 5th 2024, 4:01 AM ', step: 10}],
  ],
];
/**
 * Doses are fixed for an adult: 906 takes its 1 mg from the dosage of the question itself, and 202
 * does not depend on the weight.
 */
const adult: Expected[] = [
  ...both,
  [102, ['Initial Assessment | Pulse? | No'], [{answer_id: [2], step: 1}]],
  [202, ['Cycle 1 | Epinephrine | 1 mg'], [{userdata: '1 mg'}]],
  [301, ['Cycle 1 | Clear and Deliver Shock | Yes'], []],
  [40200, ['Cycle 1 | 0.9% Sodium Chloride (L) | 1 L Given\n Total: 1'], [{answer_id: [26], userdata: '1'}]],
  [901, ['Pre-Doc Interventions | Pulse? | No'], []],
  [905, ['Pre-Doc Interventions | Clear and Deliver Shock | 200 Joules'], []],
  [906, ['Pre-Doc Interventions | Epinephrine 1mg | 1 mg'], []],
  [907, ['Pre-Doc Interventions | Amiodarone | 150 mg'], []],
];
/**
 * Here 202 depends on the weight of 12.5, and 906 reads '0.1 mg IO' because the typed dose brings
 * its own route.
 */
const child: Expected[] = [
  ...both,
  [102, ['Initial Assessment | Has Pulse? | < 60 bpm with instability'], [{answer_id: [2], step: 1}]],
  [202, ['Cycle 1 | Epinephrine (ETT) | 1.25mg'], []],
  [901, ['Pre-Doc Interventions | Pulse? | Yes'], []],
  [905, ['Pre-Doc Interventions | Clear and Deliver Shock | 20 Joules'], []],
  [906, ['Pre-Doc Interventions | Epinephrine | 0.1 mg IO'], []],
];

/** Timers show in the totals and as the bounds of sections. */
const TIMERS = [103, 600, 700];

describe.each<[string, boolean, Expected[]]>([
  ['an adult', false, adult],
  ['a child', true, child],
])('what is entered in a code of %s', (_name, isChild, expected) => {
  // Records take their time from the clock, so it stands still at 10:01:00 unless the loop sets
  // it. Real timers come back after each test, so that the frozen clock does not leak into others.
  beforeEach(() => jest.useFakeTimers({now}));
  afterEach(() => jest.useRealTimers());

  const build = () => {
    // An error that is caught and logged might show only as a missing row, so the log is watched
    // too. The spy has to be in place before the code is answered and documented.
    const logError = jest.spyOn(Logger, 'logError');
    const event = everythingAnswered(isChild);
    const document = transform(event, {now: new Date(at('10:30:00')), features: []});
    const sent: Record<string, any>[] = serverRecords(3, event.steps, event.answers, event);
    expect(logError).not.toHaveBeenCalled();
    // The part of the id before the first hyphen is compared as a whole, so 400 does not also pick
    // up 40200. A missing answer is left out of the line, which is why some expected lines have
    // two parts.
    const rowsOf = (id: number) =>
      document.flatMap(({text: section, data}) =>
        data
          .filter((row) => String(row.id).split('-')[0] === String(id))
          .map((row) => ({
            ...row,
            line: [section, row.text, row.answer].filter((part) => part != null).join(' | '),
          })),
      );
    return {...event, rowsOf, sent};
  };

  test('stands in the document once, with its time and person, and reaches the server', () => {
    const {questions, answers, rowsOf, sent} = build();
    // 1001 was set by hand and the timers have no rows of their own, so neither can be held to the
    // count below.
    const answered = questions.filter(({id}) => id !== 1001 && answers[id] && !TIMERS.includes(id));
    // Guards against an empty loop: if the filter let nothing through, the checks below would pass
    // without looking at a single row.
    expect(answered.length).toBeGreaterThan(150);
    for (const {id, type, analyticsId} of answered) {
      const rows = rowsOf(id);
      // An outcome stands both in the section of its time and under Outcome, and the coma scale
      // has a response and a total. Other questions must stand in the document exactly once.
      const times = id === 500 || id === 41116 ? 2 : 1;
      // The id is part of the compared pair so that a failure names the question.
      expect([id, rows.length]).toEqual([id, times]);
      for (const row of rows) {
        expect(row).toMatchObject({text: expect.stringMatching(/\S/), user: ann});
        // The compressions were entered at 04:00 and the rest at 04:01, in the CST of the
        // document.
        expect(row.time).toMatch(/^3\/5\/2024 04:0[01]/);
        expect(row.line).not.toMatch(/undefined|null|NaN|\[object/);
      }
      // Types without a backendTransform are not looked for among the records of the server, and
      // neither is the outcome, 500.
      if (!questionTypeOperations(type)?.backendTransform || id === 500) continue;
      // A record may go out under the analyticsId in place of the question's own id. One without a
      // step does not count as sent.
      const own = sent.filter(({question_id, step}) => step && question_id === (analyticsId ?? id));
      expect([id, own.length > 0]).toEqual([id, true]);
    }
  });

  test('stands there also where a place among the entries is empty', () => {
    const event = everythingAnswered(isChild);
    const read = (answers: ScenarioAnswers) => {
      const gaps = {...event, answers};
      const {sections}: DocSections = JSON.parse(getDocSections(gaps));
      return {
        document: transform(gaps, {now, features: []}),
        live: sections.map(({text}) => getSectionData()(gaps, text)),
        sent: serverRecords(3, gaps.steps, answers, gaps),
      };
    };
    // The gap goes at the end, so the real entries keep their places and both results can be equal
    // down to the ids.
    const withGap = (list: unknown) => (Array.isArray(list) ? [...list, null] : list);
    const comments = [{text: 'Called the family', time, user: ann}];
    // Only histories get a gap here; lists kept under answer stay as they are.
    const gaps = Object.entries(event.answers).map(([id, record]) => [
      id,
      record.history ? {...record, history: withGap(record.history)} : record,
    ]);
    const whole = read({...event.answers, EVENT_COMMENTS: comments});
    expect(read({...Object.fromEntries(gaps), EVENT_COMMENTS: withGap(comments)})).toEqual(whole);
    // Equality would also hold if comments were lost on both sides, so their text is looked for as
    // well.
    expect(JSON.stringify(whole.document)).toContain('Called the family');
  });

  test('reads as entered', () => {
    const {rowsOf, sent} = build();
    const lines = expected.map(([id]) => [id, rowsOf(id).map(({line}) => line)]);
    expect(lines).toEqual(expected.map(([id, rows]) => [id, rows]));
    // Questions with an empty last list are passed over, as the tables make no claim about what
    // they send.
    for (const [id, , rows] of expected.filter(([, , each]) => each.length)) {
      // Records of step 8 are left out of the comparison. With arrays toMatchObject also checks
      // the length, so a record too many fails, while further fields of a record are ignored.
      expect(sent.filter(({question_id, step}) => question_id === id && step !== 8)).toMatchObject(rows);
    }
  });
});

/** What hospitals have in different places: the last choice of each list. */
const lastChoices: typeof INPUTS = {
  ...INPUTS,
  // Each kind of line gets one entry under its own index, with the last choice of each of its
  // groups. Where another protocol has a shorter list, that index finds nothing there, which is
  // the case to be tested.
  ivaccess: ({options}) => ({
    answer: true,
    subAnswers: Object.fromEntries(options!.map(({options: groups}, kind) => [kind, [lastOf(groups)]])),
  }),
  airwayAccess: ({options}) => ({answer: true, subAnswers: [lastOf(options!)]}),
  // Each name is made from the title of its role, so a name that lands on another role can be
  // seen.
  cbStaff: ({options}) => options!.map(({text}) => `Dr ${text}`),
  // Positions count from 0, so the last rhythm is at the length less one.
  heartRhythm: (question) =>
    rhythmChosen(question, null, {position: question.options!.length - 1, cycle: 1}, now),
};
/**
 * Spreading the array into the object puts each choice under the index of its group, next to the
 * time. lastChoices may use this function before its declaration because the call happens only
 * when a test runs.
 */
const lastOf = (groups: unknown) => ({
  time,
  ...listOf<QuestionOption>(groups).map((group) => {
    // An index and not an id: in a group of five options this is 4. The line below wraps it in a
    // list where the group allows several.
    const choice = {time, value: group.options!.length - 1};
    return group.allowMulti ? [choice] : choice;
  }),
});

/**
 * Each value is a function that takes isChild and returns a protocol, not the protocol itself.
 */
const hospitals = Object.entries({
  usual: initialCB,
  quillon: initialCBQuillon,
  fenmarch: initialCBFenmarch,
  orrin: initialCBOrrin,
  talbeck: initialCBTalbeck,
  dunmere: initialCBDunmere,
});

/** All that is read of a code: on the screen, in the mail and by the server, whatever the order of equal times. */
function readEverywhere(event: Scenario) {
  // Sorting the rows as text makes the comparison blind to the order of rows with equal times. The
  // sections themselves still have to come in the same order.
  const texts = (rows: object[]) => rows.map((row) => JSON.stringify(row)).sort();
  const {sections}: DocSections = JSON.parse(EventDocumentSelectors.getDocSections(event));
  const shown = sections.map(({text}) => [
    text,
    texts(JSON.parse(EventDocumentSelectors.getSectionData()(event, text)!)),
  ]);
  const mailed = transform(event, {now, features: []}).map(({text, data}) => [text, texts(data)]);
  return {shown, mailed, sent: texts(serverRecords(3, event.steps, event.answers, event))};
}

test.each(hospitals)('a code of %s loses nothing in the hands of any other hospital', (_name, protocolOf) => {
  jest.useFakeTimers({now});
  for (const isChild of [false, true]) {
    const event = everythingAnswered(isChild, protocolOf(isChild), lastChoices);
    const here = readEverywhere(event);
    // The answers stay and only the steps are exchanged. Six protocols, the code's own included,
    // each for an adult and a child, make 12 comparisons for each of the two codes.
    for (const [, other] of hospitals)
      for (const side of [isChild, !isChild])
        expect(readEverywhere({...event, steps: other(side).steps})).toEqual(here);
  }
  jest.useRealTimers();
});

/**
 * A date in the form in which JavaScript prints it, with its offset: 04:00:00 at GMT-0600 is the
 * 10:00:00 UTC that the server gets, while the document shows the local time.
 */
const PICKED = 'Tue Mar 05 2024 04:00:00 GMT-0600';
const PICKED_TEXT = 'March 5th 2024, 04:00 CST';
/**
 * Two measurements with different times share one object, so the row shows which of them was used:
 * 120/80 goes with 09:00:00 and 2.5 with 09:30:00.
 */
const vital = {reading: '120/80', read_at: at('09:00:00'), Value: '2.5', LabDate: at('09:30:00')};

/**
 * The input holds indexes and the server gets ids, so the two are kept apart: for
 * booleanWithModal, [1, 0] goes out as 2, 51, 50, where the 2 stands for no. Additional options
 * are counted on from here, which makes index 2 'Age' with the id 60.
 */
const options = [
  {id: 50, text: 'Fever', score: 1, RequiredAnswer: true},
  {id: 51, text: 'Chills', score: 2, showWarning: true, warningText: 'Careful'},
];

/** [type, input, what the row says, what the server gets] */
test.each<[string, unknown, object, object | null]>([
  ['boolean', false, {answer: 'No'}, {answer_id: [2]}],
  ['booleanWithWarn', true, {answer: 'Yes', warning: 'Stop'}, {answer_id: [1]}],
  ['booleanWithModal', [1, 0], {answer: 'No\nChills\nFever'}, {answer_id: [2, 51, 50]}],
  ['boolSelectTime', PICKED, {answer: PICKED_TEXT}, {answer_id: [1], userdata: at('10:00:00')}],
  ['boolSelectTimeWithOption', PICKED, {answer: PICKED_TEXT}, {answer_id: [1], userdata: at('10:00:00')}],
  ['boolSelectTimeWithOption', 1, {answer: 'Chills', warning: 'Stop'}, {answer_id: [2], userdata: '51'}],
  ['boolTimer', PICKED, {answer: PICKED_TEXT}, {answer_id: [1], userdata: at('10:00:00')}],
  ['triQuestion', 2, {answer: 'No'}, {answer_id: [2]}],
  ['triQuestionPending', 0, {answer: 'Yes', vital: '2.5 mmol'}, {answer_id: [1]}],
  ['triQuestionPending', 1, {answer: 'Pending', vital: null}, {answer_id: [3]}],
  [
    'triQuestionLac',
    1,
    {answer: 'Pending', time: at('09:30:00')},
    {answer_id: [3], userdata: at('09:30:00')},
  ],
  ['triQuestionLac', 2, {answer: 'No', time, vital: null}, {answer_id: [2], userdata: time}],
  ['checkBox', true, {answer: 'Resulted', vital: '2.5 mmol'}, {answer_id: [1]}],
  ['emrLabResult', true, {answer: 'Resulted', time: at('09:30:00')}, {answer_id: [1]}],
  ['emrLab', true, {answer: 'Resulted', time: at('09:30:00')}, {answer_id: [1], userdata: at('09:30:00')}],
  ['booleanEMR', true, {answer: 'Yes', vital: '120/80 mmol', time: at('09:00:00')}, {answer_id: [1]}],
  ['booleanEMRCalc', true, {answer: 'Yes', vital: '120/80 (93)'}, {answer_id: [1]}],
  ['LabOrder', true, {answer: 'Ordered'}, {answer_id: [7]}],
  ['modalCheckBoxList', [1, 0], {answer: 'Chills, Fever'}, {answer_id: [2, 51, 50]}],
  ['dropDownCounter', 0, {answer: 'Fever \nScore: 1'}, {answer_id: [50], userdata: '1'}],
  ['dropdownSingleSelectWithWarn', 1, {answer: 'Chills', warning: 'Careful'}, {answer_id: [51]}],
  ['dropDownMultiSelect', [1, 0], {answer: 'Completed:\nChills\nFever'}, {userdata: 'Chills,Fever'}],
  ['MultiSelectDropDownModal', [1], {answer: 'Chills, Score: 2\n'}, {answer_id: [1, 51]}],
  ['criteriaModal', [0], {answer: 'Meets'}, {answer_id: [1, 50]}],
  ['criteriaModal', [1], {answer: "Doesn't Meet:\nChills"}, {answer_id: [2, 51]}],
  ['criteriaAdditionalModal', [0, 2], {answer: "Doesn't meet:\nFever\nAge"}, {answer_id: [2, 50, 60]}],
  ['freeTextNumber', '70', {answer: '70'}, {answer_id: [1], userdata: '70'}],
  ['freeTextString', 'Dr Hale', {answer: 'Dr Hale'}, {userdata: 'Dr Hale'}],
  ['freeText', 'As told', {answer: 'As told'}, {userdata: 'As told'}],
  ['FreeText', 'As told', {answer: 'As told'}, {answer_id: 1, userdata: 'As told'}],
  ['calculatedNumber', '2100 mls', {answer: '2100 mls'}, null],
])('a pathway question of type %s answered with %j', (type, input, shown, sent) => {
  const more = {options, AdditionalOptions: [{id: 60, text: 'Age'}], units: 'mmol', warningText: 'Stop'};
  const lab = type === 'triQuestionPending' || type === 'triQuestionLac' ? [6] : undefined;
  const question = {id: 9, name: 'q', type, text: 'Q', lab, ...more};
  // The vitals are handed over twice, inside the event and as an option of documentQuestion, which
  // is not given the event.
  const custom = {vitals: {9: vital}};
  const event = {...codeBlue({}), typeId: 1, custom, steps: [{text: 'Step', questions: [question]}]};
  const record = getQuestionComponentAnswer(question, input, ann, event);
  const answers = {9: {...record, time, user: ann}};

  const rows = documentQuestion(question, answers, {vitals: custom.vitals});
  // The expected array has one element, so there must be exactly one row. Fields that the case
  // does not name are left open.
  expect(rows).toEqual([expect.objectContaining({id: 9, text: 'Q', user: ann, ...shown})]);
  const row = {user_id: ann.id, question_id: 9, time, step: 1};
  // An empty array matches only an empty result, so the null of calculatedNumber means that
  // nothing may be sent. The expected step is 1 because the question stands in the first and only
  // step.
  expect(serverRecords(1, event.steps, answers, event)).toMatchObject(sent ? [{...row, ...sent}] : []);
});
