/*
 * These tests drive the store's live operations as a phone would and check what it sends, holds
 * and takes for the time. Messages from others go in as JSON text through `messageHandler`, and
 * what goes out is read back from the mocked `sockSend`. Answers from the server come from spies
 * on `ScenarioApi`. Time is faked, so the repeats, the waits and the differences between clocks
 * can be given exactly. Each `phone()` has its own store, but module variables such as `askingFor`
 * are shared by the tests.
 */
import {finishNow} from '@/core/afterFrame';
import {SocketClient} from '@/core/socket';
import {ScenarioApi} from '@/core/requests/scenarios';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';

import {present} from '@/core/present';

// Jest lifts this call above the imports, so the operations already get the mocked client when
// they load.
jest.mock('@/core/socket', () => ({
  SocketClient: {
    // Plain functions rather than `jest.fn`, so that clearing and restoring the mocks around each
    // test can't change their answer.
    isOpen: () => true,
    isAuthorized: () => true,
    startTimer: jest.fn(),
    sockConnect: jest.fn(),
    sockClose: jest.fn(),
    sockSend: jest.fn(),
    sockDiscard: jest.fn(),
    sockRenew: jest.fn(),
  },
}));
jest.mock('@/core/serverAnswers', () => ({serverAnswers: async () => true}));

const ME = 7;
const OWNER = 8;
const NEW_OWNER = 9;

/** Follows the running code 42, unless told otherwise. */
function phone(scenario: object = {}) {
  const app = createAppStore();
  app.operations.setUserId(ME);
  app.operations.setUserLoggedIn(true);
  app.operations.setFeatureAdminData(['RealTimeDocument', 'Handoff']);
  // The event has two ids: `local` is the one `checkOwner` compares and asks with, while 42 is the
  // server's, which the messages carry as `patient_scenario_id`.
  const code = {...startScenario, patient_scenario_id: 'local', serverId: 42, typeId: 3, ownerId: OWNER};
  // The overrides are spread last, so a test can replace the ids, the owner and even the status.
  app.dispatch({type: 'SET_SCENARIO', payload: {...code, status: 'active', ...scenario}});
  return app;
}

/**
 * Holds what was sent since the test began, in order, because `beforeEach` clears the recorded
 * calls.
 */
const sent = () => jest.mocked(SocketClient.sockSend).mock.calls.map(([text]) => JSON.parse(text));

/** The server's answers to the question for the owner, in turn; the last one stays. */
function owners(...ids: number[]) {
  // The answer is made anew for each question: `owners(8, 8, 9)` gives 8, 8, 9 and then 9 for
  // ever, since the last id is not shifted out.
  const answer = () => ({
    promise: Promise.resolve({ok: true, data: {owner_id: ids.length > 1 ? ids.shift() : ids[0]}}),
  });
  return jest.spyOn(ScenarioApi, 'getOwnerId').mockImplementation(answer as never);
}

/**
 * It never settles, so a refresh counts as begun but brings nothing into the state.
 */
const unanswered = {promise: new Promise(() => undefined)} as never;

beforeEach(() => {
  // This fakes `Date` as well as the timers. The time stands still until a test moves it.
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('who leaves a code withdraws the request for it', () => {
  const {operations, getState} = phone();
  operations.requestHandoff();
  operations.socketUnsubscribe();
  // The order matters here: the withdrawal goes to the owner who was asked, and before the phone
  // unsubscribes.
  expect(sent().map(({type, to}) => [type, to])).toEqual([
    ['REQUEST_HANDOFF', OWNER],
    ['CANCEL_HANDOFF', OWNER],
    ['UNSUBSCRIBE', undefined],
  ]);
  expect(getState().socket.handoffInitiated).toBe(false);
});

test('a code has one clock: that of the phone on which it began', () => {
  const {operations, getState} = phone();
  // The seconds by which the event's time is ahead of the phone's own clock; 0 means that the
  // phone goes by itself.
  const ahead = () => (present().getTime() - Date.now()) / 1000;
  // These are finite numbers, so they pass the check in `readEvent` and have to be refused later.
  // The last is about 32 years back.
  const nonsense = [-1e300, 1e300, -1e9];
  // From -90.2 on: the offset becomes -90, -140 reads as a late message and changes nothing, -80
  // is nearer and is taken, 1.2 gives 0, -30 is late again, and 75 is taken.
  const seen = [...nonsense, -90.2, -140, -80, 1.2, -30, 75].map((seconds) => {
    // The time has to stand under the id given in `from`, or `readEvent` finds none.
    const data = JSON.stringify({answers: {}, custom: {}, sentAt: {[OWNER]: Date.now() + 1000 * seconds}});
    const update = {type: 'EVENT_UPDATE', from: OWNER, patient_scenario_id: 42, data};
    operations.messageHandler({data: JSON.stringify(update)});
    return ahead();
  });
  // a message can only be late; then the clock was set right; then the leader's was set wrong
  expect(seen).toEqual([0, 0, 0, -90, -90, -80, 0, 0, 75]);
  // The offset belongs to the event and not to its leader: it outlasts a handoff and ends when
  // another event is loaded.
  operations.completeHandoff(getState().scenario);
  expect(ahead()).toBe(75);
  operations.loadScenario({...getState().scenario, patient_scenario_id: 'next'});
  expect(ahead()).toBe(0);
  // Were this noted by the event's time, it could lie 75 seconds in the future.
  expect(Date.parse(getState().app.eventSeenAt)).toBeLessThanOrEqual(Date.now());
});

test('a phone whose time is set back while it watches goes by the leader once, not twice', () => {
  const {operations} = phone({patient_scenario_id: 'set back'});
  const before = present().getTime();
  jest.setSystemTime(before - 240_000);
  const data = JSON.stringify({answers: {}, custom: {}, sentAt: {[OWNER]: before}});
  const update = {type: 'EVENT_UPDATE', from: OWNER, patient_scenario_id: 42, data};
  operations.messageHandler({data: JSON.stringify(update)});
  // Adding the 240 seconds twice would give `before + 240_000`.
  expect(present().getTime()).toBe(before);
});

test('an older version that leads passes on no old time', () => {
  phone({ownerId: ME}).operations.acceptHandoff(NEW_OWNER);
  // The acceptance holds its time under 7. When 9 sends the same text on, `readEvent` looks under
  // 9 and finds no time, so the clock isn't set back by 15 minutes.
  const {data} = sent().at(-1);
  jest.advanceTimersByTime(900_000); // the new owner's phone has kept what it doesn't know, and sends it on
  const {operations} = phone({patient_scenario_id: 'watched', ownerId: NEW_OWNER});
  const update = {type: 'EVENT_UPDATE', from: NEW_OWNER, patient_scenario_id: 42, data};
  operations.messageHandler({data: JSON.stringify(update)});
  expect(present().getTime()).toBe(Date.now());
});

// Each pair holds the seconds by which the sent time is ahead and the second at which the message
// arrives. A lag that shrinks from 14 to 9 was delay; one that stays, at 14 and then 15, is the
// leader's clock. A lag of 240 is believed at the first message.
test.each([
  ['one that is late', [[-14, 0]], 0],
  [
    'two that were held up together',
    [
      [-14, 0],
      [-9, 5],
    ],
    0,
  ],
  [
    'two from the clock of a leader that is 14 s behind',
    [
      [-14, 0],
      [-15, 5],
    ],
    -15,
  ],
  ['one from a clock that is minutes behind', [[-240, 0]], -240],
])('the first live messages: %s', (_, messages, expected) => {
  const {operations} = phone();
  const start = Date.now();
  for (const [ahead, after] of messages as [number, number][]) {
    // This moves the date without running any timers.
    jest.setSystemTime(start + after * 1000);
    const data = JSON.stringify({answers: {}, custom: {}, sentAt: {[OWNER]: Date.now() + 1000 * ahead}});
    const update = {type: 'EVENT_UPDATE', from: OWNER, patient_scenario_id: 42, data};
    operations.messageHandler({data: JSON.stringify(update)});
  }
  expect((present().getTime() - Date.now()) / 1000).toBe(expected);
});

test('an acceptance that took long sets no clock back', () => {
  const {operations, getState} = phone();
  operations.requestHandoff();
  const accept = (sentAt: number) => {
    const data = JSON.stringify({...getState().scenario, sentAt: {[OWNER]: sentAt}});
    const message = {type: 'ACCEPT_HANDOFF', from: OWNER, to: ME, patient_scenario_id: 42, data};
    operations.messageHandler({data: JSON.stringify(message)});
    return (present().getTime() - Date.now()) / 1000;
  };
  // The two calls run in order: neither the acceptance that is 20 seconds old nor the fresh one
  // after it may move the clock.
  expect([accept(Date.now() - 20_000), accept(Date.now())]).toEqual([0, 0]);
});

test('a request is repeated until it is answered', () => {
  const {operations} = phone();
  const requests = () => sent().filter(({type}) => type === 'REQUEST_HANDOFF').length;
  operations.requestHandoff();
  jest.advanceTimersByTime(20_000);
  // The first request and two repeats. After the rejection the count has to stay at 3 for as long
  // again.
  expect(requests()).toBe(3);
  const message = {type: 'REJECT_HANDOFF', from: OWNER, to: ME, patient_scenario_id: 42};
  operations.messageHandler({data: JSON.stringify(message)});
  jest.advanceTimersByTime(20_000);
  expect(requests()).toBe(3);
});

test('who gave a code away and asks for it again hears when the request is cancelled', () => {
  const {operations, getState} = phone();
  // Set by hand, as if a handoff had gone before; `requestHandoff` has to clear it.
  operations.setIsPriorOwner(true);
  operations.requestHandoff();
  expect(getState().socket.isPriorOwner).toBe(false);
});

test.each([
  ['gets the last entries from the phone that has accepted', true, NEW_OWNER, 2],
  ['is one for another phone of the same user, or after a restart, once the server says so', false, ME, 0],
])('the new owner %s', (_, accepts, owner, acceptances) => {
  const {operations, getState} = phone({ownerId: ME});
  const say = (type: string) =>
    operations.messageHandler({
      data: JSON.stringify({type, from: NEW_OWNER, to: ME, patient_scenario_id: 42}),
    });
  say('REQUEST_HANDOFF');
  if (accepts) operations.acceptHandoff(NEW_OWNER);
  // After an acceptance this sends a second one, with the last entries, and changes the owner.
  // Without one it does neither.
  say('HANDOFF_COMPLETE');
  expect(getState().scenario.ownerId).toBe(owner);
  expect(sent().filter(({type}) => type === 'ACCEPT_HANDOFF')).toHaveLength(acceptances);
});

test('whoever joins is shown the code as it is now, by the phone that leads it', () => {
  const {operations} = phone({ownerId: ME, answers: {9001: 'a note'}});
  const joined = (...id_list: number[]) =>
    operations.messageHandler({
      data: JSON.stringify({type: 'EVENT_USERS_CHANGE', patient_scenario_id: 42, id_list}),
    });
  joined(ME, OWNER, NEW_OWNER);
  // The second list only lacks somebody, so both lists together bring one update.
  joined(ME, OWNER);
  finishNow();
  const [{data, ...update}, ...more] = sent();
  expect([update, more]).toEqual([{type: 'EVENT_UPDATE', from: ME, patient_scenario_id: 42}, []]);
  expect(JSON.parse(data).answers).toEqual({9001: 'a note'});

  operations.setDisableActiveTab(true); // only opened to read
  operations.setHasShownLatest(false);
  joined(ME, OWNER, NEW_OWNER);
  finishNow();
  // Still the one update from above, as the calls are not cleared within a test.
  expect(sent()).toHaveLength(1);
});

describe('somebody new sends updates', () => {
  test('they count as soon as the server has heard of the new owner too', async () => {
    const asked = owners(OWNER, OWNER, NEW_OWNER);
    const {operations, getState} = phone();
    const refresh = jest.spyOn(ScenarioApi, 'getScenario').mockReturnValue(unanswered);
    void operations.checkOwner();
    // The second call finds `askingFor` set, so it only fills up `questionsLeft` and leaves the
    // asking to the first.
    void operations.checkOwner();
    // The async form lets promises settle between timers; otherwise the loop would never reach its
    // next wait.
    await jest.advanceTimersByTimeAsync(1000);
    expect(asked).toHaveBeenCalledTimes(1);
    expect(getState().scenario.ownerId).toBe(OWNER);
    // The questions go out at 0, 2 and 4 seconds, and the third answer names 9.
    await jest.advanceTimersByTimeAsync(4000);
    expect(getState().scenario.ownerId).toBe(NEW_OWNER);
    expect(refresh).toHaveBeenCalledTimes(1);
  });

  test('each of their updates gives the server more time', async () => {
    const asked = owners(OWNER, OWNER, OWNER, OWNER, OWNER, NEW_OWNER);
    const {operations, getState} = phone();
    jest.spyOn(ScenarioApi, 'getScenario').mockReturnValue(unanswered);
    void operations.checkOwner();
    await jest.advanceTimersByTimeAsync(9000);
    expect(asked).toHaveBeenCalledTimes(5);
    // Five questions went out by second 8, and the loop waits until second 10 before it looks
    // again. This call gives it five more in time, so the sixth is asked then.
    void operations.checkOwner();
    await jest.advanceTimersByTimeAsync(2000);
    expect(getState().scenario.ownerId).toBe(NEW_OWNER);
  });

  test('the server is not asked for ever, nor for an event that was left', async () => {
    const asked = owners(OWNER);
    const {operations, dispatch} = phone();
    void operations.checkOwner();
    await jest.advanceTimersByTimeAsync(60_000);
    expect(asked).toHaveBeenCalledTimes(5);
    // The first round has ended and cleared `askingFor`, so this asks at once, before the id
    // changes. After the wait the event is no longer the open one, and the count stays at 6.
    void operations.checkOwner();
    dispatch({type: 'SET_LOCAL_ID', payload: 'another'});
    await jest.advanceTimersByTimeAsync(60_000);
    expect(asked).toHaveBeenCalledTimes(6);
  });

  test('a question of the user before does not stop the next one', () => {
    const asked = jest
      .spyOn(ScenarioApi, 'getOwnerId')
      .mockReturnValue({promise: new Promise(() => undefined)} as never);
    const {operations} = phone();
    void operations.checkOwner();
    // The first question never ends and would hold `askingFor`; the sign-in of another user has to
    // let go of it.
    void operations.updateListsAtSignIn({isOtherUser: true});
    void operations.checkOwner();
    expect(asked).toHaveBeenCalledTimes(2);
  });
});

test.each([
  ['its owner sends what this phone has', {ownerId: ME}, ['updateServer']],
  ['a follower asks for what was missed', {ownerId: OWNER}, ['updateScenarioAnswers']],
  ['nobody sends an event without an owner', {ownerId: 0}, ['updateScenarioAnswers']],
])('when the connection is lost, %s', (_what, scenario, expected) => {
  const {operations} = phone(scenario);
  const called: string[] = [];
  // The spies note the names in order and keep the real work from running.
  for (const name of ['updateServer', 'updateScenarioAnswers'] as const)
    jest.spyOn(operations, name).mockImplementation(() => void called.push(name));
  operations.startHandoffSocket();
  // The mocked client never connects, so the test takes the handlers, the third argument, and
  // calls them itself.
  const handlers = jest.mocked(SocketClient.sockConnect).mock.calls[0]![2];
  handlers.onAuthorized?.();
  handlers.onClose?.({});
  expect(called).toEqual(expected);
});

test("an update replaces the event, but not this phone's ids and protocol", () => {
  const {operations, getState} = phone({custom: {CHECK_PULSE: true}});
  // A record arrives without steps, so those found at the end can only be the phone's own.
  const {steps: _steps, ...record} = startScenario;
  operations.followOwner({
    ...record,
    patient_scenario_id: 'theirs',
    answers: {1001: {answer: true}},
    custom: {CB_MODE: 2},
  });
  const {scenario} = getState();
  expect(scenario).toMatchObject({patient_scenario_id: 'local', serverId: 42, ownerId: OWNER, typeId: 3});
  expect(scenario.custom.CB_MODE).toBe(2);
  expect(scenario.custom.CHECK_PULSE).not.toBe(true); // the owner has cleared it
  expect(scenario.steps.length).toBeGreaterThan(0);
});
