/*
 * Checks the patient form without drawing it: the date mask, the fields on offer, the facility
 * search and what gets stored. Most cases start from one set of conditions and change only what
 * they are about. Dates are checked against a fixed present, and expected midnights are built in
 * the local time zone, so the results hold wherever the tests run.
 */
import {checkedForm, changedWeight, facilitiesNamed, fieldsFor, type Asked} from './form';
import {maskedDate} from './typedDate';

/**
 * The plain case: the owner of a pathway event, in a hospital that knows its patients by name.
 * Tests spread it and override single conditions.
 */
const asked: Asked = {
  ...{byPlace: false, isLarkspur: false, isCode: false, isChild: false, isOwner: true, isFromRecord: false},
  facilities: [{name: 'North Lakeside', entity_id: 122}],
  transFacilities: [],
};
/**
 * Months count from 0, so this is the morning of 5 March 2024, the last day a birth may fall on
 * here.
 */
const now = new Date(2024, 2, 5, 10);

/** What a field shows after each key. */
const typed = (keys: string) =>
  [...keys].reduce<string[]>(
    (shown, key) => [...shown, maskedDate((shown.at(-1) ?? '') + key, shown.at(-1) ?? '')],
    [],
  );

describe('a date of birth', () => {
  test('gets its slashes while it is typed', () => {
    // The slash comes with the digit that completes the month or day, not with the one after it.
    expect(typed('12311990')).toEqual([
      ...['1', '12/', '12/3', '12/31/', '12/31/1', '12/31/19', '12/31/199', '12/31/1990'],
    ]);
  });

  test.each(['2/3/1950', '02/03/1950', '2-3-1950'])('may be typed as %s', (keys) => {
    // Key by key, a separator typed after a single digit completes it with a leading zero. The
    // next line gives the same text in one go, as a paste does.
    expect(typed(keys).at(-1)).toBe('02/03/1950');
    expect(maskedDate(keys, '')).toBe('02/03/1950');
  });

  // The last column is what still shows: a key that would make an impossible date is dropped, and
  // the text before it stays.
  test.each([
    ['month 13', '13', '1'],
    ['month 00', '00', '0'],
    ['day 32', '0132', '01/3'],
    ['day 00', '0100', '01/0'],
    ['a letter', '1x', '1'],
  ])('refuses %s', (_, keys, shown) => expect(typed(keys).at(-1)).toBe(shown));

  // The columns are the new text, what was shown before, and the result. Deleting only the slash
  // of "12/31/" would bring it straight back, so the 1 goes too.
  test.each([
    ['a slash goes with the digit before it', '12/31', '12/31/', '12/3'],
    ['the last digit of a year', '12/31/199', '12/31/1990', '12/31/199'],
    ['the field is emptied', '', '12/31/1990', ''],
    ['a whole date is pasted', '04/12/1951', '', '04/12/1951'],
    ['digits alone are pasted', '04121951', '', '04/12/1951'],
  ])('%s', (_, text, shown, expected) => expect(maskedDate(text, shown)).toBe(expected));

  const INVALID = 'Invalid date. Please Try Again.';
  // In turn: a day that doesn't exist, a year before 1875, tomorrow, and a year of two digits,
  // which has its own message.
  test.each([
    ['02/30/1990', INVALID],
    ['12/31/1874', INVALID],
    ['03/06/2024', INVALID],
    ['12/31/19', 'Invalid date. Date format must be mm/dd/yyyy.'],
  ])('%s is not stored', (dob, wrongDate) => {
    expect(checkedForm({dob}, asked, now)).toEqual({wrongDate});
  });

  // The edges that still pass: today, a leap day and the first day of 1875.
  test.each(['03/05/2024', '02/29/2024', '01/01/1875'])('%s is stored as the midnight here', (dob) => {
    const checked = checkedForm({dob}, asked, now);
    const [month, day, year] = dob.split('/').map(Number);
    expect(checked).toMatchObject({patient: {dob: new Date(year!, month! - 1, day).toISOString()}});
  });

  test('that is stored stays the same day on a phone elsewhere', () => {
    // The stored moment is 06:00 UTC, not midnight here. The form takes its calendar day, 12
    // April, and stores that day's local midnight.
    const checked = checkedForm({dob: '1951-04-12T06:00:00.000Z', last_name: 'x'}, asked, now);
    expect(checked).toMatchObject({patient: {dob: new Date(1951, 3, 12).toISOString()}});
  });
});

// Where places count, only the room and the area identify a patient, so a bed alone isn't enough.
// A facility never is, and blanks are trimmed away first.
test.each([
  ['nothing', {facility_name: 'North Lakeside'}, false, false],
  ['blanks', {last_name: '  '}, false, false],
  ['a last name', {last_name: 'Berg'}, false, true],
  ['a room', {room: '12'}, false, true],
  ['a bed, where places count', {bed: 'B'}, true, false],
  ['an area, where places count', {area: 'ICU'}, true, true],
])('a patient known by %s', (_, given, byPlace, isEnough) => {
  expect('patient' in checkedForm(given, {...asked, byPlace}, now)).toBe(isEnough);
});

test('of a patient of the record, only the place is corrected', () => {
  const fixed = (more: Partial<Asked>) =>
    fieldsFor({...asked, ...more}).flatMap(({label, isFixed}) => (isFixed ? label : []));
  // The MRN is fixed for everybody. Whoever isn't the owner sees it too, and can change nothing.
  expect(fixed({isFromRecord: true})).toEqual(['First Name', 'Last Name', 'DOB', 'MRN']);
  expect(fixed({isOwner: false})).toEqual(['First Name', 'Last Name', 'DOB', 'MRN', 'Room #', 'Facility']);
  // nobody could put right what the record has wrong
  const recorded = {emr_patient_id: 7, dob: '1870-04-12T06:00:00.000Z', room: '121'};
  // A birth in 1870 would be refused if typed. From the record it passes unchecked and is stored
  // unchanged.
  expect(checkedForm(recorded, {...asked, isFromRecord: true}, now)).toMatchObject({patient: recorded});
});

// "main" finds two names regardless of case. A text equal to a whole name isn't taken as a search,
// so all three are offered.
test.each([
  ['', 3],
  ['main', 2],
  ['North Main Campus', 3], // who opens the field has one already, and may want another
])('of three facilities, "%s" offers %i', (text, count) => {
  const names = ['North Main Campus', 'North Lakeside', 'Main Street'];
  const facilities = names.map((name, entity_id) => ({name, entity_id}));
  expect(facilitiesNamed(facilities, text)).toHaveLength(count);
});

test('a facility keeps its number as long as its name stands', () => {
  // The room is there only to get past the check for a known patient.
  const idOf = (facility_name: string) => checkedForm({room: '1', facility_name}, asked, now);
  expect(idOf('North Lakeside')).toMatchObject({patient: {facility_entity_id: 122}});
  expect(idOf('North Lake')).toMatchObject({patient: {facility_entity_id: null}});
});

// The second column is the weight stored so far, as an estimate; null means there is nothing to
// store. Weights compare as numbers, so "12.50" after "12.5" is no change, while a comma is read
// as a decimal point.
test.each<[string, string | undefined, string | null]>([
  ['12.5', undefined, '12.5'],
  ['12.5', '12', '12.5'],
  ['12.50', '12.5', null],
  ['12,5', '12', '12.5'],
  ['12.', undefined, '12'],
  ['0', undefined, null],
  ['3400', '3.4', null],
  ['', '12', null],
])('a weight of "%s" after %s', (text, answer, stored) => {
  const before = answer === undefined ? undefined : {answer, estimatedWeight: true};
  expect(changedWeight(text, true, before)?.answer ?? null).toBe(stored);
});

test('a weight that was estimated is stored once more when somebody has measured it', () => {
  const stored = {answer: '12.50', estimatedWeight: true};
  // 12.5 and 12.50 are the same number, so it is the changed estimate flag alone that causes the
  // storing.
  expect(changedWeight('12.5', false, stored)).toEqual({answer: '12.5', estimatedWeight: false});
});

// A code drops the facility and a child adds the weight, each independently of the other. The
// labels must also come in this order, from top to bottom.
test.each<[string, Partial<Asked>, string[]]>([
  ['a pathway', {}, ['First Name', 'Last Name', 'DOB', 'Room #', 'Facility']],
  [
    'a child in a code',
    {isCode: true, isChild: true},
    ['First Name', 'Last Name', 'DOB', 'Room #', 'Weight'],
  ],
  ['a patient known by place', {byPlace: true, isCode: true}, ['Area/Unit', 'Room #', 'Bed']],
  ['the one customer', {isLarkspur: true}, ['First Name', 'Last Name', 'DOB', 'Transferring Facility']],
  [
    'a patient of the record',
    {isFromRecord: true},
    ['First Name', 'Last Name', 'DOB', 'MRN', 'Room #', 'Facility'],
  ],
])('what is asked of %s', (_, more, labels) => {
  expect(fieldsFor({...asked, ...more}).map(({label}) => label)).toEqual(labels);
});
