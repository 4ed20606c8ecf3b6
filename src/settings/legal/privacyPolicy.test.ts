/*
 * Guards the privacy policy against blocks that get lost or change their kind, and checks that the
 * configured name and contact open it.
 */
import {privacyPolicy} from './privacyPolicy';

test('the privacy policy is whole, and names the company and whom to write to', () => {
  // Headings and paragraphs are counted separately, so a heading that turns into a paragraph fails
  // as well. Whoever adds or removes a block has to adjust the numbers.
  expect(privacyPolicy.filter(({isHeading}) => isHeading)).toHaveLength(28);
  const paragraphs = privacyPolicy.filter(({isHeading}) => !isHeading).map(({text}) => text);
  expect(paragraphs).toHaveLength(38);
  // Both texts are built from the configuration, so this also fails when the tests run with other
  // settings.
  expect(paragraphs.slice(0, 2)).toEqual(['Morvane Health', 'Owner contact e-mail: privacy@morvane.example']);
});
