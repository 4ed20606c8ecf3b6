/**
 * Random shifts with several patients: start times, outcomes and rooms are entered and corrected, events are ended, taken
 * up again and deleted, clocks change to or from summer time, the app restarts or is reloaded, and its user signs out and
 * in again. The test reckons by itself which
 * reminders the phone must hold, with which text and time. If a shift fails, the shortest one that still does is printed.
 * More shifts: `SEED=100 SHIFTS=200 npx jest randomReminders`.
 * @jest-environment node
 */
import './nodePhone';

import {array, assert, asyncProperty, constantFrom, nat, tuple} from 'fast-check';

import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';

import {StorageKeys} from '@/core/storageKeys';
import {longDateText} from '@/core/time';
import type {OutcomeKey, Scenario} from '@/scenariomodel/types';
import {questionOf} from '@/scenariomodel/utils';

/**
 * `SEED` fixes which shifts fast-check draws, so that a failing run can be played again; `SHIFTS`
 * is the number of runs.
 */
const SEED = Number(process.env.SEED ?? 1);
const SHIFTS = Number(process.env.SHIFTS ?? 8);
const MINUTE = 60_000;
const [SEPSIS, STROKE, HEART_ATTACK] = [6, 2, 5] as const;

/**
 * The first two lie shortly before clock changes in North America: in US Eastern time the clocks
 * go forward 90 minutes after the first start, and back 79.5 minutes after the second. Whether a
 * shift meets the change depends on the time zone that the test runs in.
 */
const EVENINGS = ['2024-03-10T05:30:00Z', '2024-11-03T04:40:30Z', '2024-07-01T20:00:00Z'];
/**
 * Repeating a name makes it likelier: of the 16 entries three are `start time` and one is
 * `restart`.
 */
const PRESSES = [
  ...['new', 'open', 'open', 'start time', 'start time', 'start time', 'outcome', 'outcome', 'outcome'],
  ...['room', 'end', 'take up again', 'delete', 'restart', 'reload', 'sign out'],
];

/** When it is shown, its title and its text. */
type Reminder = readonly [at: number, title: string, text: string];
/**
 * Stands for the phone's own memory of reminders, by id: scheduling an id again replaces the
 * earlier one. It lives outside the app's modules, so a restart leaves it as it was.
 */
const held = new Map<string, Reminder>();
const reminderService = {
  scheduleReminder: async ({id, title, body}: {id: string; title: string; body: string}, at: Date) =>
    void held.set(id, [at.getTime(), title, body]),
  cancelReminder: async (id: string) => void held.delete(id),
  dismissShown: async () => undefined,
};
// Whatever method of the socket is asked for, the proxy gives a function that returns false, so
// the app runs without a connection.
jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const STORAGE = '@react-native-async-storage/async-storage';
/**
 * Taken once and given to each freshly loaded app by `startPhone`. After `resetModules` the app
 * could otherwise get a new, empty storage, and a restart would lose what was stored.
 */
const storage = jest.requireMock(STORAGE);
const {KEY_MAP, USER_INFO, ACTIVE_EVENTS, ARCHIVED_EVENTS, EVENT_RECORD, LOCAL_NOTICE_MAP} = StorageKeys;
const KEPT: readonly string[] = [
  ...[KEY_MAP, USER_INFO, ACTIVE_EVENTS, ARCHIVED_EVENTS, EVENT_RECORD, LOCAL_NOTICE_MAP],
];

/** Loads the app anew: it knows only what it has stored. */
async function startPhone() {
  // The reset must come first, and both `doMock` calls before the `requireActual` calls below:
  // `doMock` is not hoisted and applies to later loads only. The app's modules are then built
  // anew, with nothing left in their variables.
  jest.resetModules();
  jest.doMock(STORAGE, () => storage);
  jest.doMock('@/platform/reminders', () => reminderService);
  const {createAppStore} = jest.requireActual<typeof import('./testing')>('./testing');
  const {StartupLoadTable} = jest.requireActual<typeof import('./boot/startupTable')>('./boot/startupTable');
  const {finishNow} = jest.requireActual<typeof import('@/core/afterFrame')>('@/core/afterFrame');
  const {storeGet, storeKeys} = jest.requireActual<typeof import('@/core/storage')>('@/core/storage');
  const phone = createAppStore();
  // One entry after another, in the order of the table. A stored text goes through `read` to
  // `present`; a key with nothing stored calls `absent`, if the entry has one.
  for (const {key, read, present, absent} of StartupLoadTable.filter((entry) => KEPT.includes(entry.key))) {
    const text = await storeGet(key);
    await (text === null ? absent?.() : present(read(text)));
  }
  // The stored data are loaded before the user is signed in. User 7 is also the `ownerId` that
  // `press` gives to new events.
  phone.operations.setConnected(false);
  phone.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  phone.operations.setUserLoggedIn(true);
  phone.operations.setSepsisMetadata(sepsisProtocol);
  phone.operations.setStrokeMetadata(strokeProtocol);
  await phone.operations.updateListsAtSignIn({});
  // `finishNow` and `storeKeys` must come from the same load of the modules as this store; those
  // of an earlier phone would work on that phone's variables.
  return {...phone, finishNow, storeKeys};
}

/** What an event must be reminded of, by its answers alone. The minutes count from its start. */
function deadlines({
  typeId,
  answers,
  custom,
  initials,
}: Scenario): [minutes: number, title: string, text: string][] {
  const {stepOneOutcome: one, stepTwoOutcome: two, stepThreeOutcome: three, stepFourOutcome: four} = answers;
  const away = (kind: string, what: string) => `${kind} patient is 30 minutes away from ${what}`;
  // No outcome is looked at here: a heart attack keeps its three reminders until it is ended or
  // deleted.
  if (typeId === HEART_ATTACK)
    return [30, 60, 90].map((minutes) => [
      minutes,
      `Heart Attack ${minutes} minute window approaching`,
      initials ? `Heart Attack ${initials}` : 'Heart Attack',
    ]);
  if (typeId === STROKE) {
    // The later of the two outcomes counts, and step one on a tie, because the comparison is
    // strict. With `one` at 20:10 and `four` at 20:05, `one` decides; if just one of them exists,
    // it decides.
    const latest = one && four && one.time! < four.time! ? four : (one ?? four);
    if (!latest || latest.id === 9 || custom.tpaOrdered) return [];
    // Each falls 30 minutes before its window closes: 3 × 60 − 30 = 150 and 4.5 × 60 − 30 = 240.
    return [
      [150, 'Stroke 3 Hour Window Approaching', away('Stroke', '3 hour window')],
      [240, 'Stroke 4.5 Hour Window Approaching', away('Stroke', '4.5 hour window')],
    ];
  }
  // Unlike for a stroke, the highest step that has an outcome counts, whenever it was entered.
  // Outcome 1 in step one allows no reminder, but outcome 7 in step three overrides it.
  const latest = four ?? three ?? two ?? one;
  if (!latest || [1, 2, 5].includes(latest.id)) return [];
  // With outcome 7 in step three and no bundle complete, the hours are 3 and 6, which gives
  // minutes 150 and 330. With outcome 3 in step one alone, just 150 is left, since the six hour
  // bundle needs a step three outcome other than 12.
  const hours = answers.threeHourBundleCompleteOutcome ? [] : [3];
  if (!answers.sixHourBundleCompleteOutcome && three && three.id !== 12) hours.push(6);
  return hours.map((hour) => [
    hour * 60 - 30,
    `Sepsis ${hour} Hour Bundle Approaching`,
    away('Sepsis', `${hour} Hour Bundle`),
  ]);
}

function remindersOf(event: Scenario): Reminder[] {
  const {typeId, answers, status, room} = event;
  // `||` rather than `??`, so that an empty text counts as no start time, as null does.
  const start = answers[2164]?.answer || answers[5104]?.SelectionText || answers[51050]?.selectionText;
  if (status !== 'active' || !start) return [];
  // An empty room makes this an empty text, so that the sentence ends without a room.
  const inRoom = room && ` in room ${room}`;
  const then = typeId === HEART_ATTACK ? 'Select to open event.' : 'Select to view pending interventions.';
  // Times that have already passed are returned too; `toCome` leaves them out of the comparison.
  return deadlines(event).map(([minutes, title, text]) => [
    new Date(start).getTime() + minutes * MINUTE,
    title,
    `${text}${inRoom}. ${then}`,
  ]);
}

/**
 * The pairs are passed on as the arguments of `operations.outcome`. They include ids that silence
 * reminders in `deadlines`, such as 1, 9 and 12.
 */
const OUTCOMES: Record<number, [OutcomeKey, number][]> = {
  [SEPSIS]: [
    ['stepOneOutcome', 1],
    ['stepOneOutcome', 3],
    ['stepThreeOutcome', 7],
    ['stepThreeOutcome', 12],
    ['threeHourBundleCompleteOutcome', 15],
    ['sixHourBundleCompleteOutcome', 16],
  ],
  [STROKE]: [
    ['stepOneOutcome', 8],
    ['stepOneOutcome', 9],
    ['stepFourOutcome', 10],
  ],
  [HEART_ATTACK]: [['stepThreeOutcome', 50]],
};

/** A step's `choice` decides on everything that its press leaves open. */
type Step = readonly [press: string, choice: number, minutes: number];

/** A heart attack that came ten minutes ago: from the first moment there is something to remind of. */
const BEGINNING: Step[] = [
  ['new', 2, 1],
  ['start time', 10, 1],
];

async function playShift(evening: string, steps: readonly Step[]): Promise<void> {
  jest.useFakeTimers({now: new Date(evening)});
  // Both are shared by all shifts, and fast-check plays many shifts in a row while it shortens a
  // failing one. Leftovers would make a shift depend on those before it.
  await storage.clear();
  held.clear();
  let phone = await startPhone();
  // A function, because `phone` is replaced at each restart and its state changes with each press.
  const event = () => phone.getState().scenario;
  // The remainder makes any natural number fit a list of any length. An empty list gives undefined
  // in spite of the `!`, which is why `press` tests `entry` before it opens it.
  const oneOf = <Item>(list: readonly Item[], choice: number) => list[choice % list.length]!;

  // `press` calls these only while the open event is active and has a type.
  const presses: Record<string, (choice: number) => unknown> = {
    'start time'(choice) {
      // Between 0 and 399 minutes ago, so that some deadlines are already past and others still to
      // come. Choice 10, as in `BEGINNING`, means ten minutes ago.
      const time = new Date(Date.now() - (choice % 400) * MINUTE);
      // A choice divisible by 5 clears the time instead, after which no reminder may remain for
      // this event.
      if (event().typeId === SEPSIS)
        return phone.operations.setTimeZero(choice % 5 ? time : null, {byHand: true});
      const question = questionOf(event(), event().typeId === STROKE ? 5104 : 51050)!;
      phone.operations.answer(question, longDateText(time));
      phone.operations.setScenarioNotifications();
    },
    outcome: (choice) => phone.operations.outcome(...oneOf(OUTCOMES[event().typeId]!, choice)),
    room: (choice) =>
      phone.operations.setPatientInfo(event().initials, oneOf(['14', '15', ''], choice), '', event().patient),
    end: () => phone.operations.archiveScenario(false),
    delete: () => phone.operations.deleteScenario(event().patient_scenario_id),
  };

  async function press(name: string, choice: number): Promise<void> {
    const {active, archived} = phone.getState().events;
    const entry = oneOf([...active, ...archived], choice);
    if (name === 'new') {
      const typeId = oneOf([SEPSIS, STROKE, HEART_ATTACK], choice);
      // The type uses the remainder by 3 and the initials the higher bits, so that the two vary
      // separately: choice 2 is a heart attack without initials, choice 5 one with `A B`.
      phone.operations.create({typeId, ownerId: 7, initials: oneOf(['', 'A B'], choice >> 2), room: '12'});
    } else if (name === 'open') {
      if (entry) phone.operations.loadScenario(entry.scenario);
    } else if (name === 'restart' || name === 'reload') {
      // Work that was put off is done and the writes are awaited before the new phone starts,
      // since that one knows only what has reached the storage.
      phone.finishNow();
      await phone.storeKeys(); // after earlier writes
      phone.operations.resetScenario();
      if (name === 'reload') held.clear(); // a browser forgets them
      phone = await startPhone();
    } else if (name === 'sign out') {
      // Signing out must leave the reminders as they are, even if a late call tries to set them
      // again while nobody is signed in.
      const before = toCome(held.values());
      await phone.operations.signOut();
      phone.operations.setScenarioNotifications(); // an answer that comes late
      expect(toCome(held.values())).toEqual(before);
      phone.operations.setUserLoggedIn(true);
      await phone.operations.updateListsAtSignIn({});
    } else if (name === 'take up again') {
      if (event().status === 'complete') phone.operations.reactivateScenario(false);
    } else if (event().status === 'active' && event().typeId) presses[name]!(choice);
    // Runs the timers that are due now and lets waiting promises go on, so that `held` is up to
    // date before it is compared.
    await jest.advanceTimersByTimeAsync(0);
  }

  /** Those that are still to come, in order. */
  const toCome = (reminders: Iterable<Reminder>) =>
    [...reminders]
      .filter(([at]) => at > Date.now())
      .map(([at, ...texts]) => [new Date(at).toISOString(), ...texts].join(', '))
      .sort();

  for (const [name, choice, minutes] of [...BEGINNING, ...steps]) {
    await press(name, choice);
    const {active, archived} = phone.getState().events;
    const events = [...active, ...archived].map(({scenario}) => scenario);
    // Sorted texts are compared, so ids and order do not matter, but a reminder held under two ids
    // would appear twice and fail.
    expect(toCome(held.values())).toEqual(toCome(events.flatMap(remindersOf)));
    // Moves the clock without running timers. The next comparison therefore comes after the next
    // press, at the later time.
    jest.setSystemTime(Date.now() + minutes * MINUTE);
  }
  phone.operations.resetScenario();
  jest.useRealTimers();
}

test('the phone holds the reminders that its events need, and no others', async () => {
  const step = tuple(constantFrom(...PRESSES), nat(), constantFrom(1, 1, 10, 45));
  // `size: 'max'` lets the lists grow up to `maxLength`; by default fast-check would mostly draw
  // much shorter ones.
  const steps = array(step, {maxLength: 60, size: 'max'});
  await assert(asyncProperty(constantFrom(...EVENINGS), steps, playShift), {seed: SEED, numRuns: SHIFTS});
});
