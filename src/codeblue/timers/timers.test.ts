/*
 * Drives the timers of a code through the store's operations, on a fake clock and without screens.
 * Each test starts events, lets seconds pass and compares stored records, calculated clock texts,
 * open dialogs and recorded routes. Stored state and calculated texts are kept apart on purpose: a
 * running clock must change its text without changing the state. Helpers near the top read the
 * store anew at each call, so they show the state at that moment.
 */
import {present} from '@/core/present';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import {getInitialCB} from '@/protocols';
import {withClockTexts} from '@/scenariomodel/code/clocks';
import {drugGiven} from '@/scenariomodel/code/doses';
import {drugTimerState} from '@/scenariomodel/code/drugTimer';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {ScenarioCustom} from '@/scenariomodel/types';
import {forScreens} from '@/shell/store';
import {createAppStore} from '@/shell/testing';

type Phone = ReturnType<typeof createAppStore>;

const ANN = 7;
const BEN = 8;
const START = new Date('2024-03-05T10:00:00Z');

let phone: Phone;
/**
 * Collects the routes that the code navigates to. Tests empty it midway to look at later moves
 * alone.
 */
let moves: string[];

// Time is faked before the store exists, so that a clock started at the beginning of a test starts
// exactly at START.
beforeEach(() => {
  jest.useFakeTimers({now: START});
  moves = [];
  phone = createAppStore((route) => moves.push(route));
  phone.dispatch({type: 'SET_USER_ID', payload: ANN});
  open('code-1');
});
// Dialogs are not part of the store and would stay open for the next test. Closing them without a
// handler runs none of their buttons' actions.
afterEach(() => {
  openDialogs().forEach((dialog) => closeDialog(dialog));
  jest.useRealTimers();
});

/**
 * Replaces the whole event. Mode 2 makes it a running code, and SHOW_EPINEPHRINE is set because a
 * due dose opens a screen only if its drug is offered. By default the owner is the phone's user,
 * so the phone leads the code.
 */
function open(localId: string, ownerId = ANN, isChild = false): void {
  const {steps, custom} = getInitialCB(undefined, isChild);
  const event = {...startScenario, patient_scenario_id: localId, typeId: 3, ownerId, steps};
  const flags = {...custom, CB_MODE: 2, SHOW_EPINEPHRINE: true};
  const answers = {1001: {id: 1001, type: 'radioBoolean', answer: isChild}};
  phone.dispatch({type: 'SET_SCENARIO', payload: {...event, answers, custom: flags}});
}

/**
 * Moves the clock and fires the timers on the way. Tests that use jest.setSystemTime instead move
 * the clock without a tick, like a phone that slept or was set anew.
 */
const seconds = (count: number) => jest.advanceTimersByTime(count * 1000);
/**
 * Gives the time that many seconds after START in the stored form, without milliseconds:
 * clock(125) is 2024-03-05T10:02:05Z. Negative counts give times before START.
 */
const clock = (count: number) => new Date(START.getTime() + count * 1000).toISOString().replace('.000', '');
const record = (id: number) => phone.getState().scenario.answers[id];
const flag = (name: keyof ScenarioCustom) => phone.getState().scenario.custom[name];
/** The texts of the clocks, as other phones receive them. */
const told = () => withClockTexts(phone.getState().scenario, present());
/**
 * This text is calculated for the present moment, while a display inside record() is whatever was
 * stored last.
 */
const display = (id: number) => told().answers[id]?.display;
const countdown = () => told().custom.ROSC_COUNTDOWN_DISPLAY;
const pulseless = () => told().custom.TOTAL_TIME_DISPLAY;
/**
 * Undefined until compressions have been stopped for the first time.
 */
const stops = () => record(204)?.answer.map(({time}: {time: string}) => time);
/**
 * Answers the first open dialog. The text must match exactly, including case: the end of a cycle
 * offers "OK", the drug warning "Ok". An unknown text closes the dialog and does nothing else.
 */
const press = (text: string) => {
  const [dialog] = openDialogs();
  if (dialog?.kind !== 'question') throw new Error('Nothing is asked');
  closeDialog(dialog, dialog.buttons.find((button) => button.text === text)?.onPress);
};

test('a cycle runs two minutes; then the team stops, checks and goes on', () => {
  phone.operations.startCycle();
  expect(record(200)).toMatchObject({running: true, dosageCount: 1, display: '2m:00s'});
  // The version is compared after 119 seconds to show that a counting clock leaves the event
  // untouched.
  const {version} = phone.getState().scenario;
  seconds(119);
  expect(display(200)).toBe('0m:01s');
  expect(phone.getState().scenario.version).toBe(version); // nothing was sent
  expect(openDialogs()).toEqual([]);

  // The 120th second ends the cycle. The stored display goes too, since the text of a finished
  // cycle would be out of date.
  seconds(1);
  expect(record(200)).toMatchObject({running: false});
  expect(record(200)).not.toHaveProperty('display');
  expect(openDialogs()).toMatchObject([
    {title: 'Stop Compressions', message: 'Check Pulse \n Change Compressors', dismissable: false},
  ]);
  expect(flag('STOP_COMPRESSIONS')).toBe(true);
  // The stop is recorded when the team confirms, not when the cycle runs out: 120 seconds plus
  // these 5 give clock(125).
  seconds(5);
  expect(stops()).toBeUndefined();
  press('OK');
  expect(stops()).toEqual([clock(125)]);
  expect(moves).toEqual(['MainCompressionCB']);
  expect([flag('STOP_COMPRESSIONS'), flag('SHOW_EPINEPHRINE')]).toEqual([false, false]);

  // The next cycle starts in the same second as the recorded stop and still counts as a new one.
  phone.operations.startCycle();
  expect(record(200)).toMatchObject({running: true, dosageCount: 2, startTime: clock(125)});
});

test('a cycle that is stopped right after its warning leaves the next one a warning of its own', () => {
  phone.operations.startCycle();
  seconds(115);
  phone.operations.updateCustom('TEN_SEC_WARNING_AUDIO_RENDERED', true);
  // The analysis interrupts the cycle at 115 seconds, after its warning was marked as played.
  // Starting the next cycle has to clear that mark, or the warning would stay silent.
  phone.operations.analyzeNow({answer: 1, analyze: clock(115), history: []});
  phone.operations.startCycle();
  expect(flag('TEN_SEC_WARNING_AUDIO_RENDERED')).toBe(false);
});

test('a device that analyses as the cycle ends leads to the rhythm', () => {
  phone.operations.startCycle();
  // An analyze time on the device's answer marks it as analysing. That adds the rhythm to the
  // tasks and changes the screen that "OK" leads to.
  phone.operations.answer({id: 201, type: 'selectDevice'}, {answer: 1, analyze: clock(0)});
  seconds(120);
  expect(openDialogs()).toMatchObject([{message: ' Check Pulse \n Analyze Rhythm \n Change Compressors'}]);
  press('OK');
  expect(moves).toEqual(['RhythmAndShockCB']);
  expect(flag('CHECK_PULSE')).toBe(true);
});

test('"OK" records nothing once the code has ended', () => {
  // The arrest gives the pulseless time a start, so that endCode can end it. That end is what the
  // handler of "OK" checks before it writes.
  phone.operations.beginArrest();
  phone.operations.startCycle();
  seconds(120);
  phone.operations.endCode();
  const before = phone.getState().scenario.answers;
  moves = [];
  press('OK');
  // Identity is compared, not content, so even a rewrite with equal values would fail.
  expect(phone.getState().scenario.answers).toBe(before);
  expect(moves).toEqual([]);
});

test('compressions that are stopped by hand are recorded, once', () => {
  phone.operations.startCycle();
  seconds(30);
  phone.operations.stopCycle();
  // The second call finds no running cycle and adds no further stop.
  phone.operations.stopCycle();
  expect(record(200)).toMatchObject({running: false, display: '1m:30s'});
  expect(stops()).toEqual([clock(30)]);
  seconds(200);
  // By now the two minutes are long over, yet no alert may follow: the last stop is later than the
  // start of the cycle, so the restart check leaves it alone.
  phone.operations.checkCompressionTimerRestart();
  expect(openDialogs()).toEqual([]);
});

// Ownership does not change here. The disabled tab alone has to keep the phone from recording a
// stop or sending a new version.
test('an owner who only looks at a code that goes on elsewhere stops nothing by leaving it', () => {
  phone.operations.startCycle();
  const {version} = phone.getState().scenario;
  phone.operations.setDisableActiveTab(true);
  phone.operations.stopCodeBlue(true);
  expect([stops(), phone.getState().scenario.version]).toEqual([undefined, version]);
});

test('watchers see the same times, are asked nothing and send nothing', () => {
  phone.operations.beginArrest();
  phone.operations.startCycle();
  // From here on the phone merely follows, because the code belongs to somebody else. Its clocks
  // still run: after 75 seconds, 45 of the cycle's 120 are left.
  phone.dispatch({type: 'SET_OWNER_ID', payload: BEN});
  phone.operations.checkTimerRestart();
  const {version} = phone.getState().scenario;
  moves = [];
  seconds(75);
  expect([display(200), pulseless()]).toEqual(['0m:45s', '1m:15s']);
  // This makes 135 seconds, so the cycle is over. The watcher marks it as ended on its own phone,
  // but the alert, the navigation and the upload are kept for the leader.
  seconds(60);
  expect(record(200).running).toBe(false);
  expect([openDialogs(), moves, phone.getState().scenario.version]).toEqual([[], [], version]);
});

test('a code that is opened again shows the present times at once, not those of its last change', () => {
  phone.operations.beginArrest();
  phone.operations.startCycle();
  // The clock jumps 40 seconds without a tick. The texts are right all the same, 120 less 40 being
  // 1m:20s, because they follow from the stored start.
  jest.setSystemTime(START.getTime() + 40_000);
  phone.operations.startCBTimers(true);
  expect([display(200), pulseless()]).toEqual(['1m:20s', '0m:40s']);
});

test('a second in which no clock runs out changes nothing, and draws no screen', () => {
  phone.operations.beginArrest();
  phone.operations.startCycle();
  phone.operations.updateCustom('EPINEPHRINE_LOCKED', false);
  phone.operations.pressDrug(202);
  const before = phone.getState();
  const look = jest.fn();
  forScreens(phone.store).subscribe(look);
  // One second short of the cycle's end, so that no clock runs out. The drug has 180 less 119
  // left, which is 1m:01s.
  seconds(119);
  expect([display(200), display(202), pulseless()]).toEqual(['0m:01s', '1m:01s', '1m:59s']);
  expect(look).not.toHaveBeenCalled();
  // The whole state must be the same object; a write of equal values would wake the subscribed
  // screens.
  expect(phone.getState()).toBe(before);
});

test('after 14 minutes asleep the first second puts everything right', () => {
  phone.operations.beginArrest();
  phone.operations.startCycle();
  seconds(10);
  // No tick falls into the gap between 10 and 850 seconds. The next one arrives at 851, which is
  // 14m:11s, and raises a single alert although several cycles would have fitted in.
  jest.setSystemTime(START.getTime() + 850_000);
  seconds(1);
  expect(pulseless()).toBe('14m:11s');
  expect(record(200).running).toBe(false);
  expect(openDialogs()).toHaveLength(1);
});

test('the clocks of one code write nothing into the next', () => {
  phone.operations.beginArrest();
  phone.operations.startCycle();
  // The watcher belongs to code-1. At its next tick it finds another event in the store and stops
  // itself, hence no timers remain.
  open('code-2');
  const before = phone.getState().scenario;
  seconds(3);
  expect(phone.getState().scenario).toBe(before);
  expect(jest.getTimerCount()).toBe(0);
});

describe('a dose', () => {
  // Unlocks the drug first, since pressing a locked one opens a warning instead of giving a dose.
  const give = (drug: 202 | 203) => {
    phone.operations.updateCustom(drug === 202 ? 'EPINEPHRINE_LOCKED' : 'AMIODARONE_LOCKED', false);
    phone.operations.pressDrug(drug);
  };

  // Device answer 0 leads to the AED screen and answer 1 does not, even while it analyses. Drug
  // 203 leads nowhere, because its flag for being offered is not set. No cycle is started, so the
  // moves come from the dose alone.
  test.each([
    ['the compressions', {}, 202, ['MainCompressionCB']],
    ['the AED that analyses', {201: {answer: 0, analyze: 'now'}}, 202, ['AedCB']],
    [
      'the compressions, while a defibrillator analyses',
      {201: {answer: 1, analyze: 'now'}},
      202,
      ['MainCompressionCB'],
    ],
    ['nothing: the drug is not offered', {}, 203, []],
  ] as const)('that is over leads to %s', (_, answers, drug, expected) => {
    phone.dispatch({type: 'SET_ANSWERS', payload: answers});
    give(drug);
    seconds(180);
    expect(told().answers[drug]).toMatchObject({running: false, dosageCount: 1});
    expect(moves).toEqual(expected);
  });

  // Each row gives another reason not to change the screen. The dose still runs out, which shows
  // that its clock does not depend on being announced.
  test.each([
    ['a pulse check', () => phone.operations.updateCustom('CHECK_PULSE', true)],
    ['a handoff', () => phone.dispatch({type: 'SET_HANDOFF_IN_PROCESS', payload: true})],
    ['the view of the list of events', () => phone.dispatch({type: 'SET_DISABLE_ACTIVE_TAB', payload: true})],
  ])('that is over does not disturb %s', (_, happens) => {
    give(202);
    happens();
    seconds(180);
    expect(told().answers[202]?.running).toBe(false);
    expect(moves).toEqual([]);
  });

  // The dose falls due at 180 seconds, during the handoff, and is put off. What happens next
  // decides: a new owner ends this phone's lead, a withdrawal brings the screen up at a following
  // tick, and a fresh dose makes the old one no longer due.
  test.each([
    ['goes through', () => void phone.operations.setOwnerId(BEN), []],
    ['is withdrawn', () => void phone.operations.setHandoffRequesters([]), ['MainCompressionCB']],
    ['is withdrawn, after the dose was given', () => give(202), []],
  ])('that is over during a handoff waits until that %s', (_, happens, expected) => {
    phone.operations.setSocketOpen(true);
    phone.operations.setSocketUsers([ANN, BEN]);
    phone.operations.setHandoffRequesters([BEN]);
    give(202);
    seconds(178);
    phone.operations.setHandoffInProcess(true);
    seconds(3);
    phone.operations.setHandoffInProcess(false);
    // The handoff is no longer in process but has been accepted, so it still counts as on its way.
    // The three seconds after this must not bring up the dose.
    phone.operations.setHandoffAcceptedFor(BEN);
    seconds(3);
    expect(moves).toEqual([]);
    happens();
    phone.operations.setHandoffRequesters([]);
    seconds(3);
    expect(moves).toEqual(expected);
  });

  // Both calls unlock the drug, so the lock is not what refuses the second press.
  test('pressed twice in a hurry is one dose', () => {
    give(202);
    give(202);
    expect(record(202).history).toHaveLength(1);
  });

  test('amiodarone: 300 mg and 150 mg for an adult, and no more', () => {
    give(203);
    seconds(180);
    give(203);
    seconds(1);
    expect(record(203).history.map(({dosage}: {dosage: string}) => dosage)).toEqual(['300 mg', '150 mg']);
    // One second after the second dose its clock is already off, since no third dose is to come.
    expect(told().answers[203]).toMatchObject({running: false, dosageCount: 2});
    give(203);
    expect(record(203).dosageCount).toBe(2);
  });

  test('a locked drug says why; unlocking gives nothing, and a dose that was running goes on', () => {
    // The drug is locked at first. "Ok" removes the lock and leaves the record undefined; giving
    // the dose takes another press.
    phone.operations.pressDrug(202);
    expect(openDialogs()).toMatchObject([
      {title: 'Warning', message: 'Against AHA Guidelines to give epi prior to second shock'},
    ]);
    press('Ok');
    expect([record(202), flag('EPINEPHRINE_LOCKED')]).toEqual([undefined, false]);

    give(202);
    seconds(60);
    // Locks the drug again during a running dose. Unlocking must neither add a dose nor restart
    // the clock, so 180 less 60 seconds leaves 2m:00s.
    phone.operations.updateCustom('EPINEPHRINE_LOCKED', true);
    phone.operations.pressDrug(202);
    press('Ok');
    expect(record(202).dosageCount).toBe(1);
    expect(display(202)).toBe('2m:00s');
  });
});

test('the clock of an unstable patient, and of one whose pulse is back', () => {
  phone.operations.answerPulse(true);
  seconds(61);
  expect(display(600)).toBe('1m:01s');
  // The pulse was lost at 60 seconds although it is now 61. The given time ends the unstable
  // clock, answers the pulse question and starts the pulseless time, which leaves no gap between
  // them.
  phone.operations.respArrestLostPulse(clock(60));
  expect(record(600)).toMatchObject({running: false, end: clock(60)});
  expect(record(602).history).toMatchObject([{answer: true, time: clock(60)}]);
  expect(record(103).history).toMatchObject([{answer: 'start', time: clock(60)}]);

  phone.operations.startRosc();
  expect(countdown()).toBe('20m:00s');
  seconds(1);
  expect(countdown()).toBe('19m:59s');
  // Together with the second before, this makes the full 1200 seconds of the countdown. Its text
  // turns to dashes, and the flag for the lost-pulse button is cleared.
  seconds(1199);
  expect([countdown(), flag('ROSC_SHOW_LOST_PULSE')]).toEqual(['--:--', false]);
});

// Both clocks began 299 seconds before START, so one tick makes 300. The first counts up to
// 5m:00s; the second counts down from 20 minutes and has 15 left.
test.each([
  ['the time of an unstable patient', 1, 600, () => display(600), '5m:00s'],
  ['the time for taking the code up again', 3, 700, () => countdown(), '15m:00s'],
] as const)('a code that is opened again shows %s', (_, mode, id, shown, text) => {
  const started = {startTime: clock(-299), running: true, history: [{answer: 'start', time: clock(-299)}]};
  phone.operations.setAnswers({103: {history: [{answer: 'end', time: clock(-299)}]}, [id]: started} as never);
  phone.operations.updateCustom('CB_MODE', mode);
  phone.operations.startCBTimers(true);
  seconds(1);
  expect(shown()).toBe(text);
});

test('a code goes on evenly when the phone is set back, and its entries stay in order', () => {
  phone.operations.beginArrest();
  phone.operations.startCycle();
  seconds(30);
  // The phone is set back an hour after 30 seconds. Event time goes on from where it was, so the
  // dose starts at clock(30) and not an hour before the arrest.
  jest.setSystemTime(START.getTime() - 3_600_000);
  phone.operations.updateCustom('EPINEPHRINE_LOCKED', false);
  phone.operations.pressDrug(202);
  seconds(60);
  // Ninety seconds have counted: 30 before the change and 60 after it. The cycle has 30 left, and
  // the dose, given 30 seconds in, has 120.
  expect([pulseless(), display(200), display(202)]).toEqual(['1m:30s', '0m:30s', '2m:00s']);
  phone.operations.endCode(false);
  expect(record(202).startTime).toBe(clock(30));
  expect(record(103).history).toMatchObject([{time: clock(0)}, {time: clock(90)}]);
});

test("a phone whose clock is behind that of a code's clocks counts all the same, and writes no end", () => {
  phone.operations.beginArrest();
  const {scenario} = phone.getState();
  // The event now starts 20 seconds in this phone's future. Subtracting the raw times would give
  // 15 seconds below zero after the first 5; the clock has to show 0m:05s instead.
  jest.setSystemTime(START.getTime() - 20_000);
  phone.operations.resetScenario();
  // With the event gone, time follows the phone's own clock again, so the old event's time does
  // not carry over.
  expect(present()).toEqual(new Date());
  phone.dispatch({type: 'SET_SCENARIO', payload: scenario});
  phone.operations.startTotalTimer();
  seconds(5);
  expect(pulseless()).toBe('0m:05s');
  expect(record(103).history).toHaveLength(1);
  seconds(30);
  expect(pulseless()).toBe('0m:35s');
});

describe('a struck-out dose was not given', () => {
  const AMIODARONE = 203;
  const give = () => {
    phone.operations.setCustom({...phone.getState().scenario.custom, AMIODARONE_LOCKED: false});
    phone.operations.pressDrug(AMIODARONE);
  };
  // Builds the row as the list of entries identifies it, from the drug, the stored number of the
  // dose and its start. The argument is a position counted from 1, and that dose must already
  // exist.
  const rowOf = (number: number) => {
    const {value, startTime} = record(AMIODARONE).history[number - 1];
    return {id: `${AMIODARONE}-${value}`, time: startTime};
  };
  const strikeOut = (number: number) => phone.operations.handleDeleteEntry(rowOf(number));
  const restore = (number: number) => phone.operations.handleRestoreEntry(rowOf(number));
  const doses = () => record(AMIODARONE).history.map(({value, dosage}: any) => `${value}: ${dosage}`);
  // Sums up the drug in one text: its state, the doses that count and, while it runs, the time
  // left. "running 1 3m:00s" means one valid dose that was just given.
  const offered = () => {
    const {scenario} = phone.getState();
    const {dosageCount} = drugGiven(scenario, AMIODARONE);
    const state = drugTimerState(AMIODARONE, scenario, present());
    return [state, dosageCount, ...(state === 'running' ? [display(AMIODARONE)] : [])].join(' ');
  };

  // Offering the drug matters for the checks on moves: a drug that is not offered leads to no
  // screen anyway.
  beforeEach(() => {
    phone.operations.beginArrest();
    phone.operations.startCycle();
    phone.operations.updateCustom('SHOW_AMIODARONE', true);
  });

  test('after a slip is struck out, the real dose can be given at once, counts as the first, and has the next number', () => {
    give();
    seconds(10);
    strikeOut(1);
    expect(offered()).toBe('ready 0');
    seconds(1);
    moves = [];
    // The dose at 11 seconds gets number 2, because numbers are not used twice. Its amount is
    // still 300 mg, since the struck-out dose does not count as the first.
    give();
    expect([offered(), doses()]).toEqual(['running 1 3m:00s', ['1: 300 mg', '2: 300 mg']]);

    seconds(20);
    restore(1); // now the patient has had both doses
    expect(offered()).toBe('allGiven 2');
    strikeOut(2);
    // With the second dose struck out, the first one's start counts again: 31 seconds have passed
    // since then, and 180 less 31 is 149, or 2m:29s.
    expect(offered()).toBe('running 1 2m:29s'); // the clock of the first dose
    seconds(149);
    expect(offered()).toBe('ready 1');
    // One valid dose remains, so this one is the second and gets 150 mg, while its number goes on
    // to 3.
    give();
    expect(doses()).toEqual(['1: 300 mg', '2: 300 mg', '3: 150 mg']);
  });

  test('nobody is led to a drug whose only dose is struck out, and an ended code has no clocks', () => {
    give();
    strikeOut(1);
    moves = [];
    seconds(100);
    // Striking out does not halt the clock. The dose comes back 100 seconds after it was given,
    // with 80 left.
    restore(1);
    expect(offered()).toBe('running 1 1m:20s');
    strikeOut(1);
    seconds(10);
    phone.operations.endCode(false);
    // The dose is restored after the code has ended, when it would have had time left. It must not
    // start counting again.
    restore(1);
    expect([moves, told().answers[AMIODARONE]?.running]).toEqual([[], false]);
  });
});
