/*
 * Runs the document screen and the notes screen against a store built by createAppStore, pressing
 * buttons by their label and checking the page text, the store or the calls to the server. Each
 * test opens an event through phoneWith, which fills the store before it renders. Time stands
 * still at a fixed moment until a test moves it, so polling and displayed times can be checked to
 * the second. Where a test needs answers from the server, a spy on the API supplies them.
 */
import {act, type ReactNode} from 'react';
import {Provider} from 'react-redux';

import {RequestQueue} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {cancelDialogs} from '@/platform/dialogs';
import {setScenario} from '@/scenariomodel/scenario/load';
import {ann, at, bob, codeBlue} from '@/scenariomodel/testing/code';
import type {Scenario} from '@/scenariomodel/types';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, show, type} from '@/ui/testPage';

import {DocumentView} from './DocumentView';
import {ManageNotesLegacy} from './ManageNotesLegacy';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * The fake clock starts here. Stored stamps read 16:00:00 GMT, while the page shows the same
 * moment as 10:00:00 CST.
 */
const NOW = new Date(at('16:00:00'));
/**
 * CODE must equal CareScenarioIds.CODEBLUEID: otherwise the row about a code shown live would poll
 * once instead of not at all.
 */
const [SEPSIS, STROKE, CODE, HEART_ATTACK] = [1, 2, 3, 5];

// The void drops the returned jest object, since jest-circus accepts nothing but a promise or
// undefined from a hook.
beforeEach(() => void jest.useFakeTimers({now: NOW}));
// The page goes first, while the fake timers are still installed, so that its effects clear their
// intervals on the clock that created them.
afterEach(() => {
  show(null);
  cancelDialogs();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/**
 * The async variant lets promises settle between timers, and act applies the resulting renders.
 * After awaiting it, a request answered meanwhile has reached the page.
 */
const passes = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));

/**
 * These serve both as the starting state and as the expected result, so tests that need more notes
 * build a new array instead of pushing here.
 */
const notes = [
  {text: 'Allergic to latex', time: at('15:10:00'), user: bob},
  {text: 'Wrong patient', time: 'Tue, 05 Mar 2024 15:20:00 GMT', user: ann, deleted: true},
];

/** Ann's phone with an event open, hers unless somebody else owns it. */
function phoneWith(event: Partial<Scenario>, Screen: (inputs: object) => ReactNode = DocumentView) {
  // The store gets this mock for navigation, and it is handed back so that a test can look at it.
  const navigate = jest.fn();
  const phone = createAppStore(navigate);
  // Ties the local id 'a' to the server's 42. That is why events are opened as 'a' while the
  // mocked answers carry patient_scenario_id 42.
  RequestQueue.setKmap([{localID: 'a', serverID: 42}]);
  phone.operations.setUserInfo(ann.id, 'Ann', 'Lee', '', 'RN');
  phone.operations.setUserLoggedIn(true);
  const open = {...startScenario, patient_scenario_id: 'a', serverId: 42, status: 'active', ownerId: ann.id};
  // The given event is spread last and replaces whole fields: passing answers drops the default
  // notes rather than merging with them.
  phone.dispatch(setScenario({...open, typeId: HEART_ATTACK, answers: {EVENT_NOTES: {notes}}, ...event}));
  // Two minutes before the clock, so a page that shows the age of its copy (09:58:00 CST) differs
  // from one that shows its opening time (10:00:00 CST).
  phone.operations.setEventSeenAt(at('15:58:00'));
  // Can be called again by a test to render anew on the same store, as happens when the screen
  // comes back after a lock.
  const showScreen = () =>
    show(
      <Provider store={phone.store as never}>
        <LayerHost>
          <Screen />
        </LayerHost>
      </Provider>,
    );
  showScreen();
  // notes is a function because the state is replaced on change; a value taken here would stay at
  // what it was on opening.
  return {...phone, showScreen, navigate, notes: () => phone.getState().scenario.answers.EVENT_NOTES?.notes};
}

test('a watcher sees how old the copy is: only an answer of the server makes it newer', async () => {
  // Holds one settling function per request, in the order of asking, so the test decides when each
  // is answered and whether it fails.
  const answers: ((isThere: boolean) => void)[] = [];
  jest.spyOn(ScenarioApi, 'getScenario').mockImplementation((() => {
    const scenario = {answers: {EVENT_NOTES: {notes: [...notes, {text: 'Aspirin given'}]}}, custom: {}};
    const data = {patient_scenario_id: 42, owner_id: bob.id, scenario};
    const promise = new Promise((resolve, reject) =>
      answers.push((isThere) => (isThere ? resolve({ok: true, data}) : reject({problem: 'NETWORK_ERROR'}))),
    );
    return {promise};
  }) as never);

  // A watcher subscribes on entry instead of asking, so the first request comes from the interval,
  // after ten seconds.
  phoneWith({ownerId: bob.id});
  expect(pageText()).toContain('Last Updated 09:58:00 CST');
  await passes(10);
  // The first request fails. Ten seconds later the second is out, yet the time must still be the
  // old one.
  answers[0]!(false);
  await passes(10);
  expect(pageText()).toContain('Last Updated 09:58:00 CST');
  answers[1]!(true);
  await passes(1);
  // Twenty seconds had passed when the second answer came, hence 10:00:20; the last second merely
  // lets it arrive.
  expect(pageText()).toContain('Last Updated 10:00:20 CST');
  expect(pageText()).toContain('Aspirin given');
  // Taking the page away must stop the interval. Thirty more seconds would otherwise add three
  // requests to the two.
  show(null);
  await passes(30);
  expect(answers).toHaveLength(2);
});

test('the document of an owner, and its mail, have what another phone of theirs has entered since', async () => {
  // Plays the server's list. Each answer gets a copy, so a later push shows up in the next answer
  // and not in one already given.
  const there = [...notes];
  jest.spyOn(ScenarioApi, 'getScenario').mockImplementation((() => {
    const scenario = {typeId: HEART_ATTACK, answers: {EVENT_NOTES: {notes: [...there]}}, custom: {}};
    const data = {patient_scenario_id: 42, owner_id: ann.id, status: 'active', scenario};
    return {promise: Promise.resolve({ok: true, data})};
  }) as never);
  const mail = jest.spyOn(ScenarioApi, 'email');
  mail.mockReturnValue({promise: Promise.resolve({ok: true})} as never);
  const enter = (text: string) => there.push({text, time: at('15:59:00'), user: ann});

  // Entered before the phone opens the event, so the request made on entry has to bring it.
  enter('Aspirin given');
  phoneWith({initials: 'A B', room: '12', patient: {last_name: 'Marsh'} as Scenario['patient']});
  await passes(1);
  expect(pageText()).toContain('Aspirin given');
  expect(pageText()).toContain('Last Updated 10:00:00 CST');
  await press('Share');
  await press('Email');
  await type('MailAddress', 'records@north.example');
  // Entered after that request. An owner's page does not poll here, so the mail contains this note
  // only if sending fetches the entries again.
  enter('Family informed');
  await press('SEND');
  await passes(1);
  expect(JSON.stringify(mail.mock.lastCall)).toContain('Family informed');
  expect(pageText()).toContain('Last Updated 10:00:00 CST'); // when it was opened
});

// The last column counts requests within ten seconds, which is one tick of the interval. An owner
// asks on entry and not at the tick; a watcher asks at the tick and not on entry. The live feature
// silences the tick for a code alone, so a watched pathway still asks once.
test.each([
  ['its owner, once', {typeId: HEART_ATTACK}, [], 1],
  ['a watcher of a code that is shown live', {typeId: CODE, ownerId: bob.id}, ['RealTimeDocument'], 0],
  ['a watcher of another code', {typeId: CODE, ownerId: bob.id}, [], 1],
  ['a watcher of a pathway', {typeId: STROKE, ownerId: bob.id}, ['RealTimeDocument'], 1],
])('%s asks the server for entries: %#', async (_who, event, features, requests) => {
  const asked = jest.spyOn(ScenarioApi, 'getScenario');
  const {operations} = phoneWith(event);
  // Set after rendering, yet in time: the interval reads the state at each tick, not when it is
  // created.
  operations.setFeatureAdminData(features);
  await passes(10);
  expect(asked).toHaveBeenCalledTimes(requests);
});

test('an owner who only reads the code sees what another phone of theirs enters, and sends nothing', async () => {
  const running = {
    ...codeBlue({103: {history: [{answer: 'start', time: at('15:59:00')}]}}),
    custom: {CB_MODE: 2},
  };
  const dose = {
    history: [{value: 1, startTime: at('15:59:30')}],
    startTime: at('15:59:30'),
    running: true,
    dosageCount: 1,
  };
  // Reassigned further down. The mock reads the variable when it is called, so later requests are
  // answered with the dose.
  let scenario = running;
  const asked = jest.spyOn(ScenarioApi, 'getScenario');
  asked.mockImplementation((() => {
    const data = {patient_scenario_id: 42, owner_id: ann.id, status: 'active', scenario};
    return {promise: Promise.resolve({ok: true, data})};
  }) as never);
  const sent = jest.spyOn(ScenarioApi, 'scenarioUpdate');

  const {operations, getState} = phoneWith({
    ...running,
    patient_scenario_id: 'a',
    serverId: 42,
    ownerId: ann.id,
  });
  await passes(10);
  expect(asked).toHaveBeenCalledTimes(1); // she runs it on this phone
  // From here the phone no longer runs the code but reads it, and the next tick, at twenty
  // seconds, asks the server.
  act(() => void operations.setDisableActiveTab(true));
  scenario = {...running, answers: {...running.answers, 202: dose}};
  await passes(11);
  expect(getState().scenario.answers[202]).toMatchObject({dosageCount: 1});
  // The displayed time also changes its source: from the moment of opening, 10:00:00, to that of
  // the last answer.
  expect(pageText()).toContain('Last Updated 10:00:20 CST');
  // Entries taken over from the server must not be sent back as if they had been made here.
  expect(sent).not.toHaveBeenCalled();
});

// The button is offered to the owner in mode 1, and in mode 3 as long as ROSC_SHOW_LOST_PULSE is
// set.
test.each([
  ['unstable', {CB_MODE: 1}, {}, true],
  ['just returned', {CB_MODE: 3, ROSC_SHOW_LOST_PULSE: true}, {}, true],
  ['returned long ago', {CB_MODE: 3, ROSC_SHOW_LOST_PULSE: false}, {}, false],
  ['pulseless', {CB_MODE: 2}, {}, false],
  ['watched', {CB_MODE: 1}, {ownerId: bob.id}, false],
])('lost pulse, %s', async (_state, custom, event, isOffered) => {
  const {getState} = phoneWith({
    ...codeBlue({}),
    patient_scenario_id: 'a',
    ownerId: ann.id,
    custom,
    ...event,
  });
  expect(buttons().includes('Lost Pulse')).toBe(isOffered);
  if (!isOffered) return;
  await press('Lost Pulse');
  // A minute goes by before the question is confirmed. The entry must still carry 16:00:00, the
  // time of the first press, not 16:01:00.
  await passes(60);
  await press('Yes');
  expect(getState().scenario.answers[602]!.history).toMatchObject([{time: at('16:00:00')}]);
});

// Resuming needs ownership and a status that is active or empty. In mode 4 the outcome is asked
// for instead, until 500 has an answer. That answer is 0 in these rows, so its presence counts and
// not its truthiness, and a struck-out one counts as absent.
test.each<[string, Partial<Scenario>, string[]]>([
  ['left', {custom: {CB_MODE: 2}}, ['Resume Resuscitation']],
  ['begun by mistake', {custom: {CB_MODE: 0}, answers: {}}, ['Resume Resuscitation']],
  ['a colleague’s', {custom: {CB_MODE: 2}, ownerId: bob.id}, []],
  ['nobody’s', {custom: {CB_MODE: 2}, ownerId: 0}, []],
  ['without a status', {custom: {CB_MODE: 2}, status: ''}, ['Resume Resuscitation']],
  ['ended', {custom: {CB_MODE: 2}, status: 'complete'}, []],
  ['archived', {custom: {CB_MODE: 2}, status: 'archive'}, []],
  ['inactive', {custom: {CB_MODE: 2}, status: 'inactive'}, []],
  ['over by itself', {custom: {CB_MODE: 4}}, ['Record Outcome']],
  ['over as somebody said', {custom: {CB_MODE: 4}, answers: {500: {answer: 0}}}, []],
  [
    'over, and its outcome was struck out',
    {custom: {CB_MODE: 4}, answers: {500: {answer: 0}, EVENT_DOC_DELETED_ENTRIES: {500: {}}}},
    ['Record Outcome'],
  ],
  ['no code', {typeId: SEPSIS}, []],
])('the way back into a code: %s', (_, event, expected) => {
  // The row comes last, so it can override the owner, the status or the answers that are set
  // before it.
  const {operations} = phoneWith({...codeBlue({}), patient_scenario_id: 'a', ownerId: ann.id, ...event});
  act(() => void operations.setDisableActiveTab(true));
  const offered = buttons().filter((name) => /^(Resume|Record)/.test(name));
  expect(offered).toEqual(expected);
});

test('after a code, the checklist ticks what the team has entered and not struck out', () => {
  // The key '501-0' strikes out the first item of answer 501. It was the sole name, so the staff
  // entry loses its tick, while 1010 keeps its own.
  const answers = {
    501: {id: 501, type: 'cbStaff', answer: ['Dr Hale'], time: at('16:00:00')},
    1010: {id: 1010, type: 'basicText', answer: 'ICU', time: at('16:00:00')},
    EVENT_DOC_DELETED_ENTRIES: {'501-0': {}},
  };
  phoneWith({...codeBlue(answers), patient_scenario_id: 'a', ownerId: ann.id, custom: {CB_MODE: 4}});
  expect(buttons()).toEqual(
    expect.arrayContaining(['Resuscitation Staff Entry', 'Post-Resuscitation Disposition, done']),
  );
});

// The lists are compared in full and in order. Photos are offered for the owner's default event
// but not for sepsis, although the feature is on in each row.
test.each([
  ['own', {}, ['Entered In Error / Training', 'Share', 'Manage Notes', 'Manage Photos']],
  ['watched', {ownerId: bob.id}, ['Take Ownership', 'Share']],
  ['archived', {status: 'complete'}, ['Reactivate Event', 'Share']],
  ['sepsis', {typeId: SEPSIS}, ['Entered In Error / Training', 'Share', 'Manage Notes']],
])('what can be done with an event: %s', async (_name, event, expected) => {
  const {operations} = phoneWith(event);
  act(() => void operations.setFeatureAdminData(['Pictures']));
  const offered = /^(Entered|Take|Reactivate|Share|Manage)/;
  expect(buttons().filter((name) => offered.test(name))).toEqual(expected);
});

test('a document is filed for a known patient only, and its event is marked until the answer comes', async () => {
  // Filled in when the mocked request is made, which leaves the request pending until the test
  // calls it.
  let answer!: (result: object) => void;
  const sent = jest
    .spyOn(UserApi, 'sendEmrDocument')
    .mockReturnValue({promise: new Promise((resolve) => (answer = resolve))} as never);
  const {operations, getState, dispatch} = phoneWith({typeId: STROKE});
  act(() => void operations.setEmrConnection(true));
  const file = async () => {
    await press('Share');
    await press('EMR Record');
  };
  // The event has no patient yet, so this attempt ends in a dialog and sends nothing.
  await file();
  expect(pageText()).toContain('Choose EMR Patient');
  await press('OK');
  expect(sent).not.toHaveBeenCalled();

  const patient = {emr_patient_id: '55', emr_stay_id: 8} as Scenario['patient'];
  act(() => void dispatch({type: 'SET_SCENARIO', payload: {...getState().scenario, patient}}));
  await file();
  const data = expect.arrayContaining([expect.objectContaining({text: 'Notes'})]);
  // The numeric stay id 8 goes out as the text '8', and the event is named by its local id.
  expect(sent).toHaveBeenCalledWith('55', '8', 'a', {preNih: 0, postNih: 0, data});
  // Another event is marked while the first is still being sent. When the answer comes, just the
  // event's own mark may go, so the list has to be read afresh then.
  operations.setEmrSendingScenarioIds([...getState().user.EmrSendingScenarioIds, 'another']);
  await act(async () => answer({ok: true}));
  expect(pageText()).toContain('EMR Document Sent');
  await press('OK');
  expect(getState().user.EmrSendingScenarioIds).toEqual(['another']);
});

test('a note is written, changed, deleted and brought back by its author', async () => {
  const phone = phoneWith({}, ManageNotesLegacy);
  // Deleted notes stay hidden until they are asked for.
  expect(buttons()).not.toContain('Deleted: Wrong patient');
  await press('Allergic to latex');
  expect(pageText()).toContain('Last updated: 3/5/2024 09:10 CST');
  // The note was written by the other user, so owning the event is not enough to edit it.
  expect(buttons()).not.toContain('Edit Note');
  await press('Back to Manage Notes');

  await press('Add Note');
  await type('NoteText', ' Family informed');
  await press('Save Note');
  // No test time passes between the steps, so one stamp fits them all. The leading space in the
  // text is kept as typed.
  const stamp = {time: 'Tue, 05 Mar 2024 16:00:00 GMT', user: {id: 7, email: '', name: 'Ann Lee'}};
  expect(phone.notes()).toEqual([...notes, {text: ' Family informed', ...stamp}]);

  await press(' Family informed');
  await press('Delete Note');
  // Deleting sets a flag and leaves the note at its index, which is what makes recovery possible.
  expect(phone.notes()?.[2]).toEqual({text: ' Family informed', ...stamp, deleted: true});
  await press('Show Deleted Notes');
  await press('Deleted:  Family informed');
  // An open note replaces the list along with its buttons. After recovery the list is back with
  // deleted notes still showing.
  expect(buttons()).not.toContain('Hide Deleted Notes');
  await press('Recover Note');
  expect(buttons()).toContain('Hide Deleted Notes');
  await press(' Family informed');
  await press('Edit Note');
  await type('NoteText', 'Family called');
  await press('Save Note');
  // toEqual would not accept deleted: false here, so saving an edit has to store the recovered
  // note without that flag.
  expect(phone.notes()).toEqual([...notes, {text: 'Family called', ...stamp}]);
});

test('an empty place among the notes hides none of the others, and keeps its number', async () => {
  // The gap puts the deleted note at index 2, though it is the second real one. Recovery must
  // write to 2; counting without the gap would hit the empty place.
  const withGap = [notes[0], null, notes[1]] as typeof notes;
  const phone = phoneWith({answers: {EVENT_NOTES: {notes: withGap}}}, ManageNotesLegacy);
  await press('Show Deleted Notes');
  await press('Deleted: Wrong patient');
  await press('Recover Note');
  expect(phone.notes()).toEqual([notes[0], null, {...notes[1], deleted: false}]);
});

test('who has lost the event while writing keeps the text, and changes nothing', async () => {
  const phone = phoneWith({}, ManageNotesLegacy);
  await press('Add Note');
  await type('NoteText', 'Late');
  // Ownership moves while the editor is open. The check therefore has to happen on saving, not
  // just when the editor is opened.
  act(() => void phone.operations.setOwnerId(bob.id));
  await press('Save Note');
  expect(pageText()).toContain('Only the owner can change this event.');
  await press('Close');
  expect(document.querySelector<HTMLTextAreaElement>('[data-testid="NoteText"]')!.value).toBe('Late');
  expect(phone.notes()).toEqual(notes);
});

test('a note that the lock takes away is there again, until it is saved or cancelled', async () => {
  // The test before leaves 'Late' unsaved under event 'a'. This one uses 'b' and expects its first
  // note to open empty.
  const {showScreen, notes: stored} = phoneWith({patient_scenario_id: 'b'}, ManageNotesLegacy);
  // Looks the field up on every call, because each opening of the editor may bring a new element.
  const text = () => document.querySelector<HTMLTextAreaElement>('[data-testid="NoteText"]')!.value;
  // The empty field at the start of the second round proves that Cancel dropped the draft; the
  // check after the loop proves the same for saving.
  for (const end of ['Cancel', 'Save Note']) {
    await press('Add Note');
    expect(text()).toBe('');
    await type('NoteText', 'Family called');
    showScreen();
    await press('Add Note');
    expect(text()).toBe('Family called');
    await press(end);
  }
  // Exactly one note was added in two rounds, so the cancelled one never reached the store.
  expect(stored()).toMatchObject([...notes, {text: 'Family called'}]);
  await press('Add Note');
  expect(text()).toBe('');
});
