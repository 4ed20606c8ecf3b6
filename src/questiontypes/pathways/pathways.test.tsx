/*
 * Presses through questions as a user does, on a small screen that feeds each reported value back
 * as the stored answer. `ask` shows the question, the presses find their buttons by test ids that
 * begin with `question-7`, and the tests compare the page text and the list of reported values.
 * The mock `reported` is shared, so it is emptied before each test.
 */
import {useState} from 'react';

import type {QuestionDefinition} from '@/scenariomodel/types';
import {LayerHost} from '@/ui/LayerHost';
import {pageText, press, pressTestId, show} from '@/ui/testPage';

import {getQuestionComponentAnswer} from '../operations';
import {Question} from '../Question';

// Icons draw nothing here, so they can't add to the page texts that are compared whole.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const reported = jest.fn();
beforeEach(() => reported.mockClear());

/**
 * The first option has a score of 0, which must not be taken for a missing one. Only the second
 * has a warning.
 */
const options = [
  {id: 11, text: 'Normal', score: 0, description: 'Since yesterday'},
  {id: 12, text: 'Raised', score: 2, showWarning: true, warningText: 'No candidate'},
];

/** Shows a question as a screen does: it stores what the question reports, and shows it again. */
function ask(type: string, fields: object = {}, inputs: object = {}) {
  // `fields` comes last and so can replace the name or the options. It changes the question, while
  // `inputs` become props of the view.
  const question = {id: 7, name: '', type, text: 'Troponin', options, ...fields} as QuestionDefinition;
  function Screen() {
    const [answer, setAnswer] = useState<object | null | undefined>(null);
    const store = (_: QuestionDefinition, value: unknown) => {
      // The value is recorded before it becomes an answer, so `values()` gives what the view
      // reported and not what was stored.
      reported(value);
      setAnswer(getQuestionComponentAnswer(question, value));
    };
    return (
      <LayerHost>
        <Question question={question} answer={answer} onAnswer={store} {...inputs} />
      </LayerHost>
    );
  }
  show(<Screen />);
}

const values = () => reported.mock.calls.map(([value]) => value);
const isOpen = () => !!document.querySelector('[role="dialog"]');
const choose = async (position: number) => {
  // Some lists stay open after a choice. The opener is pressed only if no dialog is there, so
  // `choose` works for both kinds.
  if (!isOpen()) await pressTestId('question-7-list');
  await pressTestId(`question-7-${position}`);
};

test.each([
  ['checkBox', [true, false]],
  ['LabOrder', [true, false]],
])('%s: a second press takes the tick back', async (type, expected) => {
  ask(type);
  await pressTestId('question-7-0');
  await pressTestId('question-7-0');
  expect(values()).toEqual(expected);
});

test('three answers: the words come from the question, then from the screen', async () => {
  ask('triQuestion', {yesText: '< 2'}, {pendingText: 'Sent'});
  // The question gives the first word and the screen the second. Nobody gives the third, so the
  // default NO of the view appears.
  expect(pageText()).toBe('Troponin< 2SENTNO');
  // Four presses give three values: the second press on position 1 reports nothing.
  for (const position of [0, 1, 1, 2]) await pressTestId(`question-7-${position}`);
  expect(values()).toEqual([0, 1, 2]);
});

test('findings are ticked in a list that stays open, and stay in sight in the order of the list', async () => {
  ask('modalCheckBoxList');
  await choose(1);
  await choose(0);
  expect(isOpen()).toBe(true);
  expect(pageText()).toContain('Since yesterday');
  await press('Close');
  expect(pageText()).toBe('TROPONIN2NormalRaised');
  await choose(0);
  await choose(1);
  await press('Close');
  // Ticks are added at the end and taken out by value: [1], then [1, 0], then [1] without the 0,
  // then [].
  expect(values()).toEqual([[1], [1, 0], [1], []]);
  expect(pageText()).toBe('TROPONIN');
});

test('a scored choice closes its list and shows its score, also 0', async () => {
  ask('dropDownCounter', {description: 'First value'});
  expect(pageText()).toBe('TroponinNot Selected');
  await choose(0);
  expect(isOpen()).toBe(false);
  expect(pageText()).toBe('TroponinNormal0');
  await choose(0);
  // Choosing the same option again reports 0 once more. It doesn't take the choice back, unlike
  // the single choice with a warning, which reports -1.
  expect(values()).toEqual([0, 0]);
});

test('a single choice shows its warning, and is taken back by choosing it again', async () => {
  ask('dropdownSingleSelectWithWarn');
  await choose(1);
  expect(pageText()).toBe('TroponinRaisedNo candidate');
  await choose(1);
  expect(pageText()).toBe('TroponinNot Selected');
  expect(values()).toEqual([1, -1]);
});

test('after a yes the time can be picked, after a no the reason; the other answer drops either', async () => {
  const fields = {TimerText: 'Not set', SecondaryQuestionText: 'Started', warningText: 'Late'};
  ask('boolSelectTimeWithOption', fields, {showWarning: false});
  await pressTestId('question-7-0');
  expect(pageText()).toBe('TroponinYESNONot set');
  await pressTestId('question-7-time');
  await press('Confirm');
  await pressTestId('question-7-0'); // another yes doesn't change the time
  expect(pageText()).toMatch(/^TroponinYESNO\w+ \d+\w\w \d{4}, \d+:\d\d\s[ap]m$/);
  await pressTestId('question-7-1');
  await pressTestId('question-7-list');
  await pressTestId('question-7-reason-1');
  expect(pageText()).toBe('TroponinYESNOStartedRaisedLate');
  await pressTestId('question-7-0');
  expect(pageText()).toBe('TroponinYESNONot set');
  // Six answers are pressed but five values arrive, because the yes after the picked time is no
  // change. The number 1 is the position of the reason.
  expect(values()).toEqual([true, expect.stringMatching(/:00 GMT[+-]\d{4}$/), false, 1, true]);
});

test.each([
  ['TimeZeroTimer', 'Time ZeroTroponin Not Set'],
  ['ArrivalTimer', 'TroponinTroponin'],
  ['Other', 'Troponin'],
])('the clock %s without a time', (name, expected) => {
  ask('boolTimer', {name});
  expect(pageText()).toBe(expected);
});

test('a value out of a list in a code follows what is stored, whatever the protocol has now', async () => {
  ask('cbDropdown');
  expect(pageText()).toBe('Troponin--Select--');
  await choose(1);
  expect(pageText()).toBe('TroponinRaised');
  expect(values()).toEqual([{id: 12, value: 'Raised', time: expect.stringMatching(/Z$/)}]);
  // No option has the id 3, so the text "3 mm" can only come from the stored answer.
  const question = {id: 7, name: '', type: 'cbDropdown', text: 'Pupil', options};
  show(<Question question={question} answer={{answer: {id: 3, value: '3 mm'}}} onAnswer={reported} />);
  expect(pageText()).toBe('Pupil3 mm');
});
