/*
 * Shows single questions in `Screen`, works them as a user would, and checks what is reported and
 * what the page says. A typical test shows a question, enters text in a field and leaves it, since
 * leaving is what reports a typed value. The reports arrive at `onAnswer`, one mock shared by all
 * tests, and the helpers below read the fields and the stored history from it and from the page.
 */
import {act} from 'react';

import {closeDialog, openDialogs} from '@/platform/dialogs';
import {recommendedDose} from '@/protocols';
import {PALS_QUESTION_NUMBER, PALS_WEIGHT_QUESTION_NUMBER} from '@/scenariomodel/keys';
import {leaveField as leave, pageText, press, pressTestId, show, type} from '@/ui/testPage';

import {onAnswer, questionOf, Screen} from '../testScreen';

// Icons draw nothing here. Jest's Babel transform lifts this call above the imports, so the views
// already load the mock.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

// Several tests count calls, so the calls of the test before must go. `mockClear` keeps an
// implementation, if the mock has one.
beforeEach(() => onAnswer.mockClear());

/**
 * The `!` only quiets the type check. A missing element still gives null, which the test of the
 * recommendations relies on.
 */
const fieldOf = (testID: string) => document.querySelector<HTMLInputElement>(`[data-testid="${testID}"]`)!;
const isFocused = (testID: string) => document.activeElement === fieldOf(testID);
/**
 * Focus gets its own `act`, so that its effects are rendered before the text arrives.
 */
async function enter(testID: string, text: string): Promise<void> {
  await act(async () => fieldOf(testID).focus());
  await type(testID, text);
}
/**
 * The key goes to whichever element has the focus, and must bubble to reach React's listener at
 * the root. The timeout lets a delayed change of focus happen before `act` ends.
 */
const done = () =>
  act(async () => {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', {key: 'Enter', bubbles: true}));
    await new Promise((blurred) => setTimeout(blurred));
  });
/**
 * Undefined if nothing was reported, so a missing report fails the comparison instead of throwing.
 */
const entered = () => onAnswer.mock.lastCall?.[0].history.map(({value}: {value: string}) => value);

describe('a typed value', () => {
  test.each([
    ['.5', '0.5'],
    [',5', '0.5'],
    ['1,5', '1.5'],
    ['5.', '5'],
    ['1,0', '1'],
    ['007', '7'],
    [' 12 ', '12'],
  ])('"%s" is stored as "%s", each time anew', async (text, stored) => {
    // Three entries follow each other in one field. With "1,5" the first stores "1.5", the blank
    // one reports nothing, and "7" is added to the history: two calls, and "1.5" and "7" at the
    // end.
    show(<Screen question={questionOf(40600)} />);
    for (const given of [text, '  ', '7']) {
      await enter('question-40600-first', given);
      await leave();
      expect(fieldOf('question-40600-first').value.trim()).toBe('');
    }
    expect(onAnswer).toHaveBeenCalledTimes(2);
    expect(entered()).toEqual([stored, '7']);
  });

  test.each([
    [40600, '1.2.3', 'Enter a number above 0'],
    [40600, '-3', 'Enter a number above 0'],
    [40600, '1e3', 'Enter a number above 0'],
    [40600, '12.5mg', 'Enter a number above 0'],
    [40600, '0', 'Enter a number above 0'],
    [40600, '1,000', 'Enter 1000 or 1'],
    [41100, '1.2.3', 'Enter a number'],
    [41100, '.', 'Enter a number'],
    [41100, '0', ''], // a heart that stands still
    [40704, '0', ''], // an infusion that was stopped
    [41103, '940', 'Enter a number up to 100'], // per cent
    [41103, '100', ''],
  ])('in question %i, "%s" is not taken: "%s"', async (id, text, reason) => {
    show(<Screen question={questionOf(id)} />);
    await enter(`question-${id}-first`, text);
    expect(pageText()).not.toContain('Enter'); // "0" may become "0.5"
    await leave();
    // An empty reason in the table means that the value is taken, so exactly one report is
    // expected.
    expect(onAnswer).toHaveBeenCalledTimes(reason ? 0 : 1);
    expect(pageText().match(/Enter.*/)?.[0] ?? '').toBe(reason);
  });

  test.each([
    ['dose', 41502, ['Amiodarone, mg']],
    ['rate', 40700, ['Amiodarone, mg/min']],
    ['blood pressure', 41102, ['Blood Pressure, systolic', 'Blood Pressure, diastolic']],
  ])('of a %s says what it is to a screen reader', (_, id, names) => {
    show(<Screen question={questionOf(id)} />);
    const fields = [...document.querySelectorAll('input')];
    expect(fields.map((field) => field.getAttribute('aria-label'))).toEqual(names);
  });

  test('of a blood pressure may be taken by palpation', async () => {
    show(<Screen question={questionOf(41102)} />);
    // "70/x" must leave no trace: the history holds "70/P" alone, although both were entered.
    for (const second of ['x', 'P']) {
      await enter('question-41102-first', '70');
      await enter('question-41102-second', second);
      await leave();
    }
    expect(entered()).toEqual(['70/P']);
  });

  test('of a blood pressure has two parts, and is nothing by half', async () => {
    const [first, second] = ['question-41102-first', 'question-41102-second'] as const;
    show(<Screen question={questionOf(41102)} />);
    await enter(first, '120');
    await done();
    expect(isFocused(second)).toBe(true);
    await leave();
    expect(onAnswer).not.toHaveBeenCalled();
    await enter(second, '80');
    await done();
    expect(entered()).toEqual(['120/80']);
    // The report of 120/80 emptied the first field, so 70 stands alone and the count of calls
    // stays at 1.
    await enter(second, '70');
    await leave();
    expect(onAnswer).toHaveBeenCalledTimes(1);

    await enter(first, '95');
    expect(fieldOf(second).value).toBe(''); // the 70 belongs to the pressure before
    await leave();
    await enter(second, '60');
    await leave();
    expect(entered()).toEqual(['120/80', '95/60']);
  });
});

test.each([
  [41703, 'Epi IV/IOmgRec: 0.1mg | 1mlDose: 0.01mg/kg | Con: 0.1mg/ml', undefined],
  [41704, /^Epi ETTmgRec: /, 'Follow with 5mls NS and then 5 BVM respirations'],
])('a child of 10 kg: what question %i recommends', async (id, text, advice) => {
  const question = questionOf(id, true);
  const answers = {
    [PALS_QUESTION_NUMBER]: {id: 1001, type: '', answer: true},
    [PALS_WEIGHT_QUESTION_NUMBER]: {id: 1000, type: '', answer: '10'},
  };
  show(<Screen question={question} inputs={{dose: recommendedDose(question, answers)}} />);
  // For 10 kg, 0.01 mg/kg makes 0.1 mg, and at 0.1 mg/ml that is 1 ml.
  expect(pageText()).toMatch(text);
  expect(Boolean(fieldOf(`question-${id}-info`))).toBe(Boolean(advice));
  if (!advice) return;
  await pressTestId(`question-${id}-info`);
  expect(openDialogs()).toMatchObject([{title: question.text, message: advice, buttons: [{text: 'Close'}]}]);
  // Closed again, so that the dialog doesn't stay in the list for later tests.
  closeDialog(openDialogs()[0]!);
});

test('a note on a pupil is reported when its field is left', async () => {
  show(<Screen question={questionOf(41147)} start={{answer: {id: 41147, value: 'old'}}} />);
  expect(fieldOf('question-41147').value).toBe('old');
  await type('question-41147', 'oval ');
  await leave();
  // The space at the end is kept, unlike those around a typed number.
  expect(onAnswer).toHaveBeenLastCalledWith({id: 41147, value: 'oval '}, undefined);
});

test('a press ticks a test, and the next one clears it', async () => {
  show(<Screen question={questionOf(40504)} />);
  // The second press gives false only because the first answer came back to the view.
  for (let presses = 0; presses < 2; presses++) await pressTestId('question-40504');
  expect(onAnswer.mock.calls.map(([ticked]) => ticked)).toEqual([true, false]);
});

test('a group says what its answers come to', async () => {
  // The name of the button ends with the count, so the press below finds it only if the 4 is
  // shown.
  show(<Screen question={{...questionOf(41119), count: 4}} inputs={{currentValue: true}} />);
  await press('Eye Opening Response, 4');
  expect(onAnswer).toHaveBeenCalledTimes(1);
});
