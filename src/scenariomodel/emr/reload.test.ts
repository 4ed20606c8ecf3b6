/*
 * Runs the reload of a patient against a store from the app's test helper, with a stubbed request
 * that stays pending until the test settles it. A test calls refresh(), changes the event, patient
 * or screen while the request is under way, then answers and checks the emr state, the routes in
 * `moves` and the dialogs. Fake timers drive both the five-second look at the connection and the
 * delay before the screen returns.
 */
import {ScenarioApi} from '@/core/requests/scenarios';
import {navigate} from '@/core/runtime';
import {openDialogs} from '@/platform/dialogs';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {Scenario} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

/**
 * The type and status must pass the check in followPatient, or the test of a changed patient would
 * see no second request.
 */
const event = (localId: string) =>
  ({
    ...startScenario,
    ...{patient_scenario_id: localId, typeId: 6, status: 'active'},
    patient: {emr_patient_id: `record of ${localId}`},
  }) as Scenario;

/** Asks for the patient anew on the steps' screen. The test gives the answer. */
function refresh() {
  const moves: string[] = [];
  const app = createAppStore((route) => moves.push(route));
  app.dispatch({type: 'SET_SCENARIO', payload: event('a')});
  navigate('SepsisStepsEMR');
  // The executor of a Promise runs at once, so `answer` is set before anything can call it.
  let answer!: (result: object) => void;
  const promise = new Promise<object>((resolve) => (answer = resolve));
  const request = jest.spyOn(ScenarioApi, 'getEmrPatient').mockReturnValue({promise} as never);
  app.operations.getEmrPatient();
  const answers = async (result: object) => {
    answer(result);
    // Long enough for the loading view to give way to the screen again; after 500 ms it is still
    // showing.
    await jest.advanceTimersByTimeAsync(1000);
  };
  return {
    ...app,
    moves,
    answer,
    answers,
    // A function, because a state object taken here would still show the values from before the
    // answer.
    emr: () => app.getState().emr,
    request,
    retries: request.mock.lastCall![1] as () => void,
  };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('new readings are stored, and the screen is shown again with them', async () => {
  const {answers, emr, moves} = refresh();
  expect(emr().loadingPatient).toBe(true);
  await answers({ok: true, data: {patient_id: 1}});
  expect(emr()).toMatchObject({loadingPatient: false, fullPatient: {patient_id: 1}});
  expect(moves).toEqual(['SepsisStepsEMR', 'LoadingView', 'SepsisStepsEMR']);
});

test('readings never reach another patient’s event', async () => {
  const {answers, emr, moves, dispatch} = refresh();
  dispatch({type: 'SET_SCENARIO', payload: event('b')});
  await answers({ok: true, data: {patient_id: 1}});
  expect([emr().fullPatient, moves]).toEqual([null, ['SepsisStepsEMR']]);
});

test('an event that begins while readings are on their way for another can ask for its own', () => {
  const {operations, emr} = refresh();
  operations.create({typeId: 6, ownerId: 7});
  // An answer for a closed event leaves this flag alone, so a new event can't rely on that answer
  // to clear it.
  expect(emr().loadingPatient).toBe(false);
});

test('nor do they reach a patient who was identified in the same event meanwhile: that one is asked for', async () => {
  const {answer, emr, dispatch, request} = refresh();
  dispatch({type: 'SET_SCENARIO', payload: {...event('a'), patient: event('b').patient}});
  // The second request never settles, so `loadingPatient` stays true and shows that followPatient
  // has asked again.
  request.mockReturnValue({promise: new Promise(() => undefined)} as never);
  answer({ok: true, data: {patient_id: 1}});
  await jest.advanceTimersByTimeAsync(0);
  expect(emr()).toMatchObject({fullPatient: null, loadingPatient: true});
  expect(request).toHaveBeenLastCalledWith('record of b', expect.anything());
});

test('who has gone on keeps the screen, with whatever is typed there', async () => {
  const {answers, emr, moves} = refresh();
  // This route ends in 'EMR' too, but a reload that was asked for returns only to the very screen
  // it began on.
  navigate('SirsTestEMR');
  await answers({ok: true, data: {patient_id: 1}});
  expect(emr().fullPatient).toMatchObject({patient_id: 1});
  expect(moves).toEqual(['SepsisStepsEMR', 'SirsTestEMR']);
});

test('who leaves while the screen is about to return is not pulled back', async () => {
  const {answer, moves} = refresh();
  answer({ok: true, data: {patient_id: 1}});
  await jest.advanceTimersByTimeAsync(500);
  navigate('EventsMain');
  await jest.advanceTimersByTimeAsync(1000);
  expect(moves).toEqual(['SepsisStepsEMR', 'LoadingView', 'EventsMain']);
});

test('readings that did not come are told', async () => {
  const {answers, emr, moves} = refresh();
  // Dialogs that are open already stay in the list, so only those after this count belong to the
  // test.
  const told = openDialogs().length;
  await answers({ok: false});
  expect(openDialogs().slice(told)).toMatchObject([
    {message: 'Error occurred while getting the Patient Information'},
  ]);
  expect([emr().loadingPatient, moves]).toEqual([false, ['SepsisStepsEMR']]);
});

test('who asks for another patient meanwhile hears of no error', async () => {
  const {answer, emr} = refresh();
  const told = openDialogs().length;
  // Resolving with a rejected promise makes the request itself reject, which leads to the second
  // handler of `then`.
  answer(Promise.reject({ok: false, problem: 'CANCEL_ERROR'}));
  await jest.advanceTimersByTimeAsync(0);
  expect([emr().loadingPatient, openDialogs().length]).toEqual([false, told]);
});

test('a bad connection is told once', async () => {
  const {operations, retries} = refresh();
  const told = openDialogs().length;
  // The request's own callback warns first; the 20 seconds then span four looks at the connection,
  // none of which may warn again.
  retries();
  operations.setBadConnection(true);
  await jest.advanceTimersByTimeAsync(20_000);
  expect(openDialogs().length - told).toBe(1);
});
