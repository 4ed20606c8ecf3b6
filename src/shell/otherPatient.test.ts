/** The wrong patient was chosen, and is corrected. Of the first patient, only what somebody has entered may stay. */
import {ScenarioApi} from '@/core/requests/scenarios';
import {choosePatient, resetIdentity} from '@/eventlists/patients/identify';
import {typePatient} from '@/eventlists/patients/typed';
import * as phone from '@/platform/reminders';
import {
  answerInfection,
  catchUpOnInfection,
  chooseVitals,
  fillFromRecord,
  handleEvaluateSevSepAnser,
  handleSirsTestAnswer,
  type TakeAnswers,
} from '@/pathways/sepsis/answering';
import {fillFirstTreatment, fillSeverity, fillSixHours, fillThreeHours} from '@/pathways/sepsis/fromRecord';
import {getEventsOutcome} from '@/scenariomodel/outcomes';

import {createAppStore} from './testing';

jest.mock('@/platform/reminders', () => ({
  scheduleReminder: jest.fn(async () => undefined),
  cancelReminder: jest.fn(async () => undefined),
}));

const NOW = new Date('2024-03-05T12:00:00Z');
const at = (hour: number) => `2024-03-05T${String(hour).padStart(2, '0')}:00:00Z`;
const readings = (hour: number, ...values: string[]) =>
  values.map((reading, place) => ({vitals_type_id: [1, 2, 4, 5, 13][place], reading, read_at: at(hour)}));
const result = (InternalAnalyteID: number, Value: string, hour = 11) => ({
  ...{LabID: InternalAnalyteID, InternalAnalyteID, Value},
  LabDate: at(hour),
});
const given = (InternalTypeID: number) => ({
  ...{InternalTypeID, administered: true},
  ...{created_date: at(11), start_date: at(11), administered_on: at(11)},
});

const SHOCK = {
  vitals: readings(11, '103.1', '132', '30', '78/42', '91200'),
  labs: [result(9, '21.6'), result(6, '5.4'), result(4, '2.4'), {...result(0, ''), InternalTypeID: 7}],
  iv_med_orders: [given(9), given(10)],
};
const WELL = {vitals: readings(10, '98.6', '72', '14', '122/76', '61700'), labs: [result(9, '7.4')]};
const records: {[id: string]: object} = {omar: SHOCK, june: WELL};
const OMAR = {patient_id: 'omar', firstname: 'Omar', lastname: 'Diaz'};
const JUNE = {patient_id: 'june', firstname: 'June', lastname: 'Marsh'};
const SIRS = 0;

function sepsis() {
  const app = createAppStore();
  const {operations, getState, dispatch} = app;
  operations.setUserId(7);
  operations.setUserLoggedIn(true);
  operations.setEmrConnection(true);
  jest.spyOn(ScenarioApi, 'getEmrPatient').mockImplementation((id) => {
    const promise = Promise.resolve({ok: true, data: records[id as string]});
    return {promise} as never;
  });
  const event = () => getState().scenario;
  const choose = async (hit: object, careScenarioID = 0) => {
    choosePatient({careScenarioID, goToPage: 'SepsisStepsEMR', patientInfoRequired: false}, hit);
    await jest.advanceTimersByTimeAsync(0);
  };
  const questionsOf = (step: number) =>
    event().steps[step]!.questions.filter(({pageIndex}) => pageIndex === 0);
  const press = (take: TakeAnswers, name: string, value: unknown) => {
    const question = event()
      .steps.flatMap(({questions}) => questions)
      .find((one) => one.name === name)!;
    dispatch(take([{question, value}]));
  };
  /** Does what the pages do when they open one after the other. */
  const openPages = () => {
    dispatch(fillFromRecord(questionsOf(SIRS), handleSirsTestAnswer));
    dispatch(catchUpOnInfection());
    for (const fill of [fillSeverity, fillFirstTreatment, fillThreeHours, fillSixHours]) dispatch(fill());
  };
  const answerTo = (name: string) => {
    const question = event()
      .steps.flatMap(({questions}) => questions)
      .find((one) => one.name === name)!;
    return event().answers[question.id]?.answer;
  };
  return {...app, event, choose, press, openPages, answerTo, outcome: () => getEventsOutcome(event())};
}

function reminders(): string[] {
  const cancelled = jest.mocked(phone.cancelReminder).mock.calls.flat();
  const planned = jest.mocked(phone.scheduleReminder).mock.calls.filter(([{id}]) => !cancelled.includes(id));
  return planned.map(([{title}]) => title);
}

const OF_OMAR = /omar|diaz|\b(78\/42|91200|2736|21\.6|5\.4|103\.1|132)\b/i; // whole numbers, as random ids contain any digits

/** Finds all places where the phone still knows something about the first patient. */
function tracesIn(value: unknown, path = ''): string[] {
  if (typeof value !== 'object' || value === null) return OF_OMAR.test(String(value)) ? [path] : [];
  return Object.entries(value).flatMap(([name, inner]) => [
    ...(OF_OMAR.test(name) ? [`${path}.${name}`] : []),
    ...tracesIn(inner, `${path}.${name}`),
  ]);
}

beforeEach(() => {
  jest.useFakeTimers({now: NOW});
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

test('after a patient in shock, a healthy one has no shock, and the phone forgets the first patient', async () => {
  const {choose, press, openPages, outcome, event, getState, operations} = sepsis();
  await choose(OMAR, 6);
  operations.setSelectedPatientId('omar');
  operations.setAdditionalEvents(getState().events.active);
  typePatient({...event().patient, room: '12'});
  openPages();
  press(answerInfection, 'SkinInfectionPresent', [0]);
  openPages();
  expect([outcome(), reminders().length, getState().sepsisTimer.TimerIsRunning]).toEqual([
    'PATIENT HAS SEPTIC SHOCK',
    2,
    true,
  ]);

  expect(new Set(tracesIn(getState()).map((path) => path.split('.')[1]))).toEqual(
    new Set(['events', 'scenario', 'emr']),
  );
  resetIdentity();
  expect([outcome(), reminders(), getState().sepsisTimer.TimerIsRunning]).toEqual([
    'Outcome Pending',
    [],
    false,
  ]);
  expect(event().custom.stepMessages).toEqual(['', 'EVALUATION IN PROGRESS', '', '']);
  await choose(JUNE);
  openPages();
  expect(outcome()).toBe('PATIENT DOES NOT HAVE SIRS');
  expect(tracesIn(getState())).toEqual([]);
});

test("an answer pressed in place of a reading stays, even when the right patient's reading arrives", async () => {
  const {choose, press, openPages, answerTo, event, dispatch} = sepsis();
  await choose(OMAR, 6);
  openPages();
  press(handleSirsTestAnswer, 'HeartRate', true);
  press(handleEvaluateSevSepAnser, 'HypotensionSevere', true);
  const names = ['Temperature', 'HeartRate', 'HypotensionSevere', 'LactateSevere'];
  expect(names.map(answerTo)).toEqual([true, true, true, 2]);
  jest.advanceTimersByTime(60_000);

  await choose(JUNE);
  expect(names.map(answerTo)).toEqual([undefined, true, true, undefined]);
  openPages();
  expect(names.map(answerTo)).toEqual([false, true, true, undefined]);
  expect(event().custom.vitals?.[1102]).toMatchObject({reading: '72'});
  dispatch(chooseVitals(at(10)));
  expect(answerTo('HeartRate')).toBe(false);
});

test('a name that is added or corrected clears nothing', async () => {
  const {choose, openPages, operations, event} = sepsis();
  await choose(OMAR, 6);
  openPages();
  const {answers} = event();
  const rename = (patient: object) =>
    operations.updateScenarioPatient(event().patient_scenario_id, '', '12', '', {
      ...event().patient,
      ...patient,
    });
  rename({last_name: 'Dias'});
  expect([event().answers, event().initials, event().room]).toEqual([answers, 'O Dia', '12']);
});
