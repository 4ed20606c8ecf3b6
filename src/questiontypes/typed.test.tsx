/*
 * Checks the questions with a typed answer: a child's weight, the weight for a bolus and a name.
 * Each test renders a Question and compares the page, the field or the reported values. Where the
 * field depends on what is stored, a small component hands each reported answer back; elsewhere
 * the answer passed in stays fixed.
 */
import {useState} from 'react';

import {leaveField, pageText, pressTestId, show, type} from '@/ui/testPage';

import {Question} from './Question';
import {openSampleEvent} from './samples/sampleEvent';

const onAnswer = jest.fn();
/**
 * The value is the second argument of each report.
 */
const reported = () => onAnswer.mock.calls.map(([, value]) => value);
beforeEach(() => {
  openSampleEvent();
  onAnswer.mockClear();
});

describe("a child's weight", () => {
  const question = {id: 1000, name: 'PALSWeight', type: 'weightAndType', text: 'Weight'};

  test('is reported by "Continue" as it was typed, once it is a weight', async () => {
    show(<Question question={question} answer={null} onAnswer={onAnswer} />);
    const said: string[] = [];
    // The first three inputs are neither reported nor answered with the text about 250 kg; 3400
    // brings up that text and is not reported either. So the reports below begin with 12.5.
    for (const text of ['', '0', '1 25', '3400', '12.5']) {
      await type('question-1000-weight', text);
      await pressTestId('question-1000-continue');
      if (pageText().includes('250 kg')) said.push(text);
    }
    expect(said).toEqual(['3400']);
    // The answer passed in is still null, so the second report proves that the typed 12.5 outlives
    // the first.
    await pressTestId('question-1000-0');
    await pressTestId('question-1000-continue');
    expect(reported()).toEqual([
      {answer: '12.5', estimatedWeight: false},
      {answer: '12.5', estimatedWeight: true},
    ]);
  });

  test('can be confirmed without typing it again, once it is stored', async () => {
    // The last zero must survive: a detour through a number would report 12.5.
    show(<Question question={question} answer={{answer: '12.50'}} estimated onAnswer={onAnswer} />);
    await pressTestId('question-1000-continue');
    expect(reported()).toEqual([{answer: '12.50', estimatedWeight: true}]);
  });
});

describe('the weight for a bolus', () => {
  const question = {id: 4121, name: 'PatientWeight', type: 'freeTextNumber', text: 'Patient Weight in Kg'};
  const fieldText = () => document.querySelector<HTMLInputElement>('[data-testid="question-4121"]')!.value;

  function Weight() {
    const [answer, setAnswer] = useState<object | null>(null);
    const store = (value: unknown) => setAnswer(value ? {answer: value} : null);
    return (
      <>
        <Question question={question} answer={answer} onAnswer={(_, value) => store(value)} />
        <button data-testid="record" onClick={() => store('80')} />
      </>
    );
  }

  test('stays in the field as it was typed, in pounds too', async () => {
    show(<Weight />);
    await pressTestId('question-4121-1');
    const shown: string[] = [];
    // In pounds, 154 is 69.9 kg, shown as 70, and 70 x 30 = 2100. A single pound rounds to 0 kg;
    // "15-" counts as 0 but stays in the field.
    for (const text of ['1', '154', '15-', '']) {
      await type('question-4121', text);
      shown.push(`${fieldText()}: ${pageText().match(/\d+ kg x.*/)![0]}`);
    }
    expect(shown).toEqual([
      '1: 0 kg x 30 mls = 0 mls NS or LR bolus',
      '154: 70 kg x 30 mls = 2100 mls NS or LR bolus',
      '15-: 0 kg x 30 mls = 0 mls NS or LR bolus',
      ': 0 kg x 30 mls = 0 mls NS or LR bolus',
    ]);
  });

  test('has no upper limit, and three characters', async () => {
    show(<Weight />);
    await type('question-4121', '300');
    await leaveField();
    expect(pageText()).toContain('300 kg x 30 mls = 9000 mls');
    expect(document.querySelector<HTMLInputElement>('[data-testid="question-4121"]')!.maxLength).toBe(3);
  });

  // While the field is in use, pressing pounds takes the typed 180 as pounds, 82 kg. Later presses
  // convert: the rounded 82 kg make 181 pounds, not 180 again. Once the field was left, 180 stays
  // kilograms and shows as 397 pounds.
  test.each([
    ['while the field is in use', ['180: 82 kg', '82: 82 kg', '181: 82 kg'], async () => undefined],
    ['no longer once it was left', ['397: 180 kg', '180: 180 kg', '397: 180 kg'], leaveField],
  ])('takes the unit that is pressed next %s', async (_, expected, leave) => {
    show(<Weight />);
    await type('question-4121', '180');
    await leave();
    const shown: string[] = [];
    for (const unit of [1, 0, 1]) {
      await pressTestId(`question-4121-${unit}`);
      shown.push(`${fieldText()}: ${pageText().match(/\d+ kg(?= x 30 mls)/)![0]}`);
    }
    expect(shown).toEqual(expected);
  });

  test('comes from the medical record while none was typed', async () => {
    show(<Weight />);
    await pressTestId('question-4121-1');
    // The stored 80 is in kilograms, so the field shows it converted.
    await pressTestId('record');
    expect(fieldText()).toBe('176');
    await pressTestId('question-4121-0');
    expect(fieldText()).toBe('80');
  });
});

test('a further name is asked for after the one before, and stays while it is there', () => {
  // Each page is read before the next replaces it. With doShowSelf the field appears without its
  // text.
  const shown = [{}, {firstOne: true}, {doShowSelf: true}].map((fields) => {
    const question = {id: 2168, name: '', type: 'freeTextString', text: 'Provider Notified', ...fields};
    show(<Question question={question} answer={null} onAnswer={onAnswer} />);
    return [pageText(), document.querySelectorAll('input').length];
  });
  expect(shown).toEqual([
    ['', 0],
    ['Provider Notified', 1],
    ['', 1],
  ]);
});
