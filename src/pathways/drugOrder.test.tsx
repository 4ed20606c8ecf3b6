/*
 * Presses the buttons of the stroke and heart attack pages and checks what the event and its
 * document then hold. Each test puts an event with given answers straight into a new store, shows
 * a page on it and touches places by their test ids. A second page can be shown on the same store,
 * which is how the tests see that several ways of treatment share one set of answers. Results are
 * read from the text of the page, from the stored answers or from the rows that sectionsOf makes
 * of the event.
 */
import type {ReactNode} from 'react';
import {Provider} from 'react-redux';

import {strokeProtocol} from '../../server/protocols/stroke';

import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {sectionsOf} from '@/scenariomodel/document';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {pageText, press, pressTestId, show} from '@/ui/testPage';

import {HeartAttackFibrChecklist, HeartAttackNonStemi, HeartAttackPCIOnly} from './heartattack/screens';
import {IVTPAcandidate, StrokeStepTwo} from './stroke/screens';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

afterEach(() => show(null));

/**
 * The protocol is spread into the event, so its steps are there without loading. The outcome 10
 * reads as a candidate for the drug as long as nothing is ordered.
 */
const stroke = {...strokeProtocol, typeId: 2, answers: {stepFourOutcome: {id: 10}}};
const met = {54310: {answer: true}, 54320: {answer: true}};
/**
 * The outcomes of steps three and four under which the heart attack pages are tested. Most tests
 * replace the answers and keep only these.
 */
const decided = {stepThreeOutcome: {id: 50}, stepFourOutcome: {id: 54}};
const heartAttack = {...HeartAttackProtocol, typeId: 5, answers: {...met, ...decided}};

/**
 * The user's id equals ownerId and the event is active, so the one who presses is the owner. What
 * is given comes last and overrides the fields of the empty event.
 */
function start(given: object) {
  const app = createAppStore();
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  const event = {...startScenario, patient_scenario_id: 'local', status: 'active', ownerId: 7, ...given};
  app.dispatch({type: 'SET_SCENARIO', payload: event});
  // Can be called again with another page: the store, and with it the event, stays.
  const showPage = (Page: () => ReactNode) =>
    show(
      <Provider store={app.store as never}>
        <LayerHost>
          <Page />
        </LayerHost>
      </Provider>,
    );
  return {...app, showPage};
}

// IV TPA has a single place that orders and takes back. The fibrinolytic has "yes" at -0 and "no"
// at -1, so it can also be answered "yes" twice, which is what touches is for.
test.each([
  {
    ...{drug: 'IV TPA', Page: IVTPAcandidate, given: stroke},
    ...{order: '5420-0', touches: [], undo: '5420-0'},
    ...{ordered: 'IV TPA ORDERED', open: 'PATIENT IS AN IV TPA CANDIDATE'},
  },
  {
    ...{drug: 'Fibrinolytic', Page: HeartAttackFibrChecklist, given: heartAttack},
    ...{order: '54020-0', touches: ['54020-0'], undo: '54020-1'},
    ...{ordered: 'FIBRONLYTIC THERAPY INITIATED', open: 'FIBRONLYTIC CANDIDATE'},
  },
])(
  '$drug that was ordered is taken back only after a question',
  async ({drug, Page, given, order, touches, undo, ordered, open}) => {
    const app = start(given);
    app.showPage(Page);
    const touch = (place: string) => pressTestId(`question-${place}`);
    // The outcome is the last row of the document's first section.
    const outcome = () => sectionsOf(app.getState().scenario)[0]!.data.at(-1)!.text;
    await touch(order);
    expect(outcome()).toBe(ordered);

    // Held by reference: toBe below then shows that neither a repeated "yes" nor Cancel has
    // written anything. A second "yes" would otherwise give the order a new time.
    const {answers} = app.getState().scenario;
    for (const place of touches) await touch(place);
    await touch(undo);
    expect(pageText()).toContain(`Take Back ${drug}?`);
    await press('Cancel');
    expect(app.getState().scenario.answers).toBe(answers);

    await touch(undo);
    await press('Take Back');
    expect(outcome()).toBe(open);
  },
);

test('a press on an item of the scale decides nothing', async () => {
  // Made by somebody other than the user who is logged in, so a decision that was recorded again
  // would show in the user as well as in the time.
  const decision = {
    id: 10,
    time: '2024-03-05T16:03:00Z',
    user: {id: 8, name: 'Bob Ray', email: '', title: 'MD'},
  };
  const app = start({...stroke, answers: {stepFourOutcome: decision}});
  app.showPage(StrokeStepTwo);
  // The first press opens the list, the second chooses the item with index 1.
  await pressTestId('question-5204-list');
  await pressTestId('question-5204-1');
  expect(app.getState().scenario.answers).toMatchObject({
    5204: {selectedIndex: 1},
    stepFourOutcome: decision,
  });
});

test('what was ordered on one way of treatment says so on the others, with its time', async () => {
  const order = (id: number, name: string, time: string) => ({
    [id]: {id, type: 'LabOrder', name, time: `2024-03-05T${time}:00Z`},
  });
  const given = {...order(52020, 'Aspirin', '15:40'), ...order(54014, 'Lovenox', '16:03')};
  const app = start({...heartAttack, answers: {...decided, ...given}});
  // The orders are stored in UTC and shown in local time: 15:40 becomes 09:40 and 16:03 becomes
  // 10:03, so these texts hold in a zone six hours behind UTC.
  const aspirin = 'Already ordered 09:40: Aspirin (162-342mg)';
  const lovenox = 'Already ordered 10:03: Lovenox instead of Heparin';
  // The count makes sure that no other row has a note. The words in front of each note pin it to
  // the row that it belongs to.
  const expectNotes = (Page: () => ReactNode, ...notes: string[]) => {
    app.showPage(Page);
    for (const note of notes) expect(pageText()).toContain(note);
    expect(pageText().match(/Already ordered/g)).toHaveLength(notes.length);
  };
  expectNotes(HeartAttackPCIOnly, `given${aspirin}`, `UF heparin or lovenox${lovenox}`);
  expectNotes(HeartAttackFibrChecklist, `Given${aspirin}`, `gtt optional${lovenox}`);
  expectNotes(HeartAttackNonStemi, `Give ASA${aspirin}`, `Fondaparinux)${lovenox}`);

  // another order is one of its own, and so is taking it back
  await pressTestId('question-54520-0');
  // The second press takes the order back, which leaves null under its number. Lovenox, under a
  // number of its own, is untouched.
  await pressTestId('question-54520-0');
  expect(app.getState().scenario.answers).toMatchObject({54014: {name: 'Lovenox'}, 54520: null});
});

test('a change of the way of treatment leaves the words that were ordered', async () => {
  const [P2Y12, HEPARIN] = ['P2Y12 inhibitor (Clopidogrel. Brilinta(preferred))', 'UF heparin or lovenox'];
  const app = start({...heartAttack, answers: decided});
  app.showPage(HeartAttackPCIOnly);
  // Ordered on the PCI page, so the records carry that page's words.
  for (const id of [54011, 54012, 54013]) await pressTestId(`question-${id}-0`);
  app.showPage(HeartAttackFibrChecklist);
  for (const text of [P2Y12, HEPARIN]) expect(pageText()).toContain(text);
  expect(pageText()).not.toMatch(/plavix 300mg|gtt optional/);
  // Rows without a question, such as outcomes, are left out, and so are orders that were taken
  // back.
  const ordered = () =>
    sectionsOf(app.getState().scenario)
      .flatMap(({data}) => data)
      .flatMap(({question_id, text, deleted}) => (question_id && !deleted ? text : []));
  expect(ordered()).toEqual(['ASA if not already given', P2Y12, HEPARIN]);

  // taken back, each has the words of this way again
  for (const id of [54012, 54013]) await pressTestId(`question-${id}-0`);
  expect(pageText()).toMatch(/plavix 300mg.*gtt optional/);
  // Ordered from this page now, so the document takes this page's words. Heparin is still taken
  // back, which leaves aspirin at 0 and this one at 1.
  await pressTestId('question-54012-0');
  expect(ordered()[1]).toMatch(/^Clopidogrel/);
});

test('whether a catheter is under way is asked once: both ways of treatment show and change the same answer', async () => {
  const app = start({...heartAttack, answers: decided});
  // Four numbers, of which two may ever be filled. Each page changes what the other one entered:
  // 54022 goes from "yes" to "no" on the PCI page, 54016 on the fibrinolysis page. The other two
  // stay undefined.
  const initiated = () => {
    const {answers} = app.getState().scenario;
    return [54016, 54017, 54021, 54022].map((id) => answers[id]?.answer);
  };
  app.showPage(HeartAttackFibrChecklist);
  await pressTestId('question-54022-0');
  app.showPage(HeartAttackPCIOnly);
  await pressTestId('question-54016-0');
  await pressTestId('question-54022-1');
  app.showPage(HeartAttackFibrChecklist);
  await pressTestId('question-54016-1');
  expect(initiated()).toEqual([false, undefined, undefined, false]);
});

test('Lovenox and a statin share a number: one replaces the other only after a question', async () => {
  const time = '2024-03-05T16:03:00Z';
  const lovenox = {id: 54014, type: 'LabOrder', name: 'Lovenox', time};
  const app = start({...heartAttack, answers: {...decided, 54014: lovenox}});
  app.showPage(HeartAttackPCIOnly);
  // The same object after Cancel means that the question alone stored nothing.
  const {answers} = app.getState().scenario;
  const pressStatin = () => pressTestId('question-54014-0');
  await pressStatin();
  expect(pageText()).toContain('Replace Lovenox?');
  await press('Cancel');
  expect(app.getState().scenario.answers).toBe(answers);

  await pressStatin();
  await press('Replace');
  const rows = sectionsOf(app.getState().scenario).flatMap(({data}) => data);
  // Replacing takes Lovenox back before the statin is stored under the same number. That is why
  // both have a row, with only Lovenox marked as deleted.
  expect(rows.flatMap(({text, deleted, question_id}) => (question_id ? [[text, !!deleted]] : []))).toEqual([
    ['Statin', false],
    ['Lovenox instead of Heparin', true],
  ]);
  // No question this time: the number holds the statin itself, and a statin isn't among the drugs
  // that are asked about.
  await pressStatin();
  expect(app.getState().scenario.answers[54014]).toBeNull();
});

test('an order that is taken back stays readable in the document, beside one that follows', async () => {
  const time = '2024-03-05T16:03:00Z';
  const heparin = {id: 54013, type: 'LabOrder', name: 'UFHeparin', time};
  const [drug, catheter] = [54020, 54022].map((id) => ({id, type: 'boolean', answer: true, time}));
  const given = {54013: heparin, 54020: drug, 54022: catheter};
  const app = start({...heartAttack, answers: {...decided, ...given}});
  app.showPage(HeartAttackFibrChecklist);
  // The clock is real in this test, so the time of a new order can't be foretold. Comparing with
  // the given time tells the old record (true) from a new one (false). The last field names who
  // took it back.
  const rows = () =>
    sectionsOf(app.getState().scenario)
      .flatMap(({data}) => data)
      .filter(({question_id}) => question_id)
      .map((row) => [row.question_id, row.answer, row.time === time, row.deleted?.user?.name]);
  const pressHeparin = () => pressTestId('question-54013-0');
  const first = [54013, 'Ordered', true, 'Ann Lee'];
  const others = [54020, 54022].map((id) => [id, 'Yes', true, undefined]);
  await pressHeparin();
  expect(rows()).toEqual([...others, first]);
  await pressHeparin();
  // The new order has a row of its own at the top, and the first one stays at the end as taken
  // back.
  expect(rows()).toEqual([[54013, 'Ordered', false, undefined], ...others, first]);
  await pressHeparin(); // a slip leaves nothing
  expect(rows()).toEqual([...others, first]);

  // Only the drug asks before it is taken back. The catheter's "no" is stored at once.
  await pressTestId('question-54020-1');
  await press('Take Back');
  await pressTestId('question-54022-1');
  // A "no" is an answer with its own time, so it has a row beside the "yes" that it replaced.
  expect(rows()).toEqual([
    ...[54020, 54022].map((id) => [id, 'No', false, undefined]),
    ...[first, ...[54020, 54022].map((id) => [id, 'Yes', true, 'Ann Lee'])],
  ]);
});
