/*
 * Checks when an event that waits for its patient opens, and what the user is told. `open`
 * replaces the request with a promise that the test settles through `answer`, and fake timers move
 * the clock, so a test decides whether the answer, a timer or the network comes first. The mocked
 * `dispatch` is shared, and its calls are cleared before each test.
 */
import {ScenarioApi} from '@/core/requests/scenarios';
import {openDialogs} from '@/platform/dialogs';

import {showWithEmrPatient} from './emrPatient';
import {startScenario} from './state';

jest.useFakeTimers();

const event = {...startScenario, patient: {...startScenario.patient!, emr_patient_id: '5'}};
const getState = jest.fn();
/**
 * Runs operations as the store would, and hands them this same mock, so actions dispatched inside
 * an operation are recorded too.
 */
const dispatch: jest.Mock = jest.fn((given) =>
  typeof given === 'function' ? given(dispatch, getState) : given,
);
const keptPatient = (patient: object) => ({
  type: 'SET_FULL_PATIENT',
  payload: expect.objectContaining(patient),
});

interface Net {
  connected?: boolean;
  badConnection?: boolean;
}

/** Opens the event. `answer` delivers the patient. */
function open(app: Net = {}, isCurrent = () => true) {
  let answer!: (result: object) => void;
  const promise = new Promise((resolve) => (answer = resolve));
  jest.spyOn(ScenarioApi, 'getEmrPatient').mockReturnValue({promise} as any);
  const show = jest.fn();
  // One object serves every read of the state. A test can therefore change the network after the
  // event was opened.
  const state = {app: {connected: true, badConnection: false, ...app}, scenario: event};
  getState.mockReturnValue(state);
  // Dialogs of earlier tests may still be open, so `told` skips as many as there were before.
  const before = openDialogs().length;
  showWithEmrPatient(event, isCurrent, show)(dispatch, () => state as any);
  const told = () =>
    openDialogs()
      .slice(before)
      .map(({title}) => title);
  return {answer, show, state, told};
}

beforeEach(() => dispatch.mockClear());

test('the event opens with its patient', async () => {
  const {answer, show, told} = open();
  expect(show).not.toHaveBeenCalled();
  answer({ok: true, data: {name: 'x'}});
  // Goes well past both timers: a second opening or a late warning would show up below.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(dispatch).toHaveBeenCalledWith(keptPatient({name: 'x'}));
  expect(show).toHaveBeenCalledTimes(1);
  expect(told()).toEqual([]);
});

test('after 30 seconds it opens without, once, and a late patient still comes', async () => {
  const {answer, show, told} = open();
  await jest.advanceTimersByTimeAsync(29_999);
  expect(show).not.toHaveBeenCalled();
  // Completes the 30,000 ms. The patient arrives only after the event has opened.
  await jest.advanceTimersByTimeAsync(1);
  answer({ok: true, data: {name: 'late'}});
  await jest.advanceTimersByTimeAsync(60_000);
  expect(show).toHaveBeenCalledTimes(1);
  expect(told()).toEqual(['Bad Internet Connection']);
  expect(dispatch).toHaveBeenCalledWith(keptPatient({name: 'late'}));
});

test('a connection that turns bad is noticed within 5 seconds', async () => {
  // The request stays unanswered here, so only the repeated look at the network can open the
  // event.
  const {show, state} = open();
  state.app.badConnection = true;
  await jest.advanceTimersByTimeAsync(5000);
  expect(show).toHaveBeenCalledTimes(1);
});

test.each([
  [{connected: false}, 'No Internet Connection'],
  [{badConnection: true}, 'Bad Connection'],
])('with %j it opens at once', (app, title) => {
  const {show, told} = open(app);
  expect(show).toHaveBeenCalledTimes(1);
  expect(told()).toEqual([title]);
});

test('whoever has opened another event hears nothing more of this patient', () => {
  let current = true;
  const {told} = open({badConnection: true}, () => current);
  // Takes the callback that was passed with the request, to report a failed try by hand. The one
  // expected title comes from the opening itself.
  const [, retries] = jest.mocked(ScenarioApi.getEmrPatient).mock.lastCall!;
  current = false;
  retries!(1, 'TIMEOUT_ERROR', 1000);
  expect(told()).toEqual(['Bad Connection']);
});

test('another event was opened meanwhile', async () => {
  let current = true;
  const {answer, show} = open({}, () => current);
  current = false;
  answer({ok: true, data: {}});
  await jest.advanceTimersByTimeAsync(60_000);
  expect(show).not.toHaveBeenCalled();
  expect(dispatch).not.toHaveBeenCalled();
});
