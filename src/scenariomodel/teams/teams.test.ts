/*
 * Checks the plain functions behind the team pages: how long a handoff waits for a drug, how a
 * person is named, who a search finds and which hospitals are offered. They get their people,
 * hospital and time as arguments, so no store is needed.
 */
import {codeBlue, doses} from '../testing/code';
import {determineSafeTransferTimeInMillis} from './handoff';
import {facilityChoices, foundPeople, memberName, selectedUserOf} from './people';
import type {TeamMember} from './state';

const NOW = new Date('2026-03-05T16:00:00Z');

/**
 * A dose lasts 180 s here, so one that is due in 3 s was started 177 s before `NOW`, and an
 * overdue one (-20) 200 s before. Null leaves the drug without a record.
 */
const dueIn = (seconds?: number | null) => (seconds == null ? null : doses(1, 180 - seconds, NOW.getTime()));

// The wait grows in steps of 5 s. Doses due in 2 s and 6 s give 10 s, because the second is due 1
// s after the first step ends; one due in 9 s is still 4 s off by then and adds nothing.
test.each([
  ['no drug runs', [null, null], 0],
  ['one is due in 10 s', [10, null], 0],
  ['in 6 s', [6, null], 0],
  ['in 4 s', [null, 4], 0],
  ['in 3 s', [null, 3], 5000],
  ['it is overdue', [-20, null], 0],
  ['a second one follows', [2, 6], 10_000],
  ['a second one follows much later', [2, 9], 5000],
  ['the first of the protocol is the later one', [6, 2], 5000],
])('a handoff while %s waits', (_, [first, second], expected) => {
  const code = codeBlue({202: dueIn(first), 203: dueIn(second)});
  expect(determineSafeTransferTimeInMillis(code, NOW)).toBe(expected);
});

const NORTH = {entity_id: 12, name: 'North Hospital'};
const person = (given: Partial<TeamMember>): TeamMember => ({user_id: 1, email: 'x@north.example', ...given});

// Only a name of exactly three words ends in a role. With four, the list shows the first two and
// the role stays empty; the title "MD" is not used for somebody who has a name.
test.each([
  ['Ann Lee RN', 'Ann Lee', 'Ann Lee', 'RN'],
  ['Ann Lee', 'Ann Lee', 'Ann Lee', ''],
  ['Mary Ann Lee RN', 'Mary Ann', 'Mary Ann Lee RN', ''],
  ['Ann', 'x@north.example', 'Ann', ''],
])('the member "%s" is listed as "%s", and shown as "%s" with the role "%s"', (name, listed, full, role) => {
  const member = person({user_name: name, title: 'MD'});
  expect(memberName(member)).toBe(listed);
  expect(selectedUserOf(member, NORTH)).toMatchObject({fullName: full, role, facility: 'North Hospital'});
});

test('who has no name is shown by the address, with the role and the hospital of their own', () => {
  const user = person({user_name: null, title: 'MD', entity_name: 'South'});
  expect(memberName(user)).toBe('x@north.example');
  expect(selectedUserOf(user, NORTH)).toMatchObject({
    fullName: 'x@north.example',
    role: 'MD',
    facility: 'South',
  });
});

// Case, accents and the order of the words don't matter, and "JO" is also found inside "Major".
// Hospital 12 includes Jo, whose 0 stands for the own hospital, `NORTH`.
test.each([
  ['JO', 0, ['Major', 'Jo']],
  ['fox, dan', 0, ['Dan']],
  ['Fox Dan', 0, ['Dan']],
  ['', 12, ['Major', 'Jo']],
  [' any', 13, ['Dan']],
  ['jo', 13, []],
  ['nunez', 0, ['Jo']],
])('a search for "%s" in the hospital %i', (text, facility, expected) => {
  const people = [
    person({first_name: 'Major', last_name: 'Kim', entity_id: 12}),
    person({first_name: 'Jo', last_name: 'Núñez', entity_id: 0}),
    person({first_name: 'Dan', last_name: 'Fox', entity_id: 13}),
  ];
  expect(foundPeople(people, text, facility, NORTH).map(({first_name}) => first_name)).toEqual(expected);
});

test('the own hospital is the first choice, and none is offered twice', () => {
  // The 12 is dropped as the own hospital, and the second 13 as a repeat, so "Place 0" stays the
  // name of 13.
  const others = [13, 12, 13, 14].map((entity_id, place) =>
    person({entity_id, entity_name: `Place ${place}`}),
  );
  expect(facilityChoices(NORTH, others).map(({id, name}) => `${id} ${name}`)).toEqual([
    '12 North Hospital',
    '13 Place 0',
    '14 Place 3',
  ]);
});
