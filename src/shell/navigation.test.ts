/*
 * Checks, against a fresh store and a real navigator for each test, which screen a move ends on
 * and what it leaves behind. Tests call the global navigate, then read the result from the
 * navigator, the store, the analytics records or spies on the modules that a move calls. The store
 * and navigator are shared variables that phone() replaces, so a test that needs another starting
 * state calls it again. The groups cover plain moves, moves during a code, and a code started
 * without a sign-in.
 */
import * as user from '@/account/user/setters';
import * as code from '@/codeblue/flow/operations';
import {keepsCodeRunning} from '@/core/codeTitles';
import {getCurrentScene, getCurrentTitle, getEmrPatientNav} from '@/core/navigation';
import {UserApi} from '@/core/requests/users';
import {getState, navigate} from '@/core/runtime';
import type {Action} from '@/core/store';
import {getPupillaryCollectionData, updateNeurologicalFunctions} from '@/codeblue/interventions/collector';
import {analyticsRecords} from '@/platform/analytics';
import * as answering from '@/scenariomodel/scenario/answering';

import {firstScene} from './firstScene';
import type {Navigator} from './navigator';
import type {RouteKey} from './routes';
import {connect} from './start';
import {createAppStore} from './testing';
import {routeMemory} from './tracking';

let navigator: Navigator;
/**
 * Reads the store variable at call time, so it reaches the phone made last. The cast means that
 * the compiler doesn't check whether a payload fits its type.
 */
const set = (type: string, payload: unknown) => store.dispatch({type, payload} as Action);
let store: ReturnType<typeof createAppStore>['store'];

/** A phone that shows its first screen. */
function phone({signedIn = true, first = 'EventsMain'}: {signedIn?: boolean; first?: RouteKey} = {}): void {
  // The navigator must be connected before it starts, since a move before start is dropped. The
  // first screen is shown without asking the lock, so a signed-out phone can start anywhere, but
  // its later moves are checked.
  ({store} = createAppStore());
  navigator = connect(store);
  set('SET_USER_LOGGED_IN', signedIn);
  navigator.start(first);
}

beforeEach(() => phone());
// Spies sit on modules that all tests share; left in place, the setter that throws would break
// later moves.
afterEach(() => jest.restoreAllMocks());

// The flags are ranked: a first launch wins over a valid token, and a valid token over single
// sign-on. In the first row all three are true, and the welcome screen still comes up.
test.each([
  [{firstLaunch: true, tokenValid: true, ssoLogin: true}, 'NewWelcome'],
  [{firstLaunch: false, tokenValid: true, ssoLogin: true}, 'NewPinLogin'],
  [{firstLaunch: false, tokenValid: false, ssoLogin: true}, 'SsoLogin'],
  [{firstLaunch: false, tokenValid: false, ssoLogin: undefined}, 'NewLogin'],
])('the flags %j call for %s', (flags, scene) => {
  expect(firstScene(flags)).toBe(scene);
});

// Both moves are to screens that the lock allows while nobody is signed in. Being back on the
// sign-in screen doesn't revive the request: it has already been cancelled.
test('a late answer to an earlier sign-in signs nobody in', async () => {
  phone({signedIn: false, first: 'NewLogin'});
  const {promise} = UserApi.login('ann@north.example', 'Secret99', undefined, '1.0', undefined);
  navigate('PrivacyPolicy');
  navigate('NewLogin');
  await expect(promise).rejects.toMatchObject({problem: 'CANCEL_ERROR'});
});

describe('a move', () => {
  test('to another screen makes a new one; the same screen stays and gets its new inputs', () => {
    navigate('TeamUser', {lastPage: 'RoscCB'});
    const {visit} = navigator.current()!;
    navigate('TeamUser', {lastPage: 'AedCB'});
    expect(navigator.current()).toEqual({key: 'TeamUser', inputs: {lastPage: 'AedCB'}, visit});
    navigate('Profile');
    expect(navigator.current()!.visit).toBe(visit + 1);
  });

  // A newly connected navigator has no screen until start is called, so go returns before it runs
  // any rule.
  test('before the app has started goes nowhere', () => {
    navigator = connect(store);
    navigate('EventsMain');
    expect(navigator.current()).toBeUndefined();
    expect(getCurrentScene()).toBe('');
  });

  test('arrives although a step beside it fails', () => {
    jest.spyOn(user, 'setCurrentScenario').mockImplementation(() => {
      throw new Error('broken');
    });
    navigate('SepsisSteps');
    expect([getCurrentScene(), getCurrentTitle()]).toEqual(['SepsisSteps', 'Sepsis']);
  });

  // The second move to PatientInfo has the same screen as origin and target. It must not set
  // lastRoute to PatientInfo, nor add a second entry to navArray or to the analytics records.
  test('is remembered once; a screen opened over itself is not left', () => {
    navigate('SepsisSteps');
    navigate('PatientInfo');
    navigate('PatientInfo');
    expect(getState().app).toMatchObject({
      lastRoute: 'SepsisSteps',
      lastPatientRoute: 'SepsisSteps',
      currentScreen: 'PatientInfo',
      navArray: ['SepsisSteps', 'PatientInfo'],
    });
    expect(analyticsRecords().slice(-2)).toEqual([
      {kind: 'screen', name: 'SepsisSteps'},
      {kind: 'screen', name: 'PatientInfo'},
    ]);
  });

  test('to the same screen after a patient has loaded makes it afresh, without inputs', () => {
    // The fake clock has to be in place before the loading screen's delay begins, or advancing it
    // would have no effect.
    jest.useFakeTimers();
    navigate('PatientInfo', {patientInfoRequired: true});
    const {visit} = navigator.current()!;
    getEmrPatientNav();
    expect(getCurrentScene()).toBe('LoadingView');
    jest.advanceTimersByTime(1000);
    // Going through LoadingView makes two changes of screen: from visit 2, loading is 3 and the
    // return is 4. A direct move to the same key would have kept the visit number.
    expect(navigator.current()).toEqual({key: 'PatientInfo', inputs: {}, visit: visit + 2});
    jest.useRealTimers();
  });
});

test.each([
  ['SepsisSteps', {lastRoute: 'SepsisSteps', lastPatientRoute: 'SepsisSteps'}],
  ['PatientInfo', {lastRoute: 'PatientInfo'}],
  ['LoadingView', {lastRoute: 'LoadingView'}],
] as const)('leaving %s is remembered as %j', (left, memory) => {
  expect(routeMemory(left)).toEqual(memory);
});

describe('during a code', () => {
  let stop: jest.SpyInstance;
  beforeEach(() => {
    set('SET_TYPE_ID', 3);
    set('SET_USER_INFO', {userId: 7, entity: {entity_id: 1}});
    navigate('MainCompressionCB');
    // Spied on only after the opening move, so that calls made on the way into the code don't
    // count.
    stop = jest.spyOn(code, 'stopCodeBlue');
  });

  test.each([
    'Interventions',
    'DocumentView',
    'TeamUser',
    'Invite',
    'PatientInfo',
    'ManageNotes',
    'CBPhoto',
    'PreCodeDocumentation',
    'LoadingView',
    'TokenExpiredLogin',
  ] as const)('%s leaves the code running', (route) => {
    navigate(route);
    expect(stop).not.toHaveBeenCalled();
  });

  test.each(['Settings', 'EventsMain', 'ManagePhotos', 'LeadProviderSummary'] as const)(
    '%s stops the timers and leaves the live socket',
    (route) => {
      navigate(route);
      expect(stop).toHaveBeenCalledWith(true);
      expect(keepsCodeRunning(getCurrentTitle())).toBe(false);
    },
  );

  // The input shares its name with the screen's title, but CurrentScenario must still come from
  // the screen.
  test("a screen's own input named title doesn't stop it", () => {
    navigate('CBPhoto', {photoId: 205, title: 'Rhythm, 12:04'});
    expect(stop).not.toHaveBeenCalled();
    expect(getState().user.CurrentScenario).toBe('CBPhoto');
  });

  test('collected heart rhythms become answers when the interventions are left', () => {
    navigate('Interventions');
    const rhythm = (id: number, value: string) => {
      const answer = {value, time: '2024-03-05T16:00:00Z'};
      updateNeurologicalFunctions({parentId: 41106, id, type: 'interCheckbox', time: answer.time, answer});
      return answer;
    };
    const question = (id: number) => ({id, name: '', type: 'interCheckbox', text: ''});
    const earlier = {value: 'VFIB', time: '2024-03-05T15:00:00Z'};
    // Question 1 already has an answer and question 2 has none, so the test covers both appending
    // to a list and starting one.
    set('SET_STEPS', [{questions: []}, {questions: [question(1), question(2)]}]);
    set('SET_ANSWERS', {1: {answer: [earlier]}});
    const answered = jest.spyOn(answering, 'answer');
    const [again, first] = [rhythm(1, 'PEA'), rhythm(2, 'VTACH')];

    // Leaving Interventions hands over what was collected: PEA joins the earlier VFIB under
    // question 1, and VTACH stands alone under question 2. The collection is then empty, so a
    // later move can't add the same rhythms again.
    navigate('EndCodeCB');
    expect(answered.mock.calls.map(([{id}, list]) => [id, list])).toEqual([
      [1, [earlier, again]],
      [2, [first]],
    ]);
    expect(getPupillaryCollectionData({id: 41106})).toEqual([]);
  });
});

describe('a code started before sign-in', () => {
  beforeEach(() => {
    phone({signedIn: false, first: 'NewPinLogin'});
    // Must come before the move: CBPathway isn't among the screens open while locked, so without a
    // started code the phone would stay on NewPinLogin.
    set('SET_CB_QUICK_LAUNCHED', true);
    set('SET_TYPE_ID', 3);
    navigate('CBPathway');
  });

  test.each(['EventsMain', 'Invite', 'TeamUser'] as const)('%s asks for a sign-in first', (route) => {
    const drawn: string[] = [];
    // Records the screen at each notification. A move made during onEntry notifies once for itself
    // and once for the outer move, so the set compares which screens were drawn, not how often.
    navigator.subscribe(() => drawn.push(getCurrentScene()));
    navigate(route, {lastPage: 'CBPathway'});
    expect(new Set(drawn)).toEqual(new Set(['NewLoginQuickLaunchCB']));
    expect(navigator.current()!.inputs).toEqual({goToPage: route, lastPage: 'CBPathway'});
  });

  test('goes to whoever signs in for it, not to somebody whose sign-in still waits from before', async () => {
    const {promise} = UserApi.login('ann@north.example', 'Secret99', undefined, '1.0', undefined);
    navigate('EventsMain');
    await expect(promise).rejects.toMatchObject({problem: 'CANCEL_ERROR'});
  });

  // With no lastPage given, the screen that the move came from takes its place.
  test.each(['EventsMain', 'TeamUser'] as const)(
    'without a way back %s leads back to where it was opened',
    (route) => {
      navigate(route);
      expect(navigator.current()!.inputs.lastPage).toBe('CBPathway');
    },
  );
});

// Unlike the group above, no user info is set here, so there is no entity. The way back meant for
// TeamUser is kept as documentLastPage.
test('a user without a hospital has no team: in a code the document shows', () => {
  set('SET_TYPE_ID', 3);
  navigate('TeamUser', {lastPage: 'RoscCB'});
  expect(getCurrentScene()).toBe('DocumentView');
  expect(getState().app.documentLastPage).toBe('RoscCB');
});
