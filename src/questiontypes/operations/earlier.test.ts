/*
 * Entries about what happened before the code are built or reopened, then saved among the stored
 * ones. The builders stamp the moment of the press, but saving replaces that with the time and
 * user the editor passes. The tests also pin down which question types get a plain list back and
 * which an object with a history.
 */
import type {AnswerUser, QuestionDefinition} from '@/scenariomodel/types';

import {chosenDose, earlierRhythm, earlierValue, editedEntry, typedDose, withEntry} from './earlier';

const now = new Date('2024-03-05T16:00:00.700Z');
const happened = new Date('2024-03-05T15:40:00Z');
/**
 * The time being saved is earlier than that of the stored entries. A new entry still lands last,
 * because saving appends and doesn't sort.
 */
const [at, time] = ['2024-03-05T15:40:00Z', '2024-03-05T15:50:00Z'];
const ann: AnswerUser = {id: 7, email: '', name: 'Ann Bell', title: 'RN'};
const bob: AnswerUser = {...ann, id: 8};
/**
 * Position -1 is never an index of the stored list, so the entry is appended.
 */
const adding = {editIndex: -1, time: happened, user: ann};
const editing = {...adding, editIndex: 0};

const ask = (type: string, fields: object = {}): QuestionDefinition => ({
  id: 900,
  name: '',
  type,
  text: 'Asked',
  options: [
    {id: 111, text: '300 mg'},
    {id: 110, text: '150 mg'},
  ],
  ...fields,
});

test('a new entry stands behind the others, an edited one in its place, and both are stamped', () => {
  const question = ask('radioMultiChoice');
  const [first, second] = [0, 2].map((value) => ({value, text: 'Asked', time, user: bob}));
  const record = {history: [first!, second!]};
  const chosen = earlierValue(question, record, 1, now);
  const saved = {value: 1, text: 'Asked', time: at, user: ann};
  expect(withEntry(question, null, chosen, adding)).toEqual([saved]);
  expect(withEntry(question, record, chosen, adding)).toEqual([first, second, saved]);
  expect(withEntry(question, record, chosen, editing)).toEqual([saved, second]);
  // an entry is kept even if another phone has removed it meanwhile
  expect(withEntry(question, null, chosen, editing)).toEqual([saved]);
});

test('a rhythm whose time alone is corrected names whoever corrected it', () => {
  const question = ask('radioHeartRhythm');
  const record = {history: [{value: 1, time, user: bob}]};
  // The reopened entry still carries the old time and user, bob. Saving must overwrite both, even
  // though the value stays 1.
  const unchanged = editedEntry(question, record, 0)!;
  expect(withEntry(question, record, unchanged, editing)).toEqual({
    history: [{value: 1, time: at, user: ann}],
  });
  const other = earlierRhythm(question, record, 3, now)!;
  expect(withEntry(question, record, other, editing)).toEqual({history: [{value: 3, time: at, user: ann}]});
});

test('times alone, and a single one from an old event, make a list', () => {
  // This type keeps its times under the answer and not under a history. A lone text becomes an
  // entry without a user, and the new entry holds nothing but time and user.
  const stored = {answer: [{time, user: bob}]};
  expect(withEntry(ask('hiddenTime'), stored, {}, adding)).toEqual([
    {time, user: bob},
    {time: at, user: ann},
  ]);
  expect(withEntry(ask('hiddenTime'), {answer: time}, {}, adding)).toEqual([{time}, {time: at, user: ann}]);
});

test('a chosen dose names its option, a typed one its route', () => {
  expect(chosenDose(ask('dosageSelect'), null, 1, now)).toMatchObject({
    value: 1,
    dosage: '150 mg',
    answer_id: 110,
  });
  expect(typedDose(ask('preCodeFreeTextDosage'), null, {dosage: '.1', route: 'IO'}, now)).toMatchObject({
    value: '0.1 mg IO',
    text: 'Asked',
  });
});

// Each row has the question type, the stored record and the entry the editor should open with. A 2
// has no yes or no equivalent and passes through unchanged. In the last row "300 mg" loses its
// unit, gets an empty route, and its value is rebuilt as "300 mg " with a space at the end, where
// a route would follow.
test.each([
  ['radioMultiChoice', {history: [{value: true}]}, {value: 1}],
  ['radioMultiChoice', {history: [{value: false}]}, {value: 0}],
  ['radioBoolean', {history: [{value: 1}]}, {value: true}],
  ['radioBoolean', {history: [{value: 2}]}, {value: 2}],
  ['preCodePALSShock', {history: [{value: 150}]}, {value: '150'}],
  [
    'preCodeFreeTextDosage',
    {answer: [{value: 0, dosage: '300 mg', answer_id: 111}]},
    {value: '300 mg ', dosage: '300', route: '', answer_id: 111, text: 'Asked'},
  ],
])('%s opens with the entry of the other side of the protocol: %j', (type, record, entry) => {
  expect(editedEntry(ask(type), record, 0)).toEqual(entry);
  expect(editedEntry(ask(type), record, -1)).toBeUndefined();
});
