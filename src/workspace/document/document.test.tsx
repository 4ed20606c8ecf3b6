import {act} from 'react';
import {Provider} from 'react-redux';

import {EventDocumentSelectors, transform, type DocumentEntry} from '@/scenariomodel/document';
import {setScenario} from '@/scenariomodel/scenario/load';
import {ann, at, bob, codeBlue, twoCycles} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, show, type} from '@/ui/testPage';

import {activeSection} from './activeSection';
import {NewEventDocument} from './NewEventDocument';
import {written} from './writing';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const quickComment = {text: 'Backboard', time: at('10:02:00'), user: bob};

function showDocument({user = 7, mode = 2, cameFrom = 'MainCompressionCB', answers = {}} = {}) {
  const navigate = jest.fn();
  const phone = createAppStore(navigate);
  phone.operations.setUserInfo(user, 'Ann', 'Lee', 'ann@north.example', 'RN');
  phone.operations.setUserLoggedIn(true);
  phone.operations.setLastRoute(cameFrom);
  phone.dispatch({type: 'SET_FEATURE_ACCESS', payload: ['CodeBluePhotos']});
  const running = {...twoCycles, 500: undefined, 501: undefined, 700: undefined};
  phone.dispatch(
    setScenario({
      ...codeBlue({...running, EVENT_COMMENTS: [quickComment], ...answers}),
      patient_scenario_id: 'a',
      ownerId: 7,
      custom: {CB_MODE: mode},
    }),
  );
  const open = () =>
    show(
      <Provider store={phone.store as never}>
        <LayerHost>
          <NewEventDocument lastUpdated={at('10:05:00')} />
        </LayerHost>
      </Provider>,
    );
  open();
  return {...phone, navigate, open, answers: () => phone.getState().scenario.answers};
}

const row = (start: string) => buttons().find((name) => name.startsWith(start))!;
const DOSE = 'Epinephrine, 1 mg, 3/5/2024 04:02:30 CST by B RAY MD';

test('opens at the phase of the screen that the user came from', () => {
  showDocument();
  expect(pageText()).toContain('Last Updated 04:05:00 CST');
  expect(pageText()).toContain('CPR Resumed');
  expect(pageText()).toContain('Total Time Pulseless');
  expect(pageText()).not.toContain('CPR Initiated');
});

test('an entry is commented twice, struck out and restored from its row', async () => {
  const {answers} = showDocument();
  await press('Cycle 1');
  await press(DOSE);
  for (const text of ['Through the left arm', 'Checked']) {
    await press('Add Comment');
    await type('CommentText', text);
    await press('Save');
  }
  expect(pageText()).toMatch(/Through the left arm.* by A LEE RN.*Checked/);
  expect(answers().EVENT_DOC_COMMENTS?.['202-1']?.map(({text}) => text)).toEqual([
    'Through the left arm',
    'Checked',
  ]);
  await press('Delete');
  expect(answers().EVENT_DOC_DELETED_ENTRIES?.['202-1']).toMatchObject({user: {id: 7}});
  expect(buttons().find((name) => name.startsWith(DOSE))).toMatch(/deleted, .* by A LEE RN$/);
  expect(buttons()).not.toContain('Delete');
  await press('Restore');
  expect(buttons()).toContain(DOSE);
});

test('all entries of a phase show the same time zone, also when the phone’s has changed', async () => {
  const {operations, answers} = showDocument();
  await press('Cycle 1');
  const zone = {...new Intl.DateTimeFormat().resolvedOptions(), timeZone: 'America/New_York'};
  const spy = jest.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions').mockReturnValue(zone);
  const later = {text: 'Warm', time: at('10:02:10'), user: ann};
  await act(async () => operations.updateNotes('EVENT_COMMENTS', [...answers().EVENT_COMMENTS!, later]));
  expect(buttons()).toContain('Warm, 3/5/2024 05:02:10 EST by A LEE RN');
  expect(buttons()).toContain(DOSE.replace('04:02:30 CST', '05:02:30 EST'));
  spy.mockRestore();
});

test('a quick comment keeps its time and author when it is edited', async () => {
  const {answers} = showDocument();
  await press('Cycle 1');
  await press(row('Backboard'));
  expect(buttons()).not.toContain('Add Comment');
  await press('Edit Comment');
  await type('CommentText', 'Backboard placed');
  await press('Save');
  expect(answers().EVENT_COMMENTS).toEqual([
    {
      ...quickComment,
      text: 'Backboard placed',
      edited: {time: expect.any(String), user: expect.objectContaining({id: 7})},
    },
  ]);
  expect(pageText()).toContain('by A LEE RN (Last Edited)');

  // what one entry began with never stands in the comment on the next
  await press('Edit Comment');
  await press('Close');
  await press(DOSE);
  await press('Add Comment');
  expect(document.querySelector<HTMLInputElement>('[data-testid="CommentText"]')!.value).toBe('');
});

test('a note is shown once it is saved, although its section was folded', async () => {
  showDocument({mode: 4});
  await press('Add to Notes');
  await type('CommentText', 'Family is on the way');
  await press('Save');
  expect(pageText()).toContain('Family is on the way');
});

test('a comment that was not saved waits at its own entry, never at another', async () => {
  const {open} = showDocument();
  const begun = async (entry: string) => {
    open(); // the end of a cycle has taken it away
    await press('Cycle 1');
    await press(row(entry));
    await press('Add Comment');
    return document.querySelector<HTMLInputElement>('[data-testid="CommentText"]')!.value;
  };
  expect(await begun('Epinephrine')).toBe('');
  await type('CommentText', 'Through the left arm');
  expect(await begun('Device Attached')).toBe('');
  expect(await begun('Epinephrine')).toBe('Through the left arm');
});

test('a viewer reads everything and changes nothing', async () => {
  const comments = {EVENT_DOC_COMMENTS: {'202-1': [{text: 'Left arm', time: at('10:03:00'), user: ann}]}};
  showDocument({user: 8, answers: comments});
  await press('Cycle 1');
  expect(pageText()).toContain('Left arm');
  expect(buttons()).not.toContain(DOSE);
  expect(buttons()).not.toContain('Add to Pre-Doc Interventions');
});

test('after the return of circulation a rhythm leads to its photo, which shows unless it was deleted', async () => {
  const event = codeBlue({...twoCycles, 500: undefined});
  const rows = JSON.parse(EventDocumentSelectors.getSectionData()(event, 'Cycle 1')!) as DocumentEntry[];
  const photoId = rows.find(({question_id}) => question_id === 300)!.image_number!;
  const photo = {text: 'Strip of the monitor', time: at('10:05:00'), user: bob, imageNumber: photoId};
  const shownIn = async (mode: number, deleted = false) => {
    const {navigate} = showDocument({mode, answers: {CB_PHOTOS: {[photoId]: {...photo, deleted}}}});
    await press('Cycle 1');
    return {navigate, isShown: pageText().includes('Strip of the monitor')};
  };
  expect((await shownIn(2)).isShown).toBe(false);
  expect((await shownIn(3, true)).isShown).toBe(false);
  const {navigate, isShown} = await shownIn(3);
  expect(isShown).toBe(true);
  await press('Photo: Strip of the monitor');
  expect(navigate).toHaveBeenLastCalledWith('CBPhoto', {photoId, title: 'Select Rhythm Has Pulse'});
});

test.each([
  ['leaves only the active phase open', 7, false],
  ['folds nothing that a watcher reads', 8, true],
])('closing the comment bar of the footer %s', (_, user, isOpen) => {
  const {dispatch} = showDocument({user});
  for (const value of [true, false]) {
    act(() => void dispatch({type: 'UPDATE_CUSTOM', payload: {name: 'CB_COMMENTS_OPEN', value}}));
  }
  expect(pageText()).toContain('CPR Resumed');
  expect(pageText().includes('Total Time Pulseless')).toBe(isOpen);
});

test('after the code a list says what is still to be documented', async () => {
  const {navigate} = showDocument({mode: 4, answers: {501: twoCycles[501]}});
  expect(buttons()).toContain('Resuscitation Staff Entry, done');
  await press('Post-Resuscitation Disposition');
  expect(navigate).toHaveBeenLastCalledWith('EndCodeDisposition', {lastPage: 'DocumentView'});
});

const END = ['Notes', 'Totals', 'Lead Provider Summary'];
test.each([
  ['MainCompressionCB', ['Cycle 2', 'Cycle 3', ...END], 'Cycle 3'],
  ['MainCompressionCB', ['Cycle 3', 'Outcome', ...END], 'Cycle 3'],
  ['Invite', ['Cycle 3', 'Outcome', 'Resuscitation Staff', ...END], 'Resuscitation Staff'],
  [
    'RoscCB',
    ['Post-Resuscitation Care 1', 'Cycle 3', 'Post-Resuscitation Care 2', 'Outcome', ...END],
    'Post-Resuscitation Care 2',
  ],
  ['RoscCB', END, ''],
  ['EventsMain', END, ''],
  ['', END, ''],
])('from %s to a document that ends in %j', (cameFrom, titles, title) => {
  expect(activeSection(cameFrom, titles)).toBe(title);
});

test.each([
  ['EDIT_NOTE', 1, ['one', 'new', 'three']],
  ['EDIT_NOTE', 3, ['one', 'two', 'three', 'new']],
  ['ADD_NOTE', undefined, ['one', 'two', 'three', 'new']],
] as const)('%s at %s', (kind, target, expected) => {
  const notes = ['one', 'two', 'three'].map((text) => ({text}));
  const entry = written({EVENT_NOTES: {notes}}, kind, target, {
    text: 'new',
    time: new Date(at('10:00:00')),
    user: ann,
  });
  expect(entry).toMatchObject({key: 'EVENT_NOTES', value: {notes: expected.map((text) => ({text}))}});
});

test('of two quick comments that read the same, the one that was pressed is edited', () => {
  const comment = {text: 'new', time: new Date(at('10:00:00')), user: ann};
  const entry = written({EVENT_COMMENTS: [quickComment, quickComment]}, 'EDIT_QUICK_COMMENT', 1, comment);
  expect(entry?.value).toMatchObject([quickComment, {text: 'new'}]);
});

test.each([
  ['Notes', 'Edit Note', 'EVENT_NOTES', 'notes', ' by B RAY MD'],
  ['Lead Provider Summary', 'Edit Summary', 'EVENT_LEAD_PROVIDER_SUMMARY', 'summaries', ''],
] as const)('%s: of what is edited or deleted nothing stays', async (title, edit, key, list, author) => {
  const texts = ['Wife called', 'Fell', 'Pale'].map((text, minute) => ({
    text,
    time: at(`10:0${minute}:00`),
    user: bob,
  }));
  const {getState, dispatch, answers} = showDocument({answers: {[key]: {[list]: texts}}});
  act(() => void dispatch({type: 'SET_FEATURE_ACCESS', payload: ['NOPHI']}));
  await press(title);
  await press(`Wife called, 3/5/2024 04:00:00 CST${author}`);
  await press(edit);
  await type('CommentText', 'Wife informed');
  await press('Save');
  await press(`Fell, 3/5/2024 04:01:00 CST${author}`);
  await press('Delete');
  expect(buttons()).not.toContain('Delete'); // a second press must not reach the next one
  expect(pageText()).not.toMatch(/Wife called|Fell/);
  expect(pageText()).toMatch(/Wife informed.*Pale/); // the edited one keeps its place

  const mailed = transform(getState().scenario).find(({text}) => text === title)!.data;
  expect(mailed.map(({text}) => text)).toEqual(['Pale', 'Wife informed']);
  expect(answers()[key]).toMatchObject({[list]: [{text: 'Wife informed'}, texts[2]]});
  expect(answers().EVENT_DOC_DELETED_ENTRIES).toBeUndefined();
});

const note = (minute: number, text: string) => ({text, time: at(`10:0${minute}:00`), user: bob});
const [CALLED, FELL, PALE] = [note(1, 'Wife called'), note(2, 'Fell'), note(3, 'Pale')];
test.each([
  ['one above it was deleted', [FELL, PALE], ['Fell down', 'Pale']],
  ['one above it is new', [note(0, 'Late'), CALLED, FELL], ['Late', 'Wife called', 'Fell down']],
  ['one like it is new', [note(0, 'Fell'), CALLED, FELL], ['Fell', 'Wife called', 'Fell down']],
  ['it was edited', [CALLED, note(4, 'Fell twice')], ['Wife called', 'Fell twice', 'Fell down']],
])('an edited note replaces no other one, if meanwhile on the tablet %s', async (_, notes, saved) => {
  const {operations, answers} = showDocument({answers: {EVENT_NOTES: {notes: [CALLED, FELL, PALE]}}});
  await press('Notes');
  await press(row('Fell'));
  await press('Edit Note');
  await type('CommentText', 'Fell down');
  await act(async () => operations.updateNotes('EVENT_NOTES', {notes}));
  await press('Save');
  expect(answers().EVENT_NOTES?.notes?.map(({text}) => text)).toEqual(saved);
});

const EARLIER = {...quickComment, text: 'Suction'};
test.each([
  ['one above it is new', [EARLIER, quickComment], ['Suction', 'Backboard in place']],
  ['it was edited', [{...quickComment, text: 'Board'}], ['Board', 'Backboard in place']],
])(
  'an edited quick comment replaces no other one, if meanwhile on the tablet %s',
  async (_, comments, saved) => {
    const {operations, answers} = showDocument();
    await press('Cycle 1');
    await press(row('Backboard'));
    await press('Edit Comment');
    await type('CommentText', 'Backboard in place');
    await act(async () => operations.updateNotes('EVENT_COMMENTS', comments));
    await press('Save');
    expect(answers().EVENT_COMMENTS?.map(({text}) => text)).toEqual(saved);
    expect(answers().EVENT_COMMENTS?.at(-1)?.time).toBe(quickComment.time);
  },
);
