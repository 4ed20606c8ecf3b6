/*
 * Renders single questions through the shared Question component and checks what a press reports
 * and what the page then shows. Each test builds a question, mounts it with showList, presses
 * elements by test ID and reads the values passed to onAnswer. Nothing feeds an answer back into
 * the page, so a test mounts the list again to continue from a stored answer.
 */
import {Linking} from 'react-native';

import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, pressTestId, show} from '@/ui/testPage';

import {Question} from './Question';

jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const onAnswer = jest.fn();
/**
 * Keeps only the second argument of each call, the value. Calls add up within a test, so
 * reported()[1] is the outcome of the second press, even after the list was mounted again.
 */
const reported = () => onAnswer.mock.calls.map(([, value]) => value);
beforeEach(() => onAnswer.mockClear());

const showList = (question: object, answer: object | null, inputs = {}) =>
  show(
    <LayerHost>
      <Question
        question={{id: 7, name: '', type: '', text: 'Consult', ...question}}
        answer={answer}
        onAnswer={onAnswer}
        {...inputs}
      />
    </LayerHost>,
  );

test('whoever was ticked can be called; taking the tick back calls nobody', async () => {
  const call = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  const question = {
    type: 'dropDownMultiSelect',
    options: [{text: 'Dr. Bell', description: '555-0100', callable: true}],
  };
  showList(question, null);
  await pressTestId('question-7-list');
  await pressTestId('question-7-0');
  // The position is reported at once, before the call is confirmed, so answering doesn't depend on
  // calling.
  expect(reported()).toEqual([[0]]);
  expect(pageText()).toContain('Exit App and Call 555-0100?');
  await press('Yes');
  // The dialog shows the number as written, but the link has digits only: 555-0100 becomes
  // tel:5550100.
  expect(call.mock.calls).toEqual([['tel:5550100']]);

  showList(question, {selectedIndexes: [0]});
  await pressTestId('question-7-list');
  await pressTestId('question-7-0');
  expect(reported()[1]).toEqual([]);
  expect(buttons()).not.toContain('Yes');
});

test('further criteria stand above the others, and count on behind them', async () => {
  const question = {
    type: 'criteriaAdditionalModal',
    options: [{text: 'Surgery'}, {text: 'None', RequiredAnswer: true}],
    AdditionalOptions: [{text: 'Over 80'}],
  };
  showList(question, {answer: true, selectedIndexes: [1]}, {showAdditional: true});
  await pressTestId('question-7-list');
  expect(pageText()).toMatch(/Over 80.*Surgery.*None/);
  await pressTestId('question-7-2');
  // Additional options are drawn first but numbered after the regular ones: with two regular
  // options, "Over 80" is 2 + 0 = 2. Stored positions thus keep their meaning whether or not the
  // extra list is asked for. The earlier choice 1, "None", gives way to it.
  expect(reported()).toEqual([[2]]);

  // no longer asked for, but it still counts
  showList(question, {answer: false, selectedIndexes: [2]}, {showAdditional: false});
  await pressTestId('question-7-list');
  await pressTestId('question-7-2');
  expect(reported()[1]).toEqual([]);
  expect(pageText()).toMatch(/Over 80.*Surgery.*None/);
});

test('another reading can be chosen, the newest first', async () => {
  const onDropdown = jest.fn();
  // The index becomes the last digit of the day, so 128/80 is from the 11th and is the newest.
  // Newest first, reading-1 is therefore readings[0].
  const readings = ['88/60', '128/80'].map((reading, day) => ({
    vitals_type_id: 5,
    reading,
    read_at: `2024-12-1${day}T10:00:00Z`,
  }));
  const question = {type: 'booleanEMRCalc', lowRange: 0, highRange: 90.1, calcLow: 0, calcHigh: 65.1};
  showList(question, null, {vitals: readings, vital: readings[1], onDropdown});
  // The two lines run together in the page text. The mean fits (128 + 2 × 80) / 3 = 96.
  expect(pageText()).toContain('SBP: 128MAP: 96');
  await pressTestId('question-7-readings');
  await pressTestId('question-7-reading-1');
  expect(onDropdown.mock.calls).toEqual([[readings[0]]]);
  // The row follows the vital input, which this test leaves unchanged. Choosing a reading only
  // notifies onDropdown and doesn't count as an answer.
  expect(pageText()).not.toContain('SBP: 88');
  expect(onAnswer).not.toHaveBeenCalled();
});
