/*
 * Tests small components, hooks and lookups of the user interface. Components that need the app go
 * through `showInApp`, which gives them a fixed state and the shared mocks `dispatch` and
 * `navigate`. The tests then read the page or the calls of those mocks. The tables at the
 * connection strip, the section icons and the languages call plain functions without drawing
 * anything.
 */
import {act, StrictMode, useState, type ReactElement} from 'react';
import {Provider} from 'react-redux';

import {setShowNoticeTray} from '@/core/notices/operations';
import {setRuntime} from '@/core/runtime';
import {Main} from '@/platform/Main';

import {Button} from './Button';
import {connectionStrip} from './connectionStrip';
import {FullButton} from './FullButton';
import {HeaderBar} from './HeaderBar';
import {
  CycleIcon,
  getSectionIcon,
  InitialAssessmentIcon,
  NotesIcon,
  OutcomeIcon,
  PostCodeIcon,
  PreDocIcon,
  TotalsIcon,
} from './icons/SvgIcons';
import {MainFooter} from './MainFooter';
import {pageText, press, pressTestId, show} from './testPage';
import {languageOf} from './translations';
import {useOnEntry} from './useOnEntry';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const navigate = jest.fn();
const dispatch = jest.fn();

/** Shows something in an app with this notice slice. */
function showInApp(element: ReactElement, notice = {notifications: [] as object[], showNoticeTray: false}) {
  // The state never changes, and `subscribe` never calls back. A dispatched action is therefore
  // only recorded, and a test that needs an open tray must pass `showNoticeTray: true` itself.
  const getState = () => ({notice, user: {UserLoggedIn: true}});
  const store = {getState, subscribe: () => () => undefined, dispatch};
  // The same store goes to the runtime and to the `Provider`, so a component's calls reach these
  // mocks by either way.
  setRuntime({store, navigate} as never);
  show(<Provider store={store as never}>{element}</Provider>);
}

// The mocks are shared by all tests here, so without this the exact call lists below would include
// calls of earlier tests.
beforeEach(() => jest.clearAllMocks());

/**
 * The state in which no strip is shown. Each case overrides only what it names, so its result
 * comes from those fields alone.
 */
const fine = {
  connected: true as boolean | null,
  tokenExpired: false,
  badConnection: false,
  isNotKept: false,
  isRefused: false,
  signedIn: true,
  hideTokenExpired: false,
};
// Most cases set several troubles at once to fix their order. For example, with `tokenExpired` and
// `badConnection` the sign-in wins, but with `signedIn: false` as well, the result is
// `badConnection`.
test.each([
  ['nothing when all is well', {}, undefined],
  ['offline before the rest', {connected: false, tokenExpired: true, badConnection: true}, 'offline'],
  ['an expired sign-in before a slow server', {tokenExpired: true, badConnection: true}, 'tokenExpired'],
  ['no expired sign-in where it is hidden', {tokenExpired: true, hideTokenExpired: true}, undefined],
  [
    'no expired sign-in of nobody',
    {tokenExpired: true, signedIn: false, badConnection: true},
    'badConnection',
  ],
  [
    'in a code that nothing is sent, whatever the reason',
    {isRefused: true, tokenExpired: true, hideTokenExpired: true, badConnection: true},
    'notSent',
  ],
  ['what may be lost before all else', {isNotKept: true, connected: false, isRefused: true}, 'notKept'],
  ['the way to save what may be lost', {isNotKept: true, tokenExpired: true}, 'notKeptNorSent'],
  ['nothing while the phone does not know', {connected: null}, undefined],
])('the connection strip shows %s', (_, now, strip) => {
  expect(connectionStrip({...fine, ...now})).toBe(strip);
});

describe('the header bar', () => {
  test('takes no space when it has nothing to show', () => {
    showInApp(<HeaderBar hideNotificationIcon />);
    // The first element of the body is the container that `show` makes, so no children means that
    // the header drew nothing at all.
    expect(document.body.firstElementChild!.childElementCount).toBe(0);
  });

  test('counts the notifications and opens them', async () => {
    showInApp(<HeaderBar />, {notifications: Array(12).fill({}), showNoticeTray: false});
    expect(pageText()).toBe('12');
    await pressTestId('noticeIcon');
    expect(dispatch).toHaveBeenCalledWith(setShowNoticeTray(true));
  });

  test('closes them again, without a badge meanwhile', async () => {
    showInApp(<HeaderBar />, {notifications: [{}], showNoticeTray: true});
    expect(pageText()).not.toContain('1');
    await press('Close notifications');
    expect(dispatch).toHaveBeenCalledWith(setShowNoticeTray(false));
  });

  test('goes back without handing on the press', async () => {
    const back = jest.fn();
    showInApp(<HeaderBar backTarget={back} />);
    await pressTestId('HeaderBarBack');
    // One call with an empty argument list: the press event must not reach `backTarget`.
    expect(back.mock.calls).toEqual([[]]);
  });
});

test("a tab runs the screen's own action, or opens its screen when there is none", async () => {
  const own = jest.fn();
  showInApp(<MainFooter isEventsActive onPressPathways={own} onPressManage={null} />);
  const tabs = document.querySelectorAll<HTMLElement>('[role="tab"]');
  // The tabs are clicked in page order, which also fixes the order of the two `navigate` calls
  // below. The tab with its own action adds none.
  await act(async () => tabs.forEach((tab) => tab.click()));
  expect(own).toHaveBeenCalledTimes(1);
  expect(navigate.mock.calls).toEqual([['EventsMain'], ['Settings']]);
});

test('a full button runs its action, then what follows it', async () => {
  const done: string[] = [];
  show(
    <FullButton
      text="Save Note"
      onPress={() => done.push('press')}
      callBackFunction={() => done.push('then')}
    />,
  );
  // The test id and the capitals both come from `text`: "Save Note" gives `savenoteButton` and
  // "SAVE NOTE".
  await pressTestId('savenoteButton');
  expect(done).toEqual(['press', 'then']);
  expect(pageText()).toBe('SAVE NOTE');
});

test('an entry effect runs once for a visit, also with new inputs and in development', () => {
  const entered = jest.fn();
  let openAgain!: () => void;
  function Page(_inputs: {photo: number}) {
    useOnEntry(entered);
    return null;
  }
  function Screen() {
    const [photo, setPhoto] = useState(1);
    // A new `photo` redraws the same `Page` with other inputs, without mounting it again.
    openAgain = () => setPhoto(2);
    return <Page photo={photo} />;
  }
  const visit = (
    <StrictMode>
      <Screen />
    </StrictMode>
  );
  show(visit);
  act(() => openAgain());
  expect(entered).toHaveBeenCalledTimes(1);
  // `show` unmounts the old root first, so this is a new visit with a fresh ref, and the count
  // goes from 1 to 2.
  show(visit);
  expect(entered).toHaveBeenCalledTimes(2);
});

// Titles must match in case and spacing: "Totals " and "cycle 1" fall back to the notes icon.
// "constructor" is a name that every plain object inherits, so it must not be found as if it were
// a section.
test.each([
  ['Cycle 12', CycleIcon],
  ['Post-Resuscitation Care 1', CycleIcon],
  ['Post-Resuscitation Checklist', PostCodeIcon],
  ['Initial Assessment', InitialAssessmentIcon],
  ['Pre-Doc Interventions', PreDocIcon],
  ['Pre-Documentation Interventions', PreDocIcon],
  ['Totals', TotalsIcon],
  ['Totals ', NotesIcon],
  ['Outcome', OutcomeIcon],
  ['cycle 1', NotesIcon],
  ['constructor', NotesIcon],
])('the section "%s" has its icon', (title, icon) => {
  expect(getSectionIcon(title)).toBe(icon);
});

// "is" has no entry in the list and falls back to English. "fil-PH" is recognised before the tag
// is cut to two letters, which would otherwise give "fi".
test.each([
  ['en-US', 'en'],
  ['is-IS', 'en'],
  ['fr-CA', 'fr'],
  ['fil-PH', 'fil'],
  ['fi-FI', 'fi'],
  ['in', 'in'],
])('a phone set to %s speaks %s', (tag, language) => {
  expect(languageOf(tag)).toBe(language);
});

test('when the button that was pressed is gone, the focus is on the page, and not on nothing', async () => {
  function Step() {
    const [isDone, setDone] = useState(false);
    return <Main>{!isDone && <Button text="Start" onPress={() => setDone(true)} />}</Main>;
  }
  show(<Step />);
  // A dispatched click doesn't move the focus, so the button gets it by hand. Pressing then
  // removes the focused button from the page.
  act(() => document.querySelector('button')!.focus());
  await press('Start');
  // Accepts a `main` role or a `MAIN` tag. If the focus were merely lost, the active element would
  // be the body, and "BODY" doesn't match.
  expect(document.activeElement!.getAttribute('role') ?? document.activeElement!.tagName).toMatch(/main/i);
});
