import {at, ann, record} from '@/scenariomodel/testing/code';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {ProtocolStep, Scenario} from '@/scenariomodel/types';

import {bundleState, ownerLegend, readableDocument} from './readable';

const question = {id: 1, type: 'boolean', text: 'Fever'};
const steps = [{text: 'Signs', questions: [question]}] as unknown as ProtocolStep[];

test('the time of a strike-out is read in the document and stays as stored in the event', () => {
  const answers = {
    1: record(1, 'boolean', {answer: true, time: at('16:00:00')}),
    EVENT_DOC_DELETED_ENTRIES: {1: {time: at('16:05:00'), user: ann}},
  };
  const event: Scenario = {...startScenario, typeId: 1, steps, answers};
  for (let drawing = 0; drawing < 2; drawing++) {
    const [row] = readableDocument(event)[0]!.data;
    expect(row).toMatchObject({time: '3/5/2024 10:00 CST', deleted: {time: '3/5/2024 10:05 CST', user: ann}});
  }
  expect(answers.EVENT_DOC_DELETED_ENTRIES[1].time).toBe(at('16:05:00'));
});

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
  expect(bundleState(title, {2164: zero, [key]: {id: 1, time}})).toBe(expected);
  expect(bundleState(title, {[key]: {id: 1, time}})).toBe(expected && 'late');
});

test('the legend names everybody once', () => {
  const data = [
    {target_user_name: '', source_user_name: 'Bob Ray MD '},
    {target_user_name: 'Ann May Lee RN', source_user_name: 'Bob Ray MD'},
    {target_user_name: 'Bob Ray MD', source_user_name: 'Ann May Lee RN'},
    {text: 'no owner'},
  ];
  expect(ownerLegend([{text: 'Ownership History', key: 'history', data}])).toEqual([
    'B RAY MD = Bob Ray MD',
    'A MAY LEE RN = Ann May Lee RN',
  ]);
});
