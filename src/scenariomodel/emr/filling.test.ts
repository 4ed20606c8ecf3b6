/*
 * Runs a patient's record through the store and checks what a question takes from it: a value with
 * its time, or nothing. patientWith opens a sepsis event and stores the record; its fill passes
 * one question to syncPage, catches the report and leaves the link to the record in custom.vitals
 * under the question's id. The cases go from plain values and their limits to links whose record
 * changes, and on to answers that yield to a record. Calls on one patient build on each other: a
 * second fill depends on the link that the first one left.
 */
import {createAppStore} from '@/shell/testing';
import type {ScenarioAnswers} from '../types';

import {startScenario} from '../scenario/state';
import {EmrPatientSelectors} from './selectors';
import {VitalTypes} from './vitalTypes';

/**
 * Two digits keep the hour in ISO form: at(9) ends in T09:00:00Z.
 */
const at = (hour: number) => `2024-03-05T${String(hour).padStart(2, '0')}:00:00Z`;

/** Readings of one set, by their kind. */
const readings = (hour: number, given: Record<number, string | null>) =>
  Object.entries(given).map(([type, reading]) => ({
    vitals_type_id: Number(type),
    reading,
    read_at: at(hour),
  }));
/**
 * The hour doubles as LabID, so results of different hours have different ids. A null Value is a
 * result that is still awaited.
 */
const result = (InternalAnalyteID: number, Value: string | null, hour = 10) => ({
  LabID: hour,
  InternalAnalyteID,
  Value,
  LabDate: at(hour),
});
/**
 * Orders lie in the same labs list as results; they carry InternalTypeID where results carry
 * InternalAnalyteID.
 */
const order = (InternalTypeID: number, hour: number) => ({InternalTypeID, Value: '', LabDate: at(hour)});
/**
 * Without a start the date is an empty string, and fromMedications then falls back on
 * created_date.
 */
const med = (InternalTypeID: number, created: number, start?: number) => ({
  InternalTypeID,
  created_date: at(created),
  start_date: start ? at(start) : '',
});

interface Given {
  vitals?: object[];
  labs?: object[];
  iv_med_orders?: object[];
}

/** A sepsis event whose patient has this record. */
function patientWith(record: Given, custom: object = {}, answers: ScenarioAnswers = {}) {
  // Each patient gets a store of their own, so no link or answer reaches the next case.
  const app = createAppStore();
  // The event has to be there before the record: setFullPatient reads the event's patient to note
  // whom the record was asked for.
  app.dispatch({
    type: 'SET_SCENARIO',
    payload: {...startScenario, patient_scenario_id: 'a', typeId: 6, custom, answers},
  });
  app.operations.setFullPatient(record);
  // The question is spread last, so its own name and type win over the blanks; the id is 1 unless
  // it brings another, which is why the cases look at vitals[1].
  const fill = (question: object, force = false) => {
    const taken: unknown[][] = [];
    app.operations.syncPage(
      [{id: 1, name: '', type: '', ...question}],
      (_, ...report) => taken.push(report),
      force,
    );
    // Undefined where syncPage reported nothing, which is different from a report of false.
    return taken[0];
  };
  return {...app, fill, custom: () => app.getState().scenario.custom};
}

/**
 * Here a reading at or beyond a limit answers yes: 96.7 and 101 do, 96.8 and 100.9 don't. 100.96
 * counts like 101.
 */
const temperature = {name: 'Temperature', vital: [1], lowRange: 96.7, highRange: 101};
/**
 * The other way round from the temperature: what lies within the limits answers yes, and the lower
 * one is left out, so 90 is no and 91 is yes.
 */
const heartRate = {name: 'HeartRate', vital: [2], lowRange: 90, highRange: 100000};
/**
 * The tiny excess lets a systolic pressure of exactly 90 count as low. The second pair is for the
 * mean: 92/50 gives (92 + 2 × 50) / 3 = 64, which is low although 92 is not.
 */
const hypotension = {
  ...{name: 'HypotensionSevere', vital: [5], lowRange: 0, highRange: 90.0000000001},
  ...{calcLow: 0, calcHigh: 65.0000000001},
};
/**
 * The name, not the vital, leads to fromWeight. It rounds grams to whole kilograms: 70450 gives
 * 70, 70500 gives 71.
 */
const weight = {name: 'PatientWeight', vital: [13]};
/**
 * Its answers are positions: 0 for yes, 1 for pending, 2 for no. Both limits belong to yes, so 4
 * and 12 give 0 and 4.1 gives 2.
 */
const whiteCount = {name: 'WBCcount', type: 'triQuestionPending', lab: [9], lowRange: 4, highRange: 12};
const creatinine = {name: 'CreatinineSevere', lab: [4], lowRange: 2, highRange: 100000};
const lactate = {name: 'LactateSevere', type: 'triQuestionLac', lab: [6]};

describe('what a record answers', () => {
  // Each row has a title, a question, the record and the expected report. Of two readable lactates
  // the worse counts: 1.5 at eleven gives 0 and 4.2 at nine gives 2, so the one of nine answers; a
  // clotted one drops out of the comparison. Of two antibiotics the one created first is taken,
  // with its start as the time: created at eight, started at ten, reported at ten. A record
  // without antibiotics answers false, whereas one without creatinine answers nothing.
  test.each<[string, object, Given, unknown]>([
    ...(['96.7', '101', '100.96'] as const).map((reading): [string, object, Given, unknown] => [
      `${reading} F`,
      temperature,
      {vitals: readings(10, {1: reading})},
      [true, at(10)],
    ]),
    ['96.8 F', temperature, {vitals: readings(10, {1: '96.8'})}, [false, at(10)]],
    ['100.9 F', temperature, {vitals: readings(10, {1: '100.9'})}, [false, at(10)]],
    ['a pulse of 90', heartRate, {vitals: readings(10, {2: '90'})}, [false, at(10)]],
    ['a pulse of 91', heartRate, {vitals: readings(10, {2: '91'})}, [true, at(10)]],
    [
      'a pulse before a pressure that was charted alone',
      heartRate,
      {vitals: [...readings(9, {1: '98', 2: '91'}), ...readings(10, {5: '120/80'})]},
      [true, at(9)],
    ],
    ['a pulse that was refused', heartRate, {vitals: readings(10, {2: 'refused'})}, undefined],
    ['a pressure of 90/70', hypotension, {vitals: readings(10, {5: '90/70'})}, [true, at(10)]],
    ['a low mean pressure', hypotension, {vitals: readings(10, {5: '92/50'})}, [true, at(10)]],
    ['a good pressure', hypotension, {vitals: readings(10, {5: '120/80'})}, [false, at(10)]],
    ['a systolic pressure alone', hypotension, {vitals: readings(10, {5: '95'})}, [false, at(10)]],
    ['a pressure that is no number', hypotension, {vitals: readings(10, {5: 'n/a'})}, undefined],
    ['70.45 kg', weight, {vitals: readings(10, {13: '70450'})}, ['70', at(10)]],
    ['70.5 kg', weight, {vitals: readings(10, {13: '70500'})}, ['71', at(10)]],
    ['300 kg', weight, {vitals: readings(10, {13: '300000'})}, ['300', at(10)]],
    ['4 white cells', whiteCount, {labs: [result(9, '4')]}, [0, at(10)]],
    ['4.1 white cells', whiteCount, {labs: [result(9, '4.1')]}, [2, at(10)]],
    ['12 white cells', whiteCount, {labs: [result(9, '12')]}, [0, at(10)]],
    ['fewer white cells than can be counted', whiteCount, {labs: [result(9, '<0.1')]}, [0, at(10)]],
    ['white cells that clotted', whiteCount, {labs: [result(9, 'clotted')]}, [1, undefined]],
    ['no white cells yet', whiteCount, {labs: [result(9, null)]}, [1, undefined]],
    ['creatinine 2.1', creatinine, {labs: [result(4, '2.1')]}, [true, at(10)]],
    ['creatinine as a text', creatinine, {labs: [result(4, 'hemolyzed')]}, undefined],
    ['no creatinine', creatinine, {}, undefined],
    ['the first lactate', lactate, {labs: [result(6, '1.5', 11), result(6, '4.2', 9)]}, [2, at(9)]],
    [
      'a later lactate that is worse',
      lactate,
      {labs: [result(6, '4.2', 11), result(6, '1.5', 9)]},
      [2, at(11)],
    ],
    [
      'lactates after one that clotted',
      lactate,
      {labs: [result(6, '3', 11), result(6, 'clotted', 9)]},
      [1, at(11)],
    ],
    ['a lactate beyond the range', lactate, {labs: [result(6, '>15.0')]}, [2, at(10)]],
    ['a lactate below a limit', lactate, {labs: [result(6, '< 2')]}, [0, at(10)]],
    ['a lactate that is alone', lactate, {labs: [result(6, '3.0')]}, [1, at(10)]],
    ['antibiotics ordered twice', {med: [9]}, {iv_med_orders: [med(9, 9), med(9, 8, 10)]}, [true, at(10)]],
    ['antibiotics without a start', {med: [9]}, {iv_med_orders: [med(9, 8)]}, [true, at(8)]],
    ['no antibiotics', {med: [9]}, {}, [false, undefined]],
    ['cultures', {name: 'ObtainCultures', order: [7]}, {labs: [order(7, 9)]}, [true, at(9)]],
    ['no cultures', {name: 'ObtainCultures', order: [7]}, {}, [false, undefined]],
    [
      'a question with no laboratory value',
      {name: 'MentalSevere', lab: []},
      {labs: [result(4, '3')]},
      undefined,
    ],
  ])('%s', (_, question, record, expected) => {
    // Nothing is linked or answered yet, so whatever the record yields gets through without force.
    expect(patientWith(record).fill(question)).toEqual(expected);
  });

  test('text in place of a number is linked, so that it shows', () => {
    // fromVitals returns the link even if reportOf finds no answer in the reading.
    const {fill, custom} = patientWith({vitals: readings(10, {2: 'refused'})});
    fill(heartRate);
    expect(custom().vitals?.[1]?.reading).toBe('refused');
  });
});

describe('the record that a question rests on', () => {
  test('stays, until somebody asks for the newest', () => {
    const {fill, operations, custom} = patientWith({labs: [result(4, '1')]});
    fill(creatinine);
    operations.setFullPatient({labs: [result(4, '1'), result(4, '3', 12)]});
    // The link to the first result closes the question, so the 3 of twelve o'clock is not even
    // looked at. Force opens it again.
    expect(fill(creatinine)).toBeUndefined();
    expect(fill(creatinine, true)).toEqual([true, at(12)]);
    expect(custom().vitals?.[1]?.Value).toBe('3');
  });

  test('gives way to the next sample where the white cells have clotted', () => {
    const clotted = result(9, 'clotted');
    const {fill, operations} = patientWith({labs: [clotted]}, {}, {1: {id: 1, answer: 1}});
    // Pending is what the answer says already, so there is nothing to report.
    expect(fill(whiteCount)).toBeUndefined();
    operations.setFullPatient({labs: [clotted, result(9, '7.1', 11)]});
    // linkedTo treats an unreadable white count as no link, which leaves the question open for the
    // sample of eleven.
    expect(fill(whiteCount)).toEqual([2, at(11)]);
    operations.setFullPatient({labs: [clotted, result(9, '7.1', 11), result(9, '15', 12)]});
    // fill only collects reports, so the stored answer is still pending. It is the readable link
    // to 7.1 that keeps the 15 out.
    expect(fill(whiteCount)).toBeUndefined();
  });

  test.each(['0', 'refused', ''])(
    'is no weight of "%s", which would stand in the way of the next',
    (none) => {
      // All three come to 0 kilograms, for which fromWeight returns no link. With a link to such a
      // reading the question would be closed when the 70000 grams arrive.
      const {fill, operations} = patientWith({vitals: readings(10, {13: none})});
      expect(fill(weight)).toBeUndefined();
      operations.setFullPatient({vitals: readings(11, {13: '70000'})});
      expect(fill(weight)).toEqual(['70', at(11)]);
    },
  );

  test('goes when the chosen vitals have none of its kind; the answer stays', () => {
    const {fill, custom} = patientWith(
      {vitals: readings(10, {1: '98'})},
      {vitals: {1: {reading: '100'}}},
      {1: {id: 1, type: 'booleanEMR', answer: true}},
    );
    // The record holds a temperature but no pulse. As the question has an answer, fromVitals
    // returns a null link and no report; without an answer it would leave the link alone.
    expect(fill(heartRate, true)).toBeUndefined();
    expect(custom().vitals).toEqual({1: null});
  });

  test('an order that has left the record still counts', () => {
    const {fill, operations} = patientWith({labs: [order(7, 9)]});
    const cultures = {name: 'BloodCulturesTreatment', order: [7]};
    fill(cultures);
    operations.setFullPatient({});
    // fromOrders looks at the record on each call, linked or not, and falls back on the linked
    // order when it finds none.
    expect(fill(cultures)).toEqual([true, at(9)]);
  });

  // All three ask with force, so the question is open each time. What decides is whether the
  // linked medication was administered and whether there is a record at all: an empty record can
  // take the answer back, null can't.
  test.each([
    ['was given stays given when it has left the record', true, {}, undefined],
    ['was never given goes with its order', false, {}, [false, undefined]],
    ["was ordered stays while the record can't be read", false, null, undefined],
  ])('a medication that %s', (_, administered, later, expected) => {
    const {fill, operations} = patientWith({iv_med_orders: [{...med(9, 8), administered}]});
    const antibiotics = {med: [9]};
    expect(fill(antibiotics)).toEqual([true, at(8)]);
    operations.setFullPatient(later);
    expect(fill(antibiotics, true)).toEqual(expected);
  });

  test('of two kinds of orders the one that came first', () => {
    // Only the latest order of each kind competes: eleven for kind 4 and ten for kind 19. The
    // earlier of these is ten; the order of eight plays no part.
    const {fill, custom} = patientWith({labs: [order(4, 8), order(4, 11), order(19, 10)]});
    fill({name: 'CoagsLab', order: [4, 19]});
    expect(custom().vitals?.[1]?.LabDate).toBe(at(10));
  });

  test('a lactate order raises the flag of the event', () => {
    const {fill, custom} = patientWith({labs: [order(6, 9)]});
    // Unlike cultures, this question gets no report from its order, only the link and the flag.
    fill({name: 'LactateLab', order: [6]});
    expect(custom().lactateOrdered).toBe(true);
  });

  test('vitals that were chosen and are gone give way to the newest complete ones, with a warning', () => {
    // The set of eleven lacks kind 4, so it is not complete and the older set of ten is used.
    const complete = readings(10, {1: '98', 2: '80', 4: '16'});
    const {fill, custom} = patientWith(
      {vitals: [...complete, ...readings(11, {1: '98', 2: '120'})]},
      {VITAL_SET_TIME: at(7)},
    );
    // The chosen time, seven, matches no set. Because a time had been chosen, the new one comes
    // with the warning; without it only the time would be stored.
    expect(fill(heartRate)).toEqual([false, at(10)]);
    expect(custom()).toMatchObject({
      VITAL_SET_TIME: at(10),
      VITAL_WARNING_MESSAGE:
        'Previously selected vitals are no longer available. Please select a new set of vitals.',
    });
  });
});

describe('what was pressed at ten', () => {
  const pulse = (hour: number, reading: string) => ({vitals: readings(hour, {2: reading})});
  const lab = (kind: number, hour: number, value: string) => ({labs: [result(kind, value, hour)]});
  // Positions of the options, in the order in which the questions report them.
  const [YES, PENDING, NO] = [0, 1, 2];
  const [BELOW_TWO, ABOVE_TWO, ABOVE_FOUR] = [0, 1, 2];

  // The columns are what was pressed, its question and answer, the record, and the value expected
  // to replace it. A calm pulse yields to 120 at eleven but not to 120 at nine, and a fast one
  // doesn't yield to 72 at all. Pending is the exception: it is no finding, so even a result from
  // before the press replaces it.
  test.each<[string, object, unknown, Given, unknown]>([
    ['a fast pulse', heartRate, true, pulse(9, '72'), undefined],
    ['a fast pulse', heartRate, true, pulse(11, '72'), undefined],
    ['a calm pulse', heartRate, false, pulse(9, '120'), undefined],
    ['a calm pulse', heartRate, false, pulse(11, '120'), true],
    ['a good pressure', hypotension, false, {vitals: readings(11, {5: '80/40'})}, true],
    ['high white cells', whiteCount, YES, lab(9, 11, '7.4'), undefined],
    ['normal white cells', whiteCount, NO, lab(9, 9, '15'), undefined],
    ['normal white cells', whiteCount, NO, lab(9, 11, '15'), YES],
    ['pending white cells', whiteCount, PENDING, lab(9, 9, '7.4'), NO],
    ['a lactate of 2 to 3.9', lactate, ABOVE_TWO, lab(6, 11, '1.5'), undefined],
    ['a lactate of 2 to 3.9', lactate, ABOVE_TWO, lab(6, 9, '4.5'), undefined],
    ['a lactate of 2 to 3.9', lactate, ABOVE_TWO, lab(6, 11, '4.5'), ABOVE_FOUR],
    ['a lactate below 2', lactate, BELOW_TWO, lab(6, 11, '3'), ABOVE_TWO],
    ['a failing kidney', creatinine, true, lab(4, 11, '0.8'), undefined],
  ])('%s: only what is newer and worse replaces it', (_, question, answer, record, taken) => {
    // Built anew for the forced call, since the first fill leaves a link behind.
    const open = () => patientWith(record, {}, {1: {id: 1, type: '', answer, time: at(10)} as object});
    const {fill, custom} = open();
    expect(fill(question)?.[0]).toBe(taken);
    // fillingOf strips only the report from what it found; the link goes through even when the
    // answer is kept.
    expect(custom().vitals?.[1]).toBeDefined(); // it stands beside the answer
    // Force skips the comparison with the answer, so rows that expect undefined above report
    // something here.
    expect(open().fill(question, true)).toBeDefined(); // somebody has chosen it
  });
});

test('a patient without a record, and one with gaps in it', () => {
  const {getState, operations} = patientWith({});
  // Reads through the selectors alone, without any question, in the order of the list below.
  const read = () => {
    const {getVitals, getVitalTimes, getLabs, getMeds, getLatestPatientWeight} = EmrPatientSelectors;
    return [getVitals, getVitalTimes, getLabs, getMeds, getLatestPatientWeight].map((select) =>
      select(getState()),
    );
  };
  const nothing = [[], [], [], [], null];
  expect(read()).toEqual(nothing);
  operations.setFullPatient(null);
  expect(read()).toEqual(nothing);
  // Entries that are no records are dropped, and a list that is null or a text becomes an empty
  // one.
  operations.setFullPatient({vitals: [null], labs: null, iv_med_orders: 'none'});
  expect(read()).toEqual(nothing);
  operations.setFullPatient({vitals: readings(9, {[VitalTypes.WEIGHT_ID]: ''})});
  // The selector hands out the weight even without a reading; it is fromWeight that turns it down.
  // A weight alone makes no set of vitals.
  expect(read()).toEqual([[], [], [], [], expect.objectContaining({reading: ''})]);
});
