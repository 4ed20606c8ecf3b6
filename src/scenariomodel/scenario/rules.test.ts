/*
 * Checks the rules that decide an event's content without a server: initials, what identifies a
 * patient, who signs the entries, and when a protocol's steps come in. Each test calls the
 * function or reducer directly with small literal objects, so no store is needed.
 */
import {identifiesPatient} from './checks';
import {withInitials} from './patient';
import {AnswerUserTransform} from './stamps';
import {reducer, startScenario} from './state';

const ANN = {id: 7, email: 'ann@north.example', name: 'Ann Lee', title: 'RN'};
const NOBODY = {id: 0, email: '', name: '', title: ''};

// Derived initials are the first letter of the first name and up to three of the last: Alpha Bravo
// gives "A Bra", Echo Ox gives "E Ox". Initials that were given win.
test.each([
  ['', {first_name: 'Alpha', last_name: 'Bravo'}, 'A Bra'],
  ['', {first_name: 'Echo', last_name: 'Ox'}, 'E Ox'],
  ['', {last_name: 'Bravo'}, 'Bra'],
  ['', {first_name: 'Alpha'}, 'A'],
  ['XY', {first_name: 'Alpha', last_name: 'Bravo'}, 'XY'],
  ['', undefined, ''],
])('initials "%s" of %j', (given, patient, initials) => {
  const made = withInitials(given, patient);
  expect(made.initials).toBe(initials);
  if (!given && initials) expect(made.patient).toMatchObject({initials});
});

// A room, bed or facility is enough without a name, but a name of blanks counts as empty.
test.each([
  [undefined, false],
  [startScenario.patient, false],
  [{first_name: ' '}, false],
  [{room: '12'}, true],
  [{facility_entity_id: 3}, true],
  [{bed: 'B'}, true],
])('%j identifies a patient: %s', (patient, identifies) => {
  expect(identifiesPatient(patient)).toBe(identifies);
});

test('a user who signs in becomes the author of everything, down to the last comment', () => {
  const answers = {
    1: {answer: 1, user: NOBODY, history: [{value: 1, user: NOBODY}]},
    EVENT_COMMENTS: [{text: 'x', user: NOBODY}],
    2: {answer: 2},
    3: null,
  };
  const event = {...startScenario, answers};
  expect(AnswerUserTransform.transform(event, ANN).answers).toEqual({
    1: {answer: 1, user: ANN, history: [{value: 1, user: ANN}]},
    EVENT_COMMENTS: [{text: 'x', user: ANN}],
    2: {answer: 2},
    3: null,
  });
  // The stamp builds new objects, so the event passed in keeps its old author.
  expect(event.answers[1].user).toBe(NOBODY);
});

test('an event that was opened before the protocol came takes its steps then, and keeps its flags', () => {
  const steps = [{text: 'One', questions: []}];
  const protocol = {steps, custom: {hypotension: false, highLactate: false}};
  const arrive = (typeId: number) =>
    reducer(
      {...startScenario, typeId, custom: {hypotension: true}},
      {type: 'SET_SEPSIS_METADATA', payload: protocol},
    );
  // The event's own hypotension flag wins over the protocol's; highLactate, which it lacks, is
  // filled in.
  expect(arrive(1)).toMatchObject({steps, custom: {hypotension: true, highLactate: false}});
  expect(arrive(2).steps).toEqual([]);
});
