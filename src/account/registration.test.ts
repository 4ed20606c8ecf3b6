import {COULD_NOT_CHECK, emailFault, registrationFault, verifyDate, type EmailCheck} from './registration';

test.each<[string, EmailCheck | undefined, RegExp]>([
  ['of a known hospital', {valid_email: true, entity: {entity_id: 12}}, /^$/],
  ['with an account', {email_exists: true, valid_email: true, entity: {}}, /^Email is already registered/],
  ['of no employer', {valid_email: false, entity: null}, /^Not a valid work email/],
  ['of an unknown hospital', {valid_email: true, entity: null}, /^Not a valid work email/],
])('an address %s', (_what, data, text) => {
  expect(emailFault({ok: true, data})).toMatch(text);
  expect(emailFault({ok: false, data})).toBe(COULD_NOT_CHECK);
});

const refused = (data: unknown, status = 400) => ({ok: false, problem: 'CLIENT_ERROR', status, data});
const FAILED = 'ERROR Could not register account.';

test.each([
  ['Not a valid email', refused('x: Not a valid email', 403), 'ERROR Not a valid work email. Please enter'],
  ['the password', refused('Password is too short'), 'ERROR Password is too short.'],
  ['the password first', refused('Password, Duplicate entry'), 'ERROR Password, Duplicate entry.'],
  ['an account', refused("Duplicate entry 'a'"), 'ERROR Account already exists.'],
  ['nothing that is known', refused({Password: 1}), FAILED],
  ['a password with another status', refused('Password', 403), FAILED],
  ['no answer', {ok: false, problem: 'NETWORK_ERROR'}, FAILED],
  ['an error without an answer', new Error('x'), FAILED],
])('a refused registration names %s', (_what, failure, text) => {
  const fault = registrationFault(failure);
  expect(fault.text).toContain(text);
  expect(Boolean(fault.hasAccount)).toBe(text.includes('already exists'));
});

test('a new account is to be confirmed within five days of the calendar', () => {
  expect(verifyDate(new Date(2026, 5, 28, 23, 59))).toBe('7/3/2026');
  expect(verifyDate(new Date(2026, 11, 27))).toBe('1/1/2027');
});
