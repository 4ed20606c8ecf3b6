/*
 * Checks the dosing of children from the table to the record: the figures of the built-in table,
 * tables sent by hospitals, the formula reader, shock energies, weight entry and drug timers. Most
 * lookups go through one table in force, which setPALSJSON replaces for the whole module. That
 * state is put back to the built-in table before each test, so a test that needs another table has
 * to set it first. Helpers imported from the dosage module take their table as an argument instead
 * and don't depend on that state.
 */
import {readFileSync} from 'node:fs';
import path from 'node:path';

import {Logger} from '@/core/logger';
import type {QuestionDefinition, ScenarioAnswers} from '@/scenariomodel/types';

import {
  answerPALSMedTimer,
  calcDosage,
  determinePatientTapeColor,
  earlyEpinephrineText,
  enteredPALSWeight,
  getAdultJoules,
  getDosingWeight,
  getPALSJoules,
  getPALSWeight,
  getPALSWeightOrNull,
  initialCB,
  isAdultOnlyMode,
  isPALSCB,
  nextDoseTable,
  pals_json_bands_master,
  palsWeightFlags,
  PALSNumberFormat,
  recommendedDose,
  setPALSJSON,
  showsAvailableDevices,
  telemetryCalc,
  type PALSBand,
  type PALSCalculation,
} from '.';
import quillon from './data/hospitals/quillon.json';
import talbeck from './data/hospitals/talbeck.json';
import {bandOf, calculationsByName, doseOf} from './dosage';
import {doseSheet} from './doseSheet';
import {evaluate} from './formula';
import {tableOf} from './testing';

let warnings: jest.SpyInstance;
beforeEach(() => {
  // The spy has to be in place before the table is reset, and it keeps expected warnings out of
  // the test output while counting them.
  warnings = jest.spyOn(Logger, 'logWarning').mockImplementation();
  jest.spyOn(console, 'debug').mockImplementation();
  setPALSJSON(null);
});
// Restoring the method makes the next spy count from zero, which the tests that expect exactly one
// warning rely on.
afterEach(() => warnings.mockRestore());

/**
 * The given fields are spread last, so a test can replace the display as well as add a formula;
 * with '%KG% * 2' alone, 3 kg would read "6mg".
 */
const calculation = (calc_name: string, fields: Partial<PALSCalculation>): PALSCalculation => ({
  calc_name,
  display: '%C1%mg',
  ...fields,
});
/**
 * Reads whichever table is in force at the moment of the call, so its place before or after
 * setPALSJSON matters.
 */
const dose = (name: string, weight: number | string) => calcDosage(name, weight).calcResult;

describe('the built-in table', () => {
  const {bands, calculations} = pals_json_bands_master;

  test('is the sheet that clinicians check', () => {
    // a dose that changed on purpose: npm run --silent dose-sheet > src/protocols/data/dose-sheet.md
    const sheet = readFileSync(path.join(__dirname, 'data/dose-sheet.md'), 'utf8');
    // The whole text is compared, so any change to a dose, label or layout fails here until the
    // stored sheet is written anew.
    expect(doseSheet(pals_json_bands_master)).toBe(sheet);
  });

  // A field that the sheet left out could change without the comparison above noticing. The
  // entries are picked by position, so reordering the bands or calculations of the table changes
  // what is tested.
  test.each<[string, (table: any) => void]>([
    ['tube size', ({bands}) => (bands[10].ett_cuffed = 4.5)],
    ['border of a band', ({bands}) => (bands[10].weight_min = 13.5)],
    ['rounding of a volume', ({calculations}) => (calculations[3].round_to = '3,1')],
    ['highest dose', ({calculations}) => (calculations[3].max_calc_value = '450||9')],
    ['dose of one band', ({bands}) => (bands[20].calculations[0].calc = '2')],
  ])('shows a changed %s on that sheet', (_what, change) => {
    // A deep copy, because the table is shared by the whole file and a change in place would leak
    // into later tests.
    const changed = JSON.parse(JSON.stringify(pals_json_bands_master));
    change(changed);
    // Comparing to a boolean keeps a failure short instead of printing two whole sheets.
    expect(doseSheet(changed) === doseSheet(pals_json_bands_master)).toBe(false);
  });

  test('has one band for every weight from 0 to 200 kg', () => {
    const wrong = [];
    // Counting in whole hundredths avoids the drift of adding 0.01 again and again, so the borders
    // are hit exactly.
    for (let hundredths = 0; hundredths <= 20000; hundredths++) {
      const weight = hundredths / 100;
      // Each band is tried as the only one of a table. A gap then shows as no match and an overlap
      // as two, which a search through all bands at once could hide.
      const matching = bands.filter((band) => bandOf({bands: [band]}, weight) === band);
      if (matching.length !== 1) wrong.push(weight);
    }
    expect(wrong).toEqual([]);
  });

  test('has each calculation once, and figures for all its formulas', () => {
    const names = calculations.map(({calc_name}) => calc_name);
    // Of two entries with the same name only one could take effect, so a duplicate would silently
    // lose a dose.
    expect(new Set(names).size).toBe(names.length);
    const unreadable = jest.fn();
    for (const name of names)
      doseOf(pals_json_bands_master, calculationsByName(calculations), name, 10, unreadable);
    expect(unreadable).not.toHaveBeenCalled();
  });

  test('draws up the volume that holds the dose', () => {
    // Masses are brought to grams so that a dose in mcg can be compared with a strength in mg. mEq
    // and units are only ever set against themselves, so 1 will do.
    const GRAMS: Record<string, number> = {mcg: 1e-6, mg: 1e-3, 'mg PE': 1e-3, g: 1, mEq: 1, units: 1};
    // Finds a dose and its volume, either as single figures or as ranges: "5-15mg | 2.5-7.5ml"
    // gives 5 with 2.5 and 15 with 7.5. "mg PE" stands before "mg" so that the longer unit is
    // tried first.
    const PAIR = /([\d.]+)(?:-([\d.]+))?(mg PE|mcg|mg|g|mEq|units) \| ([\d.]+)(?:-([\d.]+))? ?ml/g;
    const STOCK = /^([\d.]+)(mg PE|mcg|mg|g|mEq|units)\/([\d.]*)mls?$/;
    const checked = calculations.flatMap(({calc_name: name}) => {
      const {calcResult, concentration} = calcDosage(name, 10);
      return [...String(calcResult).matchAll(PAIR)].flatMap(([, low, high, unit, lowVolume, highVolume]) => {
        // A strength that the pattern can't read stops the test with an error rather than being
        // passed over.
        const [, amount, stockUnit, millilitres] = STOCK.exec(concentration)!;
        // "1mg/ml" names no number of millilitres and counts as 1, which gives 0.001 g per ml; a
        // dose of 1mg then needs 0.001 / 0.001 = 1 ml.
        const perMl = (Number(amount) * GRAMS[stockUnit!]!) / Number(millilitres || 1);
        for (const [given, volume] of [[low, lowVolume], ...(high ? [[high, highVolume]] : [])]) {
          const expected = (Number(given) * GRAMS[unit!]!) / perMl;
          // A volume rounded to two places is off by up to 0.005, and the little above that
          // absorbs binary error. The name is compared along with it so that a failure says which
          // drug it was.
          expect([name, Math.abs(Number(volume) - expected) < 0.0051]).toEqual([name, true]);
        }
        return name;
      });
    });
    const drawnUp = calculations.filter(
      (each) => each.calc && each.concentration && /ml/.test(each.display!),
    );
    // Guards the patterns themselves: a drug that is drawn up but whose text no longer matches
    // would otherwise go unchecked without a failure.
    expect([...new Set(checked)]).toEqual(drawnUp.map(({calc_name}) => calc_name));
  });

  test('stops at every highest dose that a note names', () => {
    const LIMIT = /(?:max|exceed|more than)\D*([\d.]+) ?(m?c?g|mEq|units)/i;
    const limited = calculations.filter(({calc, more_info = ''}) => calc && LIMIT.test(more_info));
    // Without this a pattern that matched no note would leave the loop empty and the test green.
    expect(limited.length).toBeGreaterThan(4);
    for (const {calc_name, more_info: note = ''} of limited) {
      const [, amount, unit] = LIMIT.exec(note)!;
      // A limit noted in grams may be shown in either unit: "2g" accepts 2g as well as 2000mg.
      const most = unit === 'g' ? `(${amount}g|${Number(amount) * 1000}mg)` : `${amount}${unit}`;
      // At 10,000 kg every limit is reached. For a range only the upper end has to equal it, so
      // "1250-2000mg" meets a limit of 2000mg.
      expect([note, dose(calc_name, 10_000)]).toEqual([note, expect.stringMatching(`^(.*-)?${most}( |$)`)]);
    }
  });

  // Takes the unit after the first figure or range, compound ones included: "0.1-1mcg/kg/min"
  // gives "mcg/kg/min".
  const UNIT = /^[\d.]+(?:-[\d.]+)? ?([a-zA-Z/]+)/;
  test.each([
    ['pediatric', true],
    ['adult', false],
  ])('recommends in the unit in which the %s protocol records', (_side, isPALS) => {
    const questions = initialCB(isPALS).steps[3]!.questions;
    // Questions without a figure or without dosing by weight are skipped. For the others a
    // mismatch would mean that a recommended number is recorded under another unit.
    const wrong = questions.filter(({id, unit, noWeightDose}) => {
      const shown = UNIT.exec(String(dose(String(id), 10)))?.[1];
      return shown && !noWeightDose && shown !== unit?.replace('mls', 'ml');
    });
    expect(wrong).toEqual([]);
  });
});

// At 70 kg drug 203 comes to 5 * 70 = 350mg, is held at 300mg, and its volume follows to 6ml. A
// decimal comma reads like a point, and "constructor", which every plain object inherits, must not
// be taken for a drug.
test.each([
  ['202_ivio', '12.5', '0.125mg | 1.25ml'],
  ['202_ivio', '12,5', '0.125mg | 1.25ml'],
  ['203', 12.5, '62.5mg | 1.25ml'],
  ['203', '70', '300mg | 6ml'],
  ['41502', '70', '300mg | 6ml'],
  ['301', '12.5', ['30', '50', '50', '150']],
  ['301', '3', ['6', '15', '15', '30']],
  ['301', '25', ['50', '100', '100', '200']],
  ['301', 0, ['1', '1', '1', '1']],
  ['40425', '19.9', '0.5mg'],
  ['40425', '20', '1mg'],
  ['40704', '10', '0.1-1mcg/kg/min'],
  ['41500', '10', '1mg | 0.33ml,  2mg | 0.67ml'],
  ['41705', '10', '10-50mcg | 0.1-0.5ml '],
  ['40417', '10', ''],
  ['early_epi', 91, ''],
  ['constructor', 10, ''],
])('%s at %s kg is %j', (name, weight, expected) => {
  // toEqual is needed because a shock yields a list of texts where a drug yields one text.
  expect(dose(name, weight)).toEqual(expected);
});

test('the drugs of a code are dosed at every weight as one reckons by hand', () => {
  const wrong = [];
  // Covers 0.3 to 250 kg in steps of 10 g, counted in integers so that the expected values carry
  // no binary error of their own.
  for (let hundredths = 30; hundredths <= 25_000; hundredths++) {
    // Rounds the weight to tenths of a kilogram, halves upwards: 12.55 kg is 1255 hundredths, and
    // 1260 / 10 gives 126, hence a volume of 1.26ml.
    const tenths = Math.floor((hundredths + 5) / 10);
    const volume = `${tenths / 100}ml`;
    // At 12.55 kg the three texts are "0.126mg | 1.26ml", "1.255mg | 1.26ml" and "62.75mg |
    // 1.26ml". From 60 kg on the last one stays at its limit.
    const byHand = {
      '202_ivio': `${tenths / 1000}mg | ${volume}`,
      '202_ett': `${hundredths / 1000}mg | ${volume}`,
      203: hundredths > 6000 ? '300mg | 6ml' : `${hundredths / 20}mg | ${volume}`,
    };
    for (const [name, text] of Object.entries(byHand))
      if (dose(name, hundredths / 100) !== text) wrong.push([name, hundredths / 100, text]);
  }
  expect(wrong).toEqual([]);
});

test('labels and notes come with the dose', () => {
  // The name is given as a number here and as a text elsewhere; both must find the same entry.
  expect(calcDosage(41704, 10)).toEqual({
    dosage: '0.1mg/kg',
    concentration: '1mg/ml',
    calcResult: '1mg | 1ml',
    moreInfo: 'Follow with 5mls NS and then 5 BVM respirations',
  });
  // An entry without figures still delivers its note, so callers can't take an empty result to
  // mean that there is nothing to show.
  expect(calcDosage('40611', 10)).toMatchObject({calcResult: '', moreInfo: expect.stringContaining('5mg')});
});

// The weights sit right at the borders: 7.99 kg still belongs to a range and 7.991 kg no longer
// does. Letter case matters to toBe: 2.9 and 200 kg give the colour in small letters, 201 kg and
// "abc" in capitals.
test.each([
  [1.59, '', ''],
  [1.591, '', '#1F4357'],
  ['2.9', '', '#1f4357'],
  [3, '3-5', '#8A8A8A'],
  ['5.99', '3-5', '#8A8A8A'],
  [7.99, '6-7', '#FB62DD'],
  [7.991, '', '#1F4357'],
  [36.002, '30-36', '#47B14C'],
  [200, '', '#1f4357'],
  [201, '', '#1F4357'],
  ['abc', '', '#1F4357'],
])('%s kg lies in the range "%s"', (weight, range, color) => {
  const band = determinePatientTapeColor(weight);
  expect(band.weight_range).toBe(range);
  if (color) expect(band.band_color).toBe(color);
});

// Trailing zeros are dropped, so 2 with two places reads "2". Places may come as text, and an
// unreadable "x" counts as none.
test.each([
  [0.125, 2, '0.13'],
  [0.12, 3, '0.12'],
  [2, 2, '2'],
  [0.004, 2, '0'],
  // halves of a decimal number, which a binary one misses: 0.105 is 0.10499...
  [0.105, 2, '0.11'],
  [(0.45 * 0.01) / 0.1, 2, '0.05'],
  [10, 0, '10'],
  [100, 2, '100'],
  [12.345, '0', '12'],
  [12.345, 'x', '12'],
])('%s with %s places reads %s', (value, places, text) => {
  expect(PALSNumberFormat(value, places)).toBe(text);
});

// Operators of one rank work from left to right: 10 - 2 - 3 + 1 is 6, and 24 / 4 / 10 is 0.6. "2
// 3" fails because a token is left over after the sum, and "||" is no token, so joined formulas
// have to be split beforehand.
test.each([
  ['%KG% * .01||', NaN],
  ['(%KG% * 1) * (50/12.5)', 40],
  ['%KG% - 2 - 3 + 1', 6],
  ['24 / 4 / %KG%', 0.6],
  [' .5 ', 0.5],
  ['%KG% / 0', NaN],
  ['1.2.3', NaN],
  ['2 3', NaN],
  ['(2', NaN],
  ['2 *', NaN],
  ['%KG%; alert(1)', NaN],
  ['Math.max(1)', NaN],
])('the formula "%s" gives %s for 10 kg', (formula, result) => {
  // toBe treats NaN as equal to NaN, which a plain comparison would not.
  expect(evaluate(formula, 10)).toBe(result);
});

describe("a hospital's table", () => {
  test('replaces the built-in one until none is given', () => {
    // Both entries have the same name and the later one wins: 3 kg gives 3mg, not 6mg.
    expect(
      setPALSJSON(tableOf(calculation('41703', {calc: '%KG% * 2'}), calculation('41703', {calc: '%KG%'}))),
    ).toBe(true);
    expect(dose('41703', 3)).toBe('3mg');
    expect(dose('41704', 3)).toBe('');
    // An empty object counts as no table at all: the built-in one returns, and nothing is logged.
    expect(setPALSJSON({})).toBe(false);
    expect(dose('41703', 3)).toBe('0.03mg | 0.3ml');
    expect(warnings).not.toHaveBeenCalled();
  });

  test.each([
    ['weights as texts', {bands: [{weight_min: '3', weight_max: 5}], calculations: []}],
    ['a formula that is no text', {bands: [], calculations: [{calc_name: '41703', calc: 5}]}],
    ['no calculations', {bands: []}],
  ])('with %s gives way to the built-in one, and the log says so', (_what, table) => {
    // A valid table comes first, so that the dose afterwards proves the return to the built-in
    // table and not to the one in force before.
    setPALSJSON(tableOf(calculation('41703', {calc: '1'})));
    expect(setPALSJSON(table)).toBe(false);
    expect(dose('41703', 10)).toBe('0.1mg | 1ml');
    expect(warnings).toHaveBeenCalledTimes(1);
  });

  test.each([
    ['no bands', []],
    ['the usual bands', pals_json_bands_master.bands],
  ])('with comments and energies of adults alone treats adults, and no child: %s', (_what, bands) => {
    const adults = [
      calculation('301_adult', {calc: '150', display: '%C1%'}),
      calculation('early_epi', {display: 'true'}),
    ];
    // False means that children are still dosed from the built-in table, although the adult
    // entries of this one have been taken over, as the next expectation shows.
    expect(setPALSJSON({...tableOf(...adults), bands})).toBe(false);
    expect([getAdultJoules(), earlyEpinephrineText()]).toEqual([['150'], 'true']);
    expect([dose('41703', 3), dose('202_ivio', 3), dose('203', 3)]).toEqual([
      '0.03mg | 0.3ml',
      '0.03mg | 0.3ml',
      '15mg | 0.3ml',
    ]);
    expect(getPALSJoules(301, 3)).toMatchObject({choices: [6, 15]});
    expect(determinePatientTapeColor(3).color_name).toBe('grey');
  });

  test('that lacks drugs has no doses of them, nor those of another table', () => {
    const corrected = tableOf(calculation('202_ivio', {calc: '%KG% * .01'}));
    const tenfold = tableOf(
      calculation('202_ivio', {calc: '%KG% * .1'}),
      calculation('203', {calc: '%KG% * 5'}),
    );
    expect(setPALSJSON(nextDoseTable(tenfold, corrected))).toBe(true);
    // 0.1mg comes from the second table, since the first would give 1mg. Drug 203 is only in the
    // first and must not survive, and without an entry for the shock there are no energies either.
    expect([dose('202_ivio', 10), dose('203', 10), getPALSJoules(301, 10)]).toEqual(['0.1mg', '', null]);
  });

  test('that lacks the highest doses has those of the built-in formulas', () => {
    const {bands, calculations} = pals_json_bands_master;
    const names = calculations.map(({calc_name}) => calc_name);
    // At 150 kg limits take effect: 203 would reach 750mg without its own.
    const doses = () => names.map((name) => `${name}: ${dose(name, 150)}`);
    setPALSJSON();
    // Has to be collected before the table is replaced, because doses() reads the table in force.
    const limited = doses();
    // Bands and formulas stay the same and only the limits are removed, so equal results show that
    // the built-in limits were applied to them.
    setPALSJSON({bands, calculations: calculations.map(({max_calc_value: _, ...each}) => each)});
    expect(doses()).toEqual(limited);
  });

  test('that covers some weights only treats the children of these', () => {
    // The one band carries its own dose and there are no general calculations, so a child of 10 kg
    // lies outside and gets an empty result, not a dose of the built-in table.
    const bands = [{...determinePatientTapeColor(3), calculations: [calculation('202_ivio', {calc: '1'})]}];
    expect(setPALSJSON({bands: bands as PALSBand[], calculations: []})).toBe(true);
    expect([dose('202_ivio', 3), dose('202_ivio', 10)]).toEqual(['1mg', '']);
  });

  // Formulas joined by "||" fill the placeholders by position, the first %C1% and the second %C2%.
  const TWO = '%C1%mg | %C2%ml';
  test.each<[string, Partial<PALSCalculation>]>([
    ['a formula that is none', {calc: '%KG%||fetch("x")', display: TWO}],
    ['parentheses without end', {calc: '('.repeat(1e4)}],
    ['no formula for the volume', {calc: '%KG%', display: TWO}],
    ['a dose below 0', {calc: '%KG% - 20'}],
    ['a dose of 0', {calc: '%KG%||%KG% * 0', display: TWO}],
    ['a highest dose of 0', {calc: '%KG%', max_calc_value: '0'}],
    ['a highest dose below 0', {calc: '%KG%', max_calc_value: '-5'}],
    // the limits of one field are joined by "||", of the other by ","
    ['a highest dose that is no number', {calc: '%KG% * 50||%KG%', max_calc_value: '300,6', display: TWO}],
  ])('with %s shows no part of that dose', (_what, fields) => {
    setPALSJSON(tableOf(calculation('1', fields)));
    // One unusable figure empties the whole text, so a dose never appears without its volume. Two
    // weights are tried, but the warning is expected only once.
    for (const weight of [3, 4]) expect(dose('1', weight)).toBe('');
    expect(warnings).toHaveBeenCalledTimes(1);
  });

  // Places are listed for each figure, separated by commas. Where the second is absent, unreadable
  // or 0, rounding 0.3 to a whole number would show "0ml" beside a real dose.
  test.each(['', '2', '2,', '2,x', '2,-1', '2,0'])(
    'with the places "%s" never shows 0.3 ml as nothing',
    (places) => {
      setPALSJSON(tableOf(calculation('1', {calc: '0.5||0.3', display: TWO, round_to: places})));
      expect(dose('1', 10)).toBe('0.5mg | 0.3ml');
    },
  );

  const RANGE = '%C1%-%C2%mg | %C3%-%C4%ml';
  // A limit is given for the dose alone, and the volume shrinks or grows in proportion: at 70 kg
  // 350mg becomes 300mg, so 7 ml becomes 7 * 300 / 350 = 6 ml. Limits go by position, so "6||||12"
  // caps the first and third figure and leaves the second free.
  test.each<[string, number, Partial<PALSCalculation>, string]>([
    ['a highest dose', 70, {calc: '%KG% * 5||%KG% / 10', display: TWO, max_calc_value: '300'}, '300mg | 6ml'],
    ['a highest dose', 60, {calc: '%KG% * 5||%KG% / 10', display: TWO, max_calc_value: '300'}, '300mg | 6ml'],
    ['a lowest dose', 2, {calc: '%KG% * .02||%KG% / 5', display: TWO, min_calc_value: '0.1'}, '0.1mg | 1ml'],
    [
      'a range with a highest dose',
      50,
      {calc: '%KG% * 25||%KG% * 50||%KG% * 2.5||%KG% * 5', display: RANGE, max_calc_value: '||2000'},
      '1250-2000mg | 125-200ml',
    ],
    [
      'two doses with a highest one',
      70,
      {
        calc: '%KG% / 10||%KG% / 30||%KG% / 5||%KG% / 15',
        display: `${TWO}, %C3%mg | %C4%ml`,
        max_calc_value: '6||||12',
      },
      '6mg | 2ml, 12mg | 4ml',
    ],
    [
      'a highest volume of a fluid',
      60,
      {calc: '%KG% * 2||%KG% * 5', display: '%C1%-%C2%ml', max_calc_value: '||250'},
      '120-250ml',
    ],
  ])('with %s alone draws up the volume that holds it, at %d kg', (_what, weight, fields, text) => {
    setPALSJSON(tableOf(calculation('1', fields)));
    expect(dose('1', weight)).toBe(text);
  });

  test.each([
    ['Atropine', '41501', '0.5mg | 5ml'],
    ['Magnesium', '40405', '2000mg | 200ml', '2000mg | 4ml'],
    ['Dexamethasone', '40415', '16mg | 16ml'],
    ['Morphine', '40612', '5-15mg | 2.5-7.5ml'],
    ['Amiodarone', '41502', '300mg | 6ml'],
  ])('offers no more %s than its own note allows', (_drug, name, text, ofTalbeck = text) => {
    expect(dose(name, 100)).toBe(text);
    // Both hospital tables must keep to the same limits at 100 kg. For magnesium the second holds
    // the same 2000mg in 4ml instead of 200ml, so it has an expected text of its own.
    for (const [{bands, calculations}, own] of [[quillon, text] as const, [talbeck, ofTalbeck] as const]) {
      expect(setPALSJSON({bands, calculations})).toBe(true);
      expect(dose(name, 100)).toBe(own);
    }
  });

  test('gives no dose for what is no weight', () => {
    for (const weight of ['', 'abc', '-3', Infinity]) expect(dose('41703', weight)).toBe('');
  });

  test('lays the fields of a band over its own', () => {
    const band = {band_color: '', color_name: '', weight_range: '', weight_min: 3, weight_max: 5};
    // Null in a band doesn't erase the general field: the note at 4 kg still comes from the
    // general entry, with %C1% filled in by the band's figure of 0.5.
    const own = {calc_name: '41703', calc: '0.5||0.3', display: '%C1%mg | %C2%ml', more_info: null};
    const general = calculation('41703', {
      calc: '%KG%',
      round_to: '2',
      more_info: '%C1% once',
      concentration: '1mg/ml',
    });
    const bands = [{...band, calculations: [own as unknown as PALSCalculation]}];
    setPALSJSON({...tableOf(general), bands});
    // one rounding for two figures: the volume keeps two places and doesn't become "0ml"
    expect(calcDosage('41703', 4)).toMatchObject({
      calcResult: '0.5mg | 0.3ml',
      moreInfo: '0.5 once',
      concentration: '1mg/ml',
    });
    // 6 kg lies outside the band from 3 to 5, so the general formula applies unchanged.
    expect(calcDosage('41703', 6)).toMatchObject({calcResult: '6mg', moreInfo: '6 once'});
  });
});

/**
 * Builds the answers by question id: 1001 holds the patient type, 1000 the weight and 201 the
 * device. An undefined weight leaves its key out, whereas an empty text is stored as an answer.
 */
const answersOf = (isPALS: unknown, weight?: unknown, device?: object): ScenarioAnswers => ({
  1001: isPALS === undefined ? null : {answer: isPALS as boolean},
  ...(weight === undefined ? {} : {1000: {answer: weight as string}}),
  ...(device ? {201: device} : {}),
});

// Only the boolean true makes a patient pediatric; the text "true" does not, and then the dosing
// weight is 0 whatever was entered.
test.each([
  [true, '12.5', 12.5, true],
  [true, '12,5', 12.5, true],
  [undefined, '12.5', 0, false],
  // a weight left from a pediatric start
  [false, '12.5', 0, false],
  [true, '', 0, true],
  [true, undefined, 0, true],
  ['true', '8', 0, false],
])('patient type %s with weight %s is dosed by %s kg', (isPALS, weight, kilograms, isPediatric) => {
  const answers = answersOf(isPALS, weight);
  expect(getDosingWeight(answers)).toBe(kilograms);
  expect(showsAvailableDevices(answers)).toBe(Boolean(weight));
  expect(isPALSCB(answers)).toBe(isPediatric);
  // Unlike the dosing weight, this one is handed on as entered: "12,5" stays a text, and the
  // patient type plays no part.
  expect(getPALSWeight(answers)).toBe(weight || 0);
  expect(getPALSWeightOrNull(answers)).toBe(weight || null);
});

test('children are treated by accounts with the feature for both', () => {
  expect([undefined, [], ['CodeBluePALSAndAdult']].map((features) => isAdultOnlyMode(features))).toEqual([
    true,
    true,
    false,
  ]);
});

describe('energies of a shock', () => {
  // At 12.5 kg the table's last figure is 150, but 10 J/kg allows only 125, so the range ends
  // there. At 70 kg it ends at the table's own 200.
  test.each([
    ['12.5', {choices: [30, 50], lowest: 50, highest: 125}],
    ['3.4', {choices: [7, 15], lowest: 15, highest: 34}],
    ['70', {choices: [150, 200], lowest: 200, highest: 200}],
  ])('for %s kg stay within 10 J/kg', (weight, joules) => {
    expect(getPALSJoules(301, weight)).toEqual(joules);
  });

  // At 10 kg the limit is 100 J. A single choice above it, 400 in one case and 200 in the other,
  // withdraws all energies and not just that one.
  test.each(['%KG% * 2||%KG% * 40', '200||4'])('are not offered above 10 J/kg: %s', (choices) => {
    const [display, calc] = ['%C1%||%C2%||%C3%||%C4%', `${choices}||%KG% * 4||%KG% * 10`];
    setPALSJSON(tableOf(calculation('301', {calc, display})));
    expect(getPALSJoules(301, 10)).toBeNull();
  });

  test('come from the table, for adults with a list of its own', () => {
    // The built-in list holds numbers, while a table delivers texts, so callers have to cope with
    // both.
    expect(getAdultJoules()).toEqual([120, 200, 300, 360]);
    setPALSJSON(tableOf(calculation('301_adult', {calc: '120||150||200', display: '%C1%||%C2%||%C3%'})));
    expect(getAdultJoules()).toEqual(['120', '150', '200']);
  });
});

test('telemetry of a neonate has epinephrine doses of its own, where the table holds them', () => {
  const telemetry = answersOf(true, '3', {answer: 2, analyze: '2024-03-05T16:00:00Z'});
  // The built-in table gives the ordinary dose for 3 kg here, so asking for a telemetry dose
  // doesn't leave the result empty.
  expect(telemetryCalc(202, '202_ivio', 3, telemetry).calcResult).toBe('0.03mg | 0.3ml');
  setPALSJSON(tableOf(calculation('41703', {calc: '1'}), calculation('41703_telemetry', {calc: '2'})));
  expect(telemetryCalc(41703, '41703', 3, telemetry).calcResult).toBe('2mg');
  // Without the analysis time in the device answer the ordinary entry applies, and in the next
  // case it also applies because the question id is another.
  expect(telemetryCalc(41703, '41703', 3, answersOf(true, '3', {answer: 2})).calcResult).toBe('1mg');
  expect(telemetryCalc(41704, '41703', 3, telemetry).calcResult).toBe('1mg');
});

test('a drug is recommended by weight where the protocol doses what the table doses', () => {
  // Each side becomes a lookup by id in its own protocol, since the same id can stand for
  // different strengths in the two.
  const [adult, pediatric] = [false, true].map((isPALS) => {
    const {questions} = initialCB(isPALS).steps[3]!;
    return (id: number) => questions.find((each) => each.id === id)!;
  });
  const child = answersOf(true, '10');
  // dextrose 10 % for children, 50 % for adults, under one id
  expect(recommendedDose(pediatric!(40401), child)?.calcResult).toBe('5-10g | 50-100ml');
  expect(recommendedDose(adult!(40401), child)).toBeNull();
  expect(recommendedDose(adult!(41500), child)?.calcResult).toBe('1mg | 0.33ml,  2mg | 0.67ml');
  expect(recommendedDose(pediatric!(40611), child)?.moreInfo).toMatch('6mo-5yrs');
  expect(recommendedDose(pediatric!(40407), child)).toBeNull();
  // The same question that gave a dose above gives none once the patient is an adult, even with a
  // weight left in the answers.
  expect(recommendedDose(adult!(41500), answersOf(false, '10'))).toBeNull();
});

// For 202 the route flag chooses between two calculations: at 12.5 kg both give 1.25ml, but one
// holds 0.125mg and the other 1.25mg. 203 has a single calculation and records no route.
test.each([
  [202, true, '0.125mg | 1.25ml', '0.01mg/kg', '(IV/IO)'],
  [202, false, '1.25mg | 1.25ml', '0.1mg/kg', '(ETT)'],
  [203, false, '62.5mg | 1.25ml', '5mg/kg', ''],
])('drug timer %i, IV/IO %s, records %s', (id, isIVIO, dosage, dosageLabel, routeLabel) => {
  const question: QuestionDefinition = {id, name: '', type: 'medTimer'};
  const user = {id: 1, email: '', name: '', title: ''};
  const scenario = {answers: answersOf(true, '12.5'), custom: {PALS_EPI_IVIO: isIVIO}};
  const first = {value: 1, dosage: 'earlier', startTime: ''};
  const record = answerPALSMedTimer(question, [first], user, scenario);
  // The start time is set during the call, so it is taken from the record; what is checked is that
  // the history entry carries the same one.
  const given = {dosage, dosageLabel, routeLabel, startTime: record.startTime};
  expect(record).toMatchObject({id, running: true, dosageCount: 2, display: '3m:00s', ...given});
  // The earlier entry is kept as it was and the new one is appended with the next number.
  expect(record.history).toEqual([first, {value: 2, user, ...given}]);
});

test('a dose in several parts is recorded as the one text that its card shows', () => {
  // A "||" in the display splits the result into a list, here "10mg" and ", 2ml", which has to be
  // joined before it is recorded.
  setPALSJSON(tableOf(calculation('203', {calc: '%KG%||2', display: '%C1%mg||, %C2%ml'})));
  const code = {answers: answersOf(true, '10'), custom: {}};
  const record = answerPALSMedTimer({id: 203, name: 'amiodarone', type: 'medTimer'}, [], undefined, code);
  expect([record.dosage, record.history?.[0]?.dosage]).toEqual(['10mg, 2ml', '10mg, 2ml']);
});

test('an entered weight is stored as a plain number, with colour and range of its band', () => {
  expect(['.5', '0012', '1,5', '12kg'].map(enteredPALSWeight)).toEqual(['0.5', '12', '1.5', '12']);
  // Refused rather than corrected: zero and negative weights, figures above the range, more than
  // one number, and units other than kilograms.
  const none = ['0', '-4', '', '1 25', '1.2.3', '251', '3400', '12lb', '250g'];
  expect(none.map(enteredPALSWeight)).toEqual(none.map(() => null));
  expect(palsWeightFlags('12.5', true)).toEqual({
    PALS_TAPE_COLOR: ['#E8DC44', 'yellow'],
    PALS_WEIGHT_ESTIMATED: true,
    PALS_WEIGHT_RANGE: '12-14',
  });
  expect(palsWeightFlags('9999', false).PALS_WEIGHT_RANGE).toBe('');
});
