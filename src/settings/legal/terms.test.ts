/*
 * Checks the numbering that the terms carry in their own text, so a lost, added or moved block
 * shows up as a wrong number.
 */
import {termsOfUse} from './terms';

test('the terms are whole: two opening paragraphs, then six sections with all their paragraphs in order', () => {
  const [first, second, ...sections] = termsOfUse;
  expect([first, second].some((block) => block?.isHeading)).toBe(false);
  // An unnumbered block yields undefined here, which the comparison below then reports.
  const numbers = sections.map(
    ({text, isHeading}) => text.match(isHeading ? /^SECTION (\d)\. / : /^(\d\.\d+) /)?.[1],
  );
  const expected = [5, 4, 3, 3, 4, 10].flatMap((paragraphs, index) => [
    `${index + 1}`,
    ...Array.from({length: paragraphs}, (_, place) => `${index + 1}.${place + 1}`),
  ]);
  expect(numbers).toEqual(expected);
});
