import {answerOf} from '@/scenariomodel/utils';
import {createAppStore} from '@/shell/testing';

import {PALS_QUESTION_NUMBER, PALS_WEIGHT_QUESTION_NUMBER} from '../keys';

/** A child's code whose patient was just found in the record system. */
function childsCode(isChild = true) {
  const {operations, getState} = createAppStore();
  operations.create({typeId: 3, ownerId: 0});
  operations.setPalsCB(isChild);
  operations.answer({id: PALS_QUESTION_NUMBER, type: 'booleanCB'}, isChild);
  const stored = () => answerOf(getState().scenario.answers, PALS_WEIGHT_QUESTION_NUMBER);
  const weigh = (pals_weight: unknown) => {
    operations.setFullPatient({pals_weight});
    return stored()?.answer;
  };
  const type = (answer: string, estimatedWeight: boolean) =>
    operations.enterWeight({answer, estimatedWeight});
  return {weigh, type, stored, custom: () => getState().scenario.custom};
}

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
  expect(custom().PALS_TAPE_COLOR[1]).not.toBe('');
});

test('no adult is weighed like a child', () => {
  expect(childsCode(false).weigh(14)).toBeUndefined();
});

test('an estimate gives way to the record, a measured weight never', () => {
  const {weigh, type} = childsCode();
  type('12.5', true);
  expect(weigh(14)).toBe('14');
  expect(weigh(15)).toBe('15');
  type('13.2', false);
  expect(weigh(16)).toBe('13.2');
});
