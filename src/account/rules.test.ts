/** The plain rules of signing in. */
import {sepsisProtocol} from '../../server/protocols/sepsis';

import {Logger} from '@/core/logger';
import type {RequestResult} from '@/core/queue';

import {isPinLocked, matches, wrongPinText} from './pin';
import {emailOf, labelOf, savedEmail, withSignIn} from './savedSignIns';
import {COULD_NOT_SIGN_IN, offersRegistration, signInErrorText, withoutHints} from './signInErrors';
import {codeFrom, createCodeWatch} from './singleSignOn';
import {featuresIn} from './token';
import {changesOf, doseTableOf, type UserInfoResponse} from './userInfo';
import {wayBack} from './wayBack';

beforeAll(() => Logger.setLogLevel(0));

describe('a PIN', () => {
  test.each([
    ['0000', null, false],
    ['0000', undefined, false],
    ['0000', '', false],
    ['0000', 'a damaged text', false],
    ['0000', ' ', false],
    ['1234', '12345', false],
    ['1234', '1234', true],
    ['0012', '12', true], // the server keeps a number
    ['12', '12', false],
    ['1235', '1234', false],
  ])('%s against %j stored: %s', (entry, stored, opens) => {
    expect(matches(entry, stored)).toBe(opens);
  });

  test('five wrong ones lock it, and each says how many are left', () => {
    expect([1, 4, 5].map(wrongPinText)).toEqual([
      'Invalid Pin. 4 attempts left before pin is disabled. Please try again.',
      'Invalid Pin. 1 attempt left before pin is disabled. Please try again.',
      'Max attempts reached. Pin disabled. Please login using password.',
    ]);
    expect([0, 4, 5, 6].map(isPinLocked)).toEqual([false, false, true, true]);
  });
});

describe('a refused sign-in', () => {
  const refusal = (status: number, data?: unknown): Partial<RequestResult> => ({
    problem: status < 500 ? 'CLIENT_ERROR' : 'SERVER_ERROR',
    status,
    data,
  });

  const WRONG = 'Invalid Username/Password. Please try again.';
  const NETWORK = 'ERROR Unknown network. Please login from registered network.';
  const LOCKED = 'Account temporarily locked. Select Forgot Password to unlock immediately.';

  test.each([
    [
      'locked, on an unknown network',
      refusal(403, 'Account is locked. Unknown network'),
      LOCKED,
      'Account temporarily locked.',
    ],
    ['locked', refusal(403, 'Account is locked'), LOCKED, 'Account temporarily locked.'],
    [
      'expired',
      refusal(403, 'Account has expired'),
      'Your account has expired. Please contact support@morvane.example for help.',
    ],
    [
      'nobody',
      refusal(403, 'Account does not exist'),
      'This email address has not yet been registered. Press on the "Register" link to create a new account',
      'This email address has not yet been registered.',
    ],
    ['an unknown network', refusal(403, 'Unknown network'), NETWORK],
    [
      'a used one-time code',
      refusal(401, 'Not a valid nonce'),
      'Invalid nonce. Please log in using your password',
    ],
    ['no reason', refusal(403, ''), WRONG],
    ['a guest network', refusal(403, 'Forbidden'), COULD_NOT_SIGN_IN],
    ['a reason that is no text', refusal(403, {error: 'Account is locked'}), WRONG],
    ['another status', refusal(401, 'Account is locked'), COULD_NOT_SIGN_IN],
    ['a server error', refusal(500, 'Account is locked'), COULD_NOT_SIGN_IN],
    ['nothing at all', undefined, COULD_NOT_SIGN_IN],
  ])('for %s', (_reason, failure: unknown, text: string, withoutLinks = text) => {
    expect(signInErrorText(failure)).toBe(text);
    expect(withoutHints(text)).toBe(withoutLinks);
  });

  test('offers to register only where no account exists', () => {
    expect(offersRegistration(refusal(403, 'Account does not exist'))).toBe(true);
    expect(offersRegistration(refusal(403, 'Account is locked'))).toBe(false);
  });
});

describe('saved sign-ins', () => {
  const ann = {email: 'ann@north.example', firstName: 'Ann', lastName: 'Lee', title: 'RN'};
  const bob = {email: 'bob@north.example'};

  test.each([
    ['the only one', [ann.email], 'bob@north.example', ann.email],
    ['the last user among several, saved as a bare text', [bob, ann.email], ann.email, ann.email],
    ['none, when the last user is not among several', [bob, ann], 'dan@south.example', ''],
    ['none, when there was no last user', [{email: ''}, ann], '', ''],
  ])('the field starts with %s', (_what, quickLogins, previousUser, email) => {
    expect(savedEmail({quickLogins, previousUser})).toBe(email);
  });

  test('are named by what is known of the person', () => {
    expect([ann, bob, 'cat@north.example', {...ann, firstName: ''}].map(labelOf)).toEqual([
      'Ann Lee RN',
      bob.email,
      'cat@north.example',
      'Lee RN',
    ]);
  });

  test('follow what the server says of a person, in place', () => {
    const saved = [ann.email, bob];
    expect(withSignIn(saved, ann)).toEqual([ann, bob]);
    expect(withSignIn([bob], ann)).toEqual([bob, ann]);
    const same = [bob, ann];
    expect(withSignIn(same, {...ann})).toBe(same);
    expect(withSignIn(same, {...ann, title: 'MD'}).map(emailOf)).toEqual([bob.email, ann.email]);
  });
});

describe('the page of a hospital', () => {
  const address = (redirect: string) =>
    `https://id.north.example/login?response_type=code&client_id=app&redirect_uri=${redirect}`;

  test.each([
    ['the agreed page', 'https://app.north.example/done?code=abc', 'https://app.north.example/done', 'abc'],
    [
      'a code with more behind it',
      'https://a.example/done?code=abc&state=1',
      'https://a.example/done',
      'abc&state=1',
    ],
    ['an encoded address', 'https://a.example/done?code=abc', 'https%3A%2F%2Fa.example%2Fdone', 'abc'],
    ['an address of the app', 'morvane://signed-in?code=abc', 'morvane://signed-in', 'abc'],
    ['another server', 'https://evil.example/done?code=abc', 'https://a.example/done', undefined],
    ['another path', 'https://a.example/other?code=abc', 'https://a.example/done', undefined],
    ['the page without a code', 'https://a.example/done?error=1', 'https://a.example/done', undefined],
    ['any page, where none is agreed', 'https://any.example/?code=abc', '', 'abc'],
  ])('the view turns to %s', (_from, visited, redirect, code) => {
    expect(codeFrom(visited, address(redirect))).toBe(code);
  });

  test('a code is taken once, however often its address is reported', () => {
    const watch = createCodeWatch();
    const page = address('https://a.example/done');
    const reported = ['?code=one', '?code=one', '', '?code=one', '?code=two'];
    expect(reported.map((query) => watch(`https://a.example/done${query}`, page))).toEqual([
      'one',
      undefined,
      undefined,
      undefined,
      'two',
    ]);
  });
});

describe('after an expired session', () => {
  const keysOf = ({route, inputs}: ReturnType<typeof wayBack>) => [
    route,
    inputs?.goToPage,
    inputs?.lastPage,
    inputs?.deleteOutcome,
  ];

  test.each([
    [
      'the screen in use',
      'EndCodeCB',
      ['RoscCB', 'EndCodeCB', 'TokenExpiredLogin'],
      ['EndCodeCB', 'EndCodeCB', 'RoscCB', undefined],
    ],
    [
      'an event that was just opened, and nothing before the sign-in',
      'SepsisSteps',
      ['NewPinLogin', 'LoadingView', 'SepsisSteps', 'TokenExpiredLogin'],
      ['SepsisSteps', 'SepsisSteps', undefined, undefined],
    ],
    [
      'the patient screen, with what came before it',
      'PatientInfo',
      ['StrokeSteps', 'DocumentView', 'PatientInfo', 'TokenExpiredLogin'],
      ['PatientInfo', 'DocumentView', 'StrokeSteps', undefined],
    ],
    [
      'the screen in use after a look at "Forgot Password"',
      'NewForgotPassword',
      ['SepsisSteps', 'TokenExpiredLogin', 'NewForgotPassword', 'TokenExpiredLogin'],
      ['SepsisSteps', 'SepsisSteps', undefined, undefined],
    ],
    [
      'the running code, from a screen that needs inputs',
      'NewLoginQuickLaunchCB',
      ['EventsMain', 'LoadingView', 'MainCompressionCB', 'NewLoginQuickLaunchCB', 'TokenExpiredLogin'],
      ['MainCompressionCB', 'MainCompressionCB', 'EventsMain', undefined],
    ],
    [
      'the team of a running code, which knows its own way back',
      'Invite',
      ['MainCompressionCB', 'DocumentView', 'Invite', 'TokenExpiredLogin'],
      ['Invite', 'Invite', undefined, undefined],
    ],
    [
      'a screen that has already led here',
      'PreCodeDocumentation',
      [
        'DocumentView',
        'PreCodeDocumentation',
        'TokenExpiredLogin',
        'PreCodeDocumentation',
        'TokenExpiredLogin',
      ],
      ['PreCodeDocumentation', 'PreCodeDocumentation', 'DocumentView', undefined],
    ],
    ['the events, when nothing was shown before', '', [], ['EventsMain', undefined, undefined, undefined]],
  ])('the way leads back to %s', (_where, lastRoute, navArray, expected) => {
    expect(keysOf(wayBack(lastRoute, navArray))).toEqual(expected);
  });

  test('an outcome is chosen again only when its own step asked for the sign-in', () => {
    expect(wayBack('EndCodeCB', ['EndCodeCB'], true).inputs?.deleteOutcome).toBe(true);
  });
});

test('a token tells the features of the account, and anything else is refused', () => {
  const token = (claims: object) =>
    `head.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signed`;
  expect(featuresIn(token({feature_access: ['Handoff', 'NOPHI'], name: '?>?>~~'}))).toEqual([
    'Handoff',
    'NOPHI',
  ]);
  expect(featuresIn(token({}))).toEqual([]);
  expect(() => featuresIn('no token')).toThrow();
});

describe('the user information', () => {
  const info: UserInfoResponse = {
    user_id: 7,
    email: 'ann@north.example',
    first_name: 'Ann',
    last_name: 'Lee',
    title: 'RN',
    org: 'North',
    entity: {entity_id: 12, children: [], transfer_facilities: [{name: 'Heart Center'}]},
    SepsisMetadata: JSON.stringify(sepsisProtocol),
    StrokeMetadata: 'broken',
    PalsMetadata: '{"bands":\n\t[]↵}',
    eula: true,
    pin: 0,
  };
  const read = (more: Partial<UserInfoResponse> = {}) =>
    new Map(changesOf({...info, ...more}).map(([setter, ...given]) => [setter as string, given]));

  test('a text that is missing or broken costs only itself', () => {
    const changes = read();
    expect(changes.get('setSepsisMetadata')).toEqual([sepsisProtocol]);
    expect(changes.has('setStrokeMetadata')).toBe(false);
    expect(changes.has('setHeartAttackMetadata')).toBe(false);
    expect(changes.get('setUserInfo')).toEqual([7, 'Ann', 'Lee', 'North', 'RN', info.entity]);
    expect(doseTableOf(info)).toEqual({bands: []});
  });

  test('what the hospital has no longer goes; without a word of the hospital it stays', () => {
    const changes = read();
    expect(changes.get('setEntityFacilities')).toEqual([[]]);
    expect(changes.get('setEntityTransFacilities')).toEqual([[{name: 'Heart Center'}]]);
    expect(changes.get('setDefaultSenderEmail')).toEqual(['']);
    expect(changes.get('setFirstPinSetup')).toEqual([false]);
    const names = [...read({entity: null}).keys()];
    expect(names.filter((name) => /Facilities|SenderEmail/.test(name))).toEqual([]);
  });
});
