/** How long the document and the server's rows of a code take; the cost should grow with the entries, not faster. */
import {transform as serverRecords} from '../records';
import {codeBlue, longCode, secondsIn} from '../testing/code';
import {EventDocumentSelectors, transform, type DocSections} from './index';

test.each([50, 500, 5000])('a code with %i entries', (entries) => {
  const scenario = codeBlue(longCode(entries));
  const now = new Date(secondsIn(entries * 12));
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
  const screen = timed('all sections of the screen', (fresh) => {
    const {sections}: DocSections = JSON.parse(EventDocumentSelectors.getDocSections(fresh));
    return sections.map(({key}) => EventDocumentSelectors.getSectionData()(fresh, key));
  });
  const records = timed('server rows', ({typeId, steps, answers}) => serverRecords(typeId, steps, answers));
  process.stdout.write(`${entries} entries: ${document}, ${screen}, ${records}\n`);
});
