/*
 * Pins down which refusals reach the user in the server's words and which end in the general
 * message.
 */
import {refusalText} from './password';

test.each([
  [400, 'Password was used before', 'ERROR Password was used before.'],
  [400, 'hashedPassword is not the hash of the given password', /^ERROR Current password is not correct/],
  [400, 'SQL error in table users', 'ERROR Could not update password.'],
  [400, {password: 'old'}, 'ERROR Could not update password.'],
  [403, 'Password was used before', 'ERROR Could not update password.'],
])('a refusal with %i and %j reads %s', (status, data, text) => {
  // A string passes if the message contains it; the pattern fixes only the beginning.
  expect(refusalText({problem: 'CLIENT_ERROR', status, data})).toMatch(text);
});
