/*
 * Pins down how written telephone numbers become tel: addresses, and that a failed opening doesn't
 * reach the caller.
 */
import {Linking} from 'react-native';
import {callNumber, telephoneUri, openAppSettings, openLink} from './links';

// Spaces, hyphens, dots and brackets drop out; the first other character ends the number, as does
// a plus after digits. Null when no digit comes before that.
test.each([
  ['555-0101', 'tel:5550101'],
  ['00 44 20+7946', 'tel:004420'],
  ['+1 (555) 010-2030', 'tel:+15550102030'],
  ['555.010.2030 ext 7', 'tel:5550102030'],
  ['555#31#', 'tel:555'],
  ['*#06#', null],
  ['1;phone-context=x', 'tel:1'],
  ['Front desk', null],
  ['', null],
])('the number "%s" is dialled as %s', (number, uri) => {
  expect(telephoneUri(number)).toBe(uri);
});

test('a refusal to open something is silent', async () => {
  const open = jest.spyOn(Linking, 'openURL').mockRejectedValue(new Error('no app for this'));
  openLink('mailto:help@example.org');
  callNumber('555-0101');
  openAppSettings();
  // Lets the rejected promises settle while the test still runs.
  await new Promise((resolve) => setTimeout(resolve));
  expect(open.mock.calls).toEqual([['mailto:help@example.org'], ['tel:5550101']]);
});
