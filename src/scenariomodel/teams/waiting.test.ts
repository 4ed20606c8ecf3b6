/** What may change while an acceptance or a list of people is on its way. */
import {followClock} from '@/core/present';
import {ScenarioApi} from '@/core/requests/scenarios';
import {CodeBlueModes} from '@/scenariomodel/keys';
import {SocketClient} from '@/core/socket';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';

import {isHandoffOnItsWay} from './handoff';

// The store believes in an open, authorized connection, but nothing leaves the test: `sockSend`
// only records its calls, and messages from others come in through `messageHandler`.
jest.mock('@/core/socket', () => ({
  SocketClient: {
    isOpen: () => true,
    isAuthorized: () => true,
    sockSend: jest.fn(),
    sockClose: jest.fn(),
    sockDiscard: jest.fn(),
  },
}));

const ANN = 7;
const BOB = 8;
const CAT = 9;
const QUESTION = {id: 202, name: 'epinephrine', type: 'medTimer', interval: 180};

/** Ann's code, with the next dose due in 3 s. It may have begun on a phone whose clock is ahead. */
function annsPhone(ahead = 0) {
  const app = createAppStore();
  app.operations.setUserId(ANN);
  app.operations.setUserLoggedIn(true);
  // The present of this phone is set to the same shifted time below, so the dose is 177 s old
  // whatever `ahead` is. By the phone's own clock, with 60 s ahead, it would be 117 s old and the
  // handoff would not have to wait.
  const startTime = new Date(Date.now() + ahead - 177_000).toISOString();
  const code = {
    ...startScenario,
    ...{patient_scenario_id: 'code', serverId: 42, typeId: 3, ownerId: ANN, status: 'active'},
    steps: [{questions: []}, {questions: [QUESTION]}],
    answers: {202: {history: [{value: 1, startTime}]}},
  };
  app.dispatch({type: 'SET_SCENARIO', payload: code as never});
  app.dispatch(followClock(Date.now() + ahead));
  app.operations.setSocketOpen(true);
  app.operations.setSocketUsers([ANN, BOB, CAT]);
  // Both colleagues are connected and both have asked, so each of them can be accepted, refused or
  // lost in the cases below.
  app.operations.setHandoffRequesters([BOB, CAT]);
  return app;
}

// The faked clock also drives `Date.now()`, so the age of the dose and the waiting timers move
// together. It has to be in place before a phone is made.
beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

type Phone = ReturnType<typeof annsPhone>;

/**
 * The last value says whether the acceptance still goes out. What happens to Cat's request makes
 * no difference to Bob's; losing Bob, the event or the ownership stops it.
 */
const changes: [string, (phone: Phone) => unknown, boolean][] = [
  ['nothing changes', () => undefined, true],
  ['another colleague is refused', ({operations}) => operations.doRejectHandoff(CAT), true],
  ['the colleague is refused after all', ({operations}) => operations.doRejectHandoff(BOB), false],
  ['the colleague takes the request back', ({operations}) => operations.removeHandoffRequester(BOB), false],
  ['the colleague loses the connection', ({operations}) => operations.setSocketUsers([ANN]), false],
  [
    'another event is opened',
    ({dispatch, getState}) =>
      dispatch({type: 'SET_SCENARIO', payload: {...getState().scenario, patient_scenario_id: 'other'}}),
    false,
  ],
  ['somebody else has taken the code', ({operations}) => operations.setOwnerId(CAT), false],
];

test.each(changes)('an accepted handoff waits for a dose; meanwhile %s', (_, change, isSent) => {
  const phone = annsPhone();
  const accepted = () =>
    jest.mocked(SocketClient.sockSend).mock.calls.filter(([text]) => text.includes('ACCEPT_HANDOFF')).length;
  // The mock may hold calls from before, so only the difference counts.
  const before = accepted();
  phone.operations.doAcceptHandoff(BOB);
  // A dose due in 3 s means a wait of 5 s. The change comes at 4.9 s, just before its end, and the
  // result is read at 5.1 s. Sent or dropped, the handoff is then no longer in process; otherwise
  // the phone would go on waiting.
  jest.advanceTimersByTime(4900);
  expect([accepted() - before, phone.getState().socket.handoffInProcess]).toEqual([0, true]);
  change(phone);
  jest.advanceTimersByTime(200);
  expect([accepted() - before, phone.getState().socket.handoffInProcess]).toEqual([isSent ? 1 : 0, false]);
});

test('an accepted handoff waits for a dose also in a code that began on a phone whose clock is ahead', () => {
  const phone = annsPhone(60_000);
  phone.operations.doAcceptHandoff(BOB);
  expect(phone.getState().socket.handoffInProcess).toBe(true);
});

test('an accepted handoff waits until the rhythm has been checked', () => {
  const phone = annsPhone();
  const accepted = () => phone.getState().socket.handedOver !== undefined;
  phone.operations.doAcceptHandoff(BOB);
  // The check begins after the handoff was accepted, so the conditions have to be looked at again
  // when the wait for the dose is over, not just at its start.
  phone.operations.updateCustom('CB_MODE', CodeBlueModes.MODE_CB);
  phone.operations.updateCustom('CHECK_PULSE', true);
  // By now the dose is 17 s overdue, and an overdue dose holds nothing up. Only the pulse check
  // can still be the reason to wait.
  jest.advanceTimersByTime(20_000);
  expect(accepted()).toBe(false);
  phone.operations.updateCustom('CHECK_PULSE', false);
  jest.advanceTimersByTime(1000);
  expect(accepted()).toBe(true);
});

/**
 * Messages name the event by the server's id, 42, not by the local id "code".
 */
const fromBob = (type: string) => (phone: Phone) =>
  phone.operations.messageHandler({
    data: JSON.stringify({type, from: BOB, to: ANN, patient_scenario_id: 42}),
  });

test.each<[string, (phone: Phone) => unknown]>([
  ['asks again, not having heard of it', fromBob('REQUEST_HANDOFF')],
  ['takes the request back', fromBob('CANCEL_HANDOFF')],
  ['loses the connection', ({operations}) => operations.setSocketUsers([ANN, CAT])],
])('an accepted colleague answers before anybody else is accepted, or %s', (_, change) => {
  const phone = annsPhone();
  phone.operations.doAcceptHandoff(BOB);
  // The wait is over and the acceptance has been sent, but Bob has not confirmed it. Each of the
  // three changes has to end this state, or nobody else could be accepted.
  jest.advanceTimersByTime(5000);
  expect(isHandoffOnItsWay(phone.getState())).toBe(true);
  change(phone);
  expect(isHandoffOnItsWay(phone.getState())).toBe(false);
});

test('whoever asks again while the acceptance is on its way still takes the code over', () => {
  const phone = annsPhone();
  // No time passes in this test, so the acceptance goes out directly instead of through the wait
  // of `doAcceptHandoff`. Bob's second request must not wipe out that he was accepted: his
  // `HANDOFF_COMPLETE` still makes him the owner.
  phone.operations.acceptHandoff(BOB);
  fromBob('REQUEST_HANDOFF')(phone);
  fromBob('HANDOFF_COMPLETE')(phone);
  expect(phone.getState().scenario.ownerId).toBe(BOB);
});

/** The members of the open event are asked for. The test gives the answer. */
function loading() {
  const phone = annsPhone();
  let succeed!: (result: object) => void;
  let fail!: (result: object) => void;
  // Both ends of the promise are taken out, so a test can change the phone while the request is
  // still open and answer it afterwards.
  const promise = new Promise<object>((resolve, reject) => ([succeed, fail] = [resolve, reject]));
  jest.spyOn(ScenarioApi, 'getScenarioUsers').mockReturnValue({promise} as never);
  phone.operations.loadMembers();
  const settled = async (settle: () => void) => {
    settle();
    // Lets the callbacks of the promise run; read straight after `settle()`, the state would still
    // be that of the wait.
    await jest.advanceTimersByTimeAsync(0);
    const {members, loadingMembers} = phone.getState().teams;
    return [members.map(({user_name}) => user_name), loadingMembers];
  };
  const answer = {ok: true, data: [{user_name: 'bob'}, {}, {user_name: 'Cat'}]};
  return {...phone, succeeds: () => settled(() => succeed(answer)), fails: () => settled(() => fail({}))};
}

test('members come in the order of their names, and a failure ends the wait', async () => {
  // Who has no name comes first, and "Cat" stands before "bob" because capitals come before small
  // letters.
  expect(await loading().succeeds()).toEqual([[undefined, 'Cat', 'bob'], false]);
  expect(await loading().fails()).toEqual([[], false]);
});

test('one user’s colleagues never reach the next', async () => {
  const {operations, succeeds, getState} = loading();
  // The user changes while the request is open. The late answer must be dropped, and the wait must
  // end all the same.
  operations.setUserId(CAT);
  expect(await succeeds()).toEqual([[], false]);
  // The second way to lose the list: it is filled for the present user, and signing out empties
  // it.
  operations.setMembersList([{user_id: BOB, email: 'bob@north.example'}]);
  await operations.signOut();
  expect(getState().teams.members).toEqual([]);
});
