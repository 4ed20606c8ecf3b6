/*
 * Runs the store's timed operations against a frozen clock and a mocked phone: time limits of
 * stroke and heart attack events, and sepsis time zero with its reminders. Each test puts a
 * hand-made event into a fresh store through open, calls operations as the logged-in user, and
 * then reads the stored event or the calls that the mocks have recorded. The clock stands at NOW
 * and the recorded calls are cleared before each test, so minutes are exact and counts belong to
 * one test alone.
 */
import {strokeProtocol} from '../../server/protocols/stroke';

import {readTime, utcText} from '@/core/time';
import {ScenarioApi} from '@/core/requests/scenarios';
import * as phone from '@/platform/reminders';
import {Questions} from '@/scenariomodel/keys';
import {eventAt} from '@/scenariomodel/outcomes';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {OutcomeKey, ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

// Jest lifts this call above the imports, so the operations already get these functions when they
// load. They resolve like the real calls but only record their arguments, which reminders() reads.
jest.mock('@/platform/reminders', () => ({
  scheduleReminder: jest.fn(async () => undefined),
  cancelReminder: jest.fn(async () => undefined),
}));

const NOW = new Date('2024-03-05T16:00:00Z');
const ago = (minutes: number) => new Date(NOW.getTime() - minutes * 60_000);

/** When the phone will remind, in minutes from now. */
function reminders(): number[] {
  // The order of calls plays no part: an id that was cancelled once in a test is left out, also if
  // it is scheduled again afterwards.
  const cancelled = jest.mocked(phone.cancelReminder).mock.calls.flat();
  return jest
    .mocked(phone.scheduleReminder)
    .mock.calls.filter(([{id}]) => !cancelled.includes(id))
    .map(([, at]) => (new Date(at).getTime() - NOW.getTime()) / 60_000);
}

/**
 * The logged-in user is number 7, so the default ownerId makes them the owner, and 8 makes them
 * somebody who only watches.
 */
function open(typeId: number, answers: ScenarioAnswers, {ownerId = 7, questions = [] as object[]} = {}) {
  const app = createAppStore();
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  const event = {
    ...startScenario,
    ...{patient_scenario_id: 'local', serverId: 42, status: 'active', typeId, ownerId},
    ...{answers, steps: [{questions}] as never},
  };
  app.dispatch({type: 'SET_SCENARIO', payload: event});
  // Read anew at each call, because an operation may put another object into the store.
  return {...app, event: () => app.getState().scenario};
}

beforeEach(() => {
  jest.useFakeTimers({now: NOW});
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

const lastNormal = (minutes: number) => ({
  [Questions.STROKE_LAST_NORMAL]: {answer: true, SelectionText: ago(minutes).toISOString()},
});

const yes = (minutes: number, answeredAgo: number) => ({
  ...{answer: true, SelectionText: ago(minutes).toISOString()},
  time: utcText(ago(answeredAgo)),
});
// The later of two moments is recorded. Symptoms of 300 minutes ago began at 11:00, so four and a
// half hours end at 15:30, and the answer of 12:40 was there before. After 480 minutes the limit
// ended at 12:30, but the answer came at 15:50, so that counts. In the last row the second answer,
// of 15:55, decides.
test.each([
  ['in the meantime', 2, {5104: yes(300, 200)}, 'stepOneOutcome', {id: 9, time: '2024-03-05T15:30:01Z'}],
  ['before it was known', 2, {5104: yes(480, 10)}, 'stepOneOutcome', {id: 9, time: '2024-03-05T15:50:00Z'}],
  [
    'before the heart attack was found',
    ...[5, {51040: yes(1080, 10), 53110: {answer: true, time: utcText(ago(5))}, stepThreeOutcome: {id: 50}}],
    ...['stepThreeSecondaryOutcome', {id: 52, time: '2024-03-05T15:55:00Z'}],
  ],
] as [string, number, ScenarioAnswers, OutcomeKey, object][])(
  'a limit that has passed %s is recorded once, with its user, and has the same time on all phones',
  (_, typeId, answers, key, recorded) => {
    const {operations, event} = open(typeId, answers);
    // Worked out from the answers alone, without a user. The user is added where the event is
    // concluded or ticked.
    expect(eventAt(event(), NOW).answers[key]).toEqual(recorded);
    const joined = operations.concluded({
      ...event(),
      steps: typeId === 2 ? strokeProtocol.steps : [],
    });
    const withUser = {...recorded, user: {id: 7, email: '', name: 'Ann Lee', title: 'RN'}};
    expect(joined.answers[key]).toEqual(withUser);
    const tick = () => operations[typeId === 2 ? 'tick' : 'heartAttackTick']();
    tick();
    const stored = event();
    expect(stored.answers[key]).toEqual(withUser);
    tick();
    // Compares identity: a second tick must not even put an equal copy into the store.
    expect(event()).toBe(stored);
  },
);

// Both limits are over by one minute, 271 against 270 and 721 against 720, so the owner's tick
// would have something to record.
test.each([
  ['a stroke', 2, lastNormal(271), 'tick'],
  [
    'a heart attack',
    5,
    {51040: {answer: true, SelectionText: ago(721).toISOString()}, stepThreeOutcome: {id: 50}},
    'heartAttackTick',
  ],
] as const)('who watches %s changes nothing of it', (_, typeId, answers, tick) => {
  const {operations, event} = open(typeId, answers, {ownerId: 8});
  const before = event();
  operations[tick]();
  expect(event()).toBe(before);
});

describe('time zero', () => {
  const questions = [{id: Questions.SEPSIS_TIME_ZERO, type: 'boolTimer', name: 'TimeZeroTimer', text: ''}];
  const severe = {stepThreeOutcome: {id: 7, time: ago(0).toISOString()}};
  const openSepsis = () => {
    const tellTeam = jest.spyOn(ScenarioApi, 'silentNotifyAllScenarioUsers');
    const app = open(6, severe, {questions});
    const stored = () => readTime(app.event().answers[Questions.SEPSIS_TIME_ZERO]?.answer);
    return {...app, stored, tellTeam};
  };

  test('clock and reminders follow the answer', () => {
    const {operations, getState, stored, tellTeam} = openSepsis();
    operations.setTimeZero(ago(60), {byHand: false});
    operations.sepsisTick();
    expect([stored(), getState().sepsisTimer.TimeSinceSeptic]).toEqual([ago(60), '1h : 0m']);
    // The reminders come 150 and 330 minutes after time zero; 60 of these have passed, which
    // leaves 90 and 270.
    expect(reminders()).toEqual([90, 270]);
    expect(tellTeam).toHaveBeenCalledTimes(1);

    // The same time again must neither plan reminders twice nor tell the team a second time.
    operations.setTimeZero(ago(60), {byHand: false});
    expect(reminders()).toEqual([90, 270]);
    expect(tellTeam).toHaveBeenCalledTimes(1);

    operations.setTimeZero(null, {byHand: false});
    expect([stored(), getState().sepsisTimer.TimeSinceSeptic]).toEqual([null, '-- : --']);
    expect(reminders()).toEqual([]);
  });

  test('a time chosen by hand stays until it is cleared by hand', () => {
    const {operations, stored} = openSepsis();
    operations.setTimeZero(ago(30), {byHand: true});
    operations.setTimeZero(ago(60), {byHand: false});
    // Without byHand neither another time nor null may touch a time that was chosen by hand; only
    // a null by hand lifts this.
    operations.setTimeZero(null, {byHand: false});
    expect(stored()).toEqual(ago(30));
    operations.setTimeZero(null, {byHand: true});
    operations.setTimeZero(ago(60), {byHand: false});
    expect(stored()).toEqual(ago(60));
    expect(reminders()).toEqual([90, 270]);
  });

  test('a watcher’s reminders follow the owner’s answers, and nobody is told', async () => {
    const tellTeam = jest.spyOn(ScenarioApi, 'silentNotifyAllScenarioUsers');
    const answers = (minutes: number) => ({
      ...severe,
      [Questions.SEPSIS_TIME_ZERO]: {answer: ago(minutes).toISOString()},
    });
    const {operations, getState} = open(1, answers(60), {ownerId: 8});
    operations.setScenarioNotifications();
    const refresh = async (minutes: number) => {
      const data = {patient_scenario_id: 42, owner_id: 8, scenario: {answers: answers(minutes), custom: {}}};
      const promise = Promise.resolve({ok: true, data});
      jest.spyOn(ScenarioApi, 'getScenario').mockReturnValue({promise} as never);
      await operations.updateScenarioAnswers();
    };
    // Counted before the refresh: an unchanged time zero must schedule nothing more, while 90
    // minutes instead of 60 moves both reminders half an hour forward.
    const planned = jest.mocked(phone.scheduleReminder).mock.calls.length;
    await refresh(60);
    expect(phone.scheduleReminder).toHaveBeenCalledTimes(planned);
    await refresh(90);
    expect(reminders()).toEqual([60, 240]);
    expect(getState().sepsisTimer.TimeZero).toBe(ago(90).getTime());
    expect(tellTeam).not.toHaveBeenCalled();
  });
});
