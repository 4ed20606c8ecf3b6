/*
 * Plays a resuscitation code through an app store under a fake clock, and checks the answers,
 * flags, pages and server rows that come out. Each test begins with a new store and an open event
 * that belongs to `ANN`. The helpers read `phone` and `moves` when they are called, so they show
 * the state of the moment. Time stands still unless a test moves it, which is why marks can be
 * checked to the second. The handover tests play both owners on one store: they keep copies of the
 * event, go back to an older one and join the newer into it.
 */
import {updateNeurologicalFunctions} from '@/codeblue/interventions/collector';
import {leaveStaffByKeyboard} from '@/codeblue/flow/afterCode';
import {openDisposition, saveDisposition, transferChoices} from '@/codeblue/flow/disposition';
import {closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import {navigate} from '@/core/runtime';
import {getInitialCB} from '@/protocols';
import {setFlags} from '@/scenariomodel/scenario/answering';
import {sectionsOf, transform} from '@/scenariomodel/document';
import {transform as transformRows} from '@/scenariomodel/records';
import {storeAnswer} from '@/scenariomodel/scenario/setters';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {BackendRecord, Scenario} from '@/scenariomodel/types';
import {pulselessText, totalPulselessText} from '@/scenariomodel/code/clocks';
import {handoffHere} from '@/scenariomodel/teams/handoff';
import {createAppStore} from '@/shell/testing';

type Phone = ReturnType<typeof createAppStore>;

const ANN = 7;
/**
 * A whole second, so that the marks come out as whole numbers of seconds after it.
 */
const START = Date.parse('2024-03-05T10:00:00Z');

let phone: Phone;
let moves: string[];

beforeEach(() => {
  // Must come before the store is made, so that timers and times taken from then on belong to the
  // fake clock.
  jest.useFakeTimers({now: START});
  moves = [];
  // The callback looks up `moves` at each call, so a test may assign a new array in the middle and
  // still catch the pages that follow.
  phone = createAppStore((route) => moves.push(route));
  // The same id as `ownerId` below: the user at this phone owns the event, and new entries carry
  // this id.
  phone.dispatch({type: 'SET_USER_ID', payload: ANN});
  const {steps, custom} = getInitialCB(undefined, false);
  const event = {...startScenario, patient_scenario_id: 'code-1', typeId: 3, ownerId: ANN, steps, custom};
  phone.dispatch({type: 'SET_SCENARIO', payload: event});
});
// Gives back the real clock, so that the fake one doesn't outlast its test.
afterEach(() => jest.useRealTimers());

/**
 * Also runs the timers that fall due on the way, so a cycle can end or a dialog can open within
 * one call.
 */
const wait = (seconds: number) => jest.advanceTimersByTime(seconds * 1000);
/**
 * Tells two cases apart that the tests rely on: undefined where there is no record, null where a
 * record was taken back.
 */
const record = (id: number) => phone.getState().scenario.answers[id];
const flags = () => phone.getState().scenario.custom;
/** The marks of a clock, with the second at which each was set: "start 0". */
const marks = (id: number) =>
  record(id)?.history.map(
    ({answer, time}: {answer: string; time: string}) => `${answer} ${(Date.parse(time) - START) / 1000}`,
  );

/** The answer takes five seconds. */
function declareDead(): void {
  phone.operations.chooseOutcome(1);
  // Choosing death only opens a question; the outcome isn't recorded before "Confirm" is pressed.
  expect(record(500)?.answer).toBeUndefined();
  wait(5);
  const question = openDialogs().at(-1) as Question;
  closeDialog(question, question.buttons.find(({text}) => text === 'Confirm')!.onPress);
}

test('a colleague who asks for the code waits from a check of the pulse, or its loss, until compressions go on', () => {
  const {operations, getState} = phone;
  // The steps build on each other: every line goes on from the state that the line before it left,
  // so their order can't be changed.
  const after = (...steps: (() => unknown)[]) => {
    for (const step of steps) step();
    return handoffHere(getState());
  };
  expect(after(operations.chooseAdult, () => operations.answerPulse(false))).toBe('give');
  expect(after(operations.startCycle)).toBe('give');
  expect(after(operations.prematureStopCompressions)).toBe('wait');
  expect(after(operations.startCycle)).toBe('give');
  // Ending the code lifts the wait although compressions have not gone on.
  expect(after(operations.prematureStopCompressions, () => operations.endCode())).toBe('give');
  expect(after(() => operations.chooseOutcome(0))).toBe('give');
  expect(after(() => operations.roscLostPulse())).toBe('wait');
  expect(after(operations.startCycle)).toBe('give');
});

test('opening the end twice ends the code once, and a lost pulse starts a new time without a pulse', () => {
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  wait(30);
  phone.operations.endCode();
  wait(10);
  // Ten seconds after the first end. The mark must stay at 30 and not move to 40, and question 204
  // must not get a second stop.
  phone.operations.endCode();
  expect(marks(103)).toEqual(['start 0', 'end 30']);
  expect(record(204).answer).toHaveLength(1);

  // Raised by hand, so that the check below shows that the outcome takes the flag down.
  phone.operations.updateCustom('CHECK_PULSE', true);
  phone.operations.chooseOutcome(0);
  phone.operations.chooseOutcome(0);
  expect(marks(700)).toEqual(['start 40']);
  expect(flags()).toMatchObject({CB_MODE: 3, CHECK_PULSE: false, ROSC_INITIATED: false});
  phone.operations.initiateCare();
  phone.operations.initiateCare();
  expect(record(702).history).toHaveLength(1);

  wait(60);
  // The clock stands at 30 + 10 + 60 = 100 seconds, but the press is given as second 95. Both
  // clocks must change at 95, one ending and the other starting.
  phone.operations.roscLostPulse('2024-03-05T10:01:35Z');
  expect([marks(700), marks(103)]).toEqual([
    ['start 40', 'end 95'],
    ['start 0', 'end 30', 'start 95'],
  ]);
  // The outcome is open again, while its history still tells that there was one.
  expect(record(500)).toMatchObject({answer: null, history: [{answer: 0}]});
  expect(record(201)).toBeUndefined();
  expect(flags()).toMatchObject({CB_MODE: 2, SHOW_AMIODARONE: true, DISABLE_COMPRESSION_PAGE: true});
  expect(moves.at(-1)).toBe('MainCompressionCB');
  wait(5);
  // Second 105 less the new start at 95 gives 10 seconds. The 30 seconds of the first arrest are
  // not in the bar.
  expect(pulselessText(phone.getState().scenario, new Date())).toBe('0m:10s');
});

// The table is built before there is a `phone`, so its steps are functions that run inside the
// test.
test.each<[string, () => void, string, string | undefined]>([
  [
    'the press of "Lost Pulse", however long its question stays open',
    () => {
      // The pulse is lost at second 50 and the question is answered at 95. With the 100 seconds of
      // the test the clock reaches 195, so the arrest lasts 145 seconds, or 2m:25s, and the
      // unstable time before it 50.
      phone.operations.answerPulse(true);
      wait(50);
      const pressed = new Date().toISOString();
      wait(45);
      phone.operations.respArrestLostPulse(pressed);
    },
    '2m:25s',
    '0m:50s',
  ],
  [
    'the missing pulse, whatever is entered of the time before the app was opened',
    () => {
      // The arrest counts from the check at second 0, which gives 100 seconds, or 1m:40s. Counted
      // from the entered 09:59 it would be 2m:40s.
      phone.operations.answerPulse(false);
      const time = '2024-03-05T09:59:00Z';
      phone.dispatch(storeAnswer(901, {id: 901, type: 'radioBoolean', answer: false, time}));
      phone.dispatch(storeAnswer(902, {id: 902, type: 'hiddenTime', answer: [time]}));
    },
    '1m:40s',
    undefined,
  ],
])('the bar and the last screen count an arrest from %s', (_, begin, pulseless, unstable) => {
  phone.operations.chooseAdult();
  begin();
  wait(100);
  phone.operations.endCode();
  const {answers} = phone.getState().scenario;
  // With a single arrest, the running bar and the total of the last screen have to agree.
  expect([pulselessText({answers}, new Date()), totalPulselessText(answers, new Date())]).toEqual([
    pulseless,
    pulseless,
  ]);
  expect(record(600)?.display).toBe(unstable);
});

test('"Analyze Now" stops compressions, also with an AED', () => {
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  wait(40);
  const aed = {answer: 0, analyze: new Date().toISOString()};
  phone.operations.analyzeNow({...aed, history: [aed]});
  // The code ends at second 640, long after the analysis at 40. If the analysis did not stop
  // compressions, the stop would stand at 640.
  wait(600);
  phone.operations.endCode();
  const {scenario} = phone.getState();
  const documented = sectionsOf(scenario, {features: []}).flatMap(({data}) => data);
  const sent = transformRows(3, scenario.steps, scenario.answers) as BackendRecord[];
  // Other questions give an empty list, which `flatMap` drops, so the result holds just the
  // seconds at which compressions stopped.
  const stops = (rows: {question_id?: unknown; time?: string}[]) =>
    rows.flatMap(({question_id, time}) => (question_id === 204 ? (Date.parse(time!) - START) / 1000 : []));
  expect([stops(documented), stops(sent)]).toEqual([[40], [40]]);
  // Compressions ran from second 0 to 40, and the row says 40, not 640.
  expect(sent.find(({question_id}) => question_id === 802)).toMatchObject({userdata: '40'});
});

test('the time of an unstable patient ends once, and never if the pulse was not checked', () => {
  phone.operations.answerBreathing(0);
  expect(record(600)).toMatchObject({running: true});
  phone.operations.endCode(false);
  // The breathing answer had started this clock, but no pulse was checked. The record is taken
  // back altogether instead of being closed.
  expect(record(600)).toBeNull();

  phone.operations.answerPulse(true);
  phone.operations.updateCustom('CB_MODE', 1);
  wait(20);
  phone.operations.endCode(false);
  wait(20);
  phone.operations.endCode(false);
  // The second end comes at second 40 and must not move the first one, at 20.
  expect(record(600)).toMatchObject({running: false, end: '2024-03-05T10:00:20Z'});
});

test('watchers get each change of the mode together with its answer', () => {
  phone.dispatch({type: 'SET_STATUS', payload: 'active'});
  // Reads the copy of the event in the list of active ones, not the open event. The list may still
  // be empty, hence the `?.`.
  const sent = () => phone.getState().events.active[0]?.scenario.custom.CB_MODE;
  phone.operations.answerPulse(true);
  expect(sent()).toBe(1);
  phone.operations.respArrestLostPulse();
  expect(sent()).toBe(2);
  phone.operations.startRosc();
  expect(sent()).toBe(3);
  phone.operations.roscLostPulse();
  expect(sent()).toBe(2);
});

test('a corrected kind of patient goes to the server together with its protocol and flags', () => {
  phone.dispatch({type: 'SET_STATUS', payload: 'active'});
  // Takes the protocol and the flag from one copy, so an update that brought the one without the
  // other would show.
  const sent = () => {
    const {steps, custom} = phone.getState().events.active[0]!.scenario;
    return [steps[0]!.questions[2]!.type, custom.SHOW_AVAILABLE_DEVICES];
  };
  phone.operations.choosePediatric();
  expect(sent()).toEqual(['cbYesNoWithOption', false]);
  phone.operations.chooseAdult();
  expect(sent()).toEqual(['booleanCB', true]);
});

test('the second shock unlocks epinephrine in the same message that tells of it', () => {
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  navigate('RhythmAndShockCB');
  const locked: unknown[] = [];
  // Runs after every change of the store and notes the lock as soon as there is a shock record.
  // One moment with the shock there and the drug still locked would put `true` into the list.
  phone.store.subscribe(() => record(301) && locked.push(flags().EPINEPHRINE_LOCKED));
  const shock = {text: 'Clear and Deliver Shock', time: '2024-03-05T10:00:05Z'};
  phone.operations.takeShockStep({answer: 2, history: [shock, shock]});
  // Comparing with a set that holds `false` also fails when nothing was noted at all.
  expect(new Set(locked)).toEqual(new Set([false]));
});

test('a charged defibrillator stays so while the rhythm is corrected, until the shock or compressions', () => {
  const [PEA, VTACH, VFIB] = [3, 2, 1];
  // Chooses a rhythm on its page and gives back whether charging is barred afterwards.
  const see = (value: number) => {
    navigate('RhythmAndShockCB');
    phone.operations.chooseRhythm({history: [{value, time: '2024-03-05T10:00:04Z'}]});
    return flags().DISABLE_CHARGE_DEFIB;
  };
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  expect(see(VTACH)).toBe(false);
  phone.operations.setPreChargeDefib(true);
  // Even a correction to `PEA` and back must not forget the charge.
  expect([see(VTACH), see(PEA), see(VFIB)]).toEqual([true, true, true]);
  const delivered = {text: 'Clear and Deliver Shock', time: '2024-03-05T10:00:05Z'};
  phone.operations.takeShockStep({answer: 1, history: [delivered]});
  expect(see(VFIB)).toBe(false);
  // The same shock, now with a further step that is charged, bars charging again.
  phone.operations.takeShockStep({answer: 1, history: [delivered, {}]}, {charged: true});
  expect(see(VTACH)).toBe(true);
  // Lets the two minutes of the running cycle pass, so that the next call starts a new one.
  wait(120);
  phone.operations.startCycle();
  expect(see(VFIB)).toBe(false);
});

test('a shock or dose that was struck out neither unlocks a drug nor holds one back', () => {
  const shock = (second: number) => ({
    text: 'Clear and Deliver Shock',
    time: `2024-03-05T10:00:0${second}Z`,
  });
  const see = (value: number) => {
    navigate('RhythmAndShockCB');
    phone.operations.chooseRhythm({history: [{value, time: '2024-03-05T10:00:04Z'}]});
  };
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  const notIndicated = {...shock(2), text: 'Charge to', value: 'Shock Not Indicated - Neonate'};
  // Both kinds of second entry count: with one entry struck out epinephrine is locked, and with
  // both standing it is open, even if the second says that no shock was indicated.
  for (const second of [notIndicated, shock(2)]) {
    phone.operations.countAedShock({answer: 2, history: [shock(1), second]});
    phone.operations.handleDeleteEntry({id: '301-1'});
    // The rhythm is chosen again after each change before the lock is read.
    see(1);
    expect(flags().EPINEPHRINE_LOCKED).toBe(true);
    phone.operations.handleRestoreEntry({id: '301-1'});
    see(1);
    expect(flags().EPINEPHRINE_LOCKED).toBe(false);
  }
  // The dose is given and struck out at once. Three shocks then leave amiodarone locked, until a
  // dose that stands is given.
  phone.operations.pressDrug(202);
  phone.operations.handleDeleteEntry({id: '202-1'});
  phone.operations.takeShockStep({answer: 3, history: [shock(1), shock(2), shock(5)]});
  expect(flags().AMIODARONE_LOCKED).toBe(true);
  phone.operations.pressDrug(202);
  expect(flags().AMIODARONE_LOCKED).toBe(false);
});

test('beside an AED, a shock that is taken back locks epinephrine if one that stands is left', () => {
  const shock = {text: 'Clear and Deliver Shock', time: '2024-03-05T10:00:01Z'};
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  // Three entries with the same text and time, so nothing but their place tells them apart.
  phone.operations.countAedShock({answer: 3, history: [shock, {...shock}, {...shock}]});
  phone.operations.handleDeleteEntry({id: '301-2'});
  expect(flags().EPINEPHRINE_LOCKED).toBe(false);
  // Takes back the second shock as well. One standing shock is left, so epinephrine locks, but the
  // struck-out entry must survive the shorter list.
  phone.operations.countAedShock({answer: 1, history: record(301).history.slice(0, 1)});
  expect(record(301).history).toHaveLength(2); // with the one that is struck out
  expect(flags().EPINEPHRINE_LOCKED).toBe(true);
});

test('a patient who dies: the code is over, and what was ticked but not saved is kept', () => {
  const rhythm = phone.getState().scenario.steps[3]!.questions.find(({type}) => type === 'interCheckbox')!;
  const answer = {value: 'PEA', time: '2024-03-05T09:59:00Z'};
  // Goes to the collector alone and not through an operation of the phone. This is the tick that
  // nobody saved, and the end of the code has to take it over.
  updateNeurologicalFunctions({parentId: 41106, id: rhythm.id, type: rhythm.type, time: answer.time, answer});
  phone.operations.answerPulse(false);
  phone.operations.endCode();
  declareDead();
  // The time is that of the choice, 10:00:00, and not that of the confirmation five seconds later.
  expect(record(500)).toMatchObject({answer: 1, history: [{answer: 1, time: '2024-03-05T10:00:00Z'}]});
  expect(record(rhythm.id).answer).toMatchObject([answer]);
  expect(flags().CB_MODE).toBe(4);
  expect(record(700)).toBeUndefined();
});

test('the outcome of a code that has ended by itself is only recorded: no care begins, and no clock', () => {
  phone.operations.answerPulse(false);
  phone.operations.stopTotalTimer();
  // Together with the stopped timer this puts the event into the state of a code that is over
  // before an outcome was chosen.
  phone.operations.updateCustom('CB_MODE', 4);
  phone.operations.recordOutcome(0);
  // An outcome already stands, so this second one must change nothing.
  phone.operations.recordOutcome(1);
  expect(record(500)).toMatchObject({answer: 0, history: [{answer: 0}]});
  // Once the recorded outcome is struck out, a new one may be recorded. It is added to the
  // history, where the old entry stays.
  phone.operations.handleDeleteEntry({id: '500-0'});
  phone.operations.recordOutcome(0);
  expect(record(500)).toMatchObject({answer: 0, history: [{answer: 0}, {answer: 0}]});
  expect([flags().CB_MODE, record(700)]).toEqual([4, undefined]);
});

test.each([
  ['signed in', true, false, 'EndCodeCB', 'EndCodeDisposition'],
  ['in an expired session', true, true, 'TokenExpiredLogin', 'TokenExpiredLogin'],
  ['not signed in', false, false, 'NewLoginQuickLaunchCB', 'NewLoginQuickLaunchCB'],
])(
  '%s: a death leads to the staff, and the last name on',
  (_, isSignedIn, expired, afterOutcome, afterNames) => {
    phone.dispatch({type: 'SET_USER_LOGGED_IN', payload: isSignedIn});
    phone.dispatch({type: 'SET_TOKEN_EXPIRED', payload: expired});
    // The steps after the code need the patient's details. With these given, a user who is signed
    // in gets to the disposition.
    phone.operations.setPatientInfo('AB', '12', '', {last_name: 'Bell'});
    phone.operations.endCode();
    declareDead();
    expect(moves.at(-1)).toBe(afterOutcome);
    // The sign-in is checked first and the expired token next. In both cases the same sign-in page
    // opens as after the outcome.
    leaveStaffByKeyboard();
    expect(moves.at(-1)).toBe(afterNames);
  },
);

test.each([
  ['12.5', true],
  ['', false],
])('a child of "%s" kg who is chosen again is offered devices: %s', (weight, hasDevices) => {
  phone.operations.choosePediatric();
  expect(flags().SHOW_AVAILABLE_DEVICES).toBe(false);
  if (weight) phone.operations.enterWeight({answer: weight, estimatedWeight: true});
  expect(flags()).toMatchObject({SHOW_AVAILABLE_DEVICES: hasDevices, PALS_WEIGHT_ESTIMATED: hasDevices});
  // The weight entered before decides: with 12.5 the devices stay on offer, without a weight they
  // stay hidden.
  phone.operations.choosePediatric();
  expect(flags().SHOW_AVAILABLE_DEVICES).toBe(hasDevices);
  phone.operations.chooseAdult();
  expect(flags().SHOW_AVAILABLE_DEVICES).toBe(true);
});

test('compressions that are stopped before their time say so in the comments', () => {
  phone.operations.startCycle();
  phone.operations.prematureStopCompressions();
  expect(record(204).answer).toHaveLength(1);
  // The comment comes from the app, but it carries the id of the user who stopped. Its time has
  // milliseconds, unlike the times of the answers.
  expect(phone.getState().scenario.answers.EVENT_COMMENTS).toMatchObject([
    {text: 'Compressions stopped prematurely', time: '2024-03-05T10:00:00.000Z', user: {id: ANN}},
  ]);
  expect([flags().CHECK_PULSE, moves.at(-1)]).toEqual([true, 'Interventions']);
});

test('what its owner entered until they heard that the code was taken is in it, beside what was entered since', () => {
  const code = () => phone.getState().scenario;
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  // Opens the drugs by hand, so that a dose can be given without shocks before it.
  phone.dispatch(setFlags({EPINEPHRINE_LOCKED: false, AMIODARONE_LOCKED: false}));
  // The copy that the new owner starts from. The dose at second 20 is in `entered` alone.
  const accepted = code();
  wait(20);
  phone.operations.pressDrug(202);
  const entered = code();

  phone.operations.completeHandoff(accepted);
  expect(record(202)).toBeUndefined();
  phone.operations.pressDrug(203);
  phone.operations.joinHandedOver(entered);
  // Joining the same copy twice must not double its entries: each drug has one dose afterwards.
  phone.operations.joinHandedOver(entered);
  expect([202, 203].map((id) => record(id).history.length)).toEqual([1, 1]);
  expect(record(202)).toMatchObject({running: true});

  // Once the previous owner has taken the code back, these entries belong to them. Otherwise this user would be told
  // that their entries were not saved.
  const takenBack = {
    source_user_id: ANN,
    target_user_id: 8,
    target_user_name: 'Ben Moe',
    time: '2024-03-05T10:00:25Z',
  };
  const {202: epinephrine} = entered.answers;
  // Adds a drug entry that would be worth joining, so that the unchanged event can only come from
  // the transfer back.
  const answers = {...entered.answers, 203: epinephrine};
  const before = code();
  phone.operations.joinHandedOver({...entered, answers, transferHistory: [takenBack]});
  // Compared by identity: the event isn't even replaced by an equal copy.
  expect(code()).toBe(before);
});

test('an older copy from another phone of its previous owner adds to a code, and removes nothing', () => {
  const {operations} = phone;
  const code = () => phone.getState().scenario;
  const note = (text: string) => ({text, time: new Date().toISOString()});
  const comments = () => code().answers.EVENT_COMMENTS!.map(({text}) => text);
  operations.chooseAdult();
  operations.answerPulse(false);
  operations.startCycle();
  operations.updateNotes('EVENT_COMMENTS', [note('on both')]);
  phone.dispatch(setFlags({EPINEPHRINE_LOCKED: false}));
  const before = code();
  operations.updateNotes('EVENT_COMMENTS', [...before.answers.EVENT_COMMENTS!, note('only on the phone')]);
  const onPhone = code();
  // Goes back to the shared state. What follows happens on the second device, which doesn't know
  // of the last note.
  phone.dispatch({type: 'SET_SCENARIO', payload: before});
  wait(20);
  operations.updateNotes('EVENT_COMMENTS', [...before.answers.EVENT_COMMENTS!, note('on the tablet')]);
  operations.pressDrug(202);

  operations.completeHandoff(code());
  operations.joinHandedOver(onPhone);
  // Sorted, because the test is about which notes are there and not about their order.
  expect(comments().sort()).toEqual(['on both', 'on the tablet', 'only on the phone']);
  expect(record(202)).toMatchObject({running: true, dosageCount: 1});
  const kept = code().answers.EVENT_COMMENTS!.filter(({text}) => text === 'on the tablet');
  // The new owner removes the other two notes. Joining the old copy once more must not bring them
  // back.
  operations.updateNotes('EVENT_COMMENTS', kept);
  operations.joinHandedOver(onPhone);
  expect(comments()).toEqual(['on the tablet']);
});

test.each([[{CB_MODE: null}], [{CB_MODE: 5}]])(
  'a code with the flags %j, taken over from another version of the app, opens at its start',
  (custom) => {
    // The flags are replaced as a whole. The cast lets values through that the type of the flags
    // would refuse.
    const event = {...phone.getState().scenario, custom: custom as object};
    phone.operations.completeHandoff(event);
    expect(moves.at(-1)).toBe('CBPathway');
  },
);

test('the end of a cycle is no longer announced once its previous owner has started the next one', () => {
  const announced = () => openDialogs().filter(({title}) => title === 'Stop Compressions') as Question[];
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  const accepted = phone.getState().scenario;
  wait(120);
  const [question] = announced();
  closeDialog(question!, question!.buttons[0]!.onPress);
  wait(5);
  phone.operations.startCycle();
  const entered = phone.getState().scenario;

  phone.operations.completeHandoff(accepted);
  // The accepted copy knows just the cycle from second 0. At 125 its 120 seconds are over, so its
  // end is announced at once.
  expect(announced()).toHaveLength(1);
  phone.operations.joinHandedOver(entered);
  // The joined copy has a cycle that began at 125, so the open announcement is out of date and has
  // to close.
  expect(announced()).toHaveLength(0);
  // Leads to second 245, which is 125 + 120: now the joined cycle has ended too.
  wait(120);
  expect(announced()).toHaveLength(1);
});

test.each([
  ['resuscitated', () => phone.operations.chooseOutcome(0)],
  ['dead', declareDead],
])(
  'a code whose previous owner calls the patient %s meanwhile goes on, and ends as its new owner says',
  (_, declare) => {
    phone.dispatch({type: 'SET_STATUS', payload: 'active'});
    phone.operations.chooseAdult();
    phone.operations.answerPulse(false);
    phone.operations.startCycle();
    phone.dispatch(setFlags({EPINEPHRINE_LOCKED: false}));
    const accepted = phone.getState().scenario;
    wait(20);
    const shown = new Set<Scenario>();
    // Collects every state that the event passes through while the previous owner ends it. Each
    // could be the copy that arrives.
    const stop = phone.store.subscribe(() => shown.add(phone.getState().scenario));
    phone.operations.endCode();
    declare();
    stop();

    // Sets the clock back without running timers, so that the dose below falls at second 10,
    // before the end at 20.
    jest.setSystemTime(START + 10_000); // the new owner's last entry is older than the end
    phone.operations.completeHandoff(accepted);
    phone.operations.pressDrug(202);
    moves = [];
    for (const event of shown) {
      phone.operations.joinHandedOver(event);
      // Whichever state arrives, the code stays in its mode and its clock has no end. Neither an
      // outcome nor the clock that follows one may appear.
      expect([flags().CB_MODE, marks(103)]).toEqual([2, ['start 0']]);
      expect([record(700), record(500)]).toEqual([undefined, undefined]);
      expect([200, 202].map((id) => record(id).running)).toEqual([true, true]);
    }
    expect(moves).toEqual([]);
    wait(10);
    phone.operations.endCode();
    const ended = marks(103);
    // The new owner has ended the code at second 20. Joining the other end again must leave the
    // marks as they are.
    phone.operations.joinHandedOver([...shown].at(-1)!);
    expect(marks(103)).toEqual(ended);
    phone.operations.chooseOutcome(0);
    expect(flags().CB_MODE).toBe(3);
    // One entry, made by the new owner. An outcome chosen by the previous one would show up here
    // as a second.
    expect(record(500).history).toMatchObject([{answer: 0}]);
  },
);

test('a pulse that was lost before the previous owner heard of the handover is lost for the new owner, too', () => {
  const code = () => phone.getState().scenario;
  phone.dispatch({type: 'SET_STATUS', payload: 'active'});
  phone.operations.chooseAdult();
  phone.operations.answerPulse(true);
  const accepted = code();
  wait(20);
  phone.operations.respArrestLostPulse();
  const entered = code();

  phone.operations.completeHandoff(accepted);
  expect(moves.at(-1)).toBe('RespArrestCB');
  phone.operations.joinHandedOver(entered);
  // Unlike an end of the code, a lost pulse is taken over: the clock starts at second 20, when it
  // was noticed, and the page changes with the mode.
  expect([flags().CB_MODE, marks(103), moves.at(-1)]).toEqual([2, ['start 20'], 'MainCompressionCB']);
});

test('a code taken over during a pulse check goes on once compressions run', () => {
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
  phone.operations.startCycle();
  // Builds the state in the middle of a pulse check by hand, before the cycle is stopped and the
  // code handed over.
  phone.dispatch(setFlags({SHOW_EPINEPHRINE: true, CHECK_PULSE: true, EPINEPHRINE_LOCKED: false}));
  phone.operations.stopCycle();
  phone.operations.completeHandoff(phone.getState().scenario);
  expect(moves.at(-1)).toBe('MainCompressionCB');

  phone.operations.startCycle();
  phone.operations.pressDrug(202);
  moves = [];
  wait(180);
  // In these 180 seconds exactly one move may come. The flag of the check that was taken over must
  // be down by then.
  expect([flags().CHECK_PULSE, moves]).toEqual([false, ['MainCompressionCB']]);
});

test('an entry is struck out once, and restored', () => {
  phone.operations.handleDeleteEntry({id: '202-1'});
  wait(5);
  phone.operations.handleDeleteEntry({id: '202-1'});
  const marked = () => phone.getState().scenario.answers.EVENT_DOC_DELETED_ENTRIES;
  // The later press counts: the mark has second 5, not 0. There is still one mark, as it is kept
  // under the id of the entry.
  expect(marked()).toMatchObject({'202-1': {time: '2024-03-05T10:00:05Z', user: {id: ANN}}});
  phone.operations.handleRestoreEntry({id: '202-1'});
  const {version} = phone.getState().scenario;
  phone.operations.handleRestoreEntry({id: '202-1'});
  // Restoring an entry that isn't struck out is no change, so the version must stay.
  expect([marked(), phone.getState().scenario.version]).toEqual([{}, version]);
});

test('the disposition keeps what is typed, and is recorded by "Save"', () => {
  phone.operations.setEndCodeDispostion({transferredToValue: 'ED', familyNotified: 'Bo'});
  const opened = openDisposition(phone.getState());
  expect(opened).toMatchObject({
    transferredToValue: 'ED',
    familyNotified: 'Bo',
    timeResuscitationDate: null,
    user: {id: ANN},
    time: '2024-03-05T10:00:00Z',
  });
  wait(30);
  phone.dispatch(saveDisposition(opened));
  // The time of the end was left null, and a null field isn't recorded.
  expect([record(1010).answer, record(1012).answer, record(1013)]).toEqual(['ED', 'Bo', undefined]);
  expect(phone.getState().scenario.endCodeDispostion.time).toBe('2024-03-05T10:00:30Z');

  // Null and empty text differ. Null means that nothing was entered and leaves 'ED' alone; the
  // empty text differs from 'Bo' and so clears the name.
  phone.dispatch(saveDisposition({...opened, transferredToValue: null, familyNotified: ''}));
  expect(openDisposition(phone.getState())).toMatchObject({transferredToValue: 'ED', familyNotified: ''});
  expect(record(1012)).toBeNull();
  expect(transferChoices(0)).not.toContain('Morgue');
  // The extra choice goes in after the first two, so it has index 2 and the others move back by
  // one.
  expect(transferChoices(1)[2]).toBe('Morgue');

  // Without the typed values, what was recorded still shows, and a name that was cleared reads as
  // null instead of ''.
  const {endCodeDispostion: _none, ...ofOlderVersion} = phone.getState().scenario;
  phone.dispatch({type: 'SET_SCENARIO', payload: ofOlderVersion as Scenario});
  expect(openDisposition(phone.getState())).toMatchObject({transferredToValue: 'ED', familyNotified: null});
});

test('whoever corrects one part of the disposition leaves the others as they were, struck out or not', () => {
  const doneAt = '03/05/2024 04:01';
  phone.operations.setEndCodeDispostion({transferredToValue: 'ED', timeResuscitationDate: doneAt});
  phone.dispatch(saveDisposition(openDisposition(phone.getState())));
  const before = [record(1010), record(1013)];
  wait(60);
  phone.operations.handleDeleteEntry({id: 1010, time: record(1010).time});
  phone.dispatch({type: 'SET_USER_ID', payload: ANN + 1});
  const opened = openDisposition(phone.getState());
  // The struck-out destination shows as null, although 'ED' is still among the typed values. An
  // answer that exists but doesn't stand must not be offered again.
  expect(opened).toMatchObject({transferredToValue: null, timeResuscitationDate: doneAt});
  phone.dispatch(saveDisposition({...opened, familyNotified: 'Bo'}));
  // The unchanged time equals the recorded one and the destination is null, so neither is entered
  // again. Both keep their first author and time.
  expect([record(1010), record(1013)]).toEqual(before);
  expect(record(1012)).toMatchObject({answer: 'Bo', user: {id: ANN + 1}});
  expect(phone.getState().scenario.answers.EVENT_DOC_DELETED_ENTRIES).toHaveProperty('1010');
});

test('whoever adds a name to the staff is not named as the author of the others', () => {
  const BEN = ANN + 1;
  const staff = phone.getState().scenario.steps[4]!.questions[1]!;
  phone.operations.answer(staff, ['Dr Hale', 'Kay', '']);
  wait(60);
  phone.dispatch({type: 'SET_USER_ID', payload: BEN});
  // Compared place by place: the first name is the same, 'Lee' replaces 'Kay', and 'Moe' fills the
  // empty place.
  phone.operations.answer(staff, ['Dr Hale', 'Lee', 'Moe']);
  const {scenario} = phone.getState();
  const section = transform(scenario).find(({text}) => text === 'Resuscitation Staff')!;
  const rows = (transformRows(3, scenario.steps, scenario.answers, scenario) as BackendRecord[]).filter(
    ({question_id}) => question_id === 501,
  );
  const [first, later] = ['2024-03-05T10:00:00Z', '2024-03-05T10:01:00Z'];
  // The document shows the replaced name as struck out by the second user, still with its first
  // author. The empty place of the first list gives no row.
  expect(section.data.map(({answer, user, deleted}) => [answer, user?.id, deleted?.user?.id])).toEqual([
    ['Dr Hale', ANN, undefined],
    ['Kay', ANN, BEN],
    ['Lee', BEN, undefined],
    ['Moe', BEN, undefined],
  ]);
  // The server gets just the names that stand. The unchanged one keeps its author and its time, a
  // minute before the others.
  expect(rows.map(({userdata, user_id, time}) => [userdata, user_id, time])).toEqual([
    ['Dr Hale', ANN, first],
    ['Lee', BEN, later],
    ['Moe', BEN, later],
  ]);
});
