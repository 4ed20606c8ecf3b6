/*
 * Checks the two texts that readable.ts derives for a pathway: the state of a treatment bundle and
 * the legend of owners. The bundle cases lie on the limit and one second past it.
 */
import {at, record} from '@/scenariomodel/testing/code';

import {bundleState, ownerLegend} from './readable';

test.each([
  ['3 Hour Treatment Bundle', 'threeHourBundleCompleteOutcome', at('13:00:00'), 'in time'],
  ['3 Hour Treatment Bundle', 'threeHourBundleCompleteOutcome', at('13:00:01'), 'late'],
  ['6 Hour Treatment Bundle', 'sixHourBundleCompleteOutcome', at('16:00:00'), 'in time'],
  ['6 Hour Treatment Bundle', 'sixHourBundleCompleteOutcome', at('16:00:01'), 'late'],
  ['3 Hour Treatment Bundle', 'threeHourBundleCompleteOutcome', undefined, 'late'],
  ['6 Hour Treatment Bundle', 'threeHourBundleCompleteOutcome', at('13:00:00'), undefined],
])('%s, %s at %s', (title, key, time, expected) => {
  // entered in another zone than the phone's
  const zero = record(2164, 'boolTimer', {answer: 'Tue Mar 05 2024 05:00:00 GMT-0500'});
  // Time zero is 05:00 at GMT-0500, which is 10:00 GMT, so three hours end at 13:00:00 and that
  // second still counts.
  expect(bundleState(title, {2164: zero, [key]: {id: 1, time}})).toBe(expected);
  // Without a time zero a recorded bundle is late; a title without its own record stays undefined.
  expect(bundleState(title, {[key]: {id: 1, time}})).toBe(expected && 'late');
});

test('the legend names everybody once', () => {
  const data = [
    {target_user_name: '', source_user_name: 'Bob Ray MD '},
    {target_user_name: 'Ann May Lee RN', source_user_name: 'Bob Ray MD'},
    {target_user_name: 'Bob Ray MD', source_user_name: 'Ann May Lee RN'},
    {text: 'no owner'},
  ];
  // The trimmed "Bob Ray MD " merges with "Bob Ray MD", and names keep the order of their first
  // appearance.
  expect(ownerLegend([{text: 'Ownership History', key: 'history', data}])).toEqual([
    'B RAY MD = Bob Ray MD',
    'A MAY LEE RN = Ann May Lee RN',
  ]);
});
