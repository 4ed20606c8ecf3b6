/** How long the document and the server's rows of a code take; the cost should grow with the entries, not faster. */
import {transform as serverRecords} from '../records';
import {at, codeBlue, record} from '../testing/code';
import type {ScenarioAnswers} from '../types';
import {transform} from './index';

const START = Date.parse(at('10:00:00'));
const after = (seconds: number) => new Date(START + seconds * 1000).toISOString();

/** A code that goes on: a cycle for every ten entries, doses, shocks, rhythms and comments in between. */
function longCode(entries: number): ScenarioAnswers {
  const every = (step: number, build: (place: number, time: string) => object) =>
    Array.from({length: Math.floor(entries / step)}, (_, place) => build(place, after(place * step * 12)));
  return {
    102: record(102, 'booleanCB', {answer: false, time: after(0)}),
    103: record(103, 'multiTotalTimer', {history: [{answer: 'start', time: after(0)}]}),
    200: record(200, 'compressionTimer', {
      history: every(10, (place, startTime) => ({value: place + 1, startTime})),
    }),
    202: record(202, 'medTimer', {history: every(10, (place, startTime) => ({value: place + 1, startTime}))}),
    300: record(300, 'heartRhythm', {history: every(5, (_place, time) => ({value: 2, time}))}),
    301: record(301, 'shockSequence', {
      history: every(5, (_place, time) => ({value: 200, text: 'Clear and Deliver Shock', time})),
    }),
    40600: record(40600, 'cbFreeText', {history: every(5, (_place, time) => ({value: '50', time}))}),
    EVENT_COMMENTS: every(5, (place, time) => ({text: `Comment ${place}`, time})),
  };
}

test.each([50, 500, 5000])('a code with %i entries', (entries) => {
  const scenario = codeBlue(longCode(entries));
  const now = new Date(after(entries * 12));
  const runs = 5000 / entries + 4;
  const timed = (name: string, run: (fresh: typeof scenario) => unknown) => {
    // Each run gets new answers, as after an entry: nothing that was put in order before counts.
    const fresh = Array.from({length: runs}, () => ({
      ...scenario,
      answers: JSON.parse(JSON.stringify(scenario.answers)),
    }));
    fresh.splice(0, 3).forEach(run);
    const start = performance.now();
    fresh.forEach(run);
    return `${name} ${((performance.now() - start) / fresh.length).toFixed(2)} ms`;
  };
  const document = timed('document', (fresh) => transform(fresh, {now, features: []}));
  const records = timed('server rows', ({typeId, steps, answers}) => serverRecords(typeId, steps, answers));
  process.stdout.write(`${entries} entries: ${document}, ${records}\n`);
});
