import {loginNav} from '@/account/user/login';
import {startQuickCode} from '@/account/user/quickLaunch';
import {endCode} from '@/codeblue/flow/operations';
import {resumeCode} from '@/codeblue/flow/resume';
import * as code from '@/codeblue/flow/unattended';
import {
  answerBreathing,
  beginArrest,
  chooseAdult,
  chooseOutcome,
  startCycle,
} from '@/codeblue/presses/operations';
import * as handoff from '@/core/live/handoff';
import {getCurrentScene} from '@/core/navigation';
import {handleOpenNotification} from '@/core/notices/operations';
import {shownNotices} from '@/core/notices/state';
import {followClock} from '@/core/present';
import * as push from '@/core/push/operations';
import {RequestQueue} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, getState, navigate, operations} from '@/core/runtime';
import type {Action} from '@/core/store';
import {SocketClient} from '@/core/socket';
import {askForTime, closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import {timeWithoutPulse} from '@/eventlists/clocks';
import {mayResume, wayBackFromSlip} from '@/scenariomodel/code/leading';
import {sectionsOf} from '@/scenariomodel/document';
import {nameEvents} from '@/scenariomodel/events/lists';
import {updateListsAtSignIn} from '@/scenariomodel/events/sync';
import {transform} from '@/scenariomodel/records';
import {create} from '@/scenariomodel/scenario/lifecycle';
import {getScenario} from '@/scenariomodel/scenario/refresh';
import {keepUnfinished} from '@/scenariomodel/unfinished';

import {handleAppStateChange, watchOverEvents} from './background';
import {LOCK_AFTER_MS, locksOnReturn} from './lock';
import {handleNotification} from './reactions/push';
import {connect} from './start';
import {createAppStore} from './testing';

jest.mock('@/platform/network', () => ({isConnected: async () => true, onConnectionChange: () => () => {}}));

const MINUTE = 60_000;
const ANN = 7;
const BEN = 8;

let set: (type: string, payload: unknown) => void;

beforeEach(() => {
  jest.useFakeTimers({now: new Date('2024-03-05T16:00:00Z')});
  const {store} = createAppStore();
  set = (type, payload) => store.dispatch({type, payload} as Action);
  const navigator = connect(store);
  set('SET_USER_ID', ANN);
  set('SET_USER_LOGGED_IN', true);
  navigator.start('PathwayEntry');
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

/** The server's copy of the open event. */
function onServer(owner_id: number, answers = {}, custom = {}): void {
  const scenario = {typeId: 3, answers, custom};
  const data = {patient_scenario_id: 42, owner_id, status: 'active', scenario};
  const answer = {promise: Promise.resolve({ok: true, data})};
  for (const ask of ['getScenario', 'awaitScenario'] as const)
    jest.spyOn(ScenarioApi, ask).mockReturnValue(answer as never);
}

function awayFor(milliseconds: number, meanwhile?: () => void): void {
  handleAppStateChange('background');
  meanwhile?.();
  jest.setSystemTime(Date.now() + milliseconds);
  handleAppStateChange('active');
}

test.each([
  [undefined, 9e15, false],
  [1000, 1000 + LOCK_AFTER_MS - 1, false],
  [1000, 1000 + LOCK_AFTER_MS, true],
  [1000, 0, false], // the clock was set back
])('left at %s and back at %s: locked is %s', (left, now, locked) => {
  expect(locksOnReturn(left, now)).toBe(locked);
});

test('a long absence signs the user out to the PIN and closes the notifications', () => {
  set('SET_SHOW_NOTICE_TRAY', true);
  set('SET_EVENT_ARCHIVED', [{pending: true}]);
  awayFor(LOCK_AFTER_MS);
  const {app, user, notice} = getState();
  expect(getCurrentScene()).toBe('NewPinLogin');
  expect(user.UserLoggedIn).toBe(false);
  expect(notice.showNoticeTray).toBe(false);
  expect(app).toMatchObject({backgroundTimestamp: undefined, unsavedWarning: true});
});

test('nothing that the user was asked or told stands over the lock; the event waits in the list', async () => {
  const body = 'Bob Ray has added you to a Stroke patient in room 12.';
  const data = {type: 'EVENT_ADD', patient_scenario_id: 42};
  dispatch(handleNotification({title: 'New Stroke Event', body, data}));
  const time = askForTime('Last known well', null);
  const [offer] = openDialogs();
  expect(offer).toMatchObject({message: body});

  awayFor(LOCK_AFTER_MS);
  expect(openDialogs()).toEqual([]);
  expect(await time).toBeNull();
  expect(getState().notice.notifications).toMatchObject([{body, patient_scenario_id: 42}]);
  expect(shownNotices(getState())).toEqual([]); // also for a code that is started there
  set('SET_USER_LOGGED_IN', true);
  expect(shownNotices(getState())).toHaveLength(1);
});

test('an event whose notification was tapped on the way back does not open behind the lock', async () => {
  onServer(BEN);
  handleAppStateChange('background');
  jest.setSystemTime(Date.now() + LOCK_AFTER_MS);
  void dispatch(getScenario(42));
  handleAppStateChange('active');
  await jest.advanceTimersByTimeAsync(0);
  expect(getState().scenario.serverId).toBe(0);
});

test('a reminder that was tapped on the locked phone leads to its event after the sign-in', async () => {
  onServer(ANN);
  awayFor(LOCK_AFTER_MS);
  dispatch(handleOpenNotification('42'));
  await jest.advanceTimersByTimeAsync(0);
  expect(getCurrentScene()).toBe('NewPinLogin');
  set('SET_USER_LOGGED_IN', true);
  dispatch(loginNav());
  await jest.advanceTimersByTimeAsync(0);
  expect(getState().scenario.serverId).toBe(42);
});

test('what the server says of an event once the phone is locked waits for its user', async () => {
  const body = 'Bob Ray has removed you from a Sepsis patient in room 12.';
  let answer = (_event: unknown) => {};
  const promise = new Promise((resolve) => (answer = resolve));
  jest.spyOn(ScenarioApi, 'awaitScenario').mockReturnValue({promise} as never);
  set('SET_TYPE_ID', 1);
  set('SET_LOCAL_ID', RequestQueue.addServerKey(42));
  set('SET_SERVER_ID', 42);
  set('SET_OWNER_ID', ANN);
  navigate('SepsisSteps');
  const data = {type: 'EVENT_DELETE', patient_scenario_id: 42};
  dispatch(handleNotification({title: 'Event Removed', body, data}));

  awayFor(LOCK_AFTER_MS);
  const scenario = {typeId: 1, answers: {}, custom: {}};
  answer({ok: true, data: {patient_scenario_id: 42, owner_id: ANN, status: 'deleted', scenario}});
  await jest.advanceTimersByTimeAsync(0);
  expect(openDialogs()).toEqual([]);

  const signIn = (userId: number) => {
    set('SET_USER_ID', userId);
    set('SET_USER_LOGGED_IN', true);
    return openDialogs().map(({message}) => message);
  };
  expect(signIn(BEN)).toEqual([]);
  set('SET_USER_LOGGED_IN', false);
  expect(signIn(ANN)).toEqual([body]);
  awayFor(LOCK_AFTER_MS);
  expect(openDialogs()).toEqual([]);
  expect(signIn(ANN)).toEqual([body]); // nobody has read it
  const [news] = openDialogs();
  closeDialog(news!, (news as Question).buttons[0]!.onPress);
  awayFor(LOCK_AFTER_MS);
  expect(signIn(ANN)).toEqual([]);
});

test.each([
  ['the password where the server has refused the session, as often as it does so', true, false, 'NewLogin'],
  ['the PIN where the server is out of reach by then', true, true, 'NewPinLogin'],
  ['the PIN where nothing was refused', false, false, 'NewPinLogin'],
])('a locked phone asks for %s', async (_what, wasRefused, isTaken, screen) => {
  operations().setAPIToken('of ann');
  set('SET_TOKEN_EXPIRED', wasRefused);
  jest.spyOn(RequestQueue, 'checkToken').mockResolvedValue(isTaken);
  for (let round = 1; round <= 2; round++) {
    awayFor(LOCK_AFTER_MS);
    await jest.advanceTimersByTimeAsync(0);
    expect(getCurrentScene()).toBe(screen);
    set('SET_USER_LOGGED_IN', true);
    navigate('EventsMain');
  }
});

test.each(['NewLogin', 'SsoLogin'] as const)('opening %s signs the user out', (route) => {
  const closeSocket = jest.spyOn(SocketClient, 'sockClose');
  set('SET_API_TOKEN', 'of ann');
  navigate(route);
  expect(getCurrentScene()).toBe(route);
  expect(getState().user.UserLoggedIn).toBe(false);
  expect(closeSocket).toHaveBeenCalled();
  navigate('EventsMain');
  expect(getCurrentScene()).toBe(route);
});

describe('a code that nobody has signed in for', () => {
  const press = async (text: string) => {
    const [question] = openDialogs() as [Question];
    closeDialog(question, question.buttons.find((button) => button.text === text)!.onPress);
    await jest.advanceTimersByTimeAsync(0);
  };
  const pressRrtCode = () => dispatch(startQuickCode());
  const events = () => getState().events.active.map(({scenario}) => scenario.patient_scenario_id);

  beforeEach(async () => {
    navigate('NewLogin');
    await pressRrtCode();
    expect(getCurrentScene()).toBe('CBPathway');
  });

  test('goes on behind the lock; for an hour RRT CODE asks for it, and names no patient', async () => {
    dispatch(chooseAdult());
    dispatch(beginArrest());
    jest.setSystemTime(Date.now() + 5 * MINUTE);
    dispatch(endCode());
    dispatch(chooseOutcome(0));
    const {scenario: left} = getState();
    for (const wait of [20, 30]) {
      awayFor(wait * MINUTE);
      expect([getCurrentScene(), getState().scenario.patient_scenario_id]).toEqual(['NewLogin', '']);
      navigate('DocumentView');
      expect(getCurrentScene()).toBe('NewLogin');
      await pressRrtCode();
      expect(openDialogs()).toMatchObject([
        {message: expect.stringMatching(/Its last entry was at \d\d:\d\d.$/)},
      ]);
      await press('Continue');
      expect(getCurrentScene()).toBe('RoscCB');
      const {answers, custom, patient_scenario_id} = getState().scenario;
      expect([patient_scenario_id, custom.CB_MODE]).toEqual([left.patient_scenario_id, 3]);
      expect([answers[103], answers[700]]).toEqual([left.answers[103], left.answers[700]]);
    }
    awayFor(61 * MINUTE);
    await pressRrtCode();
    expect(openDialogs()).toEqual([]);
    expect(getCurrentScene()).toBe('CBPathway');
    expect(events()).toEqual([getState().scenario.patient_scenario_id, left.patient_scenario_id]);
  });

  test('waits for the next sign-in, too, which leads to its document', async () => {
    dispatch(chooseAdult());
    dispatch(beginArrest());
    const {patient_scenario_id: left} = getState().scenario;
    awayFor(20 * MINUTE);
    set('SET_USER_ID', BEN);
    set('SET_USER_LOGGED_IN', true);
    void dispatch(updateListsAtSignIn({isOtherUser: true}));
    dispatch(loginNav());
    expect([getCurrentScene(), mayResume(getState())]).toEqual(['DocumentView', true]);
    expect(getState().scenario).toMatchObject({patient_scenario_id: left, ownerId: BEN});
  });

  test('has ended with its last entry for whoever signs in when it can no longer be resumed', async () => {
    dispatch(chooseAdult());
    dispatch(beginArrest());
    jest.setSystemTime(Date.now() + 10 * MINUTE);
    dispatch(startCycle());
    const {patient_scenario_id: left} = getState().scenario;
    awayFor(30 * MINUTE);
    await pressRrtCode();
    await press('New Patient');
    awayFor(24 * 60 * MINUTE);
    signIn(BEN);
    expect(listed()).toEqual([[left, BEN, 4, '10m:00s']]);
    expect(getCurrentScene()).toBe('PathwayEntry');
  });

  test('leaves nothing behind if it was a slip, and the way back is locked as before', async () => {
    for (const leave of [() => navigate(wayBackFromSlip(getState())!), () => awayFor(20 * MINUTE)]) {
      dispatch(chooseAdult());
      leave();
      expect(getCurrentScene()).toBe('NewLogin');
      navigate('DocumentView');
      expect(getCurrentScene()).toBe('NewLogin');
      expect([events(), getState().events.records]).toEqual([[], {}]);
      await pressRrtCode();
    }
    dispatch(chooseAdult());
    dispatch(answerBreathing(0));
    expect(wayBackFromSlip(getState())).toBeUndefined();
  });
});

test.each(['NewPinLogin', 'NewLogin', 'SsoLogin'] as const)(
  'RRT CODE on %s starts a code at once, also while another one runs behind the sign-in',
  async (screen) => {
    const answers = {102: {answer: false, time: new Date().toISOString()}};
    const code = {typeId: 3, ownerId: ANN, status: 'active', initials: 'A B', custom: {CB_MODE: 2}, answers};
    const scenario = {...getState().scenario, ...code, patient_scenario_id: 'local-1'};
    set('SET_EVENT_ACTIVE', [{status: 'active', owner_id: ANN, created_on: '', scenario}]);
    awayFor(20 * MINUTE);
    navigate(screen);
    await dispatch(startQuickCode());
    expect([openDialogs(), getCurrentScene()]).toEqual([[], 'CBPathway']);
    expect(getState().events.active.map((event) => event.scenario.patient_scenario_id)).toContain('local-1');
  },
);

test('an absence before the sign-out locks out nobody who signs in while another app confirms it', () => {
  awayFor(MINUTE);
  set('SET_USER_LOGGED_IN', false);
  jest.setSystemTime(Date.now() + 20 * MINUTE);
  handleAppStateChange('background');
  set('SET_USER_LOGGED_IN', true);
  handleAppStateChange('active');
  expect(getState().user.UserLoggedIn).toBe(true);
});

test('a sign-in that is answered while nobody looks lets in nobody who comes later', () => {
  navigate('NewLogin');
  awayFor(20 * MINUTE, () => {
    set('SET_USER_LOGGED_IN', true);
    navigate('PathwayEntry');
  });
  expect([getState().user.UserLoggedIn, getCurrentScene()]).toEqual([false, 'NewPinLogin']);
});

test('leaving the app withdraws a pending request for a handoff at once', () => {
  const cancel = jest.spyOn(handoff, 'cancelHandoff');
  set('SET_HANDOFF_INITIATED', true);
  handleAppStateChange('inactive');
  expect(cancel).toHaveBeenCalledTimes(1);
});

test.each([
  {who: 'its owner', ownerId: ANN, mode: 1, ends: true},
  {who: 'a follower', ownerId: BEN, mode: 1, ends: false},
  {who: 'the owner of a code that is over', ownerId: ANN, mode: 4, ends: false},
])('a code is ended and announced by the locked phone of $who: $ends', async ({ownerId, mode, ends}) => {
  const announce = jest.spyOn(push, 'notifyAllScenarioUsers').mockImplementation(() => {
    throw new Error('no network');
  });
  const stop = jest.spyOn(code, 'stopCodeBlueWhenTimeout');
  set('SET_TYPE_ID', 3);
  set('SET_LOCAL_ID', 'local-1');
  set('SET_OWNER_ID', ownerId);
  set('SET_CUSTOM', {CB_MODE: mode});
  awayFor(20 * MINUTE);
  await jest.advanceTimersByTimeAsync(0);
  expect(announce.mock.calls).toEqual(
    ends
      ? [['Resuscitation Event Completed', 'Resuscitation event is completed.', 'EVENT_ARCHIVE', 'local-1']]
      : [],
  );
  expect(stop).toHaveBeenCalledTimes(ends ? 1 : 0);
  expect(getCurrentScene()).toBe('NewPinLogin');
});

/** As the sign-in screens do it. */
function signIn(userId: number): void {
  const isOtherUser = userId !== getState().user.UserId;
  set('SET_USER_ID', userId);
  set('SET_USER_LOGGED_IN', true);
  void dispatch(updateListsAtSignIn({isOtherUser}));
  dispatch(loginNav());
}

/** The codes under way, as their cards show them: whose each is, its mode and its time without a pulse. */
const listed = () =>
  getState().events.active.map(({scenario: {patient_scenario_id, ownerId, custom, answers}}) => [
    ...[patient_scenario_id, ownerId, custom.CB_MODE],
    timeWithoutPulse(answers, new Date()),
  ]);

describe('a code whose phone was put away after ten minutes', () => {
  const at = (clock: string) => `2024-03-05T${clock}:00Z`;
  const total = (now: string) => timeWithoutPulse(getState().scenario.answers, new Date(at(now)));

  beforeEach(() => {
    jest.spyOn(push, 'notifyAllScenarioUsers').mockImplementation(() => () => undefined);
    dispatch(create({typeId: 3, ownerId: ANN}));
    dispatch(chooseAdult());
    dispatch(beginArrest());
    jest.setSystemTime(new Date(at('16:09')));
    dispatch(startCycle());
    jest.setSystemTime(new Date(at('16:10')));
  });

  test('has ended at that moment, whenever its leader is back', async () => {
    awayFor(8 * 60 * MINUTE);
    await jest.advanceTimersByTimeAsync(0);
    const {scenario} = getState();
    expect(total('23:00')).toBe('10m:00s');
    expect(JSON.stringify(sectionsOf(scenario))).toContain('"answer":"10m:00s"');
    const rows = transform(3, scenario.steps, scenario.answers, scenario);
    const latest = rows
      .flatMap(({time}) => time ?? [])
      .sort()
      .at(-1);
    expect([latest, JSON.stringify(rows).includes('2024-03-06')]).toEqual([at('16:10'), false]);
    expect(mayResume(getState())).toBe(false);
  });

  test.each([
    ['also', 0],
    ['not', 1],
  ])(
    'has %s ended if the app was closed and a colleague had the phone; %i entries elsewhere',
    async (_has, newer) => {
      const {patient_scenario_id: left, answers} = getState().scenario;
      dispatch(nameEvents([{localID: left, serverID: 42}]));
      const dose = {type: 'dosage', dosageCount: 1, history: [{time: at('23:50'), user: {id: ANN}}]};
      onServer(ANN, {...answers, ...(newer && {202: dose})}, {CB_MODE: 2});
      set('RESET_SCENARIO', undefined);
      set('SET_USER_LOGGED_IN', false);
      signIn(BEN);
      expect(listed()).toEqual([]);
      jest.setSystemTime(new Date('2024-03-06T00:00:00Z'));
      signIn(ANN);
      expect(listed()).toEqual([[left, ANN, 4, '9m:00s']]); // nobody knows when the app was closed
      await jest.advanceTimersByTimeAsync(0);
      expect(listed()).toEqual([[left, ANN, ...(newer ? [2, '8h:00m'] : [4, '9m:00s'])]]);
    },
  );

  test('goes on without a gap if it is resumed within the hour', async () => {
    awayFor(20 * MINUTE);
    await jest.advanceTimersByTimeAsync(0);
    expect(total('16:30')).toBe('10m:00s');
    set('SET_USER_LOGGED_IN', true);
    dispatch(loginNav());
    await dispatch(resumeCode());
    expect([getCurrentScene(), total('16:31')]).toEqual(['MainCompressionCB', '31m:00s']);
  });
});

test('a code that was left in the middle of an entry ends, although it goes by the clock of a fast phone', async () => {
  jest.spyOn(push, 'notifyAllScenarioUsers').mockImplementation(() => () => undefined);
  onServer(ANN, {}, {CB_MODE: 2});
  set('SET_TYPE_ID', 3);
  set('SET_LOCAL_ID', RequestQueue.addServerKey(42));
  set('SET_SERVER_ID', 42);
  set('SET_OWNER_ID', ANN);
  set('SET_CUSTOM', {CB_MODE: 2});
  dispatch(followClock(Date.now() + 5 * MINUTE));
  keepUnfinished('calcium', {value: '1', text: 'Calcium Chloride: 1 mg'});
  awayFor(20 * MINUTE);
  await jest.advanceTimersByTimeAsync(0);
  expect(JSON.stringify(getState().scenario.answers)).toContain('1 mg, not finished');
  expect(getState().scenario.custom.CB_MODE).toBe(4);
});

test('a code that somebody took over while its owner was away goes on', async () => {
  onServer(BEN);
  const announce = jest.spyOn(push, 'notifyAllScenarioUsers');
  set('SET_TYPE_ID', 3);
  set('SET_LOCAL_ID', 'local-1');
  set('SET_SERVER_ID', 42);
  set('SET_OWNER_ID', ANN);
  awayFor(20 * MINUTE);
  await jest.advanceTimersByTimeAsync(0);
  expect(announce).not.toHaveBeenCalled();
  expect(getState().scenario).toMatchObject({ownerId: BEN, custom: {CB_MODE: 0}});
});

test.each([
  ['ends, although a colleague whose clock is fast had entered something before', 0],
  ['goes on where its owner has entered something on another phone since', 1],
  ['goes on also where this phone has heard of that before it was opened again', 1, true],
])('a code that was left %s', async (_what, newDoses, isHeard = false) => {
  const dose = (minute: number) => ({time: `2024-03-05T16:${minute}:00Z`, user: {id: BEN}});
  const answers = (doses: object[]) => ({202: {type: 'dosage', dosageCount: doses.length, history: doses}});
  onServer(ANN, answers([dose(10), dose(12)].slice(0, 1 + newDoses)), {CB_MODE: 2});
  jest.spyOn(push, 'notifyAllScenarioUsers').mockImplementation(() => () => undefined);
  set('SET_TYPE_ID', 3);
  set('SET_LOCAL_ID', RequestQueue.addServerKey(42));
  set('SET_SERVER_ID', 42);
  set('SET_OWNER_ID', ANN);
  set('SET_CUSTOM', {CB_MODE: 2});
  set('SET_ANSWERS', answers([dose(10)]));
  awayFor(20 * MINUTE, () => isHeard && set('SET_ANSWERS', answers([dose(10), dose(12)])));
  await jest.advanceTimersByTimeAsync(0);
  expect(getState().scenario.custom.CB_MODE).toBe(newDoses ? 2 : 4);
});

describe.each([
  ['comes back', () => awayFor(MINUTE), 0],
  ['has used the phone for a minute without any message', watchOverEvents, MINUTE],
])('whoever %s', (_when, begin, wait) =>
  test.each([
    ['watches a running code that somebody has taken over', 3, BEN, 'MainCompressionCB', 'DocumentView'],
    ['goes on with a code that is still theirs', 3, ANN, 'MainCompressionCB', 'MainCompressionCB'],
    ['watches a sepsis that somebody has taken over', 1, BEN, 'SepsisSteps', 'DocumentView'],
    ['stays where the next patient is named by then', 1, BEN, 'PathwayEntry', 'PathwayEntry'],
  ] as const)('%s', async (_what, typeId, owner, screen, next) => {
    onServer(owner, {}, {CB_MODE: 2});
    set('SET_TYPE_ID', typeId);
    set('SET_LOCAL_ID', RequestQueue.addServerKey(42));
    set('SET_SERVER_ID', 42);
    set('SET_OWNER_ID', ANN);
    set('SET_CUSTOM', {CB_MODE: 2});
    navigate(screen);
    begin();
    await jest.advanceTimersByTimeAsync(wait);
    expect(getCurrentScene()).toBe(next);
  }),
);

describe('over the lock', () => {
  beforeEach(() => awayFor(20 * MINUTE));

  test.each(['DocumentView', 'EventsMain', 'LoadingView', 'MainCompressionCB', 'PatientInfo'] as const)(
    '%s does not open',
    (route) => {
      navigate(route);
      expect(getCurrentScene()).toBe('NewPinLogin');
    },
  );

  test('the other ways to sign in open', () => {
    navigate('NewLogin');
    navigate('NewForgotPassword', {lastPage: 'NewLogin'});
    expect(getCurrentScene()).toBe('NewForgotPassword');
  });

  test.each([
    ['SET_USER_LOGGED_IN', 'a sign-in'],
    ['SET_CB_QUICK_LAUNCHED', 'a code started without one'],
  ])('%s: %s opens the app again', (type) => {
    set(type, true);
    navigate('CBPathway');
    expect(getCurrentScene()).toBe('CBPathway');
  });
});

test('a code started before this sign-in does not hold the next lock open', () => {
  set('SET_CB_QUICK_LAUNCHED', true);
  awayFor(20 * MINUTE);
  navigate('DocumentView');
  expect(getCurrentScene()).toBe('NewPinLogin');
  set('SET_CB_QUICK_LAUNCHED', true);
  navigate('CBPathway');
  expect(getCurrentScene()).toBe('CBPathway');
});
