/**
 * If something interrupts the typing, nothing is stored yet, and the user can go on where they were. If a colleague
 * takes the code over, the typed text becomes a comment.
 */
import {act} from 'react';

import {showDialog} from '@/platform/dialogs';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {leaveField, pageText, press, show, type} from '@/ui/testPage';

import {onAnswer, questionOf, Screen} from './testScreen';

jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * These two questions are written out here, while the other cases look theirs up by id.
 */
const weight = {id: 4121, name: 'PatientWeight', type: 'freeTextNumber', text: 'Patient Weight in Kg'};
const provider = {id: 2168, name: '', type: 'freeTextString', text: 'Provider Notified', firstOne: true};
/**
 * A stored answer to start from, and the buttons to press until the text field is visible.
 */
const otherSite = {
  start: {answer: true, subAnswers: {3: [{0: {value: 3}}]}},
  opens: ['Arterial #1: Other', 'Site: Other'],
};
const newTube = {
  start: {answer: true, subAnswers: [{0: {value: 4}, 1: {value: 7}, 2: {value: 1}, 3: {value: 1}}]},
  opens: ['LMA #1'],
  inputs: {weight: 0},
};

/**
 * What a case needs beyond its question, field and text. All of it is optional, and a case without
 * it runs with an empty object.
 */
interface Kind {
  /** The comment's text around the typed text. Only codes have comments. */
  comment?: [before: string, after: string];
  start?: object;
  inputs?: object;
  /** The buttons that open the field. */
  opens?: string[];
  /** A text typed into another field before. */
  before?: [field: string, text: string];
  /** The button that stores the text. Most fields store it when they are left. */
  saves?: string;
}

/**
 * Each case gives its name, the question, the part of the test id that names the field, the text
 * to type, and the extras. An empty part means that the field has the question's own test id.
 */
const kinds: [string, object, string, string, Kind?][] = [
  ['a dose', questionOf(40600), 'first', '1000', {comment: ['Rocuronium (0.6-1.2mg/kg): ', ' mg']}],
  [
    'the second half of a blood pressure',
    questionOf(41102),
    'second',
    '80',
    {before: ['first', '120'], comment: ['Blood Pressure: 120/', '']},
  ],
  [
    'a pacemaker',
    questionOf(40905),
    'tPacing-02',
    '80',
    {before: ['tPacing-01', '70'], comment: ['Transcutaneous pacing: 70 mA ', ' rate']},
  ],
  ['a note on a pupil', questionOf(41147), '', 'oval', {comment: ['Additional Information: ', '']}],
  ['another site', questionOf(400), 'group-0-text', 'Foot', {...otherSite, comment: ['Site, Other: ', '']}],
  ['a reading of an airway', questionOf(401), 'group-4-4', '35', {...newTube, comment: ['ETCO2: ', '']}],
  [
    'the weight of a child',
    questionOf(1000, true),
    'weight',
    '12.5',
    {saves: 'Continue', comment: ['Weight: ', ' kg']},
  ],
  [
    "the energy of a child's shock",
    questionOf(301, true),
    'amount',
    '120',
    {
      inputs: {isPALS: true, weight: 0, charged: true, cycle: 1},
      saves: 'Done',
      comment: ['Defibrillator Charge to: ', ' Joules'],
    },
  ],
  ['who led the code', questionOf(501), '0', 'Dr. Hale', {inputs: {onLeave: jest.fn()}, saves: 'Save'}],
  ['the weight for a bolus', weight, '', '154'],
  ['a name', provider, '', 'Dr. Hale', {comment: ['Provider Notified: ', '']}],
];

/**
 * Whatever has the focus, so it is the typed field only while that one is focused.
 */
const field = () => document.activeElement as HTMLInputElement;

/**
 * Leaves out an empty part: 4121 with '' gives "question-4121", and 40600 with 'first' gives
 * "question-40600-first".
 */
const testIdIn = (question: object, part: string) =>
  ['question', (question as {id: number}).id, part].filter((each) => each !== '').join('-');

/**
 * Shows the question and presses its way to the field. The tests use it for the start and also as
 * an interruption, because the second call has only the kept text to fill the field from.
 */
async function open(question: object, {start, inputs, opens = []}: Kind): Promise<void> {
  show(
    <LayerHost>
      <Screen question={question as never} start={start} inputs={inputs} />
    </LayerHost>,
  );
  for (const name of opens) await press(name);
}

test.each(kinds)('%s', async (_name, question, part, text, kind = {}) => {
  // Each of these must leave the text in its field and store nothing.
  const interruptions = {
    async alert() {
      act(() => showDialog('Epinephrine is due', '', [{text: 'OK'}]));
      await press('OK');
    },
    /** As at the end of a cycle, or when the app locks. */
    anotherScreen: () => open(question, kind),
    // Browsers send these events when the window loses and regains the focus, while the field
    // remains the active element. Dispatching them by hand does the same, so a blur alone must not
    // count as leaving.
    async anotherApp() {
      for (const event of ['focusout', 'focusin'])
        await act(async () => void field().dispatchEvent(new FocusEvent(event, {bubbles: true})));
    },
  };

  // Each interruption gets a full round from an empty field, and the mock is cleared so that the
  // single call expected at the end belongs to this round.
  for (const interrupt of Object.values(interruptions)) {
    await open(question, kind);
    onAnswer.mockClear();
    if (kind.before) await type(testIdIn(question, kind.before[0]), kind.before[1]);
    // Types a growing text and interrupts after each step: "oval" goes in as "o", "ov", "ova" and
    // "oval". This also covers interruptions at a half-typed number.
    for (let length = 1; length <= text.length; length++) {
      await type(testIdIn(question, part), text.slice(0, length));
      await interrupt();
      expect(onAnswer).not.toHaveBeenCalled();
    }
    // After an interruption the focus may be elsewhere. Both the check of the value and leaving
    // the field need it back in this one.
    await act(async () =>
      document.querySelector<HTMLElement>(`[data-testid="${testIdIn(question, part)}"]`)!.focus(),
    );
    expect(field().value).toBe(text);
    if (kind.saves) await press(kind.saves);
    else await leaveField();
    expect(onAnswer).toHaveBeenCalledTimes(1);
    // The answers differ in shape from case to case, so the test only looks for the typed text
    // somewhere in the arguments.
    expect(JSON.stringify(onAnswer.mock.lastCall)).toContain(text);
  }
});

// Cases without a comment text are left out, since they have nothing to compare.
test.each(kinds.filter(([, , , , kind]) => kind?.comment))(
  '%s, when a colleague takes the code over',
  async (name, question, part, text, kind = {}) => {
    const phone = createAppStore();
    phone.dispatch(setScenario({...codeBlue({}), patient_scenario_id: name}));
    onAnswer.mockClear();
    // All beginnings of the text, from its first character to the whole.
    const typed = Array.from(text, (_, place) => text.slice(0, place + 1));
    for (const each of typed) {
      await open(question, kind);
      if (kind.before) await type(testIdIn(question, kind.before[0]), kind.before[1]);
      await type(testIdIn(question, part), each);
      // The text becomes a comment first, and the field is left afterwards. Leaving must find
      // nothing more to store, or the same entry would be both a comment and an answer.
      act(() => phone.operations.commentUnfinished());
      await leaveField();
    }
    // `join` puts the typed text between the two halves: "Blood Pressure: 120/" and "80" give
    // "Blood Pressure: 120/80, not finished". Arrays must match in length too, so each round adds
    // exactly one comment.
    expect(phone.getState().scenario.answers.EVENT_COMMENTS).toMatchObject(
      typed.map((each) => ({text: `${kind.comment!.join(each)}, not finished`})),
    );
    expect(onAnswer).not.toHaveBeenCalled();
  },
);

test('a blood pressure by palpation has no second half: it stays readable when the next one is typed', async () => {
  const phone = createAppStore();
  phone.dispatch(setScenario({...codeBlue({}), patient_scenario_id: 'palpation'}));
  await open(questionOf(41102), {});
  const now = jest.spyOn(Date, 'now');
  // Moves the clock on by 61 seconds for each reading. `new Date()` does not go through the mocked
  // `Date.now`, so the steps are counted from the real time and do not add up.
  for (const [minute, first] of ['70', '90', '110'].entries()) {
    now.mockReturnValue(new Date().getTime() + minute * 61_000);
    await type('question-41102-first', first);
    await leaveField();
  }
  now.mockRestore();
  // Only two of the three readings are comments: each is written when the next one is typed, and
  // 110 is still waiting in its field.
  expect(phone.getState().scenario.answers.EVENT_COMMENTS).toMatchObject([
    {text: 'Blood Pressure: 70, not finished'},
    {text: 'Blood Pressure: 90, not finished'},
  ]);
});

// The last value says whether the notice returns after the field is left. A dose is complete with
// one number and gets stored, while a blood pressure without its second half goes on waiting.
test.each([
  ['a dose', 40600, false],
  ['a blood pressure by palpation', 41102, true],
])('%s that waits is said not to be recorded yet, until its field is used again', async (_, id, stays) => {
  // A function, because the page has to be read again after each step.
  const saysSo = () => pageText().includes('Not recorded yet');
  await open(questionOf(id), {});
  await act(async () => document.querySelector('input')!.focus());
  await type(`question-${id}-first`, '90');
  expect(saysSo()).toBe(false);
  // Opening the question again stands for the interruption: the text is back, but nobody is in the
  // field, so the notice appears.
  await open(questionOf(id), {});
  expect(saysSo()).toBe(true);
  await act(async () => document.querySelector('input')!.focus());
  expect(saysSo()).toBe(false);
  await leaveField();
  expect(saysSo()).toBe(stays);
});
