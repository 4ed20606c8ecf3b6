/*
 * Damages single parts of a code's answers and checks that the code still gives the same document,
 * or at least still opens. Each case runs for both ways a code can arrive: `receivedEvent` reads a
 * server row, `readEvent` reads a live message. `documented` lays the received parts over a fresh
 * `codeBlue()` and transforms them at a fixed time, so the results of two calls can be compared.
 */
import {readEvent} from '@/core/live/messages';
import {createAppStore} from '@/shell/testing';

import {transform} from '../document';
import {ann, codeBlue, twoCycles} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {receivedEvent} from './received';

const sentBy = {
  'the server': (answers: ScenarioAnswers) => {
    // The record goes in as a JSON text, so the parsing in `receivedEvent` is tested too.
    const event = {patient_scenario_id: 42, status: 'active', scenario: JSON.stringify(codeBlue(answers))};
    return receivedEvent(event)!.scenario;
  },
  'another phone': (answers: ScenarioAnswers) =>
    readEvent({type: 'EVENT_UPDATE', data: JSON.stringify(codeBlue(answers))}),
};

describe.each(Object.entries(sentBy))('a code from %s', (_who, received) => {
  const app = createAppStore();
  const documented = (answers: ScenarioAnswers) =>
    transform({...codeBlue(), ...received(answers)}, {features: [], now: new Date('2024-03-05T11:00:00Z')});

  test('keeps its document when an entry of a history is missing', () => {
    const complete = documented(twoCycles);
    for (const id of Object.keys(twoCycles)
      .map(Number)
      .filter((id) => twoCycles[id]?.history)) {
      const record = {...twoCycles[id], history: [...twoCycles[id].history, null]};
      // The id stands on both sides only so that a failure names the question.
      expect([id, documented({...twoCycles, [id]: record})]).toEqual([id, complete]);
    }
  });

  test('strikes out the same rows when an entry before them is missing', () => {
    const struckOut = (answers: ScenarioAnswers, rows: string[]) => {
      const marks = Object.fromEntries(rows.map((row) => [row, {user: ann}]));
      const restored: any = {'202-2': null}; // some servers keep the place of what was removed
      const rowsOf = documented({
        ...answers,
        EVENT_DOC_DELETED_ENTRIES: {...marks, ...restored},
      }).flatMap(({data}) => data);
      return rowsOf.filter(({deleted}) => deleted).map(({id, time}) => [id, time]);
    };
    const withGap = (id: number) => ({
      [id]: {...twoCycles[id], history: [null, ...twoCycles[id].history]},
    });
    const expected = struckOut(twoCycles, ['202-1', '300-0-0', '301-1']);
    // Without this, two empty lists would count as equal below.
    expect(expected).toHaveLength(3);
    const gaps = {...twoCycles, ...withGap(202), ...withGap(300), ...withGap(301)};
    // The null in front moves later entries up by one, so 300-0-0 is now marked as 300-0-1, and
    // 301-1 as 301-2. The mark of 202 stays the same.
    expect(struckOut(gaps, ['202-1', '300-0-1', '301-2'])).toEqual(expected);
  });

  // As 5 is no array, Jest passes each entry as one argument: `marks` is the list [null], not
  // null.
  test.each<any>([[null], [{user: ann}], 5])(
    'keeps its document with %j in place of the strike-outs',
    (marks) => {
      const odd = {...twoCycles, EVENT_DOC_DELETED_ENTRIES: marks, EVENT_DOC_COMMENTS: marks};
      expect(documented(odd)).toEqual(documented(twoCycles));
    },
  );

  test.each<any>([{a: 1}, 5, 'text'])('opens with a history that is no list: %j', (history) => {
    const code = received({...twoCycles, 103: {...twoCycles[103], history}});
    expect(() => app.operations.loadScenario({...codeBlue(), ...code})).not.toThrow();
  });
});
