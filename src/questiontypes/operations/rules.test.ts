/*
 * Checks the rules behind the question types as pure functions: a definition, a stored record and
 * a press or text go in, and the new answer, text or mark comes out. The helper that builds
 * definitions fills in the required fields, so each case shows just the fields its rule reads.
 * Some tests feed a returned answer into a second call, because a press is judged against what is
 * already stored. The fixed clock makes the stored times comparable.
 */
import type {QuestionDefinition} from '@/scenariomodel/types';

import {
  bloodPressure,
  bolusText,
  bolusVolume,
  compressionCycle,
  contactPlaces,
  contactToCall,
  counterStep,
  criteriaAfterPress,
  emrMark,
  getQuestionComponentAnswer,
  isHypotensive,
  isLabInBounds,
  lactateDescription,
  orderStatus,
  pickedTime,
  pickedTimeText,
  questionTypeOperations,
  renderAnswerScore,
  shownWeight,
  toggledChoice,
  toggledContact,
  typedWeight,
} from './index';

const ask = (type: string, fields: Partial<QuestionDefinition> = {}): QuestionDefinition => ({
  id: 9,
  name: '',
  type,
  ...fields,
});
/**
 * The quarter of a second tells two stored forms apart: one drops the milliseconds, the other
 * keeps them, as the choice and counter histories do.
 */
const now = new Date('2024-03-05T16:00:00.250Z');
const time = '2024-03-05T16:00:00Z';
const exactTime = '2024-03-05T16:00:00.250Z';

describe('choices', () => {
  const criteria = ask('criteriaAdditionalModal', {options: [{}, {}, {}], AdditionalOptions: [{}, {}]});

  // Positions run on from the main options into the additional ones: 0 to 2 are main, 3 and 4
  // additional. A press on 2 therefore clears [0, 4], and a press on 4 clears 2 in turn.
  test.each([
    [null, 1, [1]],
    [[0], 1, [0, 1]],
    [[0, 1], 0, [1]],
    [[0, 4], 2, [2]],
    [[2], 2, []],
    [[2], 4, [4]],
  ])(
    'criteria %j after a press on %i are %j: the last main one stands alone',
    (selectedIndexes, position, after) => {
      expect(criteriaAfterPress(criteria, selectedIndexes && {selectedIndexes}, position, now)).toEqual(
        after,
      );
    },
  );

  const scored = ask('MultiSelectDropDownModal', {
    options: [{score: 1}, {score: 2}, {score: 0, RequiredAnswer: true}],
  });

  // The option with RequiredAnswer excludes the others, and the choice made last wins: [0, 1, 2]
  // ends with it and keeps only 2, while [2, 0] ends with an ordinary option and drops it. The
  // score is the sum of what is kept, so 1 + 2 = 3 in the first case.
  test.each([
    [[0, 1], [0, 1], 3],
    [[0, 1, 2], [2], 0],
    [[2, 0], [0], 1],
  ])('scored choices %j are kept as %j with the score %i', (chosen, kept, score) => {
    const record = getQuestionComponentAnswer(scored, chosen);
    expect(record).toMatchObject({selectedIndexes: kept});
    expect(renderAnswerScore(scored, record)).toBe(score);
  });

  test('a score is nothing while unanswered, and an option that is gone adds nothing', () => {
    expect(renderAnswerScore(scored, null)).toBeNull();
    expect(renderAnswerScore(scored, {selectedIndexes: [1, 8]})).toBe(2);
  });
});

describe('calls', () => {
  test('a call is offered when a contact is chosen, not when it is taken back', () => {
    const question = ask('dropDownMultiSelect', {
      options: [
        {description: '555', callable: true},
        {description: '', callable: false},
      ],
    });
    // The record passed in is the one from before the press. A contact that is already in it is
    // being taken back, so no call is offered.
    expect(contactToCall(question, null, 0)).toBe('555');
    expect(contactToCall(question, {selectedIndexes: [0]}, 0)).toBeNull();
    expect(contactToCall(question, null, 1)).toBeNull();
  });

  test('who was called keeps the name when the hospital’s list changes', () => {
    const listOf = (...names: string[]) =>
      ask('dropDownMultiSelect', {options: names.map((text) => ({text, callable: true, description: text}))});
    const [before, after] = [listOf('Reed', 'Diaz', 'Other'), listOf('Kim', 'Reed', 'Other')];
    const record = getQuestionComponentAnswer(before, [0, 1]) as any;
    // Stored positions 0 and 1 meant Reed and Diaz. In the new list Reed has moved to 1 and Diaz
    // is gone, so places are found by name, and position 0 is now Kim, who was not chosen.
    expect(contactPlaces(after, record)).toEqual([1]);
    expect([0, 1].map((place) => contactToCall(after, record, place))).toEqual(['Kim', null]);
    const namesAfter = (press: number) =>
      (getQuestionComponentAnswer(after, toggledContact(after, record, press, now)) as any).names;
    // Diaz can no longer be pressed but must survive later presses. A press on 2 adds Other, and a
    // press on 1 removes Reed.
    expect([2, 1].map(namesAfter)).toEqual([['Diaz', 'Reed', 'Other'], ['Diaz']]);
    expect(questionTypeOperations('dropDownMultiSelect')!.backendTransform!(after, record)).toMatchObject({
      userdata: 'Reed,Diaz',
    });
  });
});

describe('weight', () => {
  // Pounds become whole kilograms, while kilograms keep their fraction, and a comma is read as a
  // decimal point. An empty text is kept as an empty weight, whereas undefined means that the text
  // gives no usable weight. One pound is less than half a kilogram and falls in that second group.
  test.each([
    ['154', 'Lbs', '70'],
    ['70', 'Kg', '70'],
    ['82.5', 'Kg', '82.5'],
    ['300', 'Kg', '300'],
    ['700', 'Lbs', '318'],
    ['7,5', 'Kg', '7.5'],
    ['070', 'Kg', '70'],
    ['9,9', 'Lbs', '4'],
    ['1', 'Lbs', undefined],
    ['', 'Kg', ''],
    ['', 'Lbs', ''],
    ['7-', 'Kg', undefined],
    ['.', 'Kg', undefined],
    ['-70', 'Kg', undefined],
    ['-70', 'Lbs', undefined],
    ['abc', 'Lbs', undefined],
  ] as const)('"%s" %s is kept as %p', (text, unit, kilograms) => {
    expect(typedWeight(text, unit)).toBe(kilograms);
  });

  test('the bolus follows from the stored kilograms, and is 0 for a weight that is none', () => {
    // The bolus is 30 ml for each kilogram: 70 * 30 = 2100.
    expect([bolusVolume('70'), bolusVolume(null), bolusVolume('7-')]).toEqual([2100, 0, 0]);
    expect(['70', '', '7-', '0'].map(bolusText)).toEqual(['2100 mls NS or LR bolus', '', '', '']);
    // In floating point 4.1 * 30 is 122.99999999999999, so the text has to round, yet not so far
    // that 123.75 loses its decimals.
    expect(['4.1', '4.125'].map(bolusText)).toEqual(['123 mls NS or LR bolus', '123.75 mls NS or LR bolus']);
    expect([shownWeight('70', 'Lbs'), shownWeight('70', 'Kg'), shownWeight(undefined, 'Kg')]).toEqual([
      '154',
      '70',
      '',
    ]);
  });
});

describe('EMR', () => {
  const pressure = ask('booleanEMRCalc', {
    lowRange: 0,
    highRange: 90.0000000001,
    calcLow: 0,
    calcHigh: 65.0000000001,
  });

  // The mean pressure is (systolic + 2 * diastolic) / 3, rounded: 118/50 gives 218 / 3, so 73.
  // Either value in its range is enough: 88/60 counts through the systolic 88, 110/40 through the
  // mean of 63. Without a diastolic value there is no mean, and a missing part does not count as
  // low.
  test.each([
    ['120/80', {systolic: 120, map: 93}, false],
    ['88/60', {systolic: 88, map: 69}, true],
    ['110/40', {systolic: 110, map: 63}, true],
    ['118/50', {systolic: 118, map: 73}, false],
    ['120', {systolic: 120, map: null}, false],
    ['', {systolic: null, map: null}, false],
  ])('a blood pressure of "%s"', (reading, parts, hypotensive) => {
    expect(bloodPressure(reading)).toEqual(parts);
    expect(isHypotensive(pressure, reading)).toBe(hypotensive);
  });

  // The same number has a different meaning for each type: 0 is red for a pending question but
  // green for lactate. No answer gives grey, except for a lab result, where it gives green.
  test.each([
    ['booleanEMR', [undefined, true, false], ['grey', 'red', 'green']],
    ['triQuestionPending', [undefined, 0, 1, 2], ['grey', 'red', 'grey', 'green']],
    ['triQuestionLac', [undefined, 0, 1, 2], ['grey', 'green', 'red', 'red']],
    ['emrLabResult', [undefined, true], ['green', 'red']],
  ])('%s marks the answers %j as %j', (type, answers, marks) => {
    const records = answers.map((answer) => (answer === undefined ? null : {answer}));
    expect(records.map((record) => emrMark(ask(type), record))).toEqual(marks);
  });

  const lab = {order: [1]};
  const med = {med: [1]};
  // A date in the year 1 stands for a time that was not set, so it must not be shown or taken as
  // proof that a medication was given.
  const notGiven = '0001-01-01T00:00:00Z';
  // An order without a record is grey for a lab and red for a medication, and cultures are the lab
  // that is red as well. A lab with an empty value is ordered but has no result yet.
  test.each([
    [lab, null, {text: 'Not Ordered', mark: 'grey'}],
    [{...lab, name: 'ObtainCultures'}, null, {text: 'Not Ordered', mark: 'red'}],
    [lab, {Value: '', LabDate: time}, {text: 'Ordered', mark: 'ordered', time}],
    [lab, {Value: '3', LabDate: time}, {text: 'Resulted', mark: 'green', time}],
    [med, null, {text: 'Not Ordered', mark: 'red'}],
    [med, {administered_on: notGiven, created_date: time}, {text: 'Ordered', mark: 'ordered', time}],
    [
      med,
      {administered: true, administered_on: time, created_date: notGiven},
      {text: 'Initiated', mark: 'green', time},
    ],
  ])('an order %j with the record %j', (fields, emrRecord, status) => {
    expect(orderStatus(ask('emrLab', fields), emrRecord)).toEqual(status);
  });

  test('a lab is in bounds strictly between them, and its own bounds come first', () => {
    const lactate = ask('triQuestionLac', {lowRange: 0, highRange: 1.99999999});
    expect([1.5, 2].map((value) => isLabInBounds(lactate, String(value)))).toEqual([true, false]);
    // The general upper bound would reject 2, but the question's own bound of 4 replaces it.
    expect(isLabInBounds({...lactate, labHighRange: 4}, '2')).toBe(true);
  });

  test('measuring lactate again is optional until the first value was high', () => {
    const question = ask('triQuestionLac', {
      name: 'RemeasureLactateShockTreatment',
      description: 'Within 6 h',
    });
    expect(lactateDescription(question, {})).toBe('*Optional - Initial was not elevated - Within 6 h');
    expect(lactateDescription(question, {highLactate: true})).toBe('Within 6 h');
  });
});

describe('histories', () => {
  test('a picked time is found under each of its names', () => {
    const records = [{answer: true, selectionText: 'a'}, {answer: true, SelectionText: 'b'}, {answer: 'c'}];
    expect(records.map(pickedTimeText)).toEqual(['a', 'b', 'c']);
    // An empty picked time stays empty and does not fall back to the answer, which is true here
    // and not a time.
    expect([{answer: true, selectionText: ''}, null].map(pickedTimeText)).toEqual(['', '']);
  });

  test('a picked time is stored to the minute, and for the clocks of sepsis with the name of the zone', () => {
    const picked = new Date(2024, 11, 17, 15, 35, 42, 900);
    expect(pickedTime(ask('boolSelectTime'), null, picked, now)).toMatch(
      /^Tue Dec 17 2024 15:35:00 GMT[+-]\d{4}$/,
    );
    expect(pickedTime(ask('boolTimer'), null, picked, now)).toMatch(
      /^Tue Dec 17 2024 15:35:00 GMT[+-]\d{4} \(.+\)$/,
    );
    // Cutting the seconds must work on a copy, because the caller still owns the picked date.
    expect(picked.getSeconds()).toBe(42);
  });

  test('a time from the hour that comes twice is stored as it was picked, last known normal as the earlier one', () => {
    const stored = (question: QuestionDefinition, time: string) =>
      pickedTime(question, null, new Date(time), now);
    // Both texts show 01:38, and just the offset tells them apart. These offsets need the tests to
    // run in the US Central time zone, where 06:38Z and 07:38Z both read 01:38 on that night.
    // 08:38Z reads 02:38, which comes once, so it is left alone.
    const [picked, earlier] = ['Sun Nov 03 2024 01:38:00 GMT-0600', 'Sun Nov 03 2024 01:38:00 GMT-0500'];
    expect(stored(ask('boolSelectTime'), '2024-11-03T07:38:00Z')).toBe(picked);
    const lastNormal = ask('boolSelectTimeWithOption', {id: 5104});
    expect(stored(lastNormal, '2024-11-03T07:38:00Z')).toBe(earlier);
    expect(stored(lastNormal, '2024-11-03T06:38:00Z')).toBe(earlier);
    expect(stored(lastNormal, '2024-11-03T08:38:00Z')).toBe('Sun Nov 03 2024 02:38:00 GMT-0600');
  });

  test('a press on one of several choices renews the others and takes the pressed one back', () => {
    const question = ask('multiChoiceMultiCB');
    const first = toggledChoice(question, null, 2, now)!;
    const both = toggledChoice(question, {answer: first}, 0, now)!;
    expect(both).toEqual([
      {value: 2, time: exactTime},
      {value: 0, time: exactTime},
    ]);
    // The value 0 is a real choice and must not be treated as missing.
    expect(toggledChoice(question, {answer: both}, 2, now)).toEqual([{value: 0, time: exactTime}]);
  });

  test('a counter stops at 0', () => {
    const question = ask('interCounter');
    expect(counterStep(question, null, 1, now)).toEqual({value: 1, history: [{value: 1, time: exactTime}]});
    // Null means that nothing changes, so a minus at 0 adds no entry to the history.
    expect(counterStep(question, null, -1, now)).toBeNull();
    expect(counterStep(question, {value: 0, history: []}, -1, now)).toBeNull();
  });

  test('the compression cycle is 0 before the first', () => {
    const steps = [
      {text: '', questions: []},
      {text: '', questions: [{id: 200, name: '', type: ''}]},
    ];
    // The number comes from the dosage count stored for a question within the steps, and a missing
    // answer counts as 0.
    expect(compressionCycle({steps, answers: {}})).toBe(0);
    expect(compressionCycle({steps, answers: {200: {dosageCount: 3}}})).toBe(3);
  });
});
