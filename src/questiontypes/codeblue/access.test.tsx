/*
 * The questions about vascular access and airways are tested through the page: options are pressed
 * and texts typed, and the onAnswer mock collects what is reported. Most checks look at the last
 * report, either as stored or turned into rows by the question type's backendTransform. The mock
 * is cleared before each test, so no report of an earlier test can be taken for the last one.
 * Numbers such as 400 and 401 pick the question, and inputs such as the weight decide what is
 * offered.
 */
import {act} from 'react';

import {initialCB, initialCBFenmarch, initialCBOrrin} from '@/protocols/definitions';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {buttons, leaveField, pageText, press, pressTestId, show, type} from '@/ui/testPage';

import {getQuestionComponentAnswer, questionTypeOperations} from '../operations';
import {onAnswer, questionOf, Screen} from '../testScreen';

// Jest moves this call above the imports, so the icons are already replaced by a component that
// draws nothing when the page loads them.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);
beforeEach(() => onAnswer.mockClear());

/**
 * Times are taken while the test runs, so the checks ask just for a string.
 */
const time = expect.any(String);
const user = {id: 7, email: '', name: 'Ann Bell', title: 'RN'};

/** The last answer that was reported. */
const stored = () => onAnswer.mock.lastCall?.[0];
/**
 * Makes rows of the last report and flattens them: [55, '0'] stands for the answer_id [55] with
 * the userdata "0".
 */
function rowsOf(question: QuestionDefinition) {
  const record = {...getQuestionComponentAnswer(question, stored(), user)!, user};
  const rows = questionTypeOperations(question.type)!.backendTransform!(question, record) as {
    answer_id: number[];
    userdata: string;
  }[];
  return rows.map(({answer_id, userdata}) => [...answer_id, userdata]);
}

/** Options are rows with a dot, so `press` doesn't find them. */
const options = () =>
  [...document.querySelectorAll('[role="group"] [role="radio"], [role="group"] [role="checkbox"]')].map(
    (option) => option.getAttribute('aria-label')!,
  );
/**
 * The options are looked up anew for each name, because a choice may close its group and open the
 * next. A name has to be the whole label, and a missing one makes the test fail.
 */
async function choose(...names: string[]): Promise<void> {
  for (const name of names) {
    const option = document.querySelector(
      `[role="radio"][aria-label="${name}"], [role="checkbox"][aria-label="${name}"]`,
    );
    await pressTestId(option!.getAttribute('data-testid')!);
  }
}
const has = (testID: string) => document.querySelector(`[data-testid="${testID}"]`) !== null;

describe('vascular access', () => {
  test('each choice of a new line leads to the next, and all four make rows', async () => {
    const question = questionOf(400);
    show(<Screen question={question} />);
    expect(pageText()).toMatch('Current Sites: None');
    await choose('PIV');
    await press('Add New Site');
    await press('Site');
    // No group is opened by hand between these names: each of the first three choices has to open
    // the group that holds the next one.
    await choose('AC', 'Left', '18g', 'New');
    expect(options()).toEqual([]);
    expect(buttons().slice(-4)).toEqual(['Site: AC', 'Side: Left', 'Size: 18g', 'Status: New']);
    expect(rowsOf(question)).toEqual([
      [55, '0'],
      [64, '0'],
      [68, '0'],
      [32, '0'],
    ]);

    await press('Size: 18g');
    // Clearing the mock here separates the repeated choice from the reports before it. Choosing
    // 18g again has to close the group without any report.
    onAnswer.mockClear();
    await choose('18g');
    expect(options()).toEqual([]);
    expect(onAnswer).not.toHaveBeenCalled();
  });

  test('an option with a text stays open for it, and a plain one drops the text', async () => {
    show(<Screen question={questionOf(400)} />);
    await choose('Arterial');
    await press('Add New Site');
    await press('Site');
    await choose('Other');
    await type('question-400-group-0-text', 'Foot');
    await leaveField();
    // The path is the kind, the site in its list and the group. "Other" is option 3 and keeps the
    // group open for its text, whereas "Radial" below is option 0, empties the text and leads on
    // to the side.
    expect(stored().subAnswers[3][0][0]).toEqual({value: 3, textEntry: 'Foot', time});
    await choose('Radial');
    expect(stored().subAnswers[3][0][0]).toEqual({value: 0, textEntry: '', time});
    expect(options()).toEqual(['Left', 'Right']);
  });

  // The number is the position of the status group, and the name comes right after it: group 4 for
  // a PIV and group 3 for an arterial line. The last column says whether the name stays stored
  // once it is out of sight.
  test.each([
    ['PIV', 3, false],
    ['Arterial', 2, true],
  ])(
    'whoever placed a new %s is named; of an older one the name is out of sight',
    async (kind, status, isKept) => {
      show(<Screen question={questionOf(400, false, initialCBFenmarch)} />);
      await choose(kind);
      await press('Add New Site');
      const name = `question-400-group-${status + 1}`;
      await press('Status');
      expect(has(name)).toBe(false);
      await choose('New');
      await type(name, 'Dr. Hale');
      await press('Status: New');
      await choose('Pre-Existing');
      expect(has(name)).toBe(false);
      // This takes the first site of the first kind that has a list, so the test needn't know the
      // position of the kind.
      const [site] = Object.values<object[]>(stored().subAnswers)[0]!;
      expect(status + 1 in site!).toBe(isKept);
    },
  );

  test('the summary leads to a site, unless it is struck out; old sites with bare positions show and stay', async () => {
    // A site with nothing but a time still gets its button, "IO #1", while the empty object gets
    // none.
    const added = {time: '2026-03-05T10:00:00Z'};
    const struckOut = {};
    const start = {answer: true, subAnswers: {0: [{0: 2, 1: 1}], 1: [added, struckOut]}};
    show(<Screen question={questionOf(400)} start={start} />);
    expect(buttons()).toEqual(['PIV #1: Hand', 'IO #1']);
    await press('PIV #1: Hand');
    await press('Size');
    await choose('14g');
    // The new size is stored as an object beside the bare positions, which aren't converted, and
    // the sites of the other kind stay as they were.
    expect(stored().subAnswers).toMatchObject({0: [{0: 2, 1: 1, 2: {value: 0}}], 1: [added, struckOut]});
  });
});

describe('airways', () => {
  const recommended = () => options().filter((option) => option.endsWith('(Recommended)'));

  test('a laryngeal mask with its checks and readings', async () => {
    const question = questionOf(401);
    show(<Screen question={question} inputs={{weight: 0}} />);
    await press('+ Add Airway');
    await press('Airway');
    await choose('LMA', '4', 'N/A', 'New');
    expect(options()).toEqual([
      'Bilateral lung sounds/epigastric',
      'CO2 Color change detected',
      'Chest x-ray',
    ]);
    // The second press on "Chest x-ray" takes the first one back, so one check is left: row 101
    // below.
    await choose('Chest x-ray', 'CO2 Color change detected', 'Chest x-ray');

    const reading = document.querySelector<HTMLInputElement>('[data-testid="question-401-group-4-4"]')!;
    // Three texts are entered but two readings come out: the blank adds none, and ".5" becomes
    // "0.5".
    for (const text of ['35', ' ', '.5']) {
      await act(async () => reading.focus());
      await type('question-401-group-4-4', text);
      await act(async () => reading.blur());
    }
    // This waits in real time, inside act so that React applies what the timers change before the
    // field is read.
    await act(() => new Promise((faded) => setTimeout(faded, 1100)));
    expect(reading.value).toBe('35');
    expect(rowsOf(question)).toEqual([
      [34, '0'],
      [43, '0'],
      [99, '0'],
      [32, '0'],
      [101, '0'],
      [106, '{"site":"0","data":"35"}'],
      [106, '{"site":"0","data":"0.5"}'],
    ]);

    await press('Status: New');
    await choose('Pre-Existing');
    // Checks and readings are all in group 4, and an airway that was there before keeps none of
    // them.
    expect(stored().subAnswers[0][4]).toBeUndefined();
  });

  test('an airway that changes its type keeps nothing that only the old type had', async () => {
    const question = questionOf(401, true);
    show(<Screen question={question} inputs={{weight: 10}} />);
    await press('+ Add Airway');
    await press('Size');
    // The size is chosen before the type here. An oral airway has no size, so it has to vanish
    // from the rows, which hold just the type.
    await choose('2.5');
    await press('Airway');
    await choose('Oral Airway');
    expect(options()).toEqual(['Pre-Existing', 'New']);
    expect(rowsOf(question)).toEqual([[35, '0']]);

    await choose('New');
    await press('Airway: Oral Airway');
    await choose('Endotracheal Tube', 'Cuffed', '4', 'N/A', 'New', 'Glidescope used with placement');
    expect(rowsOf(question)).toHaveLength(6);
    await press('Airway: Endotracheal Tube');
    // Of the six rows for the tube, just the new type remains, and the size is asked again with a
    // recommendation for 10 kg.
    await choose('LMA');
    expect(options()).toContain('2 (Recommended)');
    expect(rowsOf(question)).toEqual([[34, '0']]);
  });

  test('a tube that is changed to a mask keeps its size and checks, but not the Glidescope', async () => {
    const question = questionOf(401);
    // Type 3 is the tube and 4 the mask. Of the two checks, number 2 is the Glidescope, which has
    // to go, while number 3 stays.
    const airway = {0: {value: 3}, 1: {value: 7}, 3: {value: 1}, 4: [{value: 2}, {value: 3}]};
    show(<Screen question={question} start={{answer: true, subAnswers: [airway]}} inputs={{weight: 0}} />);
    await press('Endotracheal Tube #1');
    await press('Airway: Endotracheal Tube');
    await choose('LMA');
    expect(stored().subAnswers[0]).toMatchObject({0: {value: 4}, 1: {value: 7}, 3: {value: 1}});
    expect(stored().subAnswers[0][4]).toEqual([{value: 3}]);
  });

  test('a tube that was entered before the weight of the child is there to be corrected', async () => {
    const question = questionOf(401, true);
    // Option 7 is the size 3.5. Correcting it to 4 must not disturb the status and the check, so
    // four rows come out: type, size, status and check.
    const tube = {0: {value: 3}, 1: {value: 7}, 3: {value: 1}, 4: [{value: 3}]};
    show(<Screen question={question} start={{answer: true, subAnswers: [tube]}} inputs={{weight: 12.5}} />);
    await press('Endotracheal Tube #1');
    await press('Size: 3.5');
    await choose('4');
    expect(buttons()).toContain('Status: New');
    expect(rowsOf(question)).toEqual([
      [33, '0'],
      [47, '0'],
      [32, '0'],
      [102, '0'],
    ]);
  });

  // Each case gives the protocol, the weight, the airway, the choices about a cuff and the
  // recommended sizes. Without a weight, and for a tube without a cuff, nothing is recommended.
  test.each([
    ['a tube with a cuff', initialCB, 30, 'Endotracheal Tube', ['Cuffed'], ['6.5 (Recommended)']],
    ['a tube without one', initialCB, 30, 'Endotracheal Tube', ['Uncuffed'], []],
    ['a laryngeal mask', initialCB, 10, 'LMA', [], ['2 (Recommended)']],
    ['a laryngeal mask without a weight', initialCB, 0, 'LMA', [], []],
    ['a tube where the hospital asks for no cuff', initialCBOrrin, 30, 'Endotracheal Tube', [], []],
  ] as const)('the size for a child: %s', async (_, protocol, weight, airway, cuff, sizes) => {
    show(<Screen question={questionOf(401, true, protocol)} inputs={{weight}} />);
    await press('+ Add Airway');
    await press('Airway');
    await choose(airway, ...cuff);
    expect(options()).toContain('N/A');
    expect(recommended()).toEqual(sizes);
    // Where no size is recommended, 5 is chosen just to reach the depths, which must not carry a
    // recommendation.
    await choose(sizes[0] ?? '5');
    expect(options()).toContain('N/A'); // the depths
    expect(recommended()).toEqual([]);
  });

  test('are numbered by their type; the only airway of an old event is one of them', async () => {
    const lma = {0: {value: 4}};
    // Airways of a known type are counted within that type, so the third one is "LMA #2". The
    // empty one has no type and takes its position in the whole list, 4.
    const subAnswers = [lma, {0: {value: 3}}, lma, {}];
    const question = questionOf(401);
    show(<Screen question={question} start={{answer: true, subAnswers}} inputs={{weight: 0}} />);
    expect(buttons().slice(1)).toEqual(['LMA #1', 'Endotracheal Tube #1', 'LMA #2', 'Airway Access #4']);

    // An old event holds one object here instead of a list. It has to count as the first airway,
    // so the one that is added becomes number 2.
    const old = {0: 3, 1: 3, 4: [{value: 4, freeText: '35'}], time: ''};
    show(<Screen question={question} start={{answer: true, subAnswers: old}} inputs={{weight: 0}} />);
    await press('+ Add Airway');
    expect(buttons().slice(1, 3)).toEqual(['Endotracheal Tube #1', 'Airway Access #2']);
  });
});
