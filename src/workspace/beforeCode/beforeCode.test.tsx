/*
 * Checks how entries about the time before the code are completed, saved, corrected, struck out
 * and kept while unfinished. Some tests call `canSave`, `textOf` and `saveEntry` directly, others
 * press their way through the page. `openEvent` makes a store with a logged-in user and an event,
 * and `openPage` draws the page over it. `saveEntry` takes no store as an argument, so a test has
 * to open an event before calling it.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {readTime} from '@/core/time';
import {questionOf} from '@/questiontypes/testScreen';
import type {EarlierEntry} from '@/scenariomodel/answerForms';
import {EventDocumentSelectors, transform, type DocumentEntry} from '@/scenariomodel/document';
import {ScenarioBackendTransform} from '@/scenariomodel/records';
import {setScenario} from '@/scenariomodel/scenario/load';
import {ann, at, bob, codeBlue, twoCycles} from '@/scenariomodel/testing/code';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, pressTestId, show, type} from '@/ui/testPage';

import {PreCodeDocumentation} from '../screens/PreCodeDocumentation';
import {canSave, saveEntry, textOf} from './saving';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * The default user 7 is also the owner of the event, so saving is allowed unless a test changes
 * one of the two.
 */
function openEvent(answers: ScenarioAnswers = {}, user = 7) {
  const phone = createAppStore(jest.fn());
  phone.operations.setUserInfo(user, 'Ann', 'Lee', 'ann@north.example', 'RN');
  phone.operations.setUserLoggedIn(true);
  phone.dispatch(
    setScenario({
      ...codeBlue(answers),
      patient_scenario_id: 'a',
      ownerId: 7,
      custom: {CB_MODE: 2},
    }),
  );
  // `answers` is a function because a value taken here would stay the state from before the test's
  // actions.
  return {...phone, answers: () => phone.getState().scenario.answers};
}

/**
 * Returns `showPage` too, so that a test can draw the page again over the same store and see what
 * outlived the editor.
 */
function openPage(answers?: ScenarioAnswers, user?: number) {
  const phone = openEvent(answers, user);
  const showPage = () =>
    show(
      <Provider store={phone.store as never}>
        <LayerHost>
          <PreCodeDocumentation lastPage="DocumentView" />
        </LayerHost>
      </Provider>,
    );
  showPage();
  return {...phone, showPage};
}

const time = readTime(at('09:50:00'))!;
/**
 * Lets the tests pass entries with only some of the fields.
 */
const entry = (fields: object) => fields as EarlierEntry;

// An amount has to be above zero, so 905 with an empty value fails for a child. Where only the
// presence of an entry counts, the value 0 of 907 is enough, being the position of a choice. For
// 908 the text is trimmed first, so two spaces are nothing.
test.each<[id: number, isPALS: boolean, entered: object | undefined, isEnough: boolean]>([
  [902, false, undefined, true],
  [906, false, undefined, true],
  [907, false, undefined, false],
  [907, false, {value: 0, dosage: '300 mg'}, true],
  [904, false, undefined, false],
  [905, false, {value: 200}, true],
  [905, true, {value: ''}, false],
  [906, true, {dosage: ' ', value: '  mg '}, false],
  [906, true, {dosage: '0.1', value: '0.1 mg '}, true],
  [908, false, {value: '  '}, false],
  [908, false, {value: 'Fell'}, true],
])('%i (child: %s) with %j can be saved: %s', (id, isPALS, entered, isEnough) => {
  // Has a time and is marked as changed, so the first expectation depends on the entry alone. The
  // other two take away one of these each, which must prevent saving even for a complete entry.
  const draft = {entry: entered && entry(entered), time, isChanged: true};
  const question = questionOf(id, isPALS);
  expect(canSave(question, draft)).toBe(isEnough);
  expect(canSave(question, {...draft, time: null})).toBe(false);
  expect(canSave(question, {...draft, isChanged: false})).toBe(false);
});

test('a colleague corrects a dose twice: each entry stays readable under its author, and only the last one counts', () => {
  const dose = {value: 0, dosage: '300 mg', answer_id: 111, time: at('09:50:00'), user: bob};
  const comments = {'907-0': [{text: 'By the ambulance', time: at('10:40:00'), user: bob}]};
  const marks = {'907-0-1': {time: at('10:41:00'), user: bob}};
  // Two doses by Bob are stored: the first has a comment, the second is struck out by him.
  const {getState} = openEvent({
    907: {id: 907, type: 'dosageSelect', answer: [dose, {...dose, time: at('09:40:00')}], user: bob},
    ...{EVENT_DOC_COMMENTS: comments, EVENT_DOC_DELETED_ENTRIES: marks},
  });
  // Saves 150, 300 and again 150 mg, each time in place of the entry at 0. The spread carries Bob
  // as the user, yet the rows below name user 7, because `saveEntry` passes on who is logged in.
  for (const value of [1, 0, 1])
    saveEntry(questionOf(907), 0, entry({...dose, value, dosage: ['300 mg', '150 mg'][value]}), time);

  // Taken after the last save, as a state read earlier wouldn't contain the corrections.
  const {scenario} = getState();
  const mailed = transform(scenario, {features: []});
  const section = (title: string) => mailed.find(({text}) => text === title)!.data;
  const shown = JSON.parse(EventDocumentSelectors.getSectionData()(scenario, 'Pre-Doc Interventions')!);
  // The mailed and the shown document must read the same. `join` writes undefined as nothing,
  // hence the two commas in a row for the entry that isn't deleted. The comment stays with Bob's
  // first dose and doesn't move to its replacement.
  for (const rows of [section('Pre-Doc Interventions'), shown as DocumentEntry[]])
    expect(
      rows.map(({answer, user, deleted, replaced, comments: about}) =>
        [answer, user?.id, deleted?.user?.id, !!replaced, about?.length ?? 0].join(),
      ),
    ).toEqual([
      '300 mg,8,8,false,0', // struck out by hand
      '150 mg,7,,false,0',
      '300 mg,8,7,true,1',
      '150 mg,7,7,true,0',
      '300 mg,7,7,true,0',
    ]);
  // Of the five rows only one is neither deleted nor replaced, so the total is 1.
  expect(section('Totals').find(({id}) => id === 'totals203')?.answer).toBe('1');
  // The replaced versions aren't sent: two rows remain for the two places in the answer.
  const sent = ScenarioBackendTransform.transform(3, scenario.steps, scenario.answers);
  expect(sent.filter((row) => 'step' in row && row.step === 8)).toMatchObject([{userdata: '150 mg'}, {}]);
});

test('an arrest begins without a pulse, not with compressions of two hours ago that are documented late', () => {
  const shock = {text: 'Clear and Deliver Shock', time: at('10:03:10')};
  const {getState} = openEvent({
    102: {id: 102, type: 'booleanCB', answer: false, time: at('10:00:00'), user: ann},
    301: {id: 301, type: 'shockSequence', answer: 1, history: [shock], user: ann},
  });
  // The entry may be undefined, as this question needs only a time. The shock at 10:03:10 comes
  // 190 seconds after the answer of 10:00:00; counted from 08:00:00 it would be 7390.
  saveEntry(questionOf(902), -1, undefined, readTime(at('08:00:00'))!);
  const {steps, answers} = getState().scenario;
  const sent = ScenarioBackendTransform.transform(3, steps, answers);
  expect(sent).toContainEqual({user_id: 7, question_id: 801, userdata: '190', time: shock.time});
});

test('a comment is added, corrected, struck out and restored on its page', async () => {
  const {answers} = openPage();
  expect(pageText()).toContain('No Data Present');
  await press('Comment Entry');
  expect(buttons()).not.toContain('Remove');
  await type('question-908', 'Fell in the hall');
  expect(buttons()).not.toContain('Save');
  await pressTestId('dateTimeField');
  await press('Confirm');
  await press('Save');
  const [stored] = answers()[908].history;
  expect(stored).toEqual({
    id: 908,
    protocol: 'adult',
    value: 'Fell in the hall',
    time: expect.any(String),
    user: {...ann, email: ''},
  });

  // Matches "Fell in the hall" as well as "Found in the hall", and is looked up anew because the
  // name changes with each step.
  const row = () => buttons().find((name) => name.includes(' in the hall'))!;
  await press(row());
  await press('Edit');
  await type('question-908', 'Found in the hall');
  await press('Save');
  // The history keeps one entry with the same time and user; the earlier wording appears as a row
  // of its own in the document.
  expect(answers()[908].history).toEqual([{...stored, value: 'Found in the hall'}]);
  await press(buttons().find((name) => /^Fell in the hall.*deleted, .* by A LEE RN$/.test(name))!);
  // Both rows are open now: the current one offers "Add Comment" and "Edit", the replaced one only
  // "Add Comment".
  expect(buttons().filter((name) => name === 'Add Comment' || name === 'Edit')).toHaveLength(3);

  await press('Edit');
  await press('Remove');
  expect(row()).toMatch(/deleted, .* by A LEE RN$/);
  await press('Edit');
  await press('Restore');
  expect(row()).not.toContain('deleted');
});

test('an earlier dose is offered the present time, also hours after the code', async () => {
  // The clock stands at 40 seconds past the minute, and the time expected below is the full
  // minute, 23:59:00.
  jest.useFakeTimers({now: new Date(at('23:59:40')), doNotFake: ['performance']});
  const phone = openPage(twoCycles);
  await press('Epi');
  await pressTestId('dateTimeField');
  await press('Confirm');
  await press('Save');
  jest.useRealTimers();
  expect(phone.answers()[906]?.answer).toMatchObject([{time: at('23:59:00')}]);
});

test('an entry waits when the end of a cycle takes its editor away, until it is saved or cancelled', async () => {
  const {showPage, answers, operations} = openPage();
  const typed = () => document.querySelector<HTMLTextAreaElement>('[data-testid="question-908"]')!.value;
  await press('Comment Entry');
  await type('question-908', 'Fell');
  await pressTestId('dateTimeField');
  await press('Confirm');
  // Drawn again without saving or cancelling. "Save" is offered at once afterwards, so the time
  // and the mark of a change were kept along with the text.
  showPage();
  await press('Comment Entry');
  expect(typed()).toBe('Fell');
  expect(buttons()).toContain('Save');
  await press('Cancel');
  await press('Comment Entry');
  expect(typed()).toBe('');

  await type('question-908', 'Found');
  // Turns the draft into a comment on the event, worded by `textOf`, and leaves nothing to find in
  // the editor.
  act(() => operations.commentUnfinished()); // a colleague takes the code over
  showPage();
  await press('Comment Entry');
  expect(typed()).toBe('');
  expect(answers().EVENT_COMMENTS).toMatchObject([{text: 'Comment Entry: Found, not finished'}]);
});

// Without a `dosage`, `textOf` looks at the value instead, which is how the shock of 25 gets its
// text. An empty dosage gives nothing even if the value still reads "mg", and neither does a
// number, which is only a position.
test.each([
  [906, {value: '0.1 mg IO', dosage: '0.1', route: 'IO'}, 'Epinephrine: 0.1 mg IO'],
  [907, {value: '50 mg ', dosage: '50', route: ''}, 'Amiodarone: 50 mg'],
  [907, {value: ' mg ', dosage: '', route: ''}, undefined],
  [905, {value: '25'}, 'Clear and Deliver Shock: 25 Joules'],
  [900, {value: 1}, undefined],
])('a child: what was not finished of question %i names its unit', (id, entry, text) => {
  expect(textOf(questionOf(id, true), {entry, time: null, isChanged: true})).toBe(text);
});

test('who has lost the event meanwhile saves nothing and keeps what was entered', async () => {
  const {answers, operations} = openPage();
  await press('Comment Entry');
  await type('question-908', 'Fell');
  await pressTestId('dateTimeField');
  await press('Confirm');
  // The owner changes while the editor is open. `maySave` is asked on the press, so "Save" stores
  // nothing and the editor stays open with its text.
  await act(async () => operations.setOwnerId(8));
  await press('Save');
  expect(pageText()).toContain('Only the owner can change this event.');
  expect(answers()[908]).toBeUndefined();
  expect(document.querySelector<HTMLTextAreaElement>('[data-testid="question-908"]')!.value).toBe('Fell');
});
