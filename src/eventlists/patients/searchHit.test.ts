import {birthDateText} from '@/scenariomodel/birthDate';

import {ageAndSex, patientOf, patientsNamed, recordNumber} from './searchHit';

const now = new Date(2024, 2, 5);

test.each([
  [{external_ids: [{id: 'M1'}], visit_id: 'V1'}, 'M1'],
  [{external_ids: [{id: ''}], visit_id: 'V1'}, 'V1'],
  [{external_ids: [], visit_id: '', stay_id: 'S1'}, 'S1'],
  [{emr_id: 7}, '7'],
  [{}, ''],
])('the number of %o', (hit, number) => expect(recordNumber(hit)).toBe(number));

test.each([
  [{dob: '1951-03-05', sex: 'f'}, '73 yo Female'],
  [{dob: '1951-03-06', sex: 'U'}, '72 yo Male'],
  [{dob: '03/06/1951'}, '72 yo'],
  [{sex: 'F'}, 'Female'],
  [{}, ''],
])('%o is', (hit, text) => expect(ageAndSex(hit, now)).toBe(text));

test.each([
  '1951-04-12',
  '04/12/1951',
  '4/12/1951',
  '19510412',
  '1951-04-12T00:00:00Z',
  '1951-04-12 00:00:00',
])('born on %s', (dob) => {
  expect(birthDateText(patientOf({dob}).dob)).toBe('04/12/1951');
});

test("a midnight of New Zealand's summer is that day where it was entered", () => {
  expect(birthDateText('1990-01-04T11:00:00Z', 'MM/DD/YYYY', 'Pacific/Auckland')).toBe('01/05/1990');
});

const IDA = 'Berg, Ida';
const OMAR = 'Díaz-Vega, Omar';
const BETH = 'Ibsen, Beth Anne';
const SOREN = "O'Østby, Søren";

test.each([
  ['', [IDA, OMAR, BETH, SOREN]],
  ['be', [IDA, BETH]],
  ['i be', [IDA, BETH]],
  ['berg ', [IDA]],
  ['Berg, Ida', [IDA]],
  ['Berg,i', [IDA]],
  ['diaz', [OMAR]],
  ['omar vega', [OMAR]],
  ['Díaz-V', [OMAR]],
  ['ibsen beth an', [BETH]],
  ['soren ostby', [SOREN]],
  ['O’Ø', [SOREN]],
  ['erg', []],
  ['ida de berg', []],
])('"%s" finds', (text, names) => {
  const patients = [IDA, OMAR, BETH, SOREN].map((name) => {
    const [lastname, firstname] = name.split(', ');
    return {firstname, lastname};
  });
  expect(patientsNamed(patients, text).map(({firstname, lastname}) => `${lastname}, ${firstname}`)).toEqual(
    names,
  );
});
