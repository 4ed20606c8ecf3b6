/*
 * Checks that the times in the shown and sent document are readable text, also inside strike-out
 * and edit marks. An event with plain steps and a code each pass through readableDocument, and
 * every case finds its row by the row's text.
 */
import {createAppStore} from '@/shell/testing';

import {startScenario} from '../scenario/state';
import {ann, at, bob, codeBlue, record, twoCycles} from '../testing/code';
import type {ProtocolStep, Scenario} from '../types';
import {readableDocument} from './sharing';

const deleted = (id: string) => ({EVENT_DOC_DELETED_ENTRIES: {[id]: {time: at('16:05:00'), user: ann}}});
const question = {id: 1, type: 'boolean', text: 'Fever'};
const sepsis: Scenario = {
  ...startScenario,
  typeId: 1,
  steps: [{text: 'Signs', questions: [question]}] as unknown as ProtocolStep[],
  answers: {1: record(1, 'boolean', {answer: true, time: at('16:00:00')}), ...deleted('1')},
};
const comment = {text: 'Pale', time: at('10:02:30'), user: bob, edited: {time: at('10:03:00'), user: ann}};
const code = codeBlue({...twoCycles, EVENT_COMMENTS: [comment], ...deleted('202-1')});

// readableDocument reads the clock with getState, so a store has to exist before the first case.
beforeAll(() => void createAppStore());

// Type 1 is written to the minute, so 16:05:00 reads 10:05 CST, while a code keeps its seconds.
test.each<[event: Scenario, text: string, time: string, changed: object]>([
  [sepsis, 'Fever', '3/5/2024 10:00 CST', {deleted: {time: '3/5/2024 10:05 CST', user: ann}}],
  [code, 'Epinephrine', '3/5/2024 04:02:30 CST', {deleted: {time: '3/5/2024 10:05:00 CST', user: ann}}],
  [code, 'Pale', '3/5/2024 04:02:30 CST', {edited: {time: '3/5/2024 04:03:00 CST', user: ann}}],
])('every time of an entry is a text to read: %#', (event, text, time, changed) => {
  // The marks must be copied, since writing the text into them would alter the stored answers.
  const before = JSON.stringify(event.answers);
  const rows = readableDocument(event).flatMap(({data}) => data);
  expect(rows.find((row) => row.text === text)).toMatchObject({time, ...changed});
  expect(JSON.stringify(event.answers)).toBe(before);
});
