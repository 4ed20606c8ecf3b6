import {Linking} from 'react-native';
import {callNumber, dialAddress, openAppSettings, openLink} from './links';

test.each([
  ['555-0101', 'tel:5550101'],
  [' +1 (555) 010-1234', 'tel:+15550101234'],
  ['00 44 20+7946', 'tel:0044207946'],
  ['555;phone-context=*21#', 'tel:55521'],
])('the dialler gets digits and one leading plus: %s', (number, address) => {
  expect(dialAddress(number)).toBe(address);
});

test('a refusal to open something is silent', async () => {
  const open = jest.spyOn(Linking, 'openURL').mockRejectedValue(new Error('no app for this'));
  openLink('mailto:help@example.org');
  callNumber('555-0101');
  openAppSettings();
  await new Promise((resolve) => setTimeout(resolve));
  expect(open.mock.calls).toEqual([['mailto:help@example.org'], ['tel:5550101']]);
});
