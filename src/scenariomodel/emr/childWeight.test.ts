/*
 * Tests how a child's weight from the medical record and one entered by hand are reconciled,
 * through a real store instead of the functions alone. Each test sets up a code, lets weights
 * arrive from the record or by hand in a chosen order, and then reads the stored answer and the
 * doubt that remains. The order matters, because what is stored already decides whether a recorded
 * weight may replace it.
 */
import {answerOf} from '@/scenariomodel/utils';
import {createAppStore} from '@/shell/testing';

import {PALS_QUESTION_NUMBER, PALS_WEIGHT_QUESTION_NUMBER} from '../keys';
import {chooseWeight, weightInDoubt} from './childWeight';

/** A child's code whose patient was just found in the record system. */
function childsCode(isChild = true) {
  const {operations, getState, dispatch} = createAppStore();
  operations.create({typeId: 3, ownerId: 0});
  operations.setPalsCB(isChild);
  operations.answer({id: PALS_QUESTION_NUMBER, type: 'booleanCB'}, isChild);
  const stored = () => answerOf(getState().scenario.answers, PALS_WEIGHT_QUESTION_NUMBER);
  // Returns the answer stored afterwards, which is the entered weight when the recorded one was
  // not taken.
  const weigh = (pals_weight: unknown) => {
    operations.setFullPatient({pals_weight});
    return stored()?.answer;
  };
  const type = (answer: string, estimatedWeight: boolean) =>
    operations.enterWeight({answer, estimatedWeight});
  const doubt = () => weightInDoubt(getState().scenario);
  const choose = (isRecorded: boolean) => dispatch(chooseWeight(isRecorded));
  const name = (emr_patient_id: string) =>
    operations.updateScenarioPatient(getState().scenario.patient_scenario_id, '', '', '', {emr_patient_id});
  return {weigh, type, stored, doubt, choose, name, operations, custom: () => getState().scenario.custom};
}

// The limits apply on different sides of the rounding: 0.4 is below 0.5 before it, while 35.5 is
// refused because it rounds to 36. 9.999 is still rounded to hundredths, which gives 10.
test.each<[unknown, string | undefined]>([
  [0.4, undefined],
  [0.62, '0.62'],
  [3.456, '3.46'],
  [9.999, '10'],
  [12.5, '13'],
  ['14.2', '14'],
  [35.4, '35'],
  [35.5, undefined],
  [undefined, undefined],
  ['unknown', undefined],
])('a child of %s kg in the record', (recorded, taken) => {
  expect(childsCode().weigh(recorded)).toBe(taken);
});

test('the weight brings its colour and opens the devices', () => {
  const {weigh, stored, custom} = childsCode();
  weigh(14.2);
  expect(stored()).toMatchObject({answer: '14', estimatedWeight: false});
  expect(custom()).toMatchObject({SHOW_AVAILABLE_DEVICES: true, PALS_WEIGHT_ESTIMATED: false});
  expect(custom().PALS_TAPE_COLOR?.[1]).not.toBe('');
});

test('no adult is weighed like a child', () => {
  expect(childsCode(false).weigh(14)).toBeUndefined();
});

test('an estimate close to the record gives way to it, a measured weight never', () => {
  const {weigh, type, doubt} = childsCode();
  type('12.5', true);
  // 12.5 is within 1.3 of 13 and gives way. The 15 then replaces a weight that itself came from
  // the record, so no distance is tested.
  expect(weigh(13)).toBe('13');
  expect(weigh(15)).toBe('15');
  type('13.6', false);
  expect(weigh(15)).toBe('13.6');
  // 13.6 lies 1.4 from 15, within the tenth of 1.5, so the measured weight stays and nobody is
  // asked.
  expect(doubt()).toBeUndefined();
});

describe.each([
  ['estimated', true],
  ['actual', false],
])('a weight that differs much from the record, entered as %s', (_, isEstimated) => {
  test.each<[string, boolean, object]>([
    ['the entered one', false, {answer: '12', estimatedWeight: isEstimated}],
    ['that of the record', true, {answer: '3.46', estimatedWeight: false, fromRecord: true}],
  ])('holds until its owner chooses, once: %s', (_which, isRecorded, chosen) => {
    const {weigh, type, doubt, choose, stored} = childsCode();
    type('12', isEstimated);
    expect(weigh(3.456)).toBe('12');
    expect(doubt()).toEqual({dosed: '12', recorded: '3.46'});
    choose(isRecorded);
    expect(stored()).toMatchObject(chosen);
    // The same weight arrives again: it equals the one already kept, so the check mark isn't reset
    // and the question doesn't return.
    weigh(3.456);
    expect([stored()?.answer, doubt()]).toEqual([chosen['answer' as never], undefined]);
  });

  test('is compared also where the record was there first', () => {
    const {weigh, type, doubt} = childsCode();
    weigh(14);
    type('1.4', isEstimated);
    // The doubt is worked out when it is read, so it also appears when the entry comes after the
    // record.
    expect(doubt()).toEqual({dosed: '1.4', recorded: '14'});
  });
});

test("another child's recorded weight serves as an estimate until somebody enters one, also the same", () => {
  const {weigh, doubt, stored, name, operations} = childsCode();
  name('a');
  weigh(14);
  name('b');
  // No `recorded` weight is expected here, as the dosed one belongs to the earlier patient.
  expect([stored(), doubt()]).toMatchObject([{answer: '14', estimatedWeight: true}, {dosed: '14'}]);
  // Entering the same number still counts: it takes away the mark `fromRecord`, and with it the
  // doubt.
  operations.enterWeight({history: stored()!.history, answer: '14', estimatedWeight: true});
  expect([stored()!.history, doubt()]).toEqual([
    [expect.not.objectContaining({fromRecord: true})],
    undefined,
  ]);
});
