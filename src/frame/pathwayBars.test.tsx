/*
 * Renders the screen of a pathway on a real store and checks its clocks, patient bars, tabs and
 * questions for each kind of care. showEvent loads an event of a given type whose owner is the
 * signed-in user 7 unless a test says otherwise. The clock is frozen at NOW for each test and
 * times are written as seconds before it, so the expected texts follow from the numbers. The last
 * tables call the helpers of the sepsis bar directly.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {openDialogs} from '@/platform/dialogs';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, pressTestId, show, type} from '@/ui/testPage';

import {PathwayScreen} from './PathwayScreen';
import {shortOutcome, timeZeroTone} from './SepsisPatientBar';
import {StrokePatientBar} from './StrokePatientBar';

// Jest has no font files. The phone of the header shows its name.
jest.mock(
  '@expo/vector-icons/Ionicons',
  () =>
    ({name}: {name: string}) =>
      name === 'call' ? name : null,
);

const NOW = new Date('2024-03-05T16:00:00Z');
/**
 * Counts back from NOW: ago(65) is 15:58:55 UTC, which a clock on the page shows as 1m:05s.
 */
const ago = (seconds: number) => new Date(NOW.getTime() - seconds * 1000).toISOString();

/**
 * With ownerId 8 the user watches, and with a status other than "active" the event is archived.
 * Both change which bars and buttons appear.
 */
function showEvent(
  typeId: number,
  answers: ScenarioAnswers,
  {ownerId = 7, status = 'active', custom = {}} = {},
) {
  const navigate = jest.fn();
  const phone = createAppStore(navigate);
  phone.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  phone.operations.setUserLoggedIn(true);
  // The whole scenario is replaced, laid over startScenario so that fields not given here still
  // have their starting values.
  phone.dispatch({
    type: 'SET_SCENARIO',
    payload: {
      ...startScenario,
      ...{patient_scenario_id: 'a', typeId, ownerId, status, custom, answers},
      ...{initials: 'AB', room: '12'},
    },
  });
  show(
    <Provider store={phone.store as never}>
      <LayerHost>
        <PathwayScreen backTarget="EventsMain" title="Page" />
      </LayerHost>
    </Provider>,
  );
  return {...phone, navigate};
}

// queueMicrotask stays real: work queued through a faked one would wait until a test moved the
// clock, and awaited presses could hang.
beforeEach(() => jest.useFakeTimers({now: NOW, doNotFake: ['queueMicrotask']}));
afterEach(() => jest.useRealTimers());

test('a second changes the text of its clock and draws nothing else anew', () => {
  // 4000 seconds are 1 hour, 6 minutes and 40 seconds. One second later that clock still reads
  // 1h:06m, so the arrival is the one text that may change. The two answers spell their time key
  // differently, and both are read.
  showEvent(2, {
    5104: {answer: true, SelectionText: ago(4000)},
    5105: {answer: true, selectionText: ago(65)},
  });
  expect(pageText()).toContain('Arrival:1m:05sLast Normal:1h:06mPreNIH:0Pts');
  const observer = new MutationObserver(() => undefined);
  observer.observe(document.body, {subtree: true, childList: true, characterData: true, attributes: true});
  act(() => void jest.advanceTimersByTime(1000));
  expect(observer.takeRecords().map(({target}) => target.textContent)).toEqual(['1m:06s']);
});

// The last column lists what can be pressed. A watcher loses the pencil of time zero and the score
// button but keeps the patient, and an archived event has nothing to press in its bar.
test.each<[string, number, object, string, string[]]>([
  ['sepsis', 1, {}, 'PatientAB12Arrival:-- : --Time Zero:-- : --', ['Patient AB 12']],
  [
    'sepsis from the record',
    6,
    {},
    'PatientAB12Time Zero:-- : --Outcome:Outcome Pending',
    ['Patient AB 12', 'Set Time Zero, -- : --'],
  ],
  ['a heart attack', 5, {}, 'Since Onset:-- : --Score:0 Pts', ['Patient AB 12', 'Score: 0 Pts']],
  ['a watched heart attack', 5, {ownerId: 8}, 'Score:0 Pts', ['Patient AB 12']],
  ['watched sepsis from the record', 6, {ownerId: 8}, 'Time Zero:', ['Patient AB 12']],
  ['an archived stroke', 2, {status: 'complete'}, 'Patient: AB Room: 12 Facility:', []],
])('the bar of %s', (_, typeId, event, text, pressed) => {
  showEvent(typeId, {}, event);
  expect(pageText().replaceAll(/\s+/g, ' ')).toContain(text);
  // The buttons of the event bar are filtered out, so that the rest of the list must match
  // exactly; an extra button would fail the row.
  expect(buttons().filter((name) => !['Back', 'Home', 'Notifications, 0'].includes(name))).toEqual(pressed);
});

test('the header of a heart attack has a phone', () => {
  // The mocked icon prints its name for the phone alone, so "call" in the page text means that the
  // phone is there.
  const hasPhone = (typeId: number) => {
    showEvent(typeId, {});
    return pageText().includes('call');
  };
  expect([1, 2, 5].map(hasPhone)).toEqual([false, false, true]);
});

test('a time zero that the owner has moved is counted from at once, also where somebody watches', () => {
  const {dispatch, getState} = showEvent(6, {2164: {answer: ago(600)}}, {ownerId: 8});
  expect(pageText()).toContain('Time Zero:10m : 00s');
  const answers = {2164: {answer: ago(10_200)}, stepOneOutcome: {id: 1}};
  // A new scenario replaces the one on display, and the clock must drop its old start: 600 seconds
  // read 10m : 00s, 10,200 read 2h : 50m. That age alone makes the tone an alert, as outcome 1
  // does not when a recent time zero is set.
  act(() => void dispatch({type: 'SET_SCENARIO', payload: {...getState().scenario, answers}}));
  expect(pageText()).toContain('Time Zero:2h : 50m');
  expect(timeZeroTone(getState())).toBe('alert');
});

// The external id goes before the record's own id. An empty id counts as unknown, and the bar
// falls back to initials and room.
test.each([
  [{emr_patient_id: '70005'}, 'MRN:70005AB'],
  [{emr_patient_id: '70005', external_patient_id: '1070005'}, 'MRN:1070005AB'],
  [{emr_patient_id: ''}, 'PatientAB12'],
])('who is known to the medical record as %j', (patient, text) => {
  const {operations} = showEvent(6, {});
  act(() => {
    operations.setEmrConnection(true);
    operations.setPatientInfo('AB', '12', '', patient, false);
  });
  expect(pageText()).toContain(text);
});

test('the pencil of time zero asks for it', async () => {
  showEvent(6, {});
  await press('Set Time Zero, -- : --');
  expect(openDialogs().map(({title}) => title)).toEqual(['Time Zero']);
});

test('a patient who is asked for needs initials or a room, where the screen says so', async () => {
  const {operations, getState, store} = showEvent(2, {});
  // showEvent has filled in initials and room, so both are emptied first; otherwise the form would
  // have a valid patient from the start.
  act(() => {
    operations.setPatientInfo('', '', '', null, false);
    operations.setPatientModalVisible(true);
  });
  show(
    <Provider store={store as never}>
      <LayerHost>
        <StrokePatientBar patientInfoRequired />
      </LayerHost>
    </Provider>,
  );
  // The first try is refused with both fields empty. A room alone is then enough: "12b" is stored
  // in capitals and the form closes.
  await press('Submit');
  expect(pageText()).toContain('Initials or room # is required');
  await press('OK');
  await type('patient-room', '12b');
  await press('Submit');
  expect([getState().scenario.room, getState().events.patientModalVisible]).toEqual(['12B', false]);
});

test('the tabs lead to the steps, the document and, with a hospital, the team', async () => {
  const {navigate, operations} = showEvent(5, {});
  // No entity and an entity with id 0 both mean no hospital, so neither may show the team tab.
  for (const entity of [null, {entity_id: 0}]) {
    act(() => operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN', entity));
    expect(document.querySelector('[data-testid="FooterInvite"]')).toBeNull();
  }
  act(() => operations.setUserInfo(7, 'Ann', 'Lee', 'North', 'RN', {entity_id: 12}));
  for (const tab of ['FooterSteps', 'FooterDocument', 'FooterInvite']) await pressTestId(tab);
  expect(navigate.mock.calls.map(([route]) => route)).toEqual(['HeartAttackSteps', 'DocumentView', 'Invite']);
});

// The leading "PATIENT" is dropped, "HAS" goes with it, and "DOES NOT HAVE" becomes "NO". A text
// that does not begin that way comes through unchanged.
test.each([
  ['Outcome Pending', 'Outcome Pending'],
  ['PATIENT DOES NOT HAVE SIRS', 'NO SIRS'],
  ['PATIENT MAY HAVE SIRS', 'MAY HAVE SIRS'],
  ['PATIENT HAS SEVERE SEPSIS OR SEPTIC SHOCK', 'SEVERE SEPSIS OR SEPTIC SHOCK'],
])('%s is shown as %s', (outcome, text) => {
  expect(shortOutcome(outcome)).toBe(text);
});

// With no time zero, type 6 is on alert for step one outcome 1 or step two outcome 4, and step two
// outcome 5 calms outcome 1 again; type 1 stays normal. With a time set its age counts: 60 seconds
// are normal, 9001, a second over two and a half hours, are an alert. A completed bundle outranks
// that age.
test.each([
  [6, {stepOneOutcome: {id: 1}}, 'alert'],
  [6, {stepOneOutcome: {id: 3}, stepTwoOutcome: {id: 4}}, 'alert'],
  [6, {stepOneOutcome: {id: 1}, stepTwoOutcome: {id: 5}}, 'normal'],
  [6, {stepOneOutcome: {id: 2}}, 'normal'],
  [1, {stepOneOutcome: {id: 1}}, 'normal'],
  [6, {stepOneOutcome: {id: 1}, 2164: {answer: ago(60)}}, 'normal'],
  [1, {2164: {answer: ago(9001)}}, 'alert'],
  [1, {2164: {answer: ago(9001)}, threeHourBundleCompleteOutcome: {id: 15}}, 'complete'],
])('care type %i with %j has a time zero that is %s', (typeId, answers, tone) => {
  const {getState} = showEvent(typeId, answers);
  expect(timeZeroTone(getState())).toBe(tone);
});
