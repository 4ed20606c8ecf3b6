/*
 * Mounts the patient screen over a store from createAppStore, presses and types as a person would,
 * then checks the page text and what has reached the event. Each test starts with open(), which
 * sets user, record system connection, features and event before it renders, because the screen
 * picks its first view as it mounts. Later changes go through operations inside act, so that React
 * has rendered them before the next check. The two groups on searching and on the full list run on
 * fake timers, since both depend on half-second waits.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {ExternalPatientApi} from '@/core/requests/externalPatients';
import {operations as runtimeOperations} from '@/core/runtime';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import {PALS_QUESTION_NUMBER} from '@/scenariomodel/keys';
import {createAppStore} from '@/shell/testing';
import {buttons, pageText, press, show, type} from '@/ui/testPage';

import {PatientInfo} from './PatientInfo';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * What a test may vary about the starting state. Whatever is left out gives a connected record
 * system, no features, an empty patient and an event that belongs to user 7.
 */
interface Given {
  emr?: boolean;
  features?: string[];
  patient?: object;
  ownerId?: number;
  before?: (app: ReturnType<typeof createAppStore>) => void;
}

/** The screen over a running code of user 7, as somebody opens it. */
function open({emr = true, features = [], patient = {}, ownerId = 7, before}: Given = {}) {
  const app = createAppStore();
  const {operations, store} = app;
  operations.setUserId(7);
  operations.setEmrConnection(emr);
  operations.setFeatureAdminData(features);
  operations.create({typeId: 3, ownerId, patient});
  // Runs after the event exists and before the first render, so whatever it leaves in the store is
  // what the screen finds on entry.
  before?.(app);
  show(
    <Provider store={store as never}>
      <PatientInfo goToPage="MainCompressionCB" />
    </Provider>,
  );
  return app;
}

/**
 * The view is read from the title: "Identify Patient" stands only over the search, so any other
 * title counts as the form. The tabs are looked up by the test id of one of them, as both come and
 * go together.
 */
const shown = () => ({
  view: pageText().includes('Identify Patient') ? 'search' : 'form',
  hasTabs: document.querySelector('[data-testid="manualTab"]') !== null,
});

/**
 * The emr_patient_id is what makes this a patient of the record: the screen then hides the tabs
 * and shows the form. A last name alone would count as typed in.
 */
const FROM_RECORD = {emr_patient_id: '1', last_name: 'Berg'};

// Columns: name of the case, starting state, expected view, whether the tabs show, and the one
// button offered. An empty button text means that none of the three is there, either because the
// search is showing or because the event belongs to user 9.
test.each<[string, Given, string, boolean, string]>([
  ['nobody is known yet', {}, 'search', true, ''],
  ['without a record system', {emr: false}, 'form', false, 'Save'],
  ['patients known by their place', {features: ['NOPHI']}, 'form', false, 'Save'],
  ['a patient who was typed in', {patient: {last_name: 'Berg'}}, 'form', true, 'Save'],
  ['a patient of the record', {patient: FROM_RECORD}, 'form', false, 'Reset Patient'],
  ['somebody else’s code', {ownerId: 9}, 'form', false, ''],
])('%s', (_, given, view, hasTabs, button) => {
  open(given);
  expect(shown()).toEqual({view, hasTabs});
  // Other buttons on the page are dropped. Joining the rest also catches a surplus one: Save next
  // to Reset Patient would give "Save,Reset Patient" and fail.
  const offered = buttons().filter((name) => ['Save', 'Reset Patient', 'Save Weight'].includes(name));
  expect(offered.join()).toBe(button);
});

// The last column lists the view after the press and again after each dialog is closed. Type 3
// opens no dialog, so there is one entry; type 6 still shows the form while its dialog waits, then
// the search.
test.each([
  [3, 'at once: all that was entered stays', ['search']],
  [6, 'once that is confirmed, where readings decide', ['form', 'search']],
])('the patient of an event of type %i is reset %s', async (typeId, _, views) => {
  const {operations} = open({patient: FROM_RECORD});
  act(() => void operations.setTypeId(typeId));
  const seen: string[] = [];
  await press('Reset Patient');
  seen.push(shown().view);
  // Without a dialog this loop does nothing, so it is the number of entries in seen that proves
  // whether a question was asked.
  for (const dialog of openDialogs() as any[]) {
    expect(dialog.message).toMatch(/readings.*time zero.*severity/);
    act(() => closeDialog(dialog, dialog.buttons[0].onPress));
    seen.push(shown().view);
  }
  expect(seen).toEqual(views);
});

// An empty list alone doesn't mean that there are no patients. Until the status is SUCCESS the
// page has to show that it is still waiting.
test('that there are no patients is said once the record system has said so', () => {
  const {operations} = open({features: ['EMRShowAllPatients']});
  expect(pageText()).toContain('Loading...');
  act(() => void operations.setListStatus('SUCCESS'));
  expect(pageText()).toContain('No patients available');
});

// The form keeps its own draft: after typing, the event still holds "Berg", and only the press on
// Save carries "Bergman" over.
test('what is typed never touches the event before "Save"', async () => {
  const {getState} = open({emr: false, patient: {last_name: 'Berg'}});
  await type('lastName', 'Bergman');
  expect(getState().scenario.patient).toMatchObject({last_name: 'Berg'});
  await press('Save');
  expect(getState().scenario.patient).toMatchObject({last_name: 'Bergman'});
});

test('a date of birth in another order is refused, and that is said until it is right', async () => {
  open({emr: false});
  const field = () => document.querySelector<HTMLInputElement>('[data-testid=dob]')!.value;
  // Types key by key, each one added to what the field shows at that moment, so that slashes and
  // zeros put in by the field take part as they would for a person. With an empty string it types
  // nothing and only reads the message.
  const said = async (keys: string) => {
    for (const key of keys) await type('dob', field() + key);
    return pageText().includes('Date format must be mm/dd/yyyy');
  };
  // An unfinished year is no error yet: "2/3/19" becomes "02/03/19" without a message.
  expect([await said('2/3/19'), field()]).toEqual([false, '02/03/19']);
  await type('dob', '');
  expect(await said('1950-02-03')).toBe(true);
  await type('dob', '');
  expect([await said('2/3/1950'), field()]).toEqual([false, '02/03/1950']);
  // Here the whole text arrives at once, as when pasted. It is refused with the message, and the
  // field keeps the date it had.
  await type('dob', '1950-02-03');
  expect([await said(''), field()]).toEqual([true, '02/03/1950']);
});

test('what was typed for somebody else is gone once the patient is known', async () => {
  const {operations, getState} = open({emr: false});
  await type('lastName', 'Bergman');
  // The update names the event by its local id, so the new patient lands in the event that is open
  // behind the form.
  const {patient_scenario_id: localId} = getState().scenario;
  act(() => void operations.updateScenarioPatient(localId, '', '', '', {last_name: 'Diaz'}));
  expect(document.querySelector<HTMLInputElement>('[data-testid=lastName]')!.value).toBe('Diaz');
});

// Only the room can be edited for a patient of the record. Saving it must keep emr_patient_id and
// emr_stay_id, and the new room has to appear both on the patient and on the event itself.
test('who is known from the record can be moved to another room, and stays the same patient', async () => {
  const {getState} = open({patient: {...FROM_RECORD, emr_stay_id: 'S1', room: '118'}});
  const isEditable = (name: string) =>
    !document.querySelector<HTMLInputElement>(`[data-testid=${name}]`)!.readOnly;
  expect(['firstName', 'lastName', 'dob', 'mrn', 'room'].filter(isEditable)).toEqual(['room']);
  await type('room', '121');
  expect(shown()).toEqual({view: 'form', hasTabs: false});
  expect(buttons()).toEqual(expect.arrayContaining(['Save', 'Reset Patient']));
  await press('Save');
  const patient = {...FROM_RECORD, emr_stay_id: 'S1', room: '121'};
  expect(getState().scenario).toMatchObject({room: '121', patient});
});

test('a child from the record is weighed all the same', async () => {
  const {operations, getState} = open({patient: FROM_RECORD});
  act(() => void operations.answer({id: PALS_QUESTION_NUMBER, type: 'booleanCB'}, true));
  act(() => void operations.setPalsCB(true));
  expect(buttons()).not.toContain('Save Weight'); // there is none yet
  // The unfinished "12." goes in first, since a person passes through it on the way to 12.5.
  await type('weight', '12.');
  await type('weight', '12.5');
  await press('Save Weight');
  const {answers, custom, patient} = getState().scenario;
  // Nobody pressed "Actual", so the weight is stored as an estimate. 12.5 kg also sets the tape
  // colour to yellow.
  expect(answers[1000]).toMatchObject({answer: '12.5', estimatedWeight: true});
  expect(custom.PALS_TAPE_COLOR?.[1]).toBe('yellow');
  expect(patient).toMatchObject(FROM_RECORD);
});

// Correcting 70 to 7 needs no name and raises no dialog. The weight had been stored as measured,
// and it stays so.
test('a wrong weight is put right although nobody knows yet who the child is', async () => {
  const {operations, getState} = open({emr: false});
  act(() => void operations.answer({id: PALS_QUESTION_NUMBER, type: 'booleanCB'}, true));
  act(() => void operations.enterWeight({answer: '70', estimatedWeight: false}));
  await type('weight', '7');
  await press('Save');
  expect(openDialogs()).toEqual([]);
  expect(getState().scenario.answers[1000]).toMatchObject({answer: '7', estimatedWeight: false});
});

// Columns: the typed weight, the message of the dialog, and the stored answer. A refused weight
// leaves no answer at all, which is why undefined is passed on to toEqual below instead of being
// wrapped in a matcher.
test.each<[string, string, object | undefined]>([
  ['0', 'Enter a weight above 0 kg', undefined],
  ['3400', 'Enter a weight up to 250 kg', undefined],
  ['3.4', '', {answer: '3.4', estimatedWeight: false}],
])('a child of "%s" kg, measured', async (text, said, stored) => {
  const {operations, getState} = open({emr: false});
  act(() => void operations.answer({id: PALS_QUESTION_NUMBER, type: 'booleanCB'}, true));
  await type('weight', text);
  await press('Actual');
  await press('Save');
  expect(openDialogs().map(({message}) => message)).toEqual(said ? [said] : []);
  openDialogs().forEach((dialog) => closeDialog(dialog));
  expect(getState().scenario.answers[1000]).toEqual(stored && expect.objectContaining(stored));
});

// Follows the field and not the event: 4 kg is stored and gives grey, 12.5 is only typed and
// already gives yellow, and an empty field shows no colour.
test('range and colour of the tape belong to the weight in the field, also before it is stored', async () => {
  const {operations} = open({emr: false});
  act(() => void operations.answer({id: PALS_QUESTION_NUMBER, type: 'booleanCB'}, true));
  act(() => void operations.enterWeight({answer: '4', estimatedWeight: true}));
  // Label and value run together because the page text has no space between separate elements.
  expect(pageText()).toContain('3-5 kgColorgrey');
  await type('weight', '12.5');
  expect(pageText()).toContain('kgColoryellow');
  await type('weight', '');
  expect(pageText()).not.toContain('Color');
});

// Losing the connection switches the chosen view to the form for good. When it returns the tabs
// come back, but the view doesn't jump.
test('who loses the record system goes on by hand, and stays there', () => {
  open();
  act(() => void runtimeOperations().setEmrConnection(false));
  expect(shown().view).toBe('form');
  act(() => void runtimeOperations().setEmrConnection(true));
  expect(shown()).toEqual({view: 'form', hasTabs: true});
});

/**
 * The async variant lets promises settle between timers, which a search needs as it awaits its
 * answer inside a timeout.
 */
const passes = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

describe('a search', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test('goes out once, half a second after the last key; a late answer to an older one is left', async () => {
    // Collects the resolvers in the order of the requests, so the test can answer the second
    // before the first.
    const answers: ((result: object) => void)[] = [];
    const asked = jest
      .spyOn(ExternalPatientApi, 'searchEmrPatient')
      .mockReset()
      .mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)));
    open();
    // Every pause of 400 ms is shorter than the wait of 500, so each key starts it afresh. The 100
    // ms after the loop complete the wait for "berg" alone.
    for (const text of ['b', 'be', 'ber', 'berg']) {
      await type('searchTextBox', text);
      await passes(400);
    }
    expect(asked).not.toHaveBeenCalled();
    await passes(100);
    await type('searchTextBox', 'diaz');
    await passes(500);
    expect(asked.mock.calls).toEqual([['berg'], ['diaz']]);

    // The answer for "diaz" comes first; the one for "berg" follows and must not replace it.
    await act(async () => answers[1]!({ok: true, data: [{patient_id: '2', lastname: 'Diaz'}]}));
    await act(async () => answers[0]!({ok: true, data: [{patient_id: '1', lastname: 'Berg'}]}));
    expect(pageText()).toMatch(/1 Results.*Diaz/);
    await press('Clear');
    expect(pageText()).toContain('No search entered');
  });

  test('that fails can be tried again', async () => {
    jest
      .spyOn(ExternalPatientApi, 'searchEmrPatient')
      .mockReset()
      .mockResolvedValueOnce({ok: false, problem: 'SERVER_ERROR'})
      .mockResolvedValueOnce({ok: true, data: []});
    open();
    await type('searchTextBox', 'berg');
    await passes(500);
    expect(pageText()).toContain('Could not search for patient.');
    // Trying again takes the same path as typing, so the wait of 500 ms has to pass once more
    // before the second answer is used.
    await press('Try again.');
    await passes(500);
    expect(pageText()).toContain('No results found');
  });
});

describe('the list of all patients', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  // Both patients share a name, so only the id and the room tell their rows apart.
  const berg = (patient_id: string, room: string) => ({
    ...{patient_id, lastname: 'Berg', firstname: 'Ida'},
    locations: [{roomname: room}],
  });

  /** The form as somebody opens it hours after the sign-in. The test gives the record system's answer. */
  function openLater() {
    // The promise runs its executor at once, so answer is set before anybody can call it.
    let answer!: (result: object) => void;
    const asked = jest
      .spyOn(ExternalPatientApi, 'getPatientList')
      .mockReset()
      .mockReturnValueOnce(new Promise((resolve) => (answer = resolve as never)));
    open({
      features: ['EMRShowAllPatients'],
      // Signs somebody in and leaves an old list with a failed status, so the screen opens with
      // rows to show while the new request is still pending.
      before: ({operations, dispatch}) => {
        operations.setUserLoggedIn(true);
        dispatch({type: 'SET_API_TOKEN', payload: 'ann'});
        operations.setEmrPatientList([berg('1', '214')]);
        operations.setListStatus('ERROR'); // of somebody's record, which could not be loaded
      },
    });
    return {asked, answers: (result: object) => act(async () => answer(result))};
  }

  // Looks upwards from the first row for a wrapper that has switched off pointer events.
  const takesPresses = () =>
    !document.querySelector('[data-testid="0select"]')!.closest('[style*="pointer-events: none"]');

  test('is loaded anew with the form. What has moved takes no press for a moment', async () => {
    const {asked, answers} = openLater();
    expect(asked).toHaveBeenCalledTimes(1);
    await type('searchTextBox', 'berg');
    expect(pageText()).toMatch(/1 Results.*Room #: 214/);
    await passes(500);
    // Patient 2 now takes the first row, where patient 1 was: a press already on its way would hit
    // the wrong person.
    await answers({ok: true, data: [berg('2', '215'), berg('1', '301')]});
    expect(pageText()).toMatch(/2 Results.*Room #: 215.*Room #: 301/);
    expect(takesPresses()).toBe(false);
    await passes(500);
    expect(takesPresses()).toBe(true);
  });

  // The message takes the place of the count above the old rows, and no dialog interrupts.
  test('stays as it was when that fails, and says so', async () => {
    const {answers} = openLater();
    await answers({ok: false});
    expect(pageText()).toMatch(/Error loading patient list.*Room #: 214/);
    expect(openDialogs()).toEqual([]);
  });
});

test('the list keeps its filter when it is loaded anew', async () => {
  const {operations} = open({features: ['EMRShowAllPatients']});
  const list = ['Berg', 'Diaz'].map((lastname) => ({lastname, patient_id: lastname}));
  act(() => {
    operations.setEmrPatientList(list);
    operations.setListStatus('SUCCESS');
  });
  await type('searchTextBox', 'ber');
  // Bernal matches "ber" and joins the rows, while Diaz stays hidden: the filter is applied to the
  // new list as well.
  act(() => void operations.setEmrPatientList([...list, {lastname: 'Bernal', patient_id: '3'}]));
  expect(pageText()).toMatch(/2 Results.*Berg.*Bernal/);
  expect(pageText()).not.toContain('Diaz');
});
