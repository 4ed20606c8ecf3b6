/*
 * Many question types of a code are tested through the page, with the onAnswer mock as the
 * receiver of their reports. Most tests show a question with chosen inputs, press or type, and
 * then compare all reports or the last one. The mock is cleared before each test, so the lists of
 * reports start empty. Some tests use Question directly instead of Screen, to begin with an edited
 * value or to enter what was given before.
 */
import {act, useState} from 'react';

import {buttons, pageText, press, pressTestId, show, type} from '@/ui/testPage';

import {Question} from '../Question';
import {onAnswer, questionOf, Screen} from '../testScreen';

jest.mock('@expo/vector-icons/Ionicons', () => () => null);

beforeEach(() => onAnswer.mockClear());

/** The buttons that are drawn as chosen. */
const chosen = () =>
  [...document.querySelectorAll<HTMLElement>('[aria-checked="true"]')].map(({dataset}) => dataset.testid);

/**
 * The first argument of each report, in order. What is passed besides the answer isn't part of it
 * and has to be checked on the mock itself.
 */
const reported = () => onAnswer.mock.calls.map(([value]) => value);
const time = expect.any(String);

// The columns are the question, whether it is a child's, the inputs, the buttons and the reports.
// Question 102 reports booleans for an adult but positions for a child, and its third choice
// appears just when isPALS is true.
test.each([
  [100, false, {}, ['Respiratory Distress', 'Not Breathing', 'Breathing'], [0, 1, 2]],
  [102, false, {}, ['No', 'Yes'], [false, true]],
  [102, true, {isPALS: false}, ['No', 'Yes'], [0, 1]],
  [102, true, {isPALS: true}, ['No', 'Yes', '< 60 bpm with instability'], [0, 1, 2]],
])(
  'question %i of the assessment (child: %s, %j) reports each choice',
  async (id, child, inputs, names, values) => {
    show(<Screen question={questionOf(id, child)} inputs={inputs} />);
    expect(buttons()).toEqual(names);
    for (const name of names) await press(name);
    expect(reported()).toEqual(values);
  },
);

test('a running cycle and dose read the time by themselves: nothing else has to change for it', () => {
  // The clock has to be fixed before anything is shown, at the very second in which the cycle and
  // the dose start. Both then begin with their full time.
  jest.useFakeTimers({now: new Date('2024-03-05T10:00:00Z')});
  const record = {running: true, startTime: '2024-03-05T10:00:00Z', dosageCount: 1};
  const drug = {state: 'running', next: 2, disabled: false, isPALS: false} as const;
  show(
    <>
      <Screen question={questionOf(200)} start={record} />
      <Screen question={questionOf(203)} start={record} inputs={drug} />
    </>,
  );
  expect(pageText()).toBe('2m:00sCompressionsCycle 1AmiodaroneDoses: 13m:00s');
  act(() => jest.advanceTimersByTime(119_000));
  // 119 seconds later, 2m:00s has become 0m:01s and 3m:00s has become 1m:01s. One second more ends
  // the cycle and brings up the next dose while its timer still has a minute.
  expect(pageText()).toBe('0m:01sCompressionsCycle 1AmiodaroneDoses: 11m:01s');
  act(() => jest.advanceTimersByTime(1000));
  expect(pageText()).toBe('0m:00sCompressionsCycle 1AmiodaroneDoses: 1, Next = 150mg1m:00s');
  // Other tests wait with real timeouts, which would never end with the fake clock.
  jest.useRealTimers();
});

test('each rhythm is added with its compression cycle', async () => {
  show(<Screen question={questionOf(300, true)} inputs={{cycle: 3}} />);
  await press('VFIB');
  await press('Pulse < 60 BPM with instability');
  // Values are the positions of the rhythms, and the second entry is added to the first instead of
  // replacing it.
  expect(reported().at(-1)).toEqual({
    history: [
      {value: 1, time, cycle: 3},
      {value: 5, time, cycle: 3},
    ],
  });
});

test('a shock: compressions go on, the energy is chosen, the shock is given', async () => {
  show(<Screen question={questionOf(301)} inputs={{isPALS: false, weight: 0, charged: false}} />);
  await press('Return to Compressions');
  // This looks at the mock because the charge is reported in the second argument, which the list
  // of reports leaves out.
  expect(onAnswer).toHaveBeenLastCalledWith(expect.objectContaining({answer: 0}), {charged: true});
  expect(buttons()).toEqual([]); // "Done" waits for an energy
  await pressTestId('question-301-1');
  await press('Done');
  await press('Clear and Deliver Shock');
  // One entry is added per step, with the energy between the two phases. The answer is the
  // position of the last phase, 1.
  expect(reported().at(-1)).toEqual({
    answer: 1,
    history: [
      {text: 'Return to Compressions', time},
      {text: 'Charge to', value: 200, time},
      {text: 'Clear and Deliver Shock', time},
    ],
  });
});

// The energies follow from the weight: 5 kg at 2 J/kg is 10J, and at 4 J/kg 20J. With a weight of
// 0 they can't be calculated, so the custom amount and the refusal remain.
test.each([
  [0, ['Custom Amount', 'Shock Not Indicated - Neonate']],
  [5, ['10J (2J/kg)', '20J (4J/kg)', 'Custom Amount', 'Shock Not Indicated - Neonate']],
])('a child of %d kg is offered no energy without its weight', async (weight, energies) => {
  show(<Screen question={questionOf(301, true)} inputs={{isPALS: true, weight, charged: true}} />);
  const offered = [...document.querySelectorAll('[role="radio"]')].map((row) =>
    row.getAttribute('aria-label'),
  );
  expect(offered).toEqual(energies);
  expect(pageText().includes('Rec 20-50J')).toBe(weight > 0);
  await type('question-301-amount', '15');
  await press('Done');
  // Starting out charged skips the return to compressions, so "Done" makes the first and only
  // report. A typed energy stays a string.
  expect(reported()).toEqual([{answer: 0, history: [expect.objectContaining({value: '15'})]}]);
});

// Without a calculated dose the page says so, but the button's label simply ends after the name of
// the drug, with no space left over.
test.each([
  ['0.05mg | 0.5ml', '0.05mg | 0.5ml'],
  ['', 'No calculated dose'],
])("a child's drug shows the dose %j as %j", (calcResult, text) => {
  const dose = {calcResult, dosage: '', concentration: '', moreInfo: ''};
  show(
    <Screen
      question={questionOf(203, true)}
      inputs={{state: 'ready', disabled: false, isPALS: true, dose}}
    />,
  );
  expect(pageText()).toBe(`Amiodarone${text}Start`);
  expect(buttons()).toEqual([`Start Amiodarone ${calcResult}`.trim()]);
});

test('an energy that was chosen for another weight has to be chosen anew', async () => {
  // The weight is state of a parent here, so it can change while the question stays mounted with
  // the energy already chosen.
  function Corrected() {
    const [weight, setWeight] = useState(5);
    return (
      <>
        <Screen question={questionOf(301, true)} inputs={{isPALS: true, weight, charged: true}} />
        <button aria-label="25 kg" onClick={() => setWeight(25)} />
      </>
    );
  }
  show(<Corrected />);
  await press('10J (2J/kg)');
  expect(buttons()).toContain('Done');
  await press('25 kg');
  // The mark and "Done" are both gone, and the helper's own button is all that is left. At 25 kg,
  // 2 J/kg is 50J, which is then chosen and reported.
  expect([chosen(), buttons()]).toEqual([[], ['25 kg']]);
  await press('50J (2J/kg)');
  await press('Done');
  expect(reported()).toEqual([{answer: 0, history: [expect.objectContaining({value: '50'})]}]);
});

test('beside an AED shocks are counted, and the newest is taken back', async () => {
  show(
    <Screen
      question={questionOf(301)}
      inputs={{isPALS: false, weight: 0, charged: false, shockCounterDisplay: true}}
    />,
  );
  await press('Shock Delivered: one less');
  await press('Shock Delivered: one more');
  await press('Shock Delivered: one more');
  await press('Shock Delivered: one less');
  // Four presses make three reports: the first one, at a count of 0, has nothing to take back.
  expect(reported().map(({answer}) => answer)).toEqual([1, 2, 1]);
});

// The columns are the question, whether it is a child's, the value being edited, the option
// pressed and the entry expected. In question 905 the edit begins at 150 and the press on option 0
// gives 120.
test.each([
  [901, false, true, 1, {value: false, text: 'Pulse?', time}],
  [901, true, 2, 1, {value: 1, text: 'Pulse?', time}],
  [904, false, 1, 3, {value: 3, time}],
  [905, false, 150, 0, {value: 120, text: 'Clear and Deliver Shock', time}],
  [907, false, 0, 1, {value: 1, dosage: '150 mg', answer_id: 110, time}],
])(
  'question %i (child: %s) begins with the edited %j and gives a new entry',
  async (id, child, value, position, entry) => {
    const question = questionOf(id, child);
    show(
      <Question
        question={question}
        answer={null}
        edited={{value}}
        onAnswer={(_, value) => onAnswer(value)}
      />,
    );
    // The edited value has to be marked before anything is pressed, and no other option with it.
    expect(document.querySelectorAll('[aria-checked="true"]')).toHaveLength(1);
    await pressTestId(`question-${id}-${position}`);
    expect(reported()).toEqual([entry]);
  },
);

test('fluids are counted, never below none', async () => {
  const question = questionOf(40203);
  show(<Screen question={question} />);
  for (const step of ['minus', 'plus', 'minus', 'minus']) await pressTestId(`question-40203-${step}`);
  // The first and the last "minus" find a count of 0 and report nothing, so two of the four
  // presses count.
  expect(reported().map(({value}) => value)).toEqual([1, 0]);
});

test('a team is paged and arrives, and a press takes its mark back', async () => {
  show(<Screen question={questionOf(41152)} />);
  // The third press is on a mark that is already set and removes it, while the arrival stays
  // marked.
  for (const position of [0, 1, 0]) await pressTestId(`question-41152-${position}`);
  expect(chosen()).toEqual(['question-41152-1']);
});

test('of two short answers the last one holds', async () => {
  show(<Screen question={questionOf(41145)} />);
  // Unlike the marks of a team, a second answer here replaces the first.
  for (const position of [0, 1]) await pressTestId(`question-41145-${position}`);
  expect(chosen()).toEqual(['question-41145-1']);
  expect(reported().at(-1)).toEqual({id: 2, value: 'Irregular', time});
});

describe('the values of a pacemaker', () => {
  const question = questionOf(40905);
  // The field gets the focus before the text, as with a real user, since focusing may itself
  // change what stands in a field.
  const fill = async (field: string, text: string) => {
    await act(async () => fieldOf(field).focus());
    await type(`question-40905-${field}`, text);
  };
  const fieldOf = (id: string) =>
    document.querySelector<HTMLInputElement>(`[data-testid="question-40905-${id}"]`)!;
  const leave = (field: string) => act(async () => fieldOf(field).blur());
  // A report of this question is a list of entries; these are the values of the last one.
  const values = () =>
    reported()
      .at(-1)
      ?.map(({value}: {value: string}) => value);

  beforeEach(() => show(<Screen question={question} />));

  test('make one entry once all are there, and what is typed next belongs to the next one', async () => {
    await fill('tPacing-01', '70');
    await leave('tPacing-01');
    expect(onAnswer).not.toHaveBeenCalled();
    await fill('tPacing-02', '80');
    await leave('tPacing-02');
    // Visiting the field again without typing must not make a second entry, hence the single call
    // below.
    await act(async () => fieldOf('tPacing-02').focus());
    await leave('tPacing-02');
    expect(onAnswer).toHaveBeenCalledTimes(1);
    expect(values()).toEqual([' 70 mA 80 rate']);

    await fill('tPacing-01', '75');
    // The wait gives a delayed clearing of the finished entry time to happen. The 75 typed for the
    // next entry has to outlast it.
    await act(() => new Promise((done) => setTimeout(done, 1600)));
    expect(fieldOf('tPacing-01').value).toBe('75');
  });
});

// Fields and texts are paired by position. With a dose of 5 and no route the value is "5 mg ",
// including the space before the missing route.
test.each([
  [905, ['joules'], ['150'], {value: '150', text: 'Clear and Deliver Shock', time}],
  [
    906,
    ['dose', 'route'],
    ['0.1', 'IO'],
    {value: '0.1 mg IO', dosage: '0.1', route: 'IO', text: 'Epinephrine', time},
  ],
  [907, ['dose'], ['5'], {value: '5 mg ', dosage: '5', route: '', text: 'Amiodarone', time}],
])('what a child got before is typed: question %i, %j', async (id, fields, texts, entry) => {
  show(<Question question={questionOf(id, true)} answer={null} onAnswer={(_, value) => onAnswer(value)} />);
  // No field is left and no button pressed here: typing alone has to report, and the last report
  // has to hold all the fields.
  for (const [place, field] of fields.entries()) await type(`question-${id}-${field}`, texts[place]!);
  expect(reported().at(-1)).toEqual(entry);
});

test('the staff: names are reported by "Save" alone, "Skip" only leads on', async () => {
  const onLeave = jest.fn();
  show(<Screen question={questionOf(501)} inputs={{onLeave}} />);
  await type('question-501-0', 'Ann Archer');
  await type('question-501-5', ' ');
  await press('Skip');
  // Typing has reported nothing so far, and "Skip" calls onLeave with false without reporting the
  // names.
  expect([reported(), onLeave.mock.calls]).toEqual([[], [[false]]]);
  await press('Save');
  // The list has a place for each of the seven fields, with an empty text where nothing was typed,
  // and a blank is passed on as it is.
  expect(reported()).toEqual([['Ann Archer', '', '', '', '', ' ', '']]);
  expect(onLeave).toHaveBeenCalledTimes(2);
});
