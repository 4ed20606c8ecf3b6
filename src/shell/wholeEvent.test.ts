/** @jest-environment node */
import {setDateByHand} from './nodePhone';

import {sepsisProtocol} from '../../server/protocols/sepsis';
import {startTestServer, type TestServer} from '../../server/testing';

import {RequestQueue} from '@/core/queue';
import {storeClear} from '@/core/storage';
import {CareTypeIds} from '@/core/storageKeys';
import {utcLongText} from '@/core/time';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import {pressShock, rhythmChosen, startShockCycle, type ShockPress} from '@/questiontypes/operations';
import {transform} from '@/scenariomodel/document';
import {ScenarioKeys, StepButtonState} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {phonesOf, type Phone, type StoredEvent} from './phonesOf';

const ANN = 'ann@north.example';
const BOB = 'bob@north.example';
const annLee = {id: 7, email: ANN, name: 'Ann Lee', title: 'RN'};

let server: TestServer;
/**
 * The server is handed over as a function, since it starts only in beforeAll, after this line has
 * run.
 */
const {signIn, startPhone, serverEvents, allSent, until} = phonesOf(() => server);

beforeAll(async () => {
  // The clock is set before the server starts, so that both begin on the test day. The helper time
  // is declared further down, which works because this runs after the whole module has loaded.
  setDateByHand(new Date(time('10:00:00')));
  server = await startTestServer();
});
// Server and storage are emptied before each test, as serverEvents is expected to give just the
// event of that test.
beforeEach(async () => {
  await server.control('/reset');
  await storeClear();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
  jest.useRealTimers();
});

/** A time of the test day in Chicago, in UTC: "10:01:35" is 16:01:35. */
const time = (clock: string): string =>
  new Date(`2026-03-05T${clock}-06:00`).toISOString().replace('.000', '');

/** Sets the clock, and gives its time. */
function at(clock: string): string {
  // Moves only the date; timers don't fire by it. The time that comes back is in UTC, so
  // at('10:01:00') gives 2026-03-05T16:01:00Z.
  jest.setSystemTime(new Date(time(clock)));
  return time(clock);
}

const document = ({getState}: Phone) => transform(getState().scenario);

/** The document as people read it. */
const readable = (phone: Phone) =>
  Object.fromEntries(
    document(phone).map(({text, data}) => [
      text,
      data.map((row) =>
        [row.time?.split(' ')[1], row.text, row.answer, row.deleted && 'STRUCK OUT', row.comments?.[0]?.text]
          .filter((part) => part != null)
          .join(' | '),
      ),
    ]),
  );

async function phoneOf(email: string) {
  const phone = await startPhone();
  const user = await signIn(phone, email);
  phone.dispatch({type: 'SET_SEPSIS_METADATA', payload: sepsisProtocol});
  return {phone, user};
}

/** Opens the event on another phone, as a member of the team. */
async function openedBy(email: string, eventId: number): Promise<Phone> {
  // All phones of a test share one storage. It is cleared so that the new phone can know the event
  // only from the server.
  await storeClear();
  const {phone} = await phoneOf(email);
  // Not awaited yet: requests go out once createQueue has the address of the server, so the answer
  // can only come after the next line.
  const opened = phone.operations.getScenario(eventId);
  RequestQueue.createQueue(server.url);
  await opened;
  expect(phone.getState().scenario.serverId).toBe(eventId);
  return phone;
}

function answering({operations, getState}: Phone) {
  // Read anew at each call, because every operation changes the state. A question or record that
  // was kept from before would miss the latest answers.
  const questions = () => getState().scenario.steps.flatMap((step) => step.questions);
  const question = (id: number) => questions().find((one) => one.id === id) as QuestionDefinition;
  return {
    question,
    record: (id: number) => getState().scenario.answers[id],
    answer: (id: number, value: unknown) => operations.answer(question(id), value),
  };
}

/** Answers a question that the app asks by itself. */
async function press(text: string): Promise<void> {
  // Some questions open only a while after the call that causes them, so this waits for one. The
  // text must match exactly: the drugs ask with "Ok", the end of a cycle with "OK".
  await until(`"${text}" can be pressed`, () => openDialogs().length);
  const [dialog] = openDialogs();
  if (dialog?.kind === 'question')
    closeDialog(dialog, dialog.buttons.find((button) => button.text === text)?.onPress);
}

/** Two cycles with a shock each, then a pulse. The second epinephrine was pressed by mistake. */
async function resuscitate(phone: Phone): Promise<void> {
  const {operations} = phone;
  const {question, record} = answering(phone);

  // The first press of a drug only opens a question. After its "Ok" the drug is unlocked, and the
  // second press records the dose at the time that the clock shows.
  async function unlockAndGive(drug: 202 | 203) {
    operations.pressDrug(drug);
    await press('Ok');
    operations.pressDrug(drug);
  }
  function seeRhythm(clock: string, position: number) {
    // The count of record 200 tells how often compressions have begun, and so which cycle the
    // rhythm belongs to. startCycle must therefore have run before.
    const cycle = record(200).dosageCount;
    const report = rhythmChosen(question(300), record(300), {position, cycle}, new Date(at(clock)));
    operations.chooseRhythm(report!);
  }
  function shock(clocks: [back: string, charged: string, shock: string], joules: number) {
    // The shock button goes through phases, and each press gives the cycle that the next one
    // needs. Four presses give three entries: back to compressions, the charge, and the shock.
    // Choosing the joules and confirming them share one time.
    let cycle = startShockCycle(false);
    const step = (clock: string, pressed: ShockPress) => {
      at(clock);
      const outcome = pressShock(question(301), record(301), {cycle, press: pressed}, new Date());
      // A press that does nothing in its phase gives no outcome. Throwing here shows the wrong
      // step at once, not a missing row much later.
      if (!outcome) throw new Error(`Nothing to ${pressed.press}`);
      cycle = outcome.cycle;
      if (outcome.report) operations.takeShockStep(outcome.report, outcome.besides);
    };
    // For the first shock, this records the return to compressions at 10:02:30, the charge to 200
    // at 10:02:35 and the shock at 10:02:40.
    step(clocks[0], {press: 'phase'});
    step(clocks[1], {press: 'choose', choice: {kind: 'listed', value: joules, position: 0}});
    step(clocks[1], {press: 'done'});
    step(clocks[2], {press: 'phase'});
  }

  operations.chooseAdult();
  at('10:00:05');
  operations.answerPulse(false);
  at('10:00:20');
  operations.startCycle();
  at('10:01:00');
  await unlockAndGive(202);
  // Two minutes after the compressions began at 10:00:20, the app asks whether to stop them. The
  // second cycle runs likewise from 10:02:45 to 10:04:45.
  const deviceTime = at('10:02:20');
  await press('OK');
  const device = {answer: 1, deviceTime, analyze: at('10:02:22')};
  operations.analyzeNow({...device, history: [device]});
  // Position 1 is VFIB; position 2, in the second cycle, is VTACH.
  seeRhythm('10:02:25', 1);
  shock(['10:02:30', '10:02:35', '10:02:40'], 200);

  at('10:02:45');
  operations.startCycle();
  at('10:04:10');
  // One press is enough here, as epinephrine was unlocked in the first cycle. Amiodarone is new
  // and needs the question first.
  operations.pressDrug(202);
  at('10:04:20');
  await unlockAndGive(203);
  at('10:04:45');
  await press('OK');
  seeRhythm('10:04:48', 2);
  shock(['10:04:50', '10:04:55', '10:05:00'], 300);

  at('10:05:10');
  operations.endCode();
  operations.chooseOutcome(0);
  // The time between the end of the code at 10:05:10 and its completion makes up the 20 minutes of
  // care after resuscitation.
  at('10:25:10');
  operations.finalizeCode();
}

function documentAfterwards(phone: Phone): void {
  const {operations} = phone;
  const now = at('10:30:00');
  // The place in the list decides the role: the first name led the resuscitation, the third one
  // intubated.
  answering(phone).answer(501, ['Dr Hale', '', 'Ann Lee']);
  // Written at 10:30:00 but dated 10:03:00, so the comment has to appear within cycle 2, between
  // the compressions of 10:02:45 and the dose of 10:04:10.
  operations.updateNotes(ScenarioKeys.EVENT_COMMENTS, [
    {text: 'Backboard placed', time: time('10:03:00'), user: annLee},
  ]);
  operations.updateNotes(ScenarioKeys.EVENT_NOTES, {notes: [{text: 'Wife called', time: now, user: annLee}]});
  // The key is the id of the drug and the number of its dose: 202-2 is the epinephrine of
  // 10:04:10. The comment below uses the same key to land on the same row.
  operations.updateNotes(ScenarioKeys.EVENT_DOC_DELETED_ENTRIES, {'202-2': {time: now, user: annLee}});
  operations.updateNotes(ScenarioKeys.EVENT_DOC_COMMENTS, {
    '202-2': [{text: 'Pressed by mistake', time: now, user: annLee}],
  });
}

/** The server's rows: step, question or outcome, answer, and time of day in UTC. */
const readableRows = ({scenario}: StoredEvent): string[] =>
  scenario.document.map(({step, question_id, outcome_id, answer_id, userdata, time: stored}: any) => {
    // A typed value goes before the chosen answer ids, which are joined by commas. Parts that a
    // row doesn't have are left out, so rows without a step begin with their question or outcome.
    const value = userdata ?? answer_id?.join();
    const clock = stored.slice('2026-03-05T'.length, -1).replace('.000', '');
    return [step, question_id ?? `outcome ${outcome_id}`, value, clock]
      .filter((part) => part != null)
      .join(' | ');
  });

/** Checks that everybody in the team reads the same document, even on a phone that has never had the event. */
async function expectSameForAll(written: Phone, {patient_scenario_id: id}: StoredEvent): Promise<void> {
  // Worked out first, because opening the event elsewhere clears the storage and starts other
  // phones.
  const expected = document(written);
  const owner = await server.signIn(ANN);
  // Bob can open the event only as a member of its team, so Ann adds him before he reads it.
  await owner.send('POST', '/patient/scenario/user/email', {patient_scenario_id: id, email: BOB});
  for (const reader of [BOB, ANN]) expect(document(await openedBy(reader, id))).toEqual(expected);
}

test('a code through two cycles to a pulse', async () => {
  at('10:00:00');
  const {phone, user: ann} = await phoneOf(ANN);
  phone.operations.create({
    typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID,
    initials: 'A B',
    room: '12',
    facility: 'North',
    ownerId: ann,
  });
  await resuscitate(phone);
  documentAfterwards(phone);
  // Without this, the server could be read while the last entries are still on their way.
  await allSent(phone);

  const [event, ...others] = await serverEvents();
  expect(others).toEqual([]);
  // The times in seconds count from the missing pulse at 10:00:05: 15 to the compressions at
  // 10:00:20, 55 to epinephrine at 10:01:00, 155 to the shock at 10:02:40, and 305 to the pulse at
  // 10:05:10. The dose of 10:04:10 stays among the rows though it is struck out.
  expect(readableRows(event!)).toEqual([
    '1 | 99 | 1 | 16:00:00',
    '1 | 102 | 2 | 16:00:05',
    '1 | 103 | 2026-03-05T16:00:05Z | 16:00:05',
    '1 | 103 | 2026-03-05T16:05:10Z | 16:05:10',
    '2 | 200 | 2026-03-05T16:00:20Z | 16:00:20',
    '2 | 200 | 2026-03-05T16:02:45Z | 16:02:45',
    '2 | 202 | 1 mg | 16:01:00',
    '2 | 202 | 1 mg | 16:04:10',
    '2 | 203 | 300 mg | 16:04:20',
    '2 | 204 | 1 | 16:02:20',
    '2 | 204 | 1 | 16:04:45',
    '3 | 300 | 19 | 16:04:48',
    '3 | 300 | 18 | 16:02:25',
    '3 | 10412 | 1 | 16:02:30',
    '3 | 301 | 1 | 16:02:35',
    '3 | 10413 | 1 | 16:02:40',
    '3 | 10412 | 1 | 16:04:50',
    '3 | 301 | 1 | 16:04:55',
    '3 | 10413 | 1 | 16:05:00',
    '5 | outcome 13 | 16:05:10',
    '5 | 501 | Dr Hale | 16:30:00',
    '5 | 501 | Ann Lee | 16:30:00',
    '7 | 700 | 2026-03-05T16:05:10Z | 16:05:10',
    '7 | 700 | 2026-03-05T16:25:10Z | 16:25:10',
    '9 | 1001 | 2 | 16:00:00',
    '804 | 2026-03-05T16:00:05Z | 16:00:05', // no pulse
    '800 | 15 | 16:00:20', // to the first compressions
    '802 | 130 | 16:00:20', // two minutes, and ten seconds from going back to them until the shock
    '802 | 130 | 16:02:45',
    '801 | 155 | 16:02:40', // to the first shock
    '805 | 55 | 16:01:00', // to epinephrine
    '806 | 255 | 16:04:20', // to amiodarone
    '803 | 305 | 16:05:10', // without a pulse
  ]);
  // The struck-out dose is still shown but no longer counted, so the totals have one epinephrine.
  // The 5m:05s are the 305 seconds from the server's rows.
  expect(readable(phone)).toEqual({
    'Initial Assessment': [
      '10:00:00 | App Launched | Initiated',
      '10:00:00 | Patient Type | Adult',
      '10:00:05 | Pulse? | No',
    ],
    'Cycle 1': [
      '10:00:20 | CPR Initiated | Yes',
      '10:01:00 | Epinephrine | 1 mg',
      '10:02:20 | Compressions Stopped | Yes',
      '10:02:22 | Device Attached and Analyzing | Defib: Yes',
      '10:02:25 | Select Rhythm | VFIB',
      '10:02:30 | Return to Compressions | Yes',
      '10:02:35 | Charge to | 200 Joules',
      '10:02:40 | Clear and Deliver Shock | Yes',
    ],
    'Cycle 2': [
      '10:02:45 | CPR Resumed | Yes',
      '10:03:00 | Backboard placed',
      '10:04:10 | Epinephrine | 1 mg | STRUCK OUT | Pressed by mistake',
      '10:04:20 | Amiodarone | 300 mg',
      '10:04:45 | Compressions Stopped | Yes',
      '10:04:48 | Select Rhythm | VTACH',
      '10:04:50 | Return to Compressions | Yes',
      '10:04:55 | Charge to | 300 Joules',
      '10:05:00 | Clear and Deliver Shock | Yes',
      '10:05:10 | Patient Resuscitated',
      'Time Spent Pulseless | 5m:05s',
    ],
    Outcome: ['10:05:10 | Patient Resuscitated'],
    'Resuscitation Staff': [
      '10:30:00 | Lead Running Resuscitation | Dr Hale',
      '10:30:00 | Intubated by | Ann Lee',
    ],
    Notes: ['10:30:00 | Wife called'],
    Totals: [
      'Total Time Pulseless | 5m:05s',
      'Total Epinephrine Doses Given | 1',
      'Total Amiodarone Doses Given | 1',
      'Total Shocks Given | 2',
      'Total Unstable Patient Time | 0s',
      'Total Post-Resuscitation Care Time | 20m:00s',
    ],
  });
  await expectSameForAll(phone, event!);
});

test('severe sepsis up to the end of the first bundle', async () => {
  at('10:00:00');
  const {phone, user: ann} = await phoneOf(ANN);
  const {operations, getState} = phone;
  const {answer} = answering(phone);
  operations.create({
    typeId: CareTypeIds.SEPSIS_CARE_TYPE_ID,
    initials: 'A B',
    room: '12',
    facility: 'North',
    ownerId: ann,
  });
  // Fever, fast pulse and fast breathing. The white cell count is unremarkable.
  for (const id of [1101, 1102, 1103]) answer(id, true);
  answer(1104, 2);
  // The test declares each outcome itself, right after the answers of its step and at the same
  // clock time.
  operations.outcome(ScenarioKeys.STEP_ONE_OUTCOME, Outcomes.PATIENT_HAS_SIRS_ID);
  at('10:10:00');
  answer(2101, [0]);
  answer(2163, true);
  // The answer is a time of its own: 10:05 is what was entered, while the row is stamped 10:10,
  // when it was entered.
  answer(2164, utcLongText(new Date(time('10:05:00'))));
  operations.outcome(ScenarioKeys.STEP_TWO_OUTCOME, Outcomes.PATIENT_HAS_SEPSIS_ID);
  at('10:20:00');
  answer(3101, true);
  // A yes is stored as 1 and a no as 2, so this arrives as "3102 | 2". The 2 of the next question
  // is the number that was given.
  answer(3102, false);
  answer(3103, 2);
  answer(3115, true);
  answer(3116, true);
  operations.outcome(ScenarioKeys.STEP_THREE_OUTCOME, Outcomes.PATIENT_HAS_SEVERE_SEPSIS_ID);
  at('10:50:00');
  answer(4103, true);
  answer(4104, true);
  operations.outcome(ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME, Outcomes.THREE_HOUR_BUNDLE_COMPLETE_ID);
  await allSent(phone);

  const {COMPLETE, IN_PROGRESS} = StepButtonState;
  // The counts are the answers per step: four from 1101 to 1104, then three, five and two. The
  // fourth step stays in progress although the outcome of its bundle is declared.
  expect(getState().scenario.custom).toMatchObject({
    completionCounts: [4, 3, 5, 2],
    buttonStates: [COMPLETE, COMPLETE, COMPLETE, IN_PROGRESS],
  });
  const [event] = await serverEvents();
  // Of the four outcomes, only severe sepsis and the finished bundle have rows here, at 16:20 and
  // 16:50. The phone's document below still lists all four.
  expect(readableRows(event!)).toEqual([
    'outcome 7 | 16:20:00',
    'outcome 15 | 16:50:00',
    ...['1101 | 1', '1102 | 1', '1103 | 1', '1104 | 2'].map((row) => `1 | ${row} | 16:00:00`),
    ...['2101 | 2,1001', '2163 | 1', '2164 | 2026-03-05T16:05:00Z'].map((row) => `2 | ${row} | 16:10:00`),
    ...['3101 | 1', '3102 | 2', '3103 | 2', '3115 | 1', '3116 | 1'].map((row) => `3 | ${row} | 16:20:00`),
    ...['4103 | 1', '4104 | 1'].map((row) => `4 | ${row} | 16:50:00`),
  ]);
  // Only these two sections are compared. Their times have no seconds, unlike those of a code.
  expect(readable(phone)).toMatchObject({
    Outcomes: [
      '10:00 | PATIENT HAS SIRS',
      '10:10 | PATIENT HAS SEPSIS',
      '10:20 | PATIENT HAS SEVERE SEPSIS',
      '10:50 | THREE HOUR BUNDLE COMPLETE',
    ],
    '3 Hour Treatment Bundle': [
      '10:50 | Obtain blood cultures | Yes',
      '10:50 | Administer broad spectrum antibiotics | Yes',
    ],
  });
  // Other phones must arrive at the same document, including the two outcomes that have no row of
  // their own on the server.
  await expectSameForAll(phone, event!);
});
