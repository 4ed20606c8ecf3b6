/*
 * Checks how a patient gets into an event, whether chosen from a list or typed, and which screen
 * follows. Choosing starts a request for the record and shows the loading screen; the test settles
 * that request by hand, so it decides what happens in between and in which order answers arrive.
 * The recurring rule is that an answer counts only for the event and the choice it was asked for.
 * Each test sets up its own store with a running code of user 7.
 */
import {ScenarioApi} from '@/core/requests/scenarios';
import {getCurrentScene} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import {openDialogs} from '@/platform/dialogs';
import {PALS_QUESTION_NUMBER} from '@/scenariomodel/keys';
import {createAppStore} from '@/shell/testing';

import {choosePatient, finish, goBack, goOn, resetIdentity} from './identify';

const ida = {patient_id: '1', firstname: 'Ida', lastname: 'Berg'};
const omar = {patient_id: '2', firstname: 'Omar', lastname: 'Diaz'};
/**
 * With careScenarioID 0 the patient goes into the event that is open. SEPSIS below has a 1 and
 * begins a new event of that type.
 */
const CODE = {careScenarioID: 0, goToPage: 'MainCompressionCB', patientInfoRequired: false} as const;
const SEPSIS = {...CODE, careScenarioID: 1, goToPage: 'SepsisSteps'} as const;

/** A running code whose team looks for the patient. The test gives the record system's answers, by patient. */
function inCode() {
  const app = createAppStore();
  const {operations, getState, dispatch} = app;
  operations.setUserId(7);
  operations.create({typeId: 3, ownerId: 7});
  // The page to come back to is set by hand, as no screen is drawn here that would do it.
  dispatch({type: 'SET_LAST_PATIENT_ROUTE', payload: 'MainCompressionCB'});
  navigate('PatientInfo');
  // Holds the handles of each request by patient id. A second request for the same patient
  // replaces the first, so a test can only settle the latest.
  const answers: {[patient: string]: {resolve(given: object): void; reject(given: object): void}} = {};
  // The promise stays open until the test calls answer or fail.
  jest.spyOn(ScenarioApi, 'getEmrPatient').mockImplementation((id) => {
    const promise = new Promise((resolve, reject) => (answers[id] = {resolve, reject}));
    return {promise} as never;
  });
  // Dialogs of earlier tests are still in the list. Counting them first lets alerts() return only
  // the new ones.
  const told = openDialogs().length;
  return {
    ...app,
    code: getState().scenario.patient_scenario_id,
    answer: async (id: string, record: object = {pals_weight: 14}) =>
      answers[id]!.resolve({ok: true, data: record}),
    fail: async (id: string, failure: object) => answers[id]!.reject({ok: false, ...failure}),
    name: () => getState().scenario.patient?.last_name,
    alerts: () =>
      openDialogs()
        .slice(told)
        .map(({message}: any) => message),
  };
}

/**
 * A timeout of 0 runs after the promise callbacks already queued, so what follows an answer has
 * happened by then. It needs real timers.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

test('the patient is stored with the code, and its screen comes back', async () => {
  const {answer, name} = inCode();
  choosePatient(CODE, ida);
  expect(getCurrentScene()).toBe('LoadingView');
  await answer('1');
  await settled();
  expect([name(), getCurrentScene()]).toEqual(['Berg', 'MainCompressionCB']);
});

test('who has gone back to the code stays there, and hears of no failure', async () => {
  const {fail, name, alerts} = inCode();
  choosePatient(CODE, ida);
  // The user leaves the loading screen before the failure arrives. The patient is still stored
  // from the list, but the screen stays and no alert comes up.
  navigate('RhythmAndShockCB');
  await fail('1', {problem: 'SERVER_ERROR'});
  await settled();
  expect([name(), getCurrentScene(), alerts()]).toEqual(['Berg', 'RhythmAndShockCB', []]);
});

test('a late patient never lands in another event, nor does a child’s weight', async () => {
  const {answer, name, operations, getState} = inCode();
  choosePatient(CODE, ida);
  // Another event opens while the request is out. The answer belongs to the first one, so neither
  // the name nor the full record may show up here.
  operations.create({typeId: 3, ownerId: 7});
  await answer('1');
  await settled();
  expect([name(), getState().emr.fullPatient]).toEqual([undefined, null]);
});

test('of two patients the one that was named last holds, whichever answer comes first', async () => {
  const {answer, name} = inCode();
  choosePatient(CODE, ida);
  choosePatient(CODE, omar);
  // Omar was chosen last but is answered first; Ida's answer comes later and must not replace him.
  await answer('2');
  await answer('1');
  await settled();
  expect(name()).toBe('Diaz');
  choosePatient(CODE, ida);
  // Typing a patient also overrides a request that is still open, so Ida's answer is ignored.
  finish(CODE, {last_name: 'Typed'});
  await answer('1');
  await settled();
  expect(name()).toBe('Typed');
});

// The last column lists the alerts. A patient without a stay is an expected reply and passes
// silently; in both cases the name from the list is kept.
test.each([
  ['no answer', {problem: 'TIMEOUT_ERROR'}, ['Error occurred while getting the Patient Information']],
  ['a patient without a stay', {problem: 'CLIENT_ERROR', data: 'GetPatient: No stays for patient 1'}, []],
])('%s leaves the patient as the list had them', async (_, failure, told) => {
  const {fail, name, alerts} = inCode();
  choosePatient(CODE, ida);
  await fail('1', failure);
  await settled();
  expect([name(), getCurrentScene(), alerts()]).toEqual(['Berg', 'MainCompressionCB', told]);
});

test('after a sign-out nobody is identified any more', async () => {
  const {fail, name} = inCode();
  choosePatient(CODE, ida);
  // Unlike other failures, a cancelled request doesn't fall back on the patient from the list:
  // nothing is stored.
  await fail('1', {problem: 'CANCEL_ERROR'});
  await settled();
  expect(name()).toBeUndefined();
});

test('without a network the event begins with the patient, not with the record', async () => {
  // Fake timers have to be in place before the choice, so that any timer started by it can be
  // moved on below.
  jest.useFakeTimers();
  const {operations, name, alerts} = inCode();
  operations.setConnected(true);
  choosePatient(SEPSIS, ida);
  operations.setConnected(false);
  // The request is never answered. Two seconds after the connection is gone, the event must have
  // begun with what the list knew.
  await jest.advanceTimersByTimeAsync(2000);
  jest.useRealTimers();
  expect([name(), getCurrentScene()]).toEqual(['Berg', 'SepsisSteps']);
  expect(alerts()).toEqual(['Error occurred while getting the Patient Information']);
});

test('a new event begins only for who has waited: it takes no running code away', async () => {
  const {answer, code, getState} = inCode();
  choosePatient(SEPSIS, ida);
  // Going back to the code gives up the new event: the answer that follows must leave the same
  // code open.
  navigate('MainCompressionCB');
  await answer('1');
  await settled();
  expect(getState().scenario.patient_scenario_id).toBe(code);

  choosePatient(SEPSIS, ida);
  await answer('1');
  await settled();
  // This time the user stayed on the loading screen, so the sepsis begins. The initials are the
  // first letter of "Ida" and three letters of "Berg".
  expect(getState().scenario).toMatchObject({typeId: 1, initials: 'I Ber', ownerId: 7});
  expect(getCurrentScene()).toBe('SepsisSteps');
});

test('another child has the recorded weight of the last one at most as an estimate', async () => {
  const {answer, operations, getState} = inCode();
  operations.answer({id: PALS_QUESTION_NUMBER, type: 'booleanCB'}, true);
  operations.setPalsCB(true);
  choosePatient(CODE, ida);
  await answer('1');
  await settled();
  choosePatient(CODE, omar);
  // Omar's record has no weight, so the 14 from Ida's remains, but marked as an estimate and no
  // longer as a recorded value.
  await answer('2', {});
  await settled();
  const {answers, custom} = getState().scenario;
  expect(answers[1000]).toMatchObject({answer: '14', estimatedWeight: true});
  expect(custom.PALS_WEIGHT_ESTIMATED).toBe(true);
});

test.each([
  [1, 'ThreeHourBundle', 'SepsisSteps'],
  [6, 'ThreeHourBundleEMR', 'SepsisStepsEMR'],
  [2, 'StrokeStepFour', 'StrokeStepFour'],
] as const)('after the reset of a patient of type %i, %s gives way to %s', async (typeId, page, next) => {
  const {operations, dispatch, answer} = inCode();
  const visit = {...CODE, goToPage: page};
  // Begins each round with a new event and a patient of the record, since a reset or a choice
  // changes the one before.
  const open = () => {
    operations.create({typeId, ownerId: 7, patient: {emr_patient_id: '1'}});
    dispatch({type: 'SET_LAST_PATIENT_ROUTE', payload: page});
    navigate('PatientInfo');
  };
  open();
  // Without a reset, going on leads back to the page the user came from. This is the contrast to
  // the rounds below.
  goOn(visit);
  expect(getCurrentScene()).toBe(page);
  const ways = [
    () => goOn(visit),
    goBack,
    async () => {
      choosePatient(visit, omar);
      await answer('2');
      await settled();
    },
  ];
  // After a reset all three ways out must lead to the same page: going on, going back and choosing
  // somebody else.
  for (const leave of ways) {
    open();
    resetIdentity();
    await leave();
    expect(getCurrentScene()).toBe(next);
  }
});

test('an event can begin without a patient', () => {
  const {getState} = inCode();
  finish(SEPSIS);
  expect(getState().scenario).toMatchObject({typeId: 1, initials: '', patient: {last_name: '', dob: null}});
  expect(getCurrentScene()).toBe('SepsisSteps');
});

test('the room and the facility go along', () => {
  const {getState} = inCode();
  finish(CODE, {room: '12', facility_name: 'North Lakeside'});
  expect(getState().scenario).toMatchObject({room: '12', facility: 'North Lakeside'});
  // Finishing without a patient leaves the room and facility of the first call as they were.
  finish(CODE);
  expect(getState().scenario).toMatchObject({room: '12', facility: 'North Lakeside'});
});

test('a patient of the record brings no room, and leaves none that was typed', async () => {
  const {answer, getState, operations} = inCode();
  finish(CODE, {last_name: 'Berg', room: '12', facility_name: 'North Lakeside'});
  // The spy starts after the typed patient was stored, so it counts only what the choice sends.
  const sent = jest.spyOn(ScenarioApi, 'update');
  const locations = [{roomname: '214'}];
  choosePatient(CODE, {...ida, locations});
  await answer('1', {locations});
  await settled();
  // A later change of the full record must not send the event again: the count below stays at one.
  operations.setFullPatient({locations: [{roomname: '301'}]});
  expect(sent).toHaveBeenCalledTimes(1);
  // The third argument of the update is a function that builds the body, so it is called here to
  // see what would be sent.
  const {room, facility, patient} = sent.mock.lastCall![2]();
  // The typed room 12 is cleared, and neither 214 nor 301 from the record takes its place.
  expect([room, facility, getState().scenario.room]).toEqual(['', '', '']);
  expect(Object.keys(patient ?? {}).filter((field) => /room|facility/.test(field))).toEqual([]);
});
