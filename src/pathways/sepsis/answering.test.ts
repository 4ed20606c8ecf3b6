import {sepsisProtocol} from '../../../server/protocols/sepsis';

import {answerAll} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {
  answerInfection,
  answerOrders,
  catchUpOnInfection,
  catchUpOnSeverity,
  chooseVitals,
  fillFromRecord,
  handleEvaluateSevSepAnser,
  handleSirsTestAnswer,
  handleSixHourAnswer,
  handleThreeHourAnswer,
  type TakeAnswers,
} from './answering';
import {timeZeroOf} from './event';

const [PLAIN, FED] = [1, 6];
const at = (hour: number) => `2024-03-05T${String(hour).padStart(2, '0')}:00:00Z`;
const set = (hour: number, temperature: string, pulse: string, breaths: string) =>
  [temperature, pulse, breaths].map((reading, place) => ({
    vitals_type_id: [1, 2, 4][place],
    reading,
    read_at: at(hour),
  }));
const whiteCount = (Value: string, hour = 12) => ({
  InternalAnalyteID: 9,
  Value,
  LabDate: at(hour),
  LabID: hour,
});

function open(typeId: number, record: object = {}) {
  const app = createAppStore();
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setSepsisMetadata(sepsisProtocol);
  app.operations.create({typeId, ownerId: 7});
  app.operations.setFullPatient(record);
  const event = () => app.getState().scenario;
  const named = (name: string): QuestionDefinition =>
    event()
      .steps.flatMap((step) => step.questions)
      .find((question) => question.name === name)!;
  const enter = (take: TakeAnswers, inputs: Record<string, unknown>) =>
    Object.entries(inputs).forEach(([name, value]) => app.dispatch(take([{question: named(name), value}])));
  const answerTo = (name: string) => event().answers[named(name).id]?.answer;
  const outcomes = () =>
    (['One', 'Two', 'Three', 'Four'] as const).map(
      (step) => event().answers[`step${step}Outcome`]?.id ?? null,
    );
  /** As the page does whenever it opens. */
  const fill = () => app.dispatch(fillFromRecord(event().steps[0]!.questions, handleSirsTestAnswer));
  return {...app, event, named, enter, answerTo, outcomes, fill};
}

const HAS_SIRS = {Temperature: true, HeartRate: true, RespirationRate: false, WBCcount: 2};

test('another set of vitals keeps what was found about infection and severity', () => {
  const {dispatch, enter, fill, outcomes, event, answerTo} = open(FED, {
    vitals: [...set(10, '98', '120', '26'), ...set(11, '102', '80', '26')],
    labs: [whiteCount('8')],
  });
  fill();
  enter(answerInfection, {GUInfectionPresent: [0]});
  enter(handleEvaluateSevSepAnser, {HypotensionSevere: true, LactateSevere: 0});
  expect(outcomes()).toEqual([1, 4, 7, null]);
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(11)));

  // temperature alone would leave one criterion for a moment
  dispatch(chooseVitals(at(10)));
  expect(['Temperature', 'HeartRate', 'RespirationRate'].map(answerTo)).toEqual([false, true, true]);
  expect(outcomes()).toEqual([1, 4, 7, null]);
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(10)));
});

test('a refresh fills what no reading answers, and a pending white-cell count; the rest stays', () => {
  const {operations, enter, fill, answerTo, outcomes, event} = open(FED, {
    vitals: set(10, '98', '120', '16'),
  });
  fill();
  expect([answerTo('WBCcount'), outcomes()[0], event().custom.stepMessages?.[0]]).toEqual([
    1,
    3,
    'PATIENT MAY HAVE SIRS. WBC RESULTS PENDING.',
  ]);
  enter(handleSirsTestAnswer, {RespirationRate: true});
  operations.setFullPatient({
    vitals: [...set(10, '98', '120', '16'), ...set(12, '102', '80', '16')],
    labs: [whiteCount('15')],
  });
  fill();
  expect(['Temperature', 'HeartRate', 'RespirationRate', 'WBCcount'].map(answerTo)).toEqual([
    false,
    true,
    true,
    0,
  ]);
  expect([outcomes()[0], event().custom.stepMessages?.[0], event().custom.buttonStates?.[0]]).toEqual([
    1,
    '',
    3,
  ]);
});

test('readings that the record has lost still give time zero', () => {
  const {operations, dispatch, fill, answerTo, event} = open(FED, {
    vitals: [...set(9, '98', '80', '16'), ...set(11, '102', '120', '26')],
  });
  fill();
  operations.setFullPatient({vitals: set(9, '98', '80', '16'), labs: [whiteCount('15')]});
  fill();
  expect([answerTo('Temperature'), answerTo('WBCcount')]).toEqual([true, 0]);
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(11)));
  dispatch(chooseVitals(at(9)));
  expect(timeZeroOf(event())).toBeUndefined();
});

test('a time zero that was chosen by hand outlives new vitals, until there is no infection', () => {
  const {operations, dispatch, enter, fill, event} = open(FED, {
    vitals: [...set(10, '102', '120', '26'), ...set(11, '102', '120', '26')],
  });
  fill();
  operations.setTimeZero(new Date(at(9)), {byHand: true});
  dispatch(chooseVitals(at(10)));
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(9)));
  enter(answerInfection, {NoneOfThesePresent: true});
  expect([timeZeroOf(event()), event().custom.TIME_ZERO_BY_HAND]).toEqual([undefined, false]);
});

test('the arrival clock follows its question', () => {
  const {enter, getState} = open(PLAIN);
  const clock = () => getState().sepsisTimer.TimeArrival;
  enter(handleSirsTestAnswer, {ArrivalTimer: true});
  expect(clock()).toBe(0);
  enter(handleSirsTestAnswer, {ArrivalTimer: at(10)});
  expect(clock()).toBe(new Date(at(10)).getTime());
  enter(handleSirsTestAnswer, {ArrivalTimer: false});
  expect(clock()).toBe(0);
});

test('signs of an infection, and that there are none, rule each other out', () => {
  const {enter, outcomes, event, named, answerTo} = open(PLAIN);
  enter(handleSirsTestAnswer, HAS_SIRS);
  enter(answerInfection, {SkinInfectionPresent: [1], DrawSTATLactate: true, NoneOfThesePresent: true});
  expect(outcomes()[1]).toBe(5);
  expect([event().answers[named('SkinInfectionPresent').id], answerTo('DrawSTATLactate')]).toEqual([
    null,
    undefined,
  ]);
  enter(answerInfection, {NoneOfThesePresent: false});
  expect(outcomes()[1]).toBe(5);
  enter(answerInfection, {SkinInfectionPresent: [1]});
  expect(outcomes()[1]).toBe(4);
  enter(answerInfection, {SkinInfectionPresent: []});
  expect([outcomes()[1], event().custom.stepMessages?.[1]]).toEqual([null, 'EVALUATION IN PROGRESS']);
});

test('signs that were entered first count once SIRS is decided', () => {
  const {dispatch, enter, outcomes} = open(PLAIN);
  enter(answerInfection, {SkinInfectionPresent: [1]});
  enter(handleSirsTestAnswer, HAS_SIRS);
  expect(outcomes()[1]).toBeNull();
  dispatch(catchUpOnInfection());
  expect(outcomes()[1]).toBe(4);
});

describe('a wrong tap, taken back,', () => {
  function inShock(typeId = PLAIN) {
    const app = open(typeId, {vitals: set(11, '102', '120', '16')});
    app.enter(handleSirsTestAnswer, HAS_SIRS);
    app.enter(answerInfection, {SkinInfectionPresent: [1]});
    app.operations.setTimeZero(new Date(at(9)), {byHand: true});
    app.enter(answerAll, {DrawSTATLactate: true});
    app.enter(handleEvaluateSevSepAnser, {HypotensionSevere: true, LactateSevere: 0});
    app.enter(handleSixHourAnswer, {HypotensionDespiteTreatment: true});
    expect(app.outcomes()).toEqual([1, 4, 7, 8]);
    return app;
  }

  test.each([
    ['no SIRS', handleSirsTestAnswer, {HeartRate: false}, {HeartRate: true}, [2, null, null, null]],
    [
      'no infection',
      answerInfection,
      {NoneOfThesePresent: true},
      {SkinInfectionPresent: [1]},
      [1, 5, null, null],
    ],
    [
      'no low pressure',
      handleEvaluateSevSepAnser,
      {HypotensionSevere: false},
      {HypotensionSevere: true},
      [1, 4, 12, null],
    ],
  ])('that meant %s leaves the shock and its clock as they were', (_, take, wrong, right, meant) => {
    for (const typeId of [PLAIN, FED]) {
      const {enter, outcomes, event, answerTo} = inShock(typeId);
      enter(take, wrong);
      expect(outcomes()).toEqual(meant);
      enter(take, right);
      expect(outcomes()).toEqual([1, 4, 7, 8]);
      expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(9)));
      expect([answerTo('DrawSTATLactate'), event().custom.TIME_ZERO_BY_HAND]).toEqual([true, true]);
    }
  });

  test('is no wrong tap after an hour: an infection that comes later has a time zero of its own', () => {
    const {enter, outcomes, event} = inShock();
    enter(answerInfection, {NoneOfThesePresent: true});
    const now = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
    enter(answerInfection, {SkinInfectionPresent: [1]});
    now.mockRestore();
    expect([outcomes()[1], timeZeroOf(event())]).toEqual([4, undefined]);
  });
});

test('a pressure that turns out to be low calls for a bolus, also where no lactate is to be had', () => {
  const {enter, dispatch, event, outcomes} = open(PLAIN);
  const isTreated = () => Boolean(event().answers.threeHourBundleCompleteOutcome);
  enter(handleSirsTestAnswer, HAS_SIRS);
  enter(answerInfection, {SkinInfectionPresent: [1]});
  enter(answerOrders, {NoneLab: true});
  enter(handleEvaluateSevSepAnser, {HypotensionSevere: false, MentalSevere: true});
  enter(handleThreeHourAnswer, {BloodCulturesTreatment: true, AdministerAntibioticsTreatment: true});
  enter(handleThreeHourAnswer, {IVFluidsInitiated: true});
  expect([outcomes()[2], isTreated()]).toEqual([7, true]);
  enter(answerOrders, {NoneLab: false});
  enter(handleEvaluateSevSepAnser, {HypotensionSevere: true});
  enter(answerOrders, {NoneLab: true});
  dispatch(catchUpOnSeverity());
  expect([outcomes()[2], isTreated()]).toEqual([7, false]);
});

test.each([
  ['by hand', PLAIN, undefined],
  ['from the medical record', FED, true],
])('labs that are not to be had, %s', (_, typeId, xRay) => {
  const {enter, event, answerTo} = open(typeId);
  enter(answerOrders, {XRayLab: true, LactateLab: true, NoneLab: true});
  expect([answerTo('XRayLab'), event().custom.lactateOrdered, event().custom.labsUnavailable]).toEqual([
    xRay,
    false,
    true,
  ]);
  enter(answerOrders, {LactateLab: true});
  expect([answerTo('NoneLab'), event().custom.lactateOrdered, event().custom.labsUnavailable]).toEqual([
    undefined,
    true,
    false,
  ]);
});

test('an organ that fails takes back that none does', () => {
  const {enter, answerTo} = open(PLAIN);
  enter(handleEvaluateSevSepAnser, {NonePresentSevere: true, MentalSevere: true});
  expect(['NonePresentSevere', 'MentalSevere'].map(answerTo)).toEqual([undefined, true]);
  enter(handleEvaluateSevSepAnser, {NonePresentSevere: true});
  expect(['NonePresentSevere', 'MentalSevere'].map(answerTo)).toEqual([true, undefined]);
});

test('the bolus follows the weight, and a late shock the treatment', () => {
  const {enter, event, answerTo, outcomes} = open(PLAIN);
  enter(handleThreeHourAnswer, {PatientWeight: '70'});
  expect([answerTo('FluidCalculation'), event().custom.patientWeight]).toEqual([
    '2100 mls NS or LR bolus',
    '70',
  ]);
  enter(handleThreeHourAnswer, {PatientWeight: ''});
  expect(answerTo('FluidCalculation')).toBeUndefined();
  enter(handleSixHourAnswer, {HypotensionDespiteTreatment: true});
  expect([event().custom.persistentHypotension, outcomes()[3]]).toEqual([true, 8]);
  enter(handleSixHourAnswer, {HypotensionDespiteTreatment: false, RemeasureLactateShockTreatment: 1});
  expect(outcomes()[3]).toBeNull();
});
