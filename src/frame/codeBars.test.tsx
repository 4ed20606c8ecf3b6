/*
 * Renders the code screen on a real store with a mocked navigate, and checks its bars by what the
 * page shows, what lands in the store and where navigate is sent. showCode signs a user in, loads
 * the event, draws the screen and hands back the parts of the store, so that a test can go on
 * changing state. Changes to a drawn screen go through act, because the assertions read the page
 * straight afterwards. The clock test swaps in fake timers and has to put the real ones back.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {navigate as goTo} from '@/core/runtime';
import {openDialogs} from '@/platform/dialogs';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import type {ScenarioAnswers, ScenarioCustom} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, pressTestId, show, type} from '@/ui/testPage';

import {CodeScreen} from './CodeScreen';
import * as patientTexts from './patientTexts';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * Answer 1001 chooses between adult and child: false here, true in the tests with a child's
 * weight. With no answer at all the time bar stays empty.
 */
const ADULT: ScenarioAnswers = {1001: {id: 1001, type: 'radioBoolean', answer: false}};

/**
 * The event belongs to user 7 whatever is passed, so the default user leads the code and user: 8
 * makes a watcher.
 */
function showCode({mode = 2, user = 7, answers = ADULT} = {}) {
  const navigate = jest.fn();
  const phone = createAppStore(navigate);
  const {operations, dispatch} = phone;
  operations.setUserInfo(user, 'Ann', 'Lee', '', 'RN');
  operations.setUserLoggedIn(true);
  const event = {...codeBlue(answers), patient_scenario_id: 'a', ownerId: 7, custom: {CB_MODE: mode}};
  act(() => void dispatch(setScenario(event)));
  const flag = (name: keyof ScenarioCustom, value: unknown) =>
    act(() => void dispatch({type: 'UPDATE_CUSTOM', payload: {name, value}}));
  const open = () =>
    show(
      <Provider store={phone.store as never}>
        <LayerHost>
          <CodeScreen page="RespArrestCB" />
        </LayerHost>
      </Provider>,
    );
  open();
  // open draws the screen again over the same store, which lets a test tell what outlives a screen
  // from what is lost with it.
  return {...phone, navigate, flag, open};
}

const byId = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"]`);

test('a second changes the time and draws nothing else anew', () => {
  // The clock stands 12 minutes 37 seconds after the start at 10:00:00, so one more second has to
  // give 12m:38s.
  jest.useFakeTimers({now: Date.parse('2024-03-05T10:12:37Z')});
  showCode({answers: {...ADULT, 103: {history: [{answer: 'start', time: '2024-03-05T10:00:00Z'}]}}});
  const drawn = jest.spyOn(patientTexts, 'nameLines');
  const changes: string[] = [];
  // The callback can stay empty: takeRecords fetches the pending changes synchronously. Observing
  // begins after the first draw, so that draw is not among them.
  const observer = new MutationObserver(() => undefined);
  observer.observe(document.body, {subtree: true, childList: true, characterData: true, attributes: true});
  act(() => jest.advanceTimersByTime(1000));
  changes.push(...observer.takeRecords().map(({target}) => target.textContent ?? ''));
  expect(changes).toEqual(['12m:38s']);
  expect(drawn).not.toHaveBeenCalled();
  // The screen goes while the fake clock is still in place, so that timers it clears belong to the
  // clock that made them.
  show(null);
  jest.useRealTimers();
});

test('each mode has its time, and END asks before it ends', async () => {
  // Mode 1 shows the stored display of answer 600; mode 0 has no time in this event and falls back
  // to dashes.
  const {navigate, flag} = showCode({mode: 1, answers: {...ADULT, 600: {display: '1h:04m'}}});
  expect(pageText()).toContain('Unstable Patient Time: 1h:04m');
  flag('CB_MODE', 0);
  expect(pageText()).toContain('Total Time: -- : --');

  await press('End this Resuscitation');
  expect(navigate).not.toHaveBeenCalled();
  await press('End');
  expect(navigate).toHaveBeenLastCalledWith('EndCodeCB', undefined);

  // Mode 3 asks a question of its own before the end, and mode 4 offers no END at all.
  flag('CB_MODE', 3);
  await press('End this Resuscitation');
  expect(openDialogs().map(({title}) => title)).toEqual(['Confirm Finalizing Resuscitation….']);
  await press('Cancel');
  flag('CB_MODE', 4);
  expect(buttons()).not.toContain('End this Resuscitation');
});

test('whoever takes a code over after their session has ended is told that nothing is sent', () => {
  const {operations} = showCode({user: 8});
  // The order matters: the session has already expired when user 8 takes over from owner 7, so the
  // notice has to appear for the new owner too.
  act(() => {
    operations.setTokenExpired(true);
    operations.takeOwnership();
    operations.startCycle();
  });
  expect(pageText()).toContain('Not sent. Entries are kept on this phone.');
});

test('who watches can end nothing; until adult or child is chosen the bar is empty', () => {
  showCode({user: 8});
  expect(buttons()).not.toContain('End this Resuscitation');
  const {dispatch} = showCode({answers: {}});
  act(() => void dispatch({type: 'SET_FEATURE_ACCESS', payload: ['CodeBluePALSAndAdult']}));
  expect(byId('TotalTimerHeader')!.textContent).toBe('');
});

test('beside a child’s weight stands once when the doses are not the hospital’s', () => {
  const {operations} = showCode({answers: {1000: {answer: '12'}, 1001: {answer: true}}});
  // The length is compared, not just the presence, because a second bar repeating the words would
  // otherwise go unnoticed.
  expect(pageText().match(/Standard doses/g)).toHaveLength(1);
  act(() => void operations.setPALSMetadata({}));
  expect(pageText()).not.toContain('Standard doses');
});

test('the patient leads to the details and back to the screen that shows them, also through a sign-in', async () => {
  const {navigate, operations} = showCode();
  // goTo sets the screen that counts as on display. editPatient reads it and falls back to
  // DocumentView for a screen that cannot be reopened, such as the mail form below.
  goTo('RespArrestCB');
  await press('Patient: Add Patient');
  const back = {lastPage: 'RespArrestCB', goToPage: 'RespArrestCB'};
  expect(navigate).toHaveBeenLastCalledWith('PatientInfo', back);

  goTo('EmailDocumentScreen', {scenarioId: '', eventDocument: []}); // its text would still name the patient of before
  await press('Patient: Add Patient');
  const document = {lastPage: 'DocumentView', goToPage: 'DocumentView'};
  expect(navigate).toHaveBeenLastCalledWith('PatientInfo', document);

  goTo('RespArrestCB');
  act(() => operations.setUserLoggedIn(false));
  await press('Patient: Add Patient');
  const [route, {goToPage}] = navigate.mock.lastCall;
  expect(route).toBe('NewLoginQuickLaunchCB');
  // Clearing the mock leaves just the calls of the callback. Their order counts: first the screen
  // to return to, then the patient's details on top of it.
  navigate.mockClear();
  goToPage();
  expect(navigate.mock.calls).toEqual([
    ['RespArrestCB', undefined],
    ['PatientInfo', {patientInfoRequired: true, goToPage: 'RespArrestCB'}],
  ]);
});

test("a child's weight is corrected without a sign-in, the name is not", async () => {
  const {navigate, operations, getState} = showCode({
    user: 0,
    answers: {1000: {answer: '100'}, 1001: {answer: true}},
  });
  // showCode loads the event with owner 7. Owner 0 matches user 0, so the code is the user's own
  // although nobody is signed in.
  act(() => void operations.setOwnerId(0));
  act(() => operations.setUserLoggedIn(false));
  await pressTestId('PatientBox');
  await type('question-1000-weight', '10');
  await press('Continue');
  // The weight goes from 100 to 10 in the store, and the empty list of calls proves that no
  // sign-in was opened on the way.
  expect([getState().scenario.answers[1000]?.answer, navigate.mock.calls]).toEqual(['10', []]);
  expect(buttons()).not.toContain('Continue');

  await pressTestId('PatientBox');
  await press('Sign In to Add the Name');
  expect(navigate.mock.lastCall[0]).toBe('NewLoginQuickLaunchCB');
});

test('a comment is kept while the bar is closed, and "Save" counts although a press takes the focus', async () => {
  const {getState} = showCode({answers: {...ADULT, EVENT_COMMENTS: [{text: 'First'}]}});
  const comments = () => getState().scenario.answers.EVENT_COMMENTS as {text: string; time?: string}[];
  // A dispatched mousedown does not move the focus by itself, so the blur is done by hand, unless
  // the button has prevented the default. A button that lets the focus go would be pressed after
  // the field had already lost it.
  const touch = async (id: string) => {
    const event = new MouseEvent('mousedown', {bubbles: true, cancelable: true});
    act(() => void byId(id)!.dispatchEvent(event));
    if (!event.defaultPrevented) act(() => byId('CommentText')?.blur()); // as a browser does
    await pressTestId(id);
  };
  await pressTestId('FooterComment');
  expect(getState().scenario.custom.CB_COMMENTS_OPEN).toBe(true);
  await press('Backboard Placed');
  await touch('CommentClose');
  expect(byId('CommentText')).toBeNull();

  await pressTestId('FooterComment');
  // Closing the bar took the field off the page, so this text must have been kept outside it.
  expect(byId('CommentText')!.value).toBe('Backboard Placed');
  await touch('CommentSave');
  // The saved comment goes behind the earlier one and carries a UTC time and its writer; the
  // earlier one stays untouched.
  expect(comments()).toEqual([
    {text: 'First'},
    {text: 'Backboard Placed', time: expect.stringMatching(/Z$/), user: expect.objectContaining({id: 7})},
  ]);
  expect(getState().scenario.custom.CB_COMMENTS_OPEN).toBe(false);
});

test('a comment that the end of a cycle takes away is there again, until it is saved', async () => {
  const {open} = showCode();
  await pressTestId('FooterComment');
  await type('CommentText', 'Wife has arrived');
  open(); // another screen of the same code
  await pressTestId('FooterComment');
  expect(byId('CommentText')!.value).toBe('Wife has arrived');
  await pressTestId('CommentSave');
  // The same steps as before the save now find an empty field: saving has to drop the kept text,
  // or it could be saved twice.
  open();
  await pressTestId('FooterComment');
  expect(byId('CommentText')!.value).toBe('');
});

test('a comment that is half written as the code ends says so, and is written no further in its bar', async () => {
  const {getState, operations, open} = showCode();
  await pressTestId('FooterComment');
  await type('CommentText', 'Wife has ');
  // Finalizing turns the kept text into a comment: "Wife has " loses its trailing space and gets
  // ", not finished". The field must be empty afterwards, so that the sentence is not continued in
  // a second comment.
  act(() => operations.finalizeCode());
  expect(getState().scenario.answers.EVENT_COMMENTS).toMatchObject([
    {text: 'Wife has, not finished', user: {id: 7}},
  ]);
  open();
  await pressTestId('FooterComment');
  expect(byId('CommentText')!.value).toBe('');
});
