/*
 * Tests the settings menu, first as plain data from menuRows and then as drawn screens. The
 * screens run against a fixed fake store and a mocked navigate and logout, so a test presses rows
 * by their label and checks which call came out. The notification list and the sign-out dialog go
 * through the same helper, open.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {Logger} from '@/core/logger';
import {setRuntime} from '@/core/runtime';
import * as device from '@/platform/device';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import * as push from '@/platform/push';
import {press, pressTestId, show} from '@/ui/testPage';

import {accountPage, SettingsMenuOptions, type PageStack} from './menu';
import {menuRows, type MenuReader} from './menuRows';
import {isOrganizationLocked} from './profile';
import {NotificationSettings} from './screens/NotificationSettings';
import {Settings} from './screens/Settings';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

beforeAll(() => Logger.setLogLevel(0));

/**
 * The menu's second group as a stack of one, which is what menuRows takes to list the rows of that
 * group.
 */
const security = SettingsMenuOptions.options.slice(1, 2);
/**
 * The reader from which the cases below differ in one or two fields.
 */
const iPhone: MenuReader = {platform: 'ios', biometricKind: '', ssoLogin: false};

// Each row has the sensors expected in the text, with their trailing comma, and the fields that
// differ from iPhone.
test.each<[string, string, Partial<MenuReader>]>([
  ['both sensors until the phone has been asked', 'Touch ID, Face ID, ', {}],
  ['its finger sensor', 'Touch ID, ', {biometricKind: 'Touch ID'}],
  ['its face sensor', 'Face ID, ', {biometricKind: 'Face ID'}],
  ['no sensor that it could not ask', '', {biometricKind: 'ERROR'}],
  ['no sensor on Android', '', {platform: 'android', biometricKind: 'Touch ID'}],
])('a phone offers %s', (_, sensors, differs) => {
  const reader = {...iPhone, ...differs};
  const texts = `Update Password, Update PIN, ${sensors}Security Questions`;
  // On the top page the group's row sums up its options, so the same string, split at the commas,
  // must also give the names of the group's own rows.
  expect(menuRows([], reader)[1]?.subText).toBe(texts);
  expect(menuRows(security, reader).map(({option}) => option.name)).toEqual(texts.split(', '));
});

test('the password of a single sign-on is not changed here', () => {
  // Gives the names of the locked rows; flatMap drops the empty arrays that stand for the others.
  const locked = (ssoLogin: boolean) =>
    menuRows(security, {...iPhone, ssoLogin}).flatMap((row) => (row.locked ? row.option.name : []));
  expect(locked(false)).toEqual(['Security Questions']);
  expect(locked(true)).toEqual(['Update Password', 'Security Questions']);
});

// An entity_id of 0 counts as no hospital, so the name stays open to change. A hospital still to
// be confirmed locks it even without an Entity.
test.each([
  ['nobody knows', null, false, false],
  ['a sign-in names by 0', {entity_id: 0}, false, false],
  ['the server knows', {entity_id: 12}, false, true],
  ['is still to be confirmed', null, true, true],
])(
  'the name of a hospital that %s is locked only where the server gives it',
  (_, Entity, UnverifiedEntityUser, isLocked) => {
    expect(isOrganizationLocked({user: {Entity, UnverifiedEntityUser}} as never)).toBe(isLocked);
  },
);

describe('the settings screen', () => {
  const navigate = jest.fn();
  const logout = jest.fn();

  // Draws a page with a state that never changes: subscribe reports nothing and dispatch only
  // records. What a press does therefore shows in local state or in the mocks. The values in app
  // are laid over the default ones.
  function open(pageStack?: PageStack, app: object = {}, page = <Settings pageStack={pageStack} />): void {
    const state = {
      user: {TouchIdAvailable: '', UserLoggedIn: true},
      app: {connected: true, ...app},
      events: {records: {}},
      notice: {notifications: []},
    };
    const store = {getState: () => state, subscribe: () => () => undefined, dispatch: jest.fn()};
    const operations = {logout, setConnected: jest.fn()};
    setRuntime({store, navigate, operations} as never);
    show(<Provider store={store as never}>{page}</Provider>);
  }

  // Presses a button of the dialog opened first and returns its title. It throws if no question is
  // open, so a missing dialog fails the test with a clear message.
  const answer = (text: string) => {
    const dialog = openDialogs()[0];
    if (dialog?.kind !== 'question') throw new Error('Nothing was asked');
    closeDialog(dialog, dialog.buttons.find((button) => button.text === text)?.onPress);
    return dialog.title;
  };

  // The mocks are shared by the tests, so calls of an earlier one would be counted in the next.
  beforeEach(() => jest.clearAllMocks());

  test('hands its page to the screens that it opens, and shows it again', async () => {
    open();
    await press('Account, Profile');
    await press('Profile, Manage your user information');
    // Opened from the account page, Profile must get exactly that stack.
    expect(navigate).toHaveBeenLastCalledWith('Profile', {pageStack: accountPage});

    // Starts anew with the stack that Profile would hand back.
    open(accountPage);
    await press('Profile, Manage your user information');
    await pressTestId('SettingsFooter'); // one page up
    await press('Notifications, Push Notifications, In-App Notifications');
    expect(navigate).toHaveBeenLastCalledWith('NotificationSettings', undefined);
    // The top page has no group to leave, so here the same footer button navigates to Settings
    // instead of going one page up.
    await pressTestId('SettingsFooter');
    expect(navigate).toHaveBeenLastCalledWith('Settings', undefined);
  });

  // The third value is what the phone answers, or the error it fails with. On Android it says no,
  // yet the list shows on, since nobody asks there. Inside this test answer is that value, not the
  // helper above.
  test.each<[string, typeof iPhone.platform, boolean | Error, string]>([
    ['are forbidden', 'ios', false, 'off'],
    ['are allowed', 'ios', true, 'on'],
    ['may be anything', 'ios', new Error('no answer'), 'on'],
    ['are Android’s matter', 'android', false, 'on'],
  ])('where notifications %s (%s), the list of them says so', async (_, platform, answer, shown) => {
    jest.spyOn(device, 'platformKind').mockReturnValue(platform);
    const asked = jest.spyOn(push, 'hasPushPermission');
    if (typeof answer === 'boolean') asked.mockResolvedValue(answer);
    else asked.mockRejectedValue(answer);
    // The answer comes as a promise, so the async act lets it arrive and be drawn before the ticks
    // are counted.
    await act(async () => open([], {}, <NotificationSettings />));
    // Ten events with two columns each make 20 ticks.
    expect(document.querySelectorAll(`[role="img"][aria-label$=" ${shown}"]`)).toHaveLength(20);
    jest.restoreAllMocks();
  });

  test.each([
    ['keeps what waits to be sent', {tokenExpired: false}, 'Confirm Sign Out', []],
    [
      'says where it waits when the session has expired',
      {tokenExpired: true},
      'Unsaved Data Warning',
      [true],
    ],
  ])('signing out %s', async (_, app, title, args) => {
    open([], app);
    await press('SIGN OUT');
    expect(answer('Cancel')).toBe(title);
    expect(logout).not.toHaveBeenCalled();
    await press('SIGN OUT');
    answer('Sign Out');
    // Comparing the whole list of calls also proves that logout ran once: with no argument
    // normally, with true when the session has expired.
    expect(logout.mock.calls).toEqual([args]);
  });
});
