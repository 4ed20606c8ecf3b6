/*
 * Runs the sepsis operations on a whole app store and checks the outcomes, reminders and texts
 * that follow. The helper open loads an event whose first two steps are decided and returns
 * functions that enter answers one by one, as a series of taps would. PLAIN events use the
 * protocol without a medical record, FED ones the protocol that reads it; the last group supplies
 * that record through setFullPatient before it dispatches the fill operations. The clock is faked
 * and stands at time zero, which the reminder checks rely on.
 */
import {sepsisProtocol} from '../../../server/protocols/sepsis';

import {readTime} from '@/core/time';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import * as phone from '@/platform/reminders';
import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {OutcomeKey} from '@/scenariomodel/types';
import {questionOf} from '@/scenariomodel/utils';
import {createAppStore} from '@/shell/testing';

import {
  answerFirstTreatment,
  answerInfectionResult,
  handleEvaluateSevSepAnser,
  handleSixHourAnswer,
  handleThreeHourAnswer,
  type TakeAnswers,
} from './answering';
import {asksForSeverity, asksInSixHours, asksInThreeHours} from './asked';
import {
  answerSixHours,
  fillEvaluated,
  fillFirstTreatment,
  fillScreening,
  fillSeverity,
  fillSixHours,
  fillThreeHours,
  fillTreatment,
} from './fromRecord';

// Jest lifts this call above the imports, so phone is already the mock. Its recorded calls are
// what reminders() reads.
jest.mock('@/platform/reminders', () => ({
  scheduleReminder: jest.fn(async () => undefined),
  cancelReminder: jest.fn(async () => undefined),
}));

const TIME_ZERO = '2024-03-05T10:00:00Z';
const [PLAIN, FED] = [1, 6];
/**
 * The bands as they are answered. A low lactate of 0 is still a known one, because keySigns looks
 * for the answer object and not for a truthy value.
 */
const [LOW, HIGH, VERY_HIGH] = [0, 1, 2];
const PRESSURE = 3102;
const LACTATE = 3103;
const CREATININE = 3106;
const BILIRUBIN = 3107;
const NO_SIGNS = 3118;
const [FIRST_CULTURES, FIRST_ANTIBIOTICS] = [3115, 3116];
const [CULTURES, ANTIBIOTICS, FLUIDS, WEIGHT, BOLUS_TEXT, BOLUS] = [4103, 4104, 4101, 4121, 4122, 4102];
const [STILL_LOW, LACTATE_AGAIN, VENOUS_PRESSURE, ULTRASOUND] = [4105, 4114, 4110, 4112];
const [THREE, SIX] = ['threeHourBundleCompleteOutcome', 'sixHourBundleCompleteOutcome'] as const;

/** A patient with SIRS and an infection. */
function open(typeId: number, custom: object = {}) {
  const app = createAppStore();
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  const {steps, custom: flags} = typeId === FED ? SepsisEmrProtocol : sepsisProtocol;
  // Outcomes lie in the same table as answers, under their names. Without these two,
  // decideSeverity would store no severity, and the tests that expect one would fail.
  const answers = {stepOneOutcome: {id: 1, time: TIME_ZERO}, stepTwoOutcome: {id: 4, time: TIME_ZERO}};
  const event = {...startScenario, patient_scenario_id: 'local', serverId: 42, status: 'active', ownerId: 7};
  // The flags of the test come after those of the protocol and win, even where the value given is
  // undefined.
  const payload = {...event, typeId, steps, answers, custom: {...flags, ...custom}};
  app.dispatch({type: 'SET_SCENARIO', payload});
  const questions = steps.flatMap((step) => step.questions);
  // Each pair is dispatched by itself, so a later answer meets the state that the earlier one
  // left. The order of the pairs in a call therefore matters.
  const entering =
    (take: TakeAnswers) =>
    (...given: [id: number, value: unknown][]) =>
      given.forEach(([id, value]) =>
        app.dispatch(take([{question: questions.find((question) => question.id === id)!, value}])),
      );
  const scenario = () => app.getState().scenario;
  return {
    ...app,
    infection: entering(answerInfectionResult),
    severity: entering(handleEvaluateSevSepAnser),
    first: entering(answerFirstTreatment),
    three: entering(handleThreeHourAnswer),
    six: entering(handleSixHourAnswer),
    sixByRecord: entering(answerSixHours),
    answer: (id: number) => scenario().answers[id]?.answer,
    outcome: (key: OutcomeKey) => scenario().answers[key]?.id,
  };
}

/** When the phone will remind, in minutes from time zero. */
function reminders(): number[] {
  // Works from the whole history of calls: what was scheduled, less each id that was ever
  // cancelled. A reminder that is planned again must carry a new id to show up here.
  const cancelled = jest.mocked(phone.cancelReminder).mock.calls.flat();
  const planned = jest.mocked(phone.scheduleReminder).mock.calls.filter(([{id}]) => !cancelled.includes(id));
  // Minutes from now equal minutes from time zero only because the faked clock does not move. The
  // comparator is needed since a plain sort compares numbers as text.
  return planned.map(([, at]) => (new Date(at).getTime() - Date.now()) / 60_000).sort((a, b) => a - b);
}

beforeEach(() => {
  jest.useFakeTimers({now: new Date(TIME_ZERO)});
  // This empties the recorded calls but keeps the mocked functions, so reminders() counts one test
  // at a time.
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

test('the phone reminds of each bundle until it is complete', () => {
  const {infection, severity, three, six, outcome} = open(PLAIN);
  infection([2164, TIME_ZERO]);
  // The reminder comes 30 minutes before the bundle is due: 180 - 30 = 150. The high lactate below
  // makes the sepsis severe and adds the six hour bundle, 360 - 30 = 330.
  expect(reminders()).toEqual([150]);
  severity([PRESSURE, false], [LACTATE, HIGH]);
  expect(reminders()).toEqual([150, 330]);
  three([CULTURES, true], [ANTIBIOTICS, true], [FLUIDS, true]);
  expect([outcome(THREE), reminders()]).toEqual([15, [330]]);
  // Taking back one answer withdraws the outcome, and the reminder that was cancelled has to be
  // planned anew.
  three([ANTIBIOTICS, false]);
  expect([outcome(THREE), reminders()]).toEqual([undefined, [150, 330]]);
  three([ANTIBIOTICS, true]);
  six([STILL_LOW, false], [LACTATE_AGAIN, LOW]);
  expect([outcome(SIX), reminders()]).toEqual([16, []]);
  // No reminder was left before this, so the check is that clearing time zero does not bring one
  // back.
  infection([2164, '']);
  expect(reminders()).toEqual([]);
});

test.each([PLAIN, FED])('severity follows each change of its answers (%s)', (typeId) => {
  const {severity, outcome} = open(typeId);
  // With the pressure known first, each lactate below is enough to decide, so the first change
  // already has an outcome.
  severity([PRESSURE, false]);
  const changes: [number, unknown][] = [
    [LACTATE, VERY_HIGH],
    [LACTATE, HIGH],
    [LACTATE, LOW],
    [CREATININE, true],
    [BILIRUBIN, true],
    [CREATININE, false],
    [BILIRUBIN, false],
  ];
  const outcomes = changes.map((change) => {
    severity(change);
    return outcome('stepThreeOutcome');
  });
  // A very high lactate gives shock (8), a high one severe sepsis (7), a low one neither (12).
  // Creatinine then makes it 7, and bilirubin holds it there when creatinine goes; 12 returns once
  // both are gone.
  expect(outcomes).toEqual([8, 7, 12, 7, 7, 7, 12]);
});

test('a protocol without lines for its steps gets no single text in their place', () => {
  // decideSeverity still hands over a message for its step. With no table to put it in, the
  // message has to be dropped while the outcome is stored.
  const {severity, three, getState, outcome} = open(PLAIN, {stepMessages: undefined});
  severity([PRESSURE, false], [LACTATE, HIGH]);
  three([CULTURES, true]);
  expect([outcome('stepThreeOutcome'), getState().scenario.custom.stepMessages]).toEqual([7, undefined]);
});

test('signs, and that there are none, rule each other out', () => {
  const {severity, answer} = open(PLAIN);
  // The last tick wins: it clears both signs to undefined, not to false. Below, a sign clears the
  // "none" row in the same way.
  severity([CREATININE, true], [BILIRUBIN, true], [NO_SIGNS, true]);
  expect([CREATININE, BILIRUBIN, NO_SIGNS].map(answer)).toEqual([undefined, undefined, true]);
  severity([CREATININE, true]);
  expect([CREATININE, NO_SIGNS].map(answer)).toEqual([true, undefined]);
});

test('a sepsis that is not severe needs cultures, on whichever page, and antibiotics', () => {
  const {severity, first, three, outcome} = open(PLAIN);
  // The low pressure makes the sepsis severe for a while, so that the cultures are entered on the
  // bundle's page and the antibiotics later on the first one.
  severity([PRESSURE, true], [LACTATE, LOW]);
  three([CULTURES, true]);
  severity([PRESSURE, false]);
  first([FIRST_ANTIBIOTICS, true]);
  expect(outcome(THREE)).toBe(15);
  // The cultures were ticked on the other page, yet taking them back here has to undo the bundle.
  first([FIRST_CULTURES, false]);
  expect(outcome(THREE)).toBeUndefined();
});

test.each([PLAIN, FED])(
  'what was given before the sepsis was severe counts in the bundle, until it is taken back there (%s)',
  (typeId) => {
    const {severity, first, three, outcome, answer} = open(typeId);
    severity([PRESSURE, false], [LACTATE, LOW]);
    first([FIRST_CULTURES, true], [FIRST_ANTIBIOTICS, true]);
    expect(outcome(THREE)).toBe(15);
    // A severe sepsis also needs fluids, so the completed bundle opens again. The fluids alone
    // close it: cultures and antibiotics are carried over from the first page.
    severity([LACTATE, HIGH]);
    expect(outcome(THREE)).toBeUndefined();
    three([FLUIDS, true]);
    expect(outcome(THREE)).toBe(15);
    // Taking them back in the bundle must clear the first page too, or they would count again from
    // there. The filter lets both undefined and false pass as cleared.
    three([CULTURES, false], [ANTIBIOTICS, false]);
    expect([outcome(THREE), ...[FIRST_CULTURES, FIRST_ANTIBIOTICS].map(answer)].filter(Boolean)).toEqual([]);
  },
);

test.each([PLAIN, FED])('a bolus that was given stays when the pressure recovers (%s)', (typeId) => {
  const {severity, three, outcome, getState} = open(typeId);
  // Reads the state at each call, since which questions are asked changes with the answers.
  const asked = () =>
    [FLUIDS, WEIGHT, BOLUS].filter((id) => {
      const {scenario} = getState();
      return asksInThreeHours(questionOf(scenario, id)!, scenario);
    });
  severity([PRESSURE, true], [LACTATE, HIGH]);
  three([CULTURES, true], [ANTIBIOTICS, true], [WEIGHT, '82'], [BOLUS, true]);
  severity([PRESSURE, false]);
  // A normal pressure would ask for FLUIDS, but the bolus already given keeps its own questions
  // and the completed bundle. Once it is taken back, FLUIDS is asked and still open, so the
  // outcome goes.
  expect([outcome(THREE), asked()]).toEqual([15, [WEIGHT, BOLUS]]);
  three([BOLUS, false]);
  expect([outcome(THREE), asked()]).toEqual([undefined, [FLUIDS]]);
});

test.each([PLAIN, FED])('a drug for the pressure that was given stays when this recovers (%s)', (typeId) => {
  const {severity, six, getState} = open(typeId);
  const NOREPINEPHRINE = 4106;
  const isAsked = () => asksInSixHours(questionOf(getState().scenario, NOREPINEPHRINE)!, getState().scenario);
  severity([PRESSURE, false], [LACTATE, HIGH]);
  // The drug is entered while the pressure is low, and only then does the pressure recover; the
  // tick alone keeps the question on the page.
  six([STILL_LOW, true], [NOREPINEPHRINE, true], [STILL_LOW, false]);
  expect(isAsked()).toBe(true);
  six([NOREPINEPHRINE, false]);
  expect(isAsked()).toBe(false);
});

test.each([PLAIN, FED])('a shock that comes late (%s)', (typeId) => {
  const {severity, six, outcome, answer} = open(typeId);
  severity([PRESSURE, false], [LACTATE, HIGH]);
  // The pressure that stays low turns severe sepsis into shock, stored with step four while step
  // three keeps its own outcome. The bolus text is 30 ml for each kg: 70 x 30 = 2100. The bundle
  // stays open until venous pressure and ultrasound are entered.
  six([STILL_LOW, true], [LACTATE_AGAIN, LOW], [WEIGHT, '70'], [BOLUS, true]);
  expect([answer(BOLUS_TEXT), outcome('stepFourOutcome'), outcome(SIX)]).toEqual([
    '2100 mls NS or LR bolus',
    8,
    undefined,
  ]);
  six([VENOUS_PRESSURE, true], [ULTRASOUND, true]);
  expect(outcome(SIX)).toBe(16);
  // Without a weight there is no volume to state, so the text goes and the bundle opens again.
  six([WEIGHT, '']);
  expect([answer(BOLUS_TEXT), outcome(SIX)]).toEqual([undefined, undefined]);
  // With the shock gone its extra demands go too, and the bundle is complete although the weight
  // is still empty.
  six([STILL_LOW, false]);
  expect([outcome('stepFourOutcome'), outcome(SIX)]).toEqual([undefined, 16]);
});

describe('from the medical record', () => {
  const at = (hour: number) => `2024-03-05T${String(hour).padStart(2, '0')}:00:00Z`;
  const result = (InternalAnalyteID: number, Value: string, hour: number) => ({
    ...{LabID: hour, InternalAnalyteID, Value},
    LabDate: at(hour),
  });
  const reading = (vitals_type_id: number, value: string) => ({
    vitals_type_id,
    reading: value,
    read_at: at(8),
  });
  // The three times are the same, so a test does not depend on which of them is read.
  const given = (InternalTypeID: number, hour: number) => ({
    ...{InternalTypeID, administered: true},
    ...{created_date: at(hour), start_date: at(hour), administered_on: at(hour)},
  });
  const vitals = [reading(5, '120/80'), reading(13, '68400')];
  const labs = [result(4, '2.4', 8), result(1, '0.8', 8), result(6, '1.5', 8)];

  test('severity is decided once by all readings; newer results are taken only if somebody wants them', () => {
    const {dispatch, operations, severity, answer, outcome} = open(FED);
    operations.setFullPatient({vitals, labs});
    dispatch(fillSeverity());
    // A creatinine of 2.4 counts as a failing organ, 120/80 is no low pressure and a lactate of
    // 1.5 is in the low band. That one sign makes the sepsis severe.
    expect([CREATININE, PRESSURE, LACTATE].map(answer)).toEqual([true, false, LOW]);
    expect(outcome('stepThreeOutcome')).toBe(7);

    const refresh = (creatinine: string, hour: number, choice: string) => {
      operations.setFullPatient({vitals, labs: [...labs, result(4, creatinine, hour)]});
      // Dialogs from earlier calls may still be listed, so the new one is found by the count taken
      // before.
      const before = openDialogs().length;
      dispatch(fillSeverity());
      dispatch(fillEvaluated(true));
      const asked: any = openDialogs()[before];
      expect(asked?.title).toBe('New Patient Data');
      closeDialog(asked, asked.buttons.find(({text}: {text: string}) => text === choice).onPress);
      return outcome('stepThreeOutcome');
    };
    // Refusing the newer creatinine of 1.1 leaves the sign ticked and the sepsis severe. Accepting
    // it later clears the only sign, which gives 12.
    expect(refresh('1.1', 9, 'No')).toBe(7);
    severity([CREATININE, true]); // at ten
    expect(refresh('1.1', 11, 'Yes')).toBe(12);
    const asked = openDialogs().length;
    // Nothing newer has come since the last choice, so the same results must not be offered twice.
    dispatch(fillEvaluated());
    expect(openDialogs()).toHaveLength(asked);
  });

  test('an order of a lactate that the record brings opens the bundles, although nothing is answered', () => {
    const {dispatch, operations, severity, getState} = open(FED);
    const treatmentWith = (...orders: object[]) => {
      operations.setFullPatient({labs: orders});
      dispatch(fillScreening());
      dispatch(fillEvaluated());
      // Steps count from 0, so this is the button of treatment: 0 while it is locked, 1 when open.
      return getState().scenario.custom.buttonStates?.[3];
    };
    operations.setTimeZero(new Date(at(8)), {byHand: true});
    severity([PRESSURE, false], [LACTATE, HIGH]);
    expect(treatmentWith()).toBe(0);
    expect(treatmentWith({LabID: 1, InternalTypeID: 6, Value: '', LabDate: at(9)})).toBe(1);
  });

  test('a lactate that comes although there were no labs counts', () => {
    const {dispatch, operations, answer, outcome, getState} = open(FED, {labsUnavailable: true});
    const isAsked = () => asksForSeverity(questionOf(getState().scenario, LACTATE)!, getState().scenario);
    operations.setFullPatient({vitals});
    dispatch(fillSeverity());
    // Where there are no labs, the pressure alone decides and the lactate is not asked for. When a
    // 5.2 arrives below, it falls in the very high band, brings shock and puts the question back
    // on the page.
    expect([outcome('stepThreeOutcome'), isAsked()]).toEqual([12, false]);
    operations.setFullPatient({vitals, labs: [result(6, '5.2', 9)]});
    dispatch(fillSeverity());
    expect([outcome('stepThreeOutcome'), answer(LACTATE), isAsked()]).toEqual([8, VERY_HIGH, true]);
  });

  test('what was ticked before there was a record stays, whatever that knows of orders', () => {
    const {dispatch, operations, first, severity, three, answer, outcome} = open(FED);
    severity([PRESSURE, false], [LACTATE, HIGH]);
    first([FIRST_CULTURES, true]);
    three([ANTIBIOTICS, true], [FLUIDS, true]);
    // The later key overrides the true from given(): ordered, but not administered.
    const ordered = {...given(9, 9), administered: false};
    // First a record without orders, then one whose order was not carried out. Neither may untick
    // what was entered by hand, and both run on the same event, so the second meets what the first
    // has left.
    for (const record of [
      {vitals, labs},
      {vitals, labs, iv_med_orders: [ordered]},
    ]) {
      operations.setFullPatient(record);
      dispatch(fillThreeHours());
      dispatch(fillFirstTreatment());
      expect([FIRST_CULTURES, ANTIBIOTICS, FLUIDS].map(answer)).toEqual([true, true, true]);
      expect(outcome(THREE)).toBe(15);
    }
  });

  test.each([
    ['a severe sepsis', HIGH, 7],
    ['any other sepsis', LOW, 12],
  ])('the list of steps reads what was given for %s', (_, band, severity) => {
    const app = open(FED, {lactateOrdered: true});
    app.operations.setTimeZero(new Date(at(8)), {byHand: true});
    app.severity([PRESSURE, false], [LACTATE, band]);
    // There is no record yet, so this first run must leave the bundle open. The second run, with
    // cultures and drugs an hour after time zero, completes it at either severity.
    app.dispatch(fillTreatment());
    expect([app.outcome('stepThreeOutcome'), app.outcome(THREE)]).toEqual([severity, undefined]);
    expect(app.getState().scenario.custom.stepMessages?.[3]).toBe('');
    const cultures = {LabID: 1, InternalTypeID: 7, Value: '', LabDate: at(9)};
    app.operations.setFullPatient({vitals, labs: [cultures], iv_med_orders: [given(9, 9), given(10, 9)]});
    app.dispatch(fillTreatment());
    expect(app.outcome(THREE)).toBe(15);
  });

  test('another time zero decides anew whether the orders came in time', () => {
    const {dispatch, operations, outcome, getState} = open(FED);
    const cultures = {LabID: 1, InternalTypeID: 7, Value: '', LabDate: at(8)};
    operations.setFullPatient({vitals, labs: [cultures], iv_med_orders: [given(9, 9), given(10, 9)]});
    const setTimeZero = (time: string) => operations.setTimeZero(new Date(time), {byHand: true});
    // The drugs were given at 9:00, three hours and one second after this time zero, and are late.
    // From 6:00:00 it is exactly three hours, which still counts.
    setTimeZero('2024-03-05T05:59:59Z');
    dispatch(fillThreeHours());
    // A reminder at 150 minutes would fall at about 8:30, already past on a clock that stands at
    // ten, so none is expected.
    const found = () => [outcome(THREE), getState().scenario.custom.stepMessages?.[3], reminders()];
    expect(found()).toEqual([undefined, 'BUNDLE IN PROGRESS', []]);
    setTimeZero('2024-03-05T06:00:00Z');
    // Only time zero has changed and nothing was filled again, so setting it must itself judge the
    // orders anew, in both directions.
    expect(found()).toEqual([15, 'THREE HOUR BUNDLE COMPLETE', []]);
    setTimeZero('2024-03-05T05:59:59Z');
    expect(found()).toEqual([undefined, 'BUNDLE IN PROGRESS', []]);
  });

  test('treatment: a weight that was entered stays, drugs for the pressure come when it stays low', () => {
    const {dispatch, operations, three, sixByRecord, answer, getState} = open(FED, {hypotension: true});
    operations.setFullPatient({vitals, labs, iv_med_orders: [given(9, 9), given(11, 9)]});
    dispatch(fillThreeHours());
    // The volume follows the weight as it is stored: 68 x 30 = 2040, whereas 68.4 would give 2052.
    expect([WEIGHT, BOLUS_TEXT, ANTIBIOTICS].map(answer)).toEqual(['68', '2040 mls NS or LR bolus', true]);
    const timeOf = (id: number) => readTime(getState().scenario.answers[id]?.time)!.getTime();
    expect(timeOf(WEIGHT)).toBe(readTime(at(8))!.getTime());
    expect(Date.now() - timeOf(BOLUS_TEXT)).toBeLessThan(60_000); // worked out now, whenever that weight was taken
    // A weight entered by hand outranks the reading, so filling again must not bring back 68.
    three([WEIGHT, '70']);
    dispatch(fillThreeHours());
    expect(answer(WEIGHT)).toBe('70');

    dispatch(fillSixHours());
    // The record holds this drug already, but it is not offered until the pressure is answered as
    // still low.
    expect(getState().scenario.custom.vitals?.[4106]).toBeUndefined();
    sixByRecord([STILL_LOW, true]);
    expect(getState().scenario.custom.vitals?.[4106]).toMatchObject({InternalTypeID: 11});
  });
});
