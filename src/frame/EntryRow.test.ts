/*
 * Each no-break space is turned into an underscore before comparing, so that a failing case shows
 * it.
 */
import {drawnAnswer} from './EntryRow';

// "_" stands where no line ends.
test.each([
  ['95 %', '95_%'],
  ['3 mg/kg', '3_mg/kg'],
  ['1 L Given\n Total: 2', '1_L Given\nTotal: 2'],
  ['10:04:30 CST', '10:04:30_CST'],
  ['2 minutes of CPR', '2 minutes of CPR'],
])('an answer that reads "%s" is drawn as "%s"', (answer, drawn) => {
  expect(drawnAnswer(answer).replaceAll('\u00a0', '_')).toBe(drawn);
});
