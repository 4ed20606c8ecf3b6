/** Every code-blue protocol, checked as a whole: the defaults and what each hospital runs on either side. */
import {listOf, questionTypeKeys} from '@/questiontypes/operations';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {
  ProtocolDefinition,
  QuestionDefinition,
  QuestionGroup,
  QuestionOption,
} from '@/scenariomodel/types';

import {applyChange, type DraftStep, type ProtocolChange} from './changes';
import {
  initialCB,
  initialCBDunmere,
  initialCBFenmarch,
  initialCBOrrin,
  initialCBQuillon,
  initialCBTalbeck,
} from './definitions';

/**
 * The keys serve twice: as labels in the test titles and as the names by which the table of
 * hospital changes further down picks a selector. An entry added here joins the checks of every
 * protocol and the check for amounts, but its differences from the default are compared only once
 * it has rows in that table.
 */
const selectors = {
  default: initialCB,
  Quillon: initialCBQuillon,
  Fenmarch: initialCBFenmarch,
  Orrin: initialCBOrrin,
  Talbeck: initialCBTalbeck,
  Dunmere: initialCBDunmere,
};
/**
 * Six selectors on two sides give twelve pairs, such as "Quillon, pediatric" with its protocol.
 * They are built while the file loads, because `describe.each` needs its table before any test
 * runs.
 */
const protocols = Object.entries(selectors).flatMap(([name, selector]) =>
  [false, true].map((isPALS) => [`${name}, ${isPALS ? 'pediatric' : 'adult'}`, selector(isPALS)] as const),
);

const questionsOf = ({steps}: ProtocolDefinition) => steps.flatMap(({questions}) => questions);
/**
 * The cast hides that an unknown id gives undefined. `differences` relies on that to find ids that
 * stand on one side only; elsewhere a missing question makes the test throw or fail.
 */
const question = (protocol: ProtocolDefinition, id: number) =>
  questionsOf(protocol).find((each) => each.id === id) as QuestionDefinition;
/**
 * Collects a group's name and then, by recursion, the names of all groups nested in it. A group
 * without inner groups ends the recursion through the empty list.
 */
const groupNames = (groups: readonly QuestionGroup[]): string[] =>
  groups.flatMap(({name, groups: inner}) => [name, ...groupNames(inner ?? [])]);

/** The places by which the app addresses questions. */
const PLACES: Record<number, number[]> = {
  0: [99, 100, 102, 103],
  1: [200, 202, 203, 201, 204],
  2: [300, 301],
  4: [500, 501],
  5: [600, 601, 602],
  6: [700, 701, 702],
  7: [900, 901, 909, 902, 903, 904, 905, 906, 907, 908],
  8: [1000, 1001],
  9: [1010, 1012, 1013],
};

describe.each(protocols)('%s', (_name, protocol) => {
  const questions = questionsOf(protocol);

  test('has ten steps, with the questions where the app looks for them', () => {
    expect(protocol.steps).toHaveLength(10);
    for (const [step, ids] of Object.entries(PLACES)) {
      const found = protocol.steps[Number(step)]!.questions.map(({id}) => id);
      // Only the leading questions are compared, order included, so a step may hold more after
      // them. Step 3 has no entry in the table; the tests of interventions and accesses look into
      // it instead.
      expect(found.slice(0, ids.length)).toEqual(ids);
    }
  });

  test('has each id once, and only types that the app knows', () => {
    const ids = questions.map(({id}) => id);
    // An id whose first position is not its own is a repeat. Comparing the filtered list with an
    // empty one makes a failure print the offending ids.
    expect(ids.filter((id, i) => ids.indexOf(id) !== i)).toEqual([]);
    // the countdown is read by the engine and never shown
    const known = new Set<string>([...questionTypeKeys, 'countdownTimer']);
    expect(questions.filter(({type}) => !known.has(type))).toEqual([]);
  });

  test('offers every intervention in a group of the tree or under a button', () => {
    const {groups, questions: interventions} = protocol.steps[3]!;
    const buttons = interventions.filter(({type}) => type === 'cbExpandableButton').map(({name}) => name);
    const known = new Set([...groupNames(groups!), ...buttons]);
    // `[each.groups].flat()` gives the names of a list, and a single undefined for a question
    // without groups. Undefined is never among the known names, so such a question counts as lost.
    const lost = interventions.filter((each) => ![each.groups].flat().some((name) => known.has(name!)));
    // "Toxins" among the etiologies is kept for what was stored and never offered
    expect(lost.map(({id}) => id).filter((id) => id !== 40806)).toEqual([]);
  });

  test('has an answer id for every choice of an access', () => {
    // Question 400 is one level deeper than 401: its options are kinds such as "IO", and their
    // options are the rows, such as "Size". In 401 the options are the rows themselves.
    const accesses = question(protocol, 400).options!.flatMap((kind) => listOf<QuestionOption>(kind.options));
    const airways = question(protocol, 401).options!;
    // The empty defaults let a row without any answer ids be reported with all its options,
    // instead of breaking the checks below.
    const rows = [...accesses, ...airways].map(({options = [], answerIds = [], freetext = []}) => ({
      options,
      answerIds,
      freetext,
    }));
    for (const row of rows) expect(row.options).toEqual(expect.arrayContaining([...row.freetext]));
    // a child's deepest tube has none, in both of its rows
    const isPediatric = airways.length > 5;
    // Answer ids pair with options by position, so cutting off as many options as there are ids
    // leaves those without one. Three options with two ids would leave the third.
    expect(rows.flatMap(({options, answerIds}) => options.slice(answerIds.length))).toEqual(
      isPediatric ? ['26', '26'] : [],
    );
    // The opposite case needs its own check: with more ids than options the cut above leaves
    // nothing and would pass.
    expect(rows.filter(({options, answerIds}) => answerIds.length > options.length)).toEqual([]);
  });

  test('starts with the flags of a code, and nobody can change it', () => {
    // The count is exact, so adding or removing a flag means changing it here. Each flag must also
    // be a key of `ScenarioKeys` whose value is its own name.
    expect(Object.keys(protocol.custom)).toHaveLength(42);
    for (const flag of Object.keys(protocol.custom)) expect(ScenarioKeys).toHaveProperty(flag, flag);
    // `Object.assign` throws when it can't write to a frozen object. Trying it on a question and
    // on `custom` shows that the freezing reaches the nested objects and not just the protocol
    // itself.
    expect(() => Object.assign(questions[0]!, {count: 1})).toThrow();
    expect(() => Object.assign(protocol.custom, {CB_MODE: 2})).toThrow();
  });
});

/** "102 text type": which fields of which questions differ, and which ids stand on one side only. */
function differences(one: ProtocolDefinition, other: ProtocolDefinition): string[] {
  // A set keeps the order of insertion: first the ids of `one` in their own order, then those
  // found only in `other`. The adult and pediatric comparison below expects its list in that
  // order.
  const ids = new Set([...questionsOf(one), ...questionsOf(other)].map(({id}) => id));
  return [...ids].flatMap((id) => {
    const [a, b] = [question(one, id), question(other, id)];
    if (!a || !b) return `${id} ${a ? 'removed' : 'added'}`;
    // Fields of both sides are joined, so one that exists on a single side counts as changed.
    // Sorting them keeps the resulting text stable, whatever order the definitions use.
    const fields = Object.keys({...a, ...b}).sort() as (keyof QuestionDefinition)[];
    // Comparing as JSON covers nested options and groups, but it also sees a different order of
    // keys inside them as a change. A missing field equals one that is set to undefined.
    const changed = fields.filter((field) => JSON.stringify(a[field]) !== JSON.stringify(b[field]));
    return changed.length > 0 ? `${id} ${changed.join(' ')}` : [];
  });
}

test('the pediatric protocol differs from the adult one only where it should', () => {
  const found = differences(initialCB(false), initialCB(true));
  expect(found.filter((text) => text.endsWith('removed'))).toHaveLength(27);
  expect(found.filter((text) => text.endsWith('added'))).toHaveLength(36);
  // These ids must stay in rising order, because the list is compared with a sorted one at the
  // end. That sort goes by text, which agrees with the numbers as all have five digits.
  const noWeightDose = [40401, 40405, 40700, 40706, 40708, 40709, 40710, 40711, 41508];
  const changed = found.filter((text) => !/(removed|added)$/.test(text));
  // The flag is taken out here because the last check of this test covers it: "40405 noWeightDose
  // unit" becomes "40405 unit". Each id in `noWeightDose` still appears in the list through some
  // other field.
  expect(changed.map((text) => text.replace(' noWeightDose', ''))).toEqual([
    '102 options text type',
    '201 options',
    '300 options',
    '301 chargeJoulesText',
    '40600 groups text',
    '40601 groups text',
    '40602 groups text',
    '40603 groups text',
    '40605 groups text',
    '40607 groups',
    '41500 name',
    '41501 name text',
    '41502 name',
    '41505 name text',
    '40401 name text',
    '40405 unit',
    '40408 text',
    '40700 unit',
    '40706 text unit',
    '40708 unit',
    '40709 unit',
    '40710 unit',
    '40711 unit',
    '41508 groups name unit',
    '400 options',
    '401 options',
    '40502 description',
    '40504 description',
    '40506 description',
    '40509 description',
    '40511 text',
    '41134 text',
    '41135 text',
    '901 options type',
    '904 options',
    '905 options type',
    '906 dosage placeholder show_route text type',
    '907 options placeholder type',
  ]);
  expect(
    questionsOf(initialCB(false))
      .filter((each) => each.noWeightDose)
      .map(({id}) => id)
      .sort(),
  ).toEqual(noWeightDose);
});

// Each row gives the number of questions and the differences from the default of the same side.
// The default has 203 adult questions and 212 pediatric ones, which is 203 - 27 + 36. Quillon's
// pediatric protocol thus has 212 - 2 + 1 = 211.
test.each([
  [
    'Quillon',
    false,
    205,
    ['40704 unit', '40705 unit', '40707 unit', '501 options', '40433 added', '40434 added'],
  ],
  [
    'Quillon',
    true,
    211,
    [
      '406100 removed',
      '40806 removed',
      '40800 added',
      '41500 name',
      '41501 name',
      '41510 name',
      '41502 name',
      '41508 name',
      '41134 text',
      '41135 text',
      '400 options',
      '501 options',
    ],
  ],
  [
    'Fenmarch',
    false,
    203,
    ['40704 unit', '40705 unit', '40707 unit', '40708 unit', '400 options', '501 options'],
  ],
  [
    'Fenmarch',
    true,
    211,
    [
      '406100 removed',
      '40806 removed',
      '40800 added',
      '41134 text',
      '41135 text',
      '400 options',
      '501 options',
    ],
  ],
  ['Orrin', false, 204, ['41158 added']],
  ['Talbeck', true, 210, ['41705 removed', '41508 removed', '400 options']],
  [
    'Dunmere',
    false,
    203,
    ['40704 unit', '40705 unit', '40707 unit', '40708 unit', '400 options', '905 options'],
  ],
  ['Dunmere', true, 212, ['400 options']],
] as const)('%s (pediatric: %s) has %i questions and its own changes', (name, isPALS, count, changes) => {
  const protocol = selectors[name](isPALS);
  expect(questionsOf(protocol)).toHaveLength(count);
  // Both lists are sorted, so the rows above may name their changes in any order. The spread
  // copies the read-only tuple, which can't be sorted in place.
  expect(differences(initialCB(isPALS), protocol).sort()).toEqual([...changes].sort());
});

/**
 * A digit, at most one space and a unit that ends there: "1mg" matches, "12 lead" doesn't, because
 * the letter after the "l" continues the word.
 */
const AMOUNT = /\d ?(m?c?g|u|units|amps?|mEq|ml|L|J|joules)\b/i;

test.each(Object.entries(selectors))('at %s no text of a child’s code names an amount', (_name, selector) => {
  const named = questionsOf(selector(true)).filter(({text, description}) =>
    AMOUNT.test(`${text} ${description}`),
  );
  // what was given before the code is recorded as asked: its text is the answer
  expect(named.map(({text}) => text)).toEqual(selector === initialCBOrrin ? ['Epinephrine 1mg'] : []);
});

test('a child at Orrin is asked the questions of an adult, in words without an adult’s amounts', () => {
  const found = differences(initialCBOrrin(false), initialCBOrrin(true));
  // Exactly one changed field is allowed per question, the text or the description. A question
  // that changes both, or one that exists on one side only, fails here.
  expect(found.filter((text) => !/^\d+ (text|description)$/.test(text))).toEqual([]);
  expect(question(initialCBOrrin(true), 40504).description).toBe(
    'Give dextrose, insulin, and calcium chloride',
  );
  expect(question(initialCBOrrin(true), 40606).text).toBe('Phenylephrine IV push');
});

const namesOf = (protocol: ProtocolDefinition, group: string) =>
  protocol.steps[3]!.questions.filter(({groups}) => groups?.includes(group)).map(({text}) => text);
/**
 * A kind or row that isn't found gives undefined, which `toMatchObject` rejects, so a renamed row
 * fails the test instead of slipping through.
 */
const accessRow = (protocol: ProtocolDefinition, kind: string, row: string) =>
  listOf<QuestionOption>(question(protocol, 400).options!.find(({text}) => text === kind)?.options).find(
    ({text}) => text === row,
  );

test('hospitals see their teams, staff and needles in their own order', () => {
  expect(namesOf(initialCBOrrin(true), 'Team Arrivals').slice(0, 3)).toEqual([
    'ICU Team',
    'ED Team',
    'Trauma/Surgery Team',
  ]);
  for (const isPALS of [true, false]) {
    expect(namesOf(initialCBQuillon(isPALS), 'Team Arrivals').at(-1)).toBe('ICU Team');
    const staff = question(initialCBQuillon(isPALS), 501).options!.map(({id}) => id);
    expect(staff).toEqual([11106, 11107, 11108, 11109, 11110, 11111, 11112, 11114, 11115, 11113]);
    // `toMatchObject` ignores the other fields of the row but compares the listed arrays whole, so
    // the order and number of the ids count.
    expect(accessRow(initialCBDunmere(isPALS), 'IO', 'Size')).toMatchObject({answerIds: [124, 76, 75]});
    expect(accessRow(initialCBDunmere(isPALS), 'PIV', 'Site')).toMatchObject({freetext: ['Other']});
    expect(accessRow(initialCBFenmarch(isPALS), 'IO', 'Size')).toMatchObject({answerIds: [77, 76, 75]});
    expect(accessRow(initialCBFenmarch(isPALS), 'Arterial', 'Placed By')).toMatchObject({answerIds: [10018]});
  }
  expect(accessRow(initialCBTalbeck(true), 'IO', 'Size')).toMatchObject({answerIds: [124, 78, 79, 80]});
  expect(namesOf(initialCBFenmarch(true), 'Procedures').at(-1)).toBe('Vagal Maneuver');
  expect(question(initialCBDunmere(false), 905).options).toEqual([200, 300, 360]);
});

describe('a change that misses its target', () => {
  // A function rather than a constant, so each case starts from a fresh draft whatever an earlier
  // change did to it.
  const steps = (): DraftStep[] => [
    {
      text: 'Interventions',
      questions: [
        {id: 1, name: 'a', type: 'cbFreeText', unit: 'mg'},
        {id: 400, name: 'b', type: 'ivaccess', options: [{text: 'IO', options: [{text: 'Size'}]}]},
      ],
    },
  ];
  // The draft holds only the ids 1 and 400 and one kind of access, "IO", with the row "Size". So
  // id 2, the row "Site" and the kind "PIV" have no target, 400 is already taken, and "untis" is
  // not a field of question 1.
  test.each<ProtocolChange>([
    {change: 'remove', id: 2},
    {change: 'move', id: 1, after: 2},
    {change: 'insert', after: 1, question: {id: 400, name: 'again', type: 'ivaccess'}},
    {change: 'set', id: 1, fields: {untis: 'mcg'}},
    {change: 'addOptions', id: 2, options: []},
    {change: 'accessRow', kind: 'IO', row: 'Site', fields: {}},
    {change: 'addAccessRow', kind: 'PIV', row: {text: 'Size', options: [], answerIds: []}},
  ])('fails: %j', (change) => {
    expect(() => applyChange(steps(), change)).toThrow();
  });
});
