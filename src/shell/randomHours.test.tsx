/**
 * Random codes on a phone that sleeps and restarts, and whose clock the network sets back. The test counts the seconds by
 * itself: every clock must show them, and the end of a cycle and each prompt must come when it is due, once. If a code
 * fails, the shortest one that still does is printed. More codes: `SEED=100 CODES=300 npx jest randomHours`.
 */
import {array, assert, asyncProperty, constantFrom, tuple} from 'fast-check';
import {act} from 'react';
import {Provider} from 'react-redux';

import {finishNow} from '@/core/afterFrame';
import {present} from '@/core/present';
import {storeClear, storeGet, storeSet} from '@/core/storage';
import {CareTypeIds, StorageKeys} from '@/core/storageKeys';
import {navigate} from '@/core/runtime';
import {CodeBlueAudioPlayer} from '@/frame/CodeBlueAudioPlayer';
import {cancelDialogs, closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import type {SoundOptions} from '@/platform/sound';
import {
  careCountdownText,
  drugSecondsLeft,
  pulselessText,
  timerSecondsLeft,
} from '@/scenariomodel/code/clocks';
import {lastEntry} from '@/scenariomodel/code/leading';
import {Questions} from '@/scenariomodel/keys';
import {durationText} from '@/scenariomodel/utils';
import {show} from '@/ui/testPage';

import {handleAppStateChange} from './background';
import {StartupLoadTable} from './boot/startupTable';
import type {RouteKey} from './routes';
import {createAppStore} from './testing';

const SEED = Number(process.env.SEED ?? 1);
const CODES = Number(process.env.CODES ?? 15);

const {COMPRESSIONS, EPINEPHRINE, RHYTHM} = Questions;
const [DEFIBRILLATOR, PEA, RESUSCITATED] = [1, 3, 0];

/** How long each clock runs, in seconds. */
const LASTS = {cycle: 120, dose: 180, care: 1200, pulseless: Infinity};
type Clock = keyof typeof LASTS;

/**
 * Each name must be a key of the presses in playCode, which looks the action up by it.
 */
const PRESSES = [
  ...['Start Compressions', 'Analyze Now', 'Epinephrine', 'OK', 'Pulse is back', 'Lost Pulse'],
  ...['Interventions', 'Document', 'Back', 'the phone sleeps', 'the clock is set back', 'the app restarts'],
  'the phone is left in a pocket',
] as const;
/**
 * Waits after a press. 130 seconds pass a whole cycle of 120, and 1 second lets presses follow
 * each other closely.
 */
const SECONDS = [1, 5, 30, 70, 130];

/** Told when a prompt begins, and when it has come to its end. */
const mockHeard = {begins: (_prompt: string) => {}, ends: (_prompt: string) => {}};
// Each sound stands for its own name, so the file given to playSound is a text such as 'PrepEpi',
// which mayBegin and heard use as their key.
jest.mock('@/ui/sounds', () => ({Sounds: new Proxy({}, {get: (_sounds, name) => name})}));
// A sound lasts 3 seconds of the fake time. If it is stopped before, its end is not reported, so
// the prompt doesn't count as heard. Jest moves these mocks above the imports and lets them use
// only outer names that begin with "mock".
jest.mock('@/platform/sound', () => ({
  prepareSound: () => undefined,
  playSound(file: string, {onStart, onEnd}: SoundOptions) {
    const end = setTimeout(() => {
      mockHeard.ends(file);
      onEnd?.();
    }, 3000);
    mockHeard.begins(file);
    onStart?.();
    return {setMuted: () => undefined, stop: () => clearTimeout(end)};
  },
}));

const {KEY_MAP, USER_INFO, ACTIVE_EVENTS, EVENT_RECORD, SET_AUDIO_AVAILABLE} = StorageKeys;
const KEPT: readonly string[] = [KEY_MAP, USER_INFO, ACTIVE_EVENTS, EVENT_RECORD];

/**
 * Builds a store and fills it from storage, as a start of the app does. It serves for the first
 * start and for restarts: what a code keeps over a restart is what these entries hold. They are
 * awaited one by one, in the order of the table.
 */
async function startPhone(open: (route: RouteKey) => void) {
  const phone = createAppStore(open);
  for (const {key, read, present, absent} of StartupLoadTable.filter((entry) => KEPT.includes(entry.key))) {
    const text = await storeGet(key);
    await (text === null ? absent?.() : present(read(text)));
  }
  phone.operations.setConnected(false);
  phone.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  phone.operations.setUserLoggedIn(true);
  return phone;
}

/**
 * Grows with every run, also with those in which fast-check shortens a failing code, so that no
 * two runs share a day.
 */
let codes = 0;

/**
 * Plays the presses, each followed by its seconds, and keeps a second account of the clocks beside
 * the app. Both are compared after every second. A difference is thrown as an error, which
 * fast-check takes as a failure.
 */
async function playCode(steps: readonly (readonly [press: string, seconds: number])[]): Promise<void> {
  show(null); // a code that has failed may have left something
  cancelDialogs();
  // each code has a day of its own, or the app could go on with the one before
  jest.useFakeTimers({now: Date.parse('2024-03-10T07:52:10.400Z') + ++codes * 86_400_000});
  /** The seconds that the phone doesn't count by itself: it has slept, or the network has set its clock. */
  let uncounted = 0;
  // This clock has to run on evenly while the date jumps. When the phone sleeps, the date gains
  // 100,000 ms and uncounted gains 100, so the result stays the same. When the date is set back by
  // 250 seconds, uncounted falls by 250, and the result stays the same again.
  jest.spyOn(performance, 'now').mockImplementation(() => Date.now() - uncounted * 1000);
  await storeClear();
  await storeSet(SET_AUDIO_AVAILABLE, 'true');

  let screen: RouteKey = 'PathwayEntry';
  let phone = await startPhone((route) => (screen = route));
  const event = () => phone.getState().scenario;
  const alert = () => openDialogs().find(({title}) => title === 'Stop Compressions') as Question | undefined;

  /** The seconds that have really passed, and when the clocks were started: by these, and by the phone. */
  let now = 0;
  const begun: {[Name in Clock]?: {at: number; noted: number}} = {};
  const begin = (clock: Clock) => (begun[clock] = {at: now, noted: present().getTime()});
  // Gives -1 for a clock that is over or hasn't begun, so 0 or more means that it runs. A cycle
  // begun at second 10 has 10 + 120 - 100 = 30 seconds left at second 100.
  const left = (clock: Clock) => (begun[clock] ? Math.max(-1, begun[clock].at + LASTS[clock] - now) : -1);
  let isAcknowledged = false;
  /** After a restart only the phone's own time tells whether a cycle is over. */
  let isTimeRight = true;

  /** The prompts that were heard in this cycle or since this dose, and for how long others have been due. */
  const heard = new Set<string>();
  // Prompts heard before a restart or a long pause. Each may be heard once more without being
  // wrong, and its next end removes it from here.
  const forgotten = new Set<string>();
  const due = new Map<string, number>();
  const wrong: string[] = [];
  // The times at which a prompt may begin. They are a second wider than those in promptDue, as the
  // app and the test may round differently: the pulse check is due at 10 seconds, but may begin at
  // 11.
  const mayBegin: Record<string, () => boolean> = {
    tenSecondsPulseCheck: () => left('cycle') >= 0 && left('cycle') <= 11,
    StopCompressions: () => left('cycle') <= 1,
    PrepAndGiveEpi: () => !begun.dose,
    PrepEpi: () => left('dose') >= 0 && left('dose') <= 31,
    GiveEpi: () => !!begun.dose && left('dose') <= 1,
  };
  mockHeard.begins = (prompt) => {
    if (!mayBegin[prompt]!()) wrong.push(`${prompt} is heard`);
    if (heard.has(prompt) && !forgotten.has(prompt)) wrong.push(`${prompt} is heard again`);
  };
  mockHeard.ends = (prompt) => {
    heard.add(prompt);
    forgotten.delete(prompt);
  };

  // Needs a running cycle on the compression screen. Elsewhere no epinephrine prompt is expected,
  // and the press does nothing.
  const isEpinephrineOffered = () => {
    const {SHOW_EPINEPHRINE, EPINEPHRINE_LOCKED} = event().custom;
    return screen === 'MainCompressionCB' && left('cycle') >= 0 && SHOW_EPINEPHRINE && !EPINEPHRINE_LOCKED;
  };

  // The order decides which prompt is expected when several could be: the dialog goes first, then
  // the last ten seconds of the cycle, then epinephrine. With 5 seconds left in the cycle, an
  // overdue dose isn't waited for.
  function promptDue(): string | undefined {
    if (alert()) return 'StopCompressions';
    if (left('cycle') >= 0 && left('cycle') <= 10) return 'tenSecondsPulseCheck';
    if (!isEpinephrineOffered()) return undefined;
    if (!begun.dose) return 'PrepAndGiveEpi';
    if (left('dose') < 0) return 'GiveEpi';
    return left('dose') <= 30 ? 'PrepEpi' : undefined;
  }

  // Counts for how many checks in a row the same prompt has been due without being heard to its
  // end. Clearing the map first drops the count of any other prompt, so an interruption starts it
  // anew. The ninth check in a row reports it as missing.
  function checkPrompts(): void {
    const prompt = promptDue();
    const seconds = prompt && !heard.has(prompt) ? (due.get(prompt) ?? 0) + 1 : 0;
    due.clear();
    if (prompt) due.set(prompt, seconds);
    if (seconds > 8) wrong.push(`${prompt} is missing`);
  }

  function checkClocks(): void {
    const time = present();
    const cycleLeft = timerSecondsLeft({interval: LASTS.cycle}, event().answers[COMPRESSIONS], time);
    const clocks: [name: string, shown: string, seconds: number][] = [
      ['cycle', durationText(cycleLeft), left('cycle')],
      begun.care
        ? ['care', careCountdownText(event(), time).replace('--:--', '0m:00s'), left('care')]
        : ['pulseless', pulselessText(event(), time), now - begun.pulseless!.at],
      ...(begun.care
        ? []
        : [
            ['dose', durationText(drugSecondsLeft(event(), EPINEPHRINE, time)), left('dose')] as [
              string,
              string,
              number,
            ],
          ]),
    ];
    // A second more or less is accepted, because the app works with milliseconds and the test with
    // whole seconds.
    for (const [name, text, seconds] of clocks)
      if (![-1, 0, 1].some((more) => text === durationText(seconds + more)))
        wrong.push(`${name} is ${text}, not ${durationText(seconds)}`);
    const isOver = !!begun.cycle && left('cycle') < 0 && !isAcknowledged;
    // Nothing is compared within a second of the end, when either answer may be right. For a cycle
    // begun at second 10, seconds 129 to 131 are left out.
    if (isTimeRight && Math.abs(now - (begun.cycle?.at ?? 0) - LASTS.cycle) > 1 && isOver !== !!alert())
      wrong.push(isOver ? 'nobody is told to stop' : 'somebody is told to stop');
  }

  // Forgets the two prompts of a cycle, so they are expected again. PrepAndGiveEpi isn't reset
  // here or at a dose, because it belongs to the first dose only.
  function startCycle(): void {
    phone.operations.startCycle();
    begin('cycle');
    isAcknowledged = false;
    for (const prompt of ['tenSecondsPulseCheck', 'StopCompressions']) heard.delete(prompt);
  }

  // A press that the present state doesn't allow does nothing, but its seconds still pass. So any
  // random list can be played, and stays playable when fast-check removes parts of it.
  const presses: Record<string, () => unknown> = {
    'Start Compressions'() {
      if (screen === 'MainCompressionCB' && !alert() && !event().answers[COMPRESSIONS]?.running) startCycle();
    },
    'Analyze Now'() {
      if (alert() || !['MainCompressionCB', 'RhythmAndShockCB'].includes(screen)) return;
      const analyze = new Date().toISOString();
      const device = {answer: DEFIBRILLATOR, analyze, history: [{answer: DEFIBRILLATOR, analyze}]};
      if (screen === 'MainCompressionCB') phone.operations.analyzeNow(device);
      // Read after analyzeNow, because event() gives the state of that moment and the new rhythm
      // must follow what is there by then.
      const history = event().answers[RHYTHM]?.history ?? [];
      phone.operations.chooseRhythm({history: [...history, {value: PEA, time: analyze}]});
      startCycle();
    },
    Epinephrine() {
      if (!isEpinephrineOffered() || drugSecondsLeft(event(), EPINEPHRINE, present()) > 0) return;
      phone.operations.pressDrug(EPINEPHRINE);
      begin('dose');
      for (const prompt of ['PrepEpi', 'GiveEpi']) heard.delete(prompt);
    },
    OK() {
      const question = alert();
      if (!question) return;
      closeDialog(question, question.buttons[0]!.onPress);
      isAcknowledged = true;
    },
    'Pulse is back'() {
      // Without the cycle, left('cycle') is -1 and isOver is false, so neither prompts nor a
      // dialog are expected during care.
      if (begun.care || alert()) return;
      phone.operations.endCode();
      phone.operations.chooseOutcome(RESUSCITATED);
      begin('care');
      delete begun.cycle;
    },
    'Lost Pulse'() {
      if (!begun.care) return;
      phone.operations.roscLostPulse();
      delete begun.care;
      begin('pulseless');
    },
    Interventions: () => screen === 'MainCompressionCB' && !alert() && navigate('Interventions'),
    Document: () => screen === 'MainCompressionCB' && !alert() && navigate('DocumentView'),
    Back: () =>
      ['Interventions', 'DocumentView'].includes(screen) && !alert() && navigate('MainCompressionCB'),
    'the phone sleeps'() {
      // Setting the system time runs no timers, as on a phone that sleeps. The date, uncounted and
      // now must all move by the same 100 seconds, or the test's own clocks would drift from the
      // app's.
      handleAppStateChange('background');
      jest.setSystemTime(Date.now() + 100_000);
      uncounted += 100;
      now += 100;
      handleAppStateChange('active');
    },
    async 'the phone is left in a pocket'() {
      if (Date.now() - lastEntry(event()) > 2_000_000) return; // it would be over for good
      handleAppStateChange('background');
      jest.setSystemTime(Date.now() + 960_000);
      uncounted += 960;
      now += 960;
      handleAppStateChange('active');
      phone.operations.setUserLoggedIn(true);
      phone.operations.loginNav();
      await phone.operations.resumeCode();
      heard.forEach((prompt) => forgotten.add(prompt));
    },
    'the clock is set back'() {
      // No time has passed, so now stays as it is. Only the date and its correction change.
      jest.setSystemTime(Date.now() - 250_000);
      uncounted -= 250;
    },
    async 'the app restarts'() {
      // nothing but the notes is left to go by, and the time can't be earlier than the last of them
      const time = Math.max(Date.now(), ...Object.values(begun).map(({noted}) => noted));
      if (time > Date.now() && time < Date.now() + 4000) return; // phones differ by as much
      // Once the app's time differs from the phone's at a restart, this stays false for the rest
      // of the code, and checkClocks no longer compares the dialog.
      isTimeRight &&= present().getTime() === Date.now();
      finishNow();
      await storeGet(KEY_MAP); // after earlier writes
      show(null);
      cancelDialogs();
      phone.operations.resetScenario();
      phone = await startPhone((route) => (screen = route));
      phone.operations.loginNav();
      await phone.operations.resumeCode();
      heard.forEach((prompt) => forgotten.add(prompt));
      // Moves each start to where the notes put it. If a clock began at second 0, 300 seconds
      // passed, and the date was set back by 250, the notes show 50 seconds, so the start becomes
      // 300 - 50 = 250. A cycle that is already over is left alone, or it would run again.
      for (const [name, clock] of Object.entries(begun))
        if (name !== 'cycle' || left('cycle') >= 0) clock.at = now - Math.floor((time - clock.noted) / 1000);
    },
  };

  phone.operations.create({typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID, ownerId: 7});
  phone.operations.chooseAdult();
  phone.operations.beginArrest();
  begin('pulseless');
  let drawn: unknown[] = [];
  for (const [press, seconds] of steps) {
    await act(async () => presses[press]!());
    for (let second = 0; second < seconds; second++) {
      // Checked every second, because a timer may change the screen as well as a press. After a
      // restart the player must be drawn with the new store.
      if (drawn[0] !== phone || drawn[1] !== screen) {
        drawn = [phone, screen];
        show(
          <Provider store={phone.store as never}>
            <CodeBlueAudioPlayer screen={screen} />
          </Provider>,
        );
        await act(async () => undefined);
      }
      // The app's timers run first, then the test counts the same second, and only then are the
      // two compared.
      act(() => void jest.advanceTimersByTime(1000));
      now++;
      checkClocks();
      checkPrompts();
      if (wrong.length) throw new Error(`After ${now} seconds ${wrong.join(', ')}`);
    }
  }
  show(null);
  phone.operations.resetScenario();
}

test('whatever happens to the phone, the clocks of a code are right, and its prompts come once', async () => {
  // With its default size fast-check would mostly try much shorter lists, which seldom reach a
  // second cycle or dose.
  const steps = array(tuple(constantFrom(...PRESSES), constantFrom(...SECONDS)), {
    maxLength: 40,
    size: 'max',
  });
  // With endOnFailure set to true, the first failing list would be reported as it was drawn,
  // without being shortened.
  await assert(asyncProperty(steps, playCode), {seed: SEED, numRuns: CODES, endOnFailure: false});
});
