/**
 * Entries of every kind are struck out, restored and entered anew. The leader's phone, a colleague's phone and the
 * mailed document must always say the same.
 * @jest-environment node
 */
import {hurry, setDateByHand} from './nodePhone';

import WebSocket from 'ws';

import {startTestServer, type TestServer} from '../../server/testing';

import {
  airwayAdded,
  airwayChoice,
  analysisStarted,
  chosenDose,
  chosenValue,
  counterStep,
  countShock,
  earlierRhythm,
  earlierValue,
  listOf,
  onTeamArrivalButtonPress,
  rhythmChosen,
  siteAdded,
  siteChoice,
  submitMultiFreeTextAnswers,
  typedDose,
  valueTyped,
} from '@/questiontypes/operations';
import {initialCB} from '@/protocols';
import {weightThatCounts} from '@/scenariomodel/code/weight';
import {drugGiven} from '@/scenariomodel/code/doses';
import {drugTimerState} from '@/scenariomodel/code/drugTimer';
import {EventDocumentSelectors, type DocumentEntry} from '@/scenariomodel/document';
import {answersThatStand, withStruckOut} from '@/scenariomodel/document/standing';
import {DRUGS} from '@/scenariomodel/keys';
import {getEventsOutcome} from '@/scenariomodel/outcomes';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {separatePhone, type SeparatePhone} from './separatePhones';

// Node's `randomFillSync` fills the array it is given and returns it, just as `getRandomValues`
// does. Jest lifts this call above the imports, so the factory loads the module itself.
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));
hurry();

let server: TestServer;
/**
 * Both phones are set in `beforeAll`, long after the tables of cases are built. This is why the
 * steps in the tables are functions: they must not touch a phone before they are called.
 */
let ann: SeparatePhone;
let bob: SeparatePhone;
/**
 * The one clock of these tests, in milliseconds. Only `later` moves it.
 */
let now = Date.parse('2026-03-05T10:00:00Z');

beforeAll(async () => {
  setDateByHand(now);
  server = await startTestServer();
  // The address is known once the server runs, and it is set before the phones are made.
  process.env.EXPO_PUBLIC_SOCKET = server.socketUrl;
  globalThis.WebSocket = WebSocket as never;
  [ann, bob] = [separatePhone(server), separatePhone(server)];
});

/** Ann leads a code in its first cycle, and Bob watches. */
async function beginCode(isChild: boolean): Promise<void> {
  await switchOn(ann, 'ann@north.example');
  await switchOn(bob, 'bob@north.example');
  ann.operations.create({typeId: 3, initials: 'A B', room: '12', ownerId: ann.state().user.UserId});
  if (isChild) ann.operations.choosePediatric();
  else ann.operations.chooseAdult();
  // The server's id is needed to invite Bob, so everything must have been sent before it is read.
  await ann.allSent();
  const {serverId} = ann.event();
  // A separate session with Ann's account adds Bob to the event directly on the server.
  const sender = await server.signIn('ann@north.example');
  await sender.send('POST', '/patient/scenario/user/email', {
    patient_scenario_id: serverId,
    email: 'bob@north.example',
  });
  // The request is started but not yet awaited, so that Bob can be hurried while it is under way.
  const opening = bob.operations.getScenario(serverId);
  bob.hurry();
  await opening;
  // Without this wait, Ann's first answers could go out before Bob is listening.
  await until('both are connected', () => ann.state().socket.socketUsers.length === 2);
  // Both values mean that there is no pulse: a child's question takes the place of the choice, an
  // adult's takes true or false.
  ann.operations.answerPulse(isChild ? 0 : false);
  later(5);
  ann.operations.startCycle();
  // Offers and unlocks both drugs at once, so the cases can press them in the first cycle. The
  // rest of `custom` is kept.
  const offered = {SHOW_AMIODARONE: true, SHOW_EPINEPHRINE: true};
  const unlocked = {AMIODARONE_LOCKED: false, EPINEPHRINE_LOCKED: false};
  ann.operations.setCustom({...ann.event().custom, ...offered, ...unlocked});
  ann.operations.updateServer();
}

// The sockets are closed and the phones stopped first, while the server still runs.
afterAll(async () => {
  for (const phone of [ann, bob]) {
    phone.operations.closeSocket();
    phone.stop();
  }
  await server.close();
  jest.useRealTimers();
});

/**
 * The order counts: the phone has its user and the feature for live documents before the socket
 * starts.
 */
async function switchOn(phone: SeparatePhone, email: string): Promise<void> {
  await phone.start();
  await phone.signIn(email);
  phone.operations.setFeatureAdminData(['RealTimeDocument']);
  phone.operations.startHandoffSocket();
}

/**
 * Hurries Bob before each look and then returns what the condition says. `ann.until` alone does
 * not know of him.
 */
const until = (what: string, holds: () => unknown) => ann.until(what, () => (bob.hurry(), holds()));

/**
 * Moves the variable and the faked date together, so that `now` and `new Date()` agree.
 */
function later(seconds: number): void {
  now += seconds * 1000;
  jest.setSystemTime(now);
}

/** Comments have no question. */
type EntryId = number | 'comment';

/**
 * Looks the question up in Ann's open event, so a code must have begun. It finds nothing for a
 * comment, which is why comments are entered by an operation of their own.
 */
const questionOf = (id: EntryId) =>
  ann
    .event()
    .steps.flatMap((step) => step.questions)
    .find((one) => one.id === id) as QuestionDefinition;

/**
 * The id of a row may carry a suffix behind a hyphen: `202-1` belongs to question 202. Comparing
 * texts lets `comment` match in the same way.
 */
const isOf = (id: EntryId) => (row: DocumentEntry) => String(row.id).split('-')[0] === String(id);

/** The rows of a question on a phone's screen. */
function rowsOn(phone: SeparatePhone, id: EntryId): DocumentEntry[] {
  const event = phone.event();
  const {sections} = JSON.parse(EventDocumentSelectors.getDocSections(event));
  // Totals are calculated rows, and `countedOn` checks them separately. A section without data
  // counts as an empty list.
  return sections
    .filter(({text}: {text: string}) => text !== 'Totals')
    .flatMap(({text}: {text: string}) =>
      JSON.parse(EventDocumentSelectors.getSectionData()(event, text) ?? '[]'),
    )
    .filter(isOf(id));
}

/**
 * Puts a row into one line, for example `Epinephrine: 1 mg`, with ` DELETED` behind it when it is
 * struck out. White space is evened out, so line breaks make no difference. A row without an
 * answer ends in its colon, as in `Lost Pulse:`.
 */
const said = (rows: DocumentEntry[]) =>
  rows.map(({text, answer, deleted}) =>
    `${text}: ${answer ?? ''}${deleted ? ' DELETED' : ''}`.replace(/\s+/g, ' ').trim(),
  );

/** What both phones and the mail say about a question, once they agree. */
async function agreed(id: EntryId): Promise<string[]> {
  const mailed = () => said(ann.document().flatMap(({data}) => data.filter(isOf(id))));
  const seen = () => [ann, bob].map((phone) => said(rowsOn(phone, id)));
  // The mail is built from Ann's event again at each look, so all three sides are compared as they
  // are at that moment.
  const isAgreed = () => seen().every((rows) => JSON.stringify(rows) === JSON.stringify(mailed()));
  // When the wait fails, this comparison shows which rows differ instead of only saying that time
  // ran out.
  await until('both phones and the mail agree', isAgreed).catch(() =>
    expect(seen()).toEqual([mailed(), mailed()]),
  );
  return mailed();
}

/** Answers a question as the interventions do: the press changes the answer that is shown. */
const press =
  <Press>(id: number, rule: (question: any, record: any, press: Press, now: Date) => any, given: Press) =>
  () => {
    // Question and event are read at the press, not when the table is built, so each press builds
    // on the one before.
    const [question, event] = [questionOf(id), ann.event()];
    // The rule sees only what still stands, so a struck-out entry can't be changed or counted by a
    // new press.
    const value = rule(question, answersThatStand(event)[id], given, new Date());
    // Puts the struck-out entries back beside the new value. Without this, saving the answer would
    // drop them from the document.
    ann.operations.answer(question, withStruckOut(question, value, event));
  };

/**
 * Runs the steps in order. The second one already sees what the first has saved, as when a line is
 * added and then gets its side.
 */
const all =
  (...steps: (() => void)[]) =>
  () =>
    steps.forEach((step) => step());

/**
 * Saves the value as it is, with no rule in between.
 */
const enter = (id: number, value: unknown) => () => ann.operations.answer(questionOf(id), value);

/** Everything that is calculated from the entries: totals, clocks, next doses, sites, and the outcome on the card. */
function countedOn(phone: SeparatePhone): string[] {
  const event = phone.event();
  const totals: DocumentEntry[] = JSON.parse(EventDocumentSelectors.getSectionData()(event, 'Totals')!);
  const drugs = DRUGS.map((id) => {
    const {dosageCount, startTime} = drugGiven(event, id);
    // The running clock belongs to the dose with the same start time. Naming that dose shows
    // whether the clock has moved to another one.
    const latest = event.answers[id]?.history?.find((dose) => dose.startTime === startTime);
    const clock = latest ? `, clock of dose ${latest.value}` : '';
    return `${questionOf(id).medication} ${drugTimerState(id, event, new Date())}: ${dosageCount}${clock}`;
  });
  const answers = answersThatStand(event);
  // The sub-answers of 400 are groups, each with a list of sites, while those of 401 are one list.
  // In both, a place with no keys left is not counted, because striking out may leave an empty
  // object behind.
  const sites = Object.values(answers[400]?.subAnswers ?? {}).flatMap((places) => listOf<object>(places));
  const airways = listOf<object>(answers[401]?.subAnswers);
  return [
    ...said(totals),
    ...drugs,
    `Sites: ${sites.filter((site) => Object.keys(site).length).length}`,
    `Airways: ${airways.filter((airway) => Object.keys(airway).length).length}`,
    `Saline: ${answers[40200]?.value ?? 0}`,
    `Weight: ${weightThatCounts(event.answers)?.answer ?? 'none'}`,
    `Card: ${getEventsOutcome(event)}`,
  ];
}

/** The lines that have changed on both phones. */
async function counted(before: string[]): Promise<string[]> {
  // As in `agreed`, a failed wait ends in a comparison that names the lines that differ.
  await until('both phones count the same', () => String(countedOn(ann)) === String(countedOn(bob))).catch(
    () => expect(countedOn(bob)).toEqual(countedOn(ann)),
  );
  // The totals in the mail must match those on the phone as well.
  const mailed = said(ann.document().find(({text}) => text === 'Totals')!.data);
  expect(said(JSON.parse(EventDocumentSelectors.getSectionData()(ann.event(), 'Totals')!))).toEqual(mailed);
  // Leaves out lines that were there before. If `Sites: 0` becomes `Sites: 1`, the result is
  // `Sites: 1` alone, and an empty list means that nothing new is counted. The total time is
  // skipped because it moves on by itself.
  return countedOn(ann).filter((line) => !before.includes(line) && !line.startsWith('Total Time'));
}

/**
 * Option 0 is the left side and option 1 the right.
 */
const site = (side: number) => press(400, siteChoice, {kind: 0, place: 0, group: 1, option: side});
/**
 * Type 3 gives an endotracheal tube and type 4 an LMA.
 */
const airway = (type: number) => press(401, airwayChoice, {place: 0, group: 0, option: type, weight: 0});
/** Assessments are saved one after the other. */
const grow = (id: number, entry: object) => () => {
  // Reads the list at the press and adds to its end. Saving the entry alone would lose the
  // struck-out ones.
  const earlier = listOf<object>(ann.event().answers[id]?.answer);
  ann.operations.answer(questionOf(id), [...earlier, {...entry, time: new Date().toISOString()}]);
};

/** Enters something from before the code, as its view reports it and its editor saves it. */
const earlier =
  <Press>(id: number, rule: (question: any, record: any, press: Press, now: Date) => any, given: Press) =>
  () =>
    ann.saveEarlier(questionOf(id), rule(questionOf(id), null, given, new Date()), new Date(now - 3_600_000));

/**
 * The date is faked, so this gives the time that `later` has set.
 */
const time = () => new Date().toISOString();
const assess = () => {
  const eyes = {behaviour: 'Eye Opening Response', score: 3, scoreTitle: 'To speech'};
  // The scale keeps its history inside `answer`, so the earlier responses are copied from there
  // before the new one is added.
  const history = [
    ...(ann.event().answers[41116]?.answer?.history ?? []),
    {id: 41119, answer: eyes, time: time()},
  ];
  ann.operations.answer(questionOf(41116), {history});
};
const comment = () => ann.operations.addComments({text: 'Backboard', time: time()});
const lostPulse = () => ann.operations.answerLostPulse(time());

/**
 * One kind of entry: how it is made, how it reads, and what it changes in the calculated lines.
 * `entry` must have the exact form that `said` gives.
 */
interface Case {
  id: EntryId;
  enter: () => void;
  entry: string;
  /** Enters it again. By default this repeats the first entry. */
  anew?: () => void;
  /**
   * Needed when the new entry reads differently. Otherwise the text of the first one is expected
   * again.
   */
  entryAnew?: string;
  /** What is calculated from the entry, and from the new one if that differs. */
  counts?: string[];
  /**
   * Needed when the new entry counts differently, as with a drug whose clock moves to the second
   * dose.
   */
  countsAnew?: string[];
}

/**
 * The two fields appear in one row, as `70 mA 80 rate`.
 */
const pacing = {'tPacing-01': '70', 'tPacing-02': '80'};
/**
 * Choosing the outcome asks for confirmation, and the code ends only after this press.
 */
function endCode(): void {
  ann.operations.chooseOutcome(1);
  ann.press('Confirm');
}

/**
 * The cases share one code and run in this order, and each leaves its new entry standing. So the
 * counts add up: the shock in the code makes 1, and the shock before the code, further down, makes
 * 2. A case that is moved or added may change the counts of later ones. The outcome comes last
 * because it ends the code.
 */
const adult: [string, Case][] = [
  // comes first: the code begins with this answer, which a minute later would stay readable
  ['a pulse', {id: 102, enter: enter(102, false), entry: 'Pulse?: No'}],
  [
    'an assessment',
    {
      id: 100,
      enter: enter(100, 0),
      entry: 'Is patient breathing?: Respiratory Distress',
      anew: enter(100, 1),
      entryAnew: 'Is patient breathing?: Not Breathing',
    },
  ],
  ['a test', {id: 40300, enter: enter(40300, true), entry: 'ABG: Drawn'}],
  [
    'sedation',
    {
      id: 41150,
      enter: press(41150, chosenValue, 0),
      entry: 'Sedation received within the hour?: Yes',
    },
  ],
  [
    'a team',
    {
      id: 41152,
      enter: press(41152, onTeamArrivalButtonPress, 'Paged'),
      entry: 'ICU team Paged:',
    },
  ],
  [
    'a line that is on the other side',
    {
      id: 400,
      enter: all(press(400, siteAdded, {kind: 0}), site(0)),
      entry: 'PIV #1: Side : Left',
      anew: site(1),
      entryAnew: 'PIV #1: Side : Right',
      counts: ['Sites: 1'],
    },
  ],
  [
    'an airway that is another one',
    {
      id: 401,
      enter: all(press(401, airwayAdded, undefined), airway(3)),
      entry: 'Endotracheal Tube #1: Airway: Endotracheal Tube',
      anew: airway(4),
      entryAnew: 'LMA #1: Airway: LMA',
      counts: ['Airways: 1'],
    },
  ],
  [
    'staff',
    {
      id: 501,
      enter: enter(501, ['Dr Hale']),
      entry: 'Lead Running Resuscitation: Dr Hale',
      anew: enter(501, ['Dr Moss']),
      entryAnew: 'Lead Running Resuscitation: Dr Moss',
    },
  ],
  ['where the patient goes', {id: 1010, enter: enter(1010, 'ICU'), entry: 'Transferred To: ICU'}],
  ['a pupil', {id: 41137, enter: grow(41137, {id: 1, value: 'Yes'}), entry: 'Pupils PERRL: Yes'}],
  [
    'a typed drug',
    {
      id: 40600,
      enter: press(40600, valueTyped, ['50']),
      entry: 'Rocuronium (0.6-1.2mg/kg): 50 mg',
      anew: press(40600, valueTyped, ['5']),
      entryAnew: 'Rocuronium (0.6-1.2mg/kg): 5 mg',
    },
  ],
  [
    'values typed together',
    {
      id: 40905,
      enter: press(40905, submitMultiFreeTextAnswers, pacing),
      entry: 'Transcutaneous pacing: 70 mA 80 rate',
    },
  ],
  [
    'a counted fluid',
    {
      id: 40200,
      enter: press(40200, counterStep, 1),
      entry: '0.9% Sodium Chloride (L): 1 L Given Total: 1',
      counts: ['Saline: 1'],
    },
  ],
  [
    'a rhythm',
    {
      id: 300,
      enter: press(300, rhythmChosen, {position: 3, cycle: 1}),
      entry: 'Select Rhythm: PEA',
      anew: press(300, rhythmChosen, {position: 1, cycle: 1}),
      entryAnew: 'Select Rhythm: VFIB',
    },
  ],
  [
    'an analysis',
    {
      id: 201,
      enter: press(201, analysisStarted, {charged: null}),
      entry: 'Device Attached and Analyzing: Defib: Yes',
    },
  ],
  [
    'rescue breathing',
    {
      id: 601,
      // The outer function matters here: `enter(601, new Date())` alone would take the time at
      // which the table is built.
      enter: () => enter(601, new Date())(),
      entry: 'Initiate Rescue Breathing: Initiated',
    },
  ],
  ['a pulse that was lost', {id: 602, enter: lostPulse, entry: 'Lost Pulse:'}],
  [
    'a response of the coma scale',
    {id: 41116, enter: assess, entry: 'GCS Eye Opening Response: To speech 3'},
  ],
  [
    'the size of a pupil',
    {
      id: 41138,
      enter: grow(41138, {subAnswers: {41144: {answer: {displayQuestion: 'Pupil Size', value: '3 mm'}}}}),
      entry: 'Right Pupil Response: Pupil Size: 3 mm',
    },
  ],
  [
    'when the team was done',
    {
      id: 1013,
      enter: enter(1013, '03/05/2026 04:01'),
      entry: 'Time Resuscitation Team Completed Care: March 5th 2026, 4:01 AM CST',
    },
  ],
  ['a comment', {id: 'comment', enter: comment, entry: 'Backboard:'}],
  [
    'the breathing before the code',
    {id: 900, enter: earlier(900, earlierValue, 1), entry: 'Is patient breathing?: Not Breathing'},
  ],
  ['the pulse before the code', {id: 901, enter: earlier(901, earlierValue, false), entry: 'Pulse?: No'}],
  [
    'compressions before the code',
    {id: 902, enter: earlier(902, () => undefined, null), entry: 'CPR Initiated: Initiated'},
  ],
  [
    'a rhythm before the code',
    {
      id: 904,
      enter: earlier(904, earlierRhythm, 1),
      entry: "Patient's Heart Rhythm: VFIB",
      anew: earlier(904, earlierRhythm, 3),
      entryAnew: "Patient's Heart Rhythm: PEA",
    },
  ],
  [
    'a shock',
    {
      id: 301,
      enter: press(301, countShock, 1),
      entry: 'Clear and Deliver Shock: Yes',
      counts: ['Total Shocks Given: 1'],
    },
  ],
  [
    'epinephrine',
    {
      id: 202,
      // After the first dose is struck out and another one given, the count is still 1, but the
      // clock is that of dose 2.
      enter: () => ann.operations.pressDrug(202),
      entry: 'Epinephrine: 1 mg',
      counts: ['Total Epinephrine Doses Given: 1', 'Epinephrine running: 1, clock of dose 1'],
      countsAnew: ['Total Epinephrine Doses Given: 1', 'Epinephrine running: 1, clock of dose 2'],
    },
  ],
  [
    'amiodarone',
    {
      id: 203,
      // The second dose must again be 300 mg, because the first one is struck out and no longer
      // counts.
      enter: () => ann.operations.pressDrug(203),
      entry: 'Amiodarone: 300 mg',
      counts: ['Total Amiodarone Doses Given: 1', 'Amiodarone running: 1, clock of dose 1'],
      countsAnew: ['Total Amiodarone Doses Given: 1', 'Amiodarone running: 1, clock of dose 2'],
    },
  ],
  [
    'a shock before the code',
    {
      id: 905,
      enter: earlier(905, earlierValue, 200),
      entry: 'Clear and Deliver Shock: 200 Joules',
      counts: ['Total Shocks Given: 2'],
    },
  ],
  [
    'epinephrine before the code',
    {
      id: 906,
      enter: earlier(906, () => undefined, null),
      entry: 'Epinephrine 1mg: 1 mg',
      counts: ['Total Epinephrine Doses Given: 2'],
    },
  ],
  [
    'amiodarone before the code',
    {
      id: 907,
      enter: earlier(907, chosenDose, 0),
      entry: 'Amiodarone: 300 mg',
      anew: earlier(907, chosenDose, 1),
      entryAnew: 'Amiodarone: 150 mg',
      counts: ['Total Amiodarone Doses Given: 2'],
    },
  ],
  [
    'typed epinephrine',
    {
      id: 40435,
      enter: press(40435, valueTyped, ['2']),
      entry: 'Epinephrine: 2 mg',
    },
  ],
  [
    'a cycle of compressions',
    {
      id: 200,
      enter: () => undefined, // the code starts with it
      entry: 'CPR Initiated: Yes',
      // The struck-out first cycle still stands in the document, and the new one reads as resumed.
      anew: () => ann.operations.startCycle(),
      entryAnew: 'CPR Resumed: Yes',
    },
  ],
  [
    'the outcome',
    {
      id: 500,
      enter: endCode,
      entry: 'Patient Deceased:',
      anew: all(enter(500, null), endCode),
      counts: ['Card: PATIENT DECEASED'],
    },
  ],
];

/** A child's doses need a weight. */
const offered = ['Epinephrine ready: 0', 'Amiodarone ready: 0'];
/**
 * Runs in a code of its own, so the counts begin at zero: the shock before the code makes 1 here,
 * not 2 as for the adult.
 */
const child: [string, Case][] = [
  [
    'a pulse that is too slow',
    {
      id: 102,
      enter: enter(102, 2),
      entry: 'Has Pulse?: < 60 bpm with instability',
      anew: enter(102, 0),
      entryAnew: 'Has Pulse?: No',
    },
  ],
  [
    'a weight',
    {
      id: 1000,
      // The weight makes both drugs ready, so their lines change along with the weight. Striking
      // it out must take all three lines back.
      enter: () => ann.operations.enterWeight({answer: '12', estimatedWeight: true}),
      entry: 'Estimated Weight Entry: 12 KG',
      // The new weight differs in value and in kind, so a leftover of the first one would show in
      // either.
      anew: () => ann.operations.enterWeight({answer: '14', estimatedWeight: false}),
      entryAnew: 'Actual Weight Entry: 14 KG',
      counts: [...offered, 'Weight: 12'],
      countsAnew: [...offered, 'Weight: 14'],
    },
  ],
  [
    'a shock before the code',
    {
      id: 905,
      enter: earlier(905, earlierValue, '20'),
      entry: 'Clear and Deliver Shock: 20 Joules',
      counts: ['Total Shocks Given: 1'],
    },
  ],
  [
    'epinephrine before the code',
    {
      id: 906,
      enter: earlier(906, typedDose, {dosage: '0.1', route: 'IO'}),
      entry: 'Epinephrine: 0.1 mg IO',
      counts: ['Total Epinephrine Doses Given: 1'],
    },
  ],
];

/** These have no entries of their own. They are part of another entry, or a timer, or no screen asks them. */
const WITHOUT_ENTRIES = [
  'cbDropdown',
  'countdownTimer',
  'freeTextString',
  'multiTotalTimer',
  'navTile',
  'totalTimer',
];

// Compares the types of question that the two protocols ask with those that the tables try.
test('there is a case for each type of question', () => {
  const typesOf = (cases: [string, Case][], isChild: boolean) => {
    const questions = initialCB(isChild).steps.flatMap((step) => step.questions);
    // The id is looked up in the protocol of its own table, since a number may have another type
    // for a child. A comment finds no question and adds no type.
    const tried = cases.map(([, {id}]) => questions.find((question) => question.id === id)?.type);
    return {asked: questions.map(({type}) => type), tried};
  };
  const both = [typesOf(adult, false), typesOf(child, true)];
  const tried = new Set(both.flatMap((side) => side.tried));
  // A type counts as tried when either table has a case for it.
  const missing = both.flatMap(({asked}) => asked).filter((type) => !tried.has(type));
  // The lists must be equal, so a new type without a case fails, and so does a listed type that
  // has since got one. The expected list has to stay in alphabetical order.
  expect([...new Set(missing)].sort()).toEqual(WITHOUT_ENTRIES);
});

describe.each([
  ['an adult', false, adult],
  ['a child', true, child],
])('%s', (_who, isChild, cases) => {
  // Begins one code for the whole group, on the same two phones. The cases in it build on each
  // other.
  beforeAll(() => beginCode(isChild));

  test.each(cases)(
    '%s',
    async (_what, {id, enter, entry, anew = enter, entryAnew = entry, counts = [], countsAnew = counts}) => {
      // Moves the clock on, so that entries of different cases don't have the same time.
      later(5);
      // With nothing to leave out, this gives all calculated lines except the total time. Later
      // steps are measured against them.
      const before = await counted([]);
      // Looks for the row at each call and takes the first one of the question, which is the first
      // entry made.
      const strikeOut = () => ann.operations.handleDeleteEntry(rowsOn(ann, id)[0] as never);
      // Waits until the rows agree, then checks the calculated lines against those from before the
      // case.
      const standsAs = async (rows: string[], follows: string[]) => {
        const all = await agreed(id);
        const isRepeated = id === 500; // an outcome appears in its phase, and again by itself
        expect(isRepeated ? [...new Set(all)] : all).toEqual(rows);
        expect(await counted(before)).toEqual(follows);
      };
      enter();
      await standsAs([entry], counts);
      later(5);
      strikeOut();
      // The text is taken from the screen, because a struck-out row need not be worded like the
      // entry.
      const struckOut = (await agreed(id))[0]!;
      expect(struckOut).toMatch(/ DELETED$/);
      // No changed lines may remain: a struck-out entry must count as if it had never been made.
      await standsAs([struckOut], []);
      ann.operations.handleRestoreEntry({id: rowsOn(ann, id)[0]!.id!});
      // Restoring must bring back the row and everything that was calculated from it.
      await standsAs([entry], counts);
      strikeOut();
      // Notes are kept by the id of the row. The copy keeps those of earlier cases, and the new
      // one goes to the struck-out row.
      const written = {...ann.event().answers.EVENT_DOC_COMMENTS, [rowsOn(ann, id)[0]!.id!]: [{text: 'Why'}]};
      ann.operations.updateNotes('EVENT_DOC_COMMENTS', written);
      later(5);
      anew();
      // The struck-out row stays in first place, and the new entry follows it without taking over
      // its place.
      await standsAs([struckOut, entryAnew], countsAnew);
      // The note must stay with the struck-out row and not pass to the new one. The set merges the
      // outcome's two rows into one.
      const commented = rowsOn(ann, id).filter(({comments}) => comments?.length);
      expect([...new Set(said(commented))]).toEqual([struckOut]);
    },
  );
});
